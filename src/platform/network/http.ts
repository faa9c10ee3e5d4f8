import { files } from '../storage/files';
import { noteSessionMark } from '../zembNative/sessionMark';
import { abortOf } from './abortOf';
import type { FormCall, FormPart, HttpAnswer, HttpCall, HttpFileAnswer } from './httpTypes';
import { checkFile } from './serversFile';

/** A failure to connect arrives under other words than in a browser; callers know the one text below. */
const failure = (signal?: AbortSignal): unknown =>
  signal?.aborted ? abortOf(signal) : new TypeError('Network request failed');

const textOf = (body: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(failure());
    reader.readAsText(body);
  });

/**
 * Every call goes through the older request object. The phone's `fetch` hands over an answer that broke off as if it
 * were whole, and would hold a whole video in memory where this streams it from the disk.
 */
function exchange(url: string, call: HttpCall, body?: string | FormData): Promise<HttpFileAnswer> {
  const { method = 'GET', headers, signal, withoutCookies, cache } = call;
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(failure(signal));
    const request = new XMLHttpRequest();
    const abort = () => request.abort();
    const fail = () => reject(failure(signal));
    request.onload = () => {
      if (!withoutCookies) noteSessionMark(request.getResponseHeader('set-cookie'));
      const received: Blob = request.response;
      resolve({
        ok: request.status >= 200 && request.status <= 299,
        status: request.status,
        headers: { get: (name) => request.getResponseHeader(name) },
        text: async () => (received.size === 0 ? '' : textOf(received)),
        async blob() {
          checkFile(received.size, request.getResponseHeader('Content-Type'));
          return received;
        },
      });
    };
    request.onerror = fail;
    request.ontimeout = fail;
    request.onabort = fail;
    request.onloadend = () => signal?.removeEventListener('abort', abort);
    signal?.addEventListener('abort', abort);
    request.open(method, url);
    request.responseType = 'blob';
    request.withCredentials = !withoutCookies;
    for (const [name, value] of Object.entries(headers ?? {})) request.setRequestHeader(name, value);
    if (cache) request.setRequestHeader('Cache-Control', cache);
    request.send(body);
  });
}

export const send = (url: string, call: HttpCall): Promise<HttpFileAnswer> => exchange(url, call, call.body);

const TYPES: Record<string, string> = {
  gif: 'image/gif',
  jpeg: 'image/jpeg',
  jpg: 'image/jpeg',
  m4a: 'audio/mp4',
  mp4: 'video/mp4',
  png: 'image/png',
  webp: 'image/webp',
};

/** Posts a form whose files are read from their addresses, in the order given. */
export async function sendForm(url: string, parts: FormPart[], call: FormCall): Promise<HttpAnswer> {
  const form = new FormData();
  for (const part of parts) {
    if ('value' in part) {
      form.append(part.name, part.value);
      continue;
    }
    // Android would call it a lost connection.
    if (part.uri.startsWith('file:') && !files.exists(part.uri))
      throw new Error('This file is no longer available.');
    const ending = part.fileName.split('.').pop()?.toLowerCase() ?? '';
    const type = TYPES[ending] ?? 'application/octet-stream';
    form.append(part.name, { uri: part.uri, name: part.fileName, type } as unknown as Blob);
  }
  return exchange(url, { ...call, method: 'POST' }, form);
}
