import { request } from '@/core/api';
import { dropCache } from '@/core/data/offlineCache';

/** Takes the reader's own copy away, on the server and on this device. `path` is the conversation's. */
export async function hideConversation(userId: string | null, path: string): Promise<void> {
  await request(path, { method: 'DELETE' });
  if (userId) dropCache(userId, path);
}
