import { request } from '@/core/api';
import { dropCache } from '@/core/data/offlineCache';
import { hasStatus } from '@/core/failure';
import { createEvent } from '@/platform/event';
import { threadPath } from '../engine/protocol';
import { endShareWith } from '../live/ending';
import { outgoingMessages } from './outgoingMessages';

/** The name under which the list of conversations is kept for want of a connection. */
export const KEPT_LIST = 'conversations';

const deleted = createEvent<[threadId: string]>();

/** An open chat of it lets go of what is being written. */
export const onDeleted = deleted.on;

/** Deletes what this device keeps of one conversation. */
export function dropKeptChat(userId: string, path: string): void {
  for (const kept of [path, `${path}/keys`]) dropCache(userId, kept);
}

/**
 * Takes the reader's own copy away, on the server and on this device, with what could not be sent there. `path` is the
 * conversation's.
 */
export async function deleteConversation(userId: string | null, path: string): Promise<void> {
  await request(path, { method: 'DELETE' }).catch((failure) => {
    // The other one's account may have taken it along.
    if (!hasStatus(failure, 404)) throw failure;
  });
  if (!userId) return;
  const thread = path.slice(threadPath('').length);
  deleted.tell(thread);
  void endShareWith(userId, { thread });
  dropKeptChat(userId, path);
  // It names the conversation too, with its last message.
  dropCache(userId, KEPT_LIST);
  const left = await outgoingMessages.at(userId, thread).catch(() => []);
  for (const { key, state, isUnfinished } of left)
    if (state !== 'sending' || isUnfinished) outgoingMessages.drop(userId, key);
}
