import { files } from '../storage/files';
import { noteSessionMark } from '../zembNative/sessionMark';
import { exchange } from './exchange';
import type { FormCall, FormPart, HttpAnswer, HttpCall, HttpFileAnswer } from './httpTypes';

/**
 * Every call goes through the older request object. The phone's `fetch` hands over an answer that broke off as if it
 * were whole, and would hold a whole video in memory where this streams it from the disk.
 */
async function ask(url: string, call: HttpCall, body?: string | FormData): Promise<HttpFileAnswer> {
  const answer = await exchange(url, call, body);
  if (!call.withoutCookies) noteSessionMark(answer.headers.get('set-cookie'));
  return answer;
}

export const send = (url: string, call: HttpCall): Promise<HttpFileAnswer> => ask(url, call, call.body);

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
  return ask(url, { ...call, method: 'POST' }, form);
}
