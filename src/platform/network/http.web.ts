import { storedBlob } from '../storage/files.web';
import type { FormPart, HttpAnswer, HttpCall, HttpFileAnswer } from './httpTypes';

export async function send(url: string, call: HttpCall): Promise<HttpFileAnswer> {
  return fetch(url, { ...call, credentials: call.withoutCookies ? 'omit' : 'include' });
}

/** Posts a form whose files are read from their addresses, in the order given. */
export async function sendForm(
  url: string,
  parts: FormPart[],
  call: Pick<HttpCall, 'headers' | 'signal'>,
): Promise<HttpAnswer> {
  const form = new FormData();
  for (const part of parts) {
    if ('value' in part) form.append(part.name, part.value);
    else form.append(part.name, await storedBlob(part.uri), part.fileName);
  }
  return fetch(url, { method: 'POST', ...call, body: form, credentials: 'include' });
}
