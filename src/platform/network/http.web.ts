import { storedBlob } from '../storage/files.web';
import type { FormCall, FormPart, HttpAnswer, HttpCall, HttpFileAnswer } from './httpTypes';
import { checkFile } from './serversFile';

export async function send(url: string, call: HttpCall): Promise<HttpFileAnswer> {
  const answer = await fetch(url, { ...call, credentials: call.withoutCookies ? 'omit' : 'include' });
  const { ok, status, headers } = answer;
  return {
    ok,
    status,
    headers,
    text: () => answer.text(),
    async blob() {
      const content = await answer.blob();
      checkFile(content.size, content.type);
      return content;
    },
  };
}

/** `fetch` does not tell how much of a form has gone out. */
function sendTelling(url: string, form: FormData, call: FormCall): Promise<HttpAnswer> {
  const { headers, signal, onProgress } = call;
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(signal.reason);
    const request = new XMLHttpRequest();
    const abort = () => request.abort();
    request.onload = () => resolve(new Response(request.responseText || null, { status: request.status }));
    request.onerror = () => reject(new TypeError('Failed to fetch'));
    request.onabort = () => reject(signal?.reason);
    request.onloadend = () => signal?.removeEventListener('abort', abort);
    signal?.addEventListener('abort', abort);
    request.upload.onprogress = ({ loaded, total }) => onProgress?.(loaded / total);
    request.open('POST', url);
    request.withCredentials = true;
    // The browser names the origin itself, and lets nobody else do it.
    for (const [name, value] of Object.entries(headers ?? {}))
      if (name !== 'Origin') request.setRequestHeader(name, value);
    request.send(form);
  });
}

/** Posts a form whose files are read from their addresses, in the order given. */
export async function sendForm(
  url: string,
  parts: FormPart[],
  { onProgress, ...call }: FormCall,
): Promise<HttpAnswer> {
  const form = new FormData();
  for (const part of parts) {
    if ('value' in part) form.append(part.name, part.value);
    else form.append(part.name, await storedBlob(part.uri), part.fileName);
  }
  if (onProgress) return sendTelling(url, form, { ...call, onProgress });
  return fetch(url, { method: 'POST', ...call, body: form, credentials: 'include' });
}
