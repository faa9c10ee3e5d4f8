// How a page of the server joins the messages that a chat holds.
import type { ChatMessage } from './chatMessage';

const compare = (one: string, other: string) => Number(one > other) - Number(one < other);

export const inOrder = (messages: readonly ChatMessage[]): ChatMessage[] =>
  [...messages].sort((one, other) => compare(one.createdAt, other.createdAt) || compare(one.id, other.id));

export function besides(held: readonly ChatMessage[], page: readonly ChatMessage[]): ChatMessage[] {
  const ids = new Set(page.map(({ id }) => id));
  return held.filter(({ id }) => !ids.has(id));
}

/** The messages held, those that were changed in their newer state. */
export function updated<Message extends { id: string }>(
  held: readonly Message[],
  changed: readonly Message[],
): Message[] {
  const newer = new Map(changed.map((message) => [message.id, message]));
  return held.map((message) => newer.get(message.id) ?? message);
}
