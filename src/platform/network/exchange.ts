/*
 * Wraps `XMLHttpRequest` in a promise for an answer shaped like that of `fetch`. An answer of any
 * status resolves, and `ok` tells success apart; an aborted call rejects with the signal's reason,
 * any other failure with `lost()`. The body arrives as a blob, which `text` decodes through
 * `textOf` and `blob` hands over after `checkFile`.
 */
import { abortOf } from './abortOf';
import type { HttpCall, HttpFileAnswer } from './httpTypes';
import { checkFile } from './serversFile';

/** Each platform has words of its own for a lost connection. Callers know these. */
export const lost = () => new TypeError('Network request failed');

const textOf = (body: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(lost());
    reader.readAsText(body);
  });

/**
 * A call through the older request object. It ends as lost once no byte has moved in either direction for `longestStall`
 * milliseconds; without that, when the platform says so.
 */
export function exchange(
  url: string,
  call: HttpCall,
  body?: string | FormData,
  longestStall?: number,
): Promise<HttpFileAnswer> {
  const { method = 'GET', headers, signal, withoutCookies, cache } = call;
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(abortOf(signal));
    const request = new XMLHttpRequest();
    const abort = () => request.abort();
    // The stall timer and the caller's signal both end in `request.abort()`, so the event cannot
    // tell them apart. The signal's state does: a stall counts as a lost connection.
    const fail = () => reject(signal?.aborted ? abortOf(signal) : lost());
    let timer: ReturnType<typeof setTimeout> | undefined;
    const wait = () => {
      // Each progress event starts the count anew: with a limit of 120000, progress after 100
      // seconds moves the end to 220.
      clearTimeout(timer);
      timer = setTimeout(abort, longestStall);
    };
    request.onload = () => {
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
    // Follows success, failure and abort alike, so neither the timer nor the listener on the
    // caller's signal outlives the call.
    request.onloadend = () => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', abort);
    };
    signal?.addEventListener('abort', abort);
    request.open(method, url);
    request.responseType = 'blob';
    request.withCredentials = !withoutCookies;
    for (const [name, value] of Object.entries(headers ?? {})) request.setRequestHeader(name, value);
    if (cache) request.setRequestHeader('Cache-Control', cache);
    if (longestStall) {
      request.upload.onprogress = wait;
      request.onprogress = wait;
      wait();
    }
    request.send(body);
  });
}
