// How a page of the server joins the messages that a chat holds.
import type { OpenedMessage } from '../state/content';
import { openMessage } from '../state/openMessage';
import { ENCRYPTED } from '../state/records';
import type { ChatMessage } from './chatMessage';

const compare = (one: string, other: string) => Number(one > other) - Number(one < other);

export const inOrder = (messages: readonly ChatMessage[]): ChatMessage[] =>
  [...messages].sort((one, other) => compare(one.createdAt, other.createdAt) || compare(one.id, other.id));

export function besides(held: readonly ChatMessage[], page: readonly ChatMessage[]): ChatMessage[] {
  const ids = new Set(page.map(({ id }) => id));
  return held.filter(({ id }) => !ids.has(id));
}

/** The messages held, those that were changed in their newer state. */
export function updated(
  held: readonly ChatMessage[],
  changed: readonly ChatMessage[],
): readonly ChatMessage[] {
  const newer = new Map(changed.map((message) => [message.id, message]));
  return newer.size === 0 ? held : held.map((message) => newer.get(message.id) ?? message);
}

const lacksFile = ({ kind, mediaUri }: OpenedMessage) => ['photo', 'voice'].includes(kind) && !mediaUri;

/** Opens each ciphertext once. What stays locked, or without its file, is tried again whenever it comes by. */
export function createOpener(threadId: string) {
  const cache = new Map<string, ChatMessage>();

  async function open(message: ChatMessage): Promise<ChatMessage> {
    if (message.encryption !== ENCRYPTED || message.isUnsent) return message;
    const cached = cache.get(message.id);
    if (cached?.body === message.body) return cached;
    try {
      const opened = await openMessage(threadId, message);
      const whole = { ...message, opened };
      if (!lacksFile(opened)) cache.set(message.id, whole);
      return whole;
    } catch {
      return { ...message, locked: true };
    }
  }

  return { open, forget: () => cache.clear() };
}
