import { request } from '@/core/api';
import { dropCache } from '@/core/data/offlineCache';

/** Under which the list of conversations is kept for want of a connection. */
export const KEPT_LIST = 'conversations';

/** Takes the reader's own copy away, on the server and on this device. `path` is the conversation's. */
export async function hideConversation(userId: string | null, path: string): Promise<void> {
  await request(path, { method: 'DELETE' });
  // The kept list names it too, with its last message.
  if (userId) for (const kept of [path, `${path}/keys`, KEPT_LIST]) dropCache(userId, kept);
}
