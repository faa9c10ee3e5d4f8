import { storedBlob } from '../storage/files.web';
import { exchange, lost } from './exchange';
import type { FormCall, FormPart, HttpAnswer, HttpCall, HttpFileAnswer } from './httpTypes';
import { checkFile } from './serversFile';

/** A browser has other words again for an answer that breaks off. */
const whole = <Content>(content: Promise<Content>): Promise<Content> =>
  content.catch((failure: unknown) => {
    throw failure instanceof TypeError ? lost() : failure;
  });

/** For the first word of an answer to a reading, as on a phone. */
const LONGEST_SILENCE = 60_000;

/** A browser waits for many minutes on a line that has died. */
function ask(url: string, call: RequestInit): Promise<Response> {
  const { method = 'GET', signal } = call;
  if (method !== 'GET' || !AbortSignal.any) return fetch(url, call);
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(lost()), LONGEST_SILENCE);
  const either = signal ? AbortSignal.any([signal, limit.signal]) : limit.signal;
  const answer = fetch(url, { ...call, signal: either });
  const end = () => clearTimeout(timer);
  answer.then(end, end);
  return answer;
}

export async function send(url: string, call: HttpCall): Promise<HttpFileAnswer> {
  const answer = await ask(url, { ...call, credentials: call.withoutCookies ? 'omit' : 'include' });
  const { ok, status, headers } = answer;
  return {
    ok,
    status,
    headers,
    text: () => whole(answer.text()),
    async blob() {
      const content = await whole(answer.blob());
      checkFile(content.size, content.type);
      return content;
    },
  };
}

/** Without a byte in either direction, as the server waits for the rest of a file. */
const LONGEST_STALL = 120_000;

/**
 * Posts a form whose files are read from their addresses, in the order given. `fetch` does not tell how far it has come, and
 * would wait for ever on a line that has died.
 */
export async function sendForm(url: string, parts: FormPart[], call: FormCall): Promise<HttpAnswer> {
  const form = new FormData();
  for (const part of parts) {
    if ('value' in part) form.append(part.name, part.value);
    else form.append(part.name, await storedBlob(part.uri), part.fileName);
  }
  // The browser names the origin itself, and complains of whoever tries.
  const { Origin: _, ...headers } = call.headers ?? {};
  return exchange(url, { ...call, method: 'POST', headers }, form, LONGEST_STALL);
}
