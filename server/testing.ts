import { mkdtempSync, rmSync } from 'node:fs';
import type { Socket } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { LightMyRequestResponse } from 'fastify';
import { createServer, type ServerOptions } from './app';
import { createPerson, DEMO_PASSWORD, type NewPerson } from './demo/people';
import { befriend } from './people/friends';

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface Answer {
  status: number;
  // Tests read answers field by field and fail on what is missing.
  // biome-ignore lint/suspicious/noExplicitAny: see above
  body: any;
  raw: LightMyRequestResponse;
}

/** A `FormData` body is sent as a form with its files, any other as JSON. */
export type Call = (request: string, body?: object, headers?: Record<string, string>) => Promise<Answer>;

/** A form with one file, as the app sends its uploads. */
export function formWith(content: Uint8Array | string, fields: Record<string, string> = {}): FormData {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) form.append(name, value);
  form.append('file', new Blob([Buffer.from(content)]), 'upload');
  return form;
}

/** What the device that got this answer to its sign-in sends along from then on. */
export const cookieOf = ({ raw }: Answer): string =>
  raw.cookies.map(({ name, value }) => `${name}=${encodeURIComponent(value)}`).join('; ');

/** The real server on an empty store in a folder of its own. */
export async function startServer(options: Partial<ServerOptions> = {}) {
  const dataDir = options.dataDir ?? mkdtempSync(path.join(tmpdir(), 'zemb-'));
  const forTests = { unlimitedTries: true, quickPasswords: true, isShortLived: true };
  const app = await createServer({ dataDir, ...forTests, ...options });

  /** Calls as one client that keeps its cookies: `call('POST /api/…', {…})`. */
  const client = (): Call => {
    const cookies: Record<string, string> = {};
    return async (request, body, extra) => {
      const [method, url] = request.split(' ') as [Method, string];
      const form = body instanceof FormData ? new Response(body) : null;
      const payload = form ? Buffer.from(await form.arrayBuffer()) : body;
      const headers = form ? { 'content-type': form.headers.get('content-type')!, ...extra } : extra;
      const raw = await app.inject({ method, url, payload, headers, cookies });
      for (const { name, value } of raw.cookies) {
        if (value) cookies[name] = value;
        else delete cookies[name];
      }
      const isJson = String(raw.headers['content-type']).startsWith('application/json');
      return { status: raw.statusCode, body: isJson && raw.body ? raw.json() : raw.body, raw };
    };
  };

  return {
    app,
    dataDir,
    client,
    /** Makes an account and signs it in. */
    async person(username: string, details: Partial<NewPerson> = {}): Promise<{ id: string; call: Call }> {
      const id = await createPerson(app.house, { username, ...details });
      const call = client();
      await call('POST /api/auth/sign-in/username', {
        username,
        password: details.password ?? DEMO_PASSWORD,
      });
      return { id, call };
    },
    /** Opens a WebSocket without a port, as if from this computer. */
    socket: (url: string, headers: Record<string, string> = {}) =>
      app.injectWS(url, {
        headers: { host: 'localhost', ...headers },
        socket: { remoteAddress: '127.0.0.1' } as Socket,
      }),
    befriend: (one: string, other: string) => befriend(app.house.store, one, other),
    async stop() {
      await app.close();
      if (!options.dataDir) rmSync(dataDir, { recursive: true, force: true });
    },
  };
}

export type TestServer = Awaited<ReturnType<typeof startServer>>;
