/*
 * The whole answer is gathered as a blob before `put` keeps it under `uri`.
 */
import { put } from '../storage/files.web';
import { send } from './http';

export async function saveAnswer(url: string, headers: Record<string, string>, uri: string): Promise<number> {
  const answer = await send(url, { headers });
  await put(uri, await answer.blob());
  return answer.status;
}
