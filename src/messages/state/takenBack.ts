import { request } from '@/core/api';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { threadPath } from '../engine/protocol';
import { outgoingMessages } from './outgoingMessages';
import type { ThreadAction } from './records';

/** The messages of which the server does not know yet that they are taken back. Without a connection it is told later. */
export const takenBack = createOutgoing('taken-back', {
  unattended: true,
  send: ({ key, path }, signal) =>
    request(path, {
      method: 'POST',
      body: { action: 'unsend', messageId: key } satisfies ThreadAction,
      again: true,
      keepalive: true,
      signal,
    }),
});

/** The messages of a conversation without those. */
export function useStanding<Message extends { id: string }>(
  messages: readonly Message[],
  userId: string | null,
  threadId: string,
): readonly Message[] {
  const taken = takenBack.use(userId, threadId);
  return taken.length === 0 ? messages : messages.filter(({ id }) => !taken.some(({ key }) => key === id));
}

/** A message that its writer does not want any more arrives no more. If it has come through unheard, it is unsent. */
export function takeBack(userId: string, threadId: string, key: string): void {
  const held = outgoingMessages.held(threadId).find((each) => each.key === key);
  outgoingMessages.drop(userId, key);
  // An edit goes by a key of its own.
  if (!held || held.isUnfinished || held.draft?.edits) return;
  void takenBack.send(userId, { key, place: threadId, path: threadPath(threadId), body: {} });
}
