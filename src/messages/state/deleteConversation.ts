import { request } from '@/core/api';
import { dropCache } from '@/core/data/offlineCache';
import { hasStatus } from '@/core/failure';
import { createEvent } from '@/platform/event';
import { threadPath } from '../engine/protocol';
import { endShareWith } from '../live/ending';
import { outgoingMessages } from './outgoingMessages';

/** The name under which the list of conversations is kept for want of a connection. */
export const KEPT_LIST = 'conversations';

const left = createEvent<[threadId: string]>();

/** An open chat of it lets go of what is being written. */
export const onLetGo = left.on;

/** Deletes what this device keeps of one conversation. */
export function dropKeptChat(userId: string, path: string): void {
  for (const kept of [path, `${path}/keys`]) dropCache(userId, kept);
}

/**
 * Lets go of what this device keeps of a conversation that has left the list, with what could not be sent there: its
 * words would stand above the list, with the name. `path` is the conversation's.
 */
export async function letGoOf(userId: string, path: string): Promise<void> {
  const thread = path.slice(threadPath('').length);
  left.tell(thread);
  void endShareWith(userId, { thread });
  dropKeptChat(userId, path);
  // It names the conversation too, with its last message.
  dropCache(userId, KEPT_LIST);
  const unsent = await outgoingMessages.at(userId, thread).catch(() => []);
  for (const { key, state, isUnfinished } of unsent)
    if (state !== 'sending' || isUnfinished) outgoingMessages.drop(userId, key);
}

/** Takes the reader's own copy away, on the server and on this device. */
export async function deleteConversation(userId: string | null, path: string): Promise<void> {
  await request(path, { method: 'DELETE' }).catch((failure) => {
    // The other one's account may have taken it along.
    if (!hasStatus(failure, 404)) throw failure;
  });
  if (userId) await letGoOf(userId, path);
}
