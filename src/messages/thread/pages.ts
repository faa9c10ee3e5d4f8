// How a page of the server joins the messages that a chat holds.
import type { ChatMessage } from './chatMessage';

const compare = (one: string, other: string) => Number(one > other) - Number(one < other);

export const inOrder = (messages: readonly ChatMessage[]): ChatMessage[] =>
  [...messages].sort((one, other) => compare(one.createdAt, other.createdAt) || compare(one.id, other.id));

/** The messages held that are not on a newer page, each under the name that its sender has there. */
export function besides(held: readonly ChatMessage[], page: readonly ChatMessage[]): ChatMessage[] {
  const ids = new Set(page.map(({ id }) => id));
  const names = new Map(page.map(({ senderId, senderName }) => [senderId, senderName]));
  return held
    .filter(({ id }) => !ids.has(id))
    .map((message) => {
      const senderName = names.get(message.senderId) ?? message.senderName;
      return senderName === message.senderName ? message : { ...message, senderName };
    });
}

/** The messages held, those that were changed in their newer state. Whoever is no member any more took theirs along. */
export function updated<Message extends { id: string; senderId: string }>(
  held: readonly Message[],
  { messages, memberIds }: { messages: readonly Message[]; memberIds: readonly string[] },
): Message[] {
  const newer = new Map(messages.map((message) => [message.id, message]));
  return held
    .filter(({ senderId }) => memberIds.includes(senderId))
    .map((message) => newer.get(message.id) ?? message);
}
