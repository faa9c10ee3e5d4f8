import { noteSessionMark } from '../zembNative/sessionMark';
import { abortOf } from './abortOf';
import type { FormPart, HttpAnswer, HttpCall, HttpFileAnswer } from './httpTypes';

/** A failure to connect arrives under other words than in a browser; callers know the one text below. */
const failure = (signal?: AbortSignal): unknown =>
  signal?.aborted ? abortOf(signal) : new TypeError('Network request failed');

export async function send(url: string, call: HttpCall): Promise<HttpFileAnswer> {
  const { withoutCookies, ...init } = call;
  let answer: Response;
  try {
    answer = await fetch(url, { ...init, credentials: withoutCookies ? 'omit' : 'include' });
  } catch {
    throw failure(call.signal);
  }
  if (!withoutCookies) noteSessionMark(answer.headers.get('set-cookie'));
  return answer;
}

const TYPES: Record<string, string> = {
  gif: 'image/gif',
  jpeg: 'image/jpeg',
  jpg: 'image/jpeg',
  m4a: 'audio/mp4',
  mp4: 'video/mp4',
  png: 'image/png',
  webp: 'image/webp',
};

/**
 * Posts a form whose files are read from their addresses, in the order given. The older request object
 * streams files from the disk, where `fetch` would hold a whole video in memory.
 */
export function sendForm(
  url: string,
  parts: FormPart[],
  call: Pick<HttpCall, 'headers' | 'signal'>,
): Promise<HttpAnswer> {
  const form = new FormData();
  for (const part of parts) {
    if ('value' in part) {
      form.append(part.name, part.value);
      continue;
    }
    const ending = part.fileName.split('.').pop()?.toLowerCase() ?? '';
    const type = TYPES[ending] ?? 'application/octet-stream';
    form.append(part.name, { uri: part.uri, name: part.fileName, type } as unknown as Blob);
  }
  const { signal } = call;
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(failure(signal));
    const upload = new XMLHttpRequest();
    const abort = () => upload.abort();
    const fail = () => reject(failure(signal));
    upload.onload = () =>
      resolve({
        status: upload.status,
        headers: { get: (name) => upload.getResponseHeader(name) },
        text: async () => upload.responseText,
      });
    upload.onerror = fail;
    upload.onabort = fail;
    upload.onloadend = () => signal?.removeEventListener('abort', abort);
    signal?.addEventListener('abort', abort);
    upload.open('POST', url);
    upload.withCredentials = true;
    for (const [name, value] of Object.entries(call.headers ?? {})) upload.setRequestHeader(name, value);
    upload.send(form);
  });
}
