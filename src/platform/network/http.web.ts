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

/** Posts a form whose files are read from their addresses, in the order given. */
export async function sendForm(url: string, parts: FormPart[], call: FormCall): Promise<HttpAnswer> {
  const form = new FormData();
  for (const part of parts) {
    if ('value' in part) form.append(part.name, part.value);
    else form.append(part.name, await storedBlob(part.uri), part.fileName);
  }
  return fetch(url, { method: 'POST', ...call, body: form, credentials: 'include' });
}
