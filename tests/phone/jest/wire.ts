// Node's own network, for the stand-ins: inside the tests these names belong to the phone.
import { Blob } from 'node:buffer';
import { WebSocket } from 'ws';
import type { Server } from '../../server';

export type FormField =
  { name: string; text: string } | { name: string; bytes: Uint8Array; type: string; fileName: string };

export interface Call {
  method: string;
  headers: [string, string][];
  body?: string | FormField[];
}

function formOf(fields: FormField[]) {
  const form = new FormData() as unknown as { append(name: string, value: unknown, fileName?: string): void };
  for (const field of fields) {
    if ('text' in field) form.append(field.name, field.text);
    else form.append(field.name, new Blob([field.bytes], { type: field.type }), field.fileName);
  }
  return form;
}

export const connect = {
  async call(url: string, { method, headers, body }: Call) {
    const sent = Array.isArray(body) ? formOf(body) : body;
    const ask = () => fetch(url, { method, headers, body: sent } as RequestInit);
    // As a phone does by itself when its line dies over a call. Files it cannot read a second time.
    if (process.env.TWICE && method !== 'GET' && sent === body) await (await ask()).arrayBuffer();
    const answer = await ask();
    return {
      status: answer.status,
      headers: [...(answer.headers as unknown as Iterable<[string, string]>)],
      bytes: Buffer.from(await answer.arrayBuffer()),
    };
  },
  socket: (url: string, protocols: string[], headers: Record<string, string>) =>
    new WebSocket(url, protocols, { headers }),
};

declare global {
  var outside: typeof connect & { server: Server };
}
