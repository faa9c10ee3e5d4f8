// For tests, which mock the engine: a conversation on a pretended server whose "ciphertext" is the message in JSON.
import { vi } from 'vitest';
import { fakeServer } from '@/core/fakes';
import type { OpenedMessage } from '../state/content';
import { MessageCrypto } from '../state/messageCrypto';
import { type ChatThread, ENCRYPTED, type ThreadMessage } from '../state/records';
import { createThread } from './threadStore';

/**
 * Small, so that a few messages already make several pages: seven come as m4 to m6, then m1 to m3,
 * then m0 alone, with `hasMoreMessages` false.
 */
const PAGE = 3;

export function fakeChat() {
  const messages: ThreadMessage[] = [];
  // Spread into each answer, so a test can change the conversation by changing this object.
  const thread: Partial<ChatThread['thread']> = { viewerId: 'me', canSend: true, pinnedMessage: null };
  const server = fakeServer({
    'GET /api/mobile/messages/t': ({ path }) => {
      const beforeId = path.split('beforeId=')[1];
      const before = beforeId
        ? messages.slice(
            0,
            messages.findIndex(({ id }) => id === beforeId),
          )
        : messages;
      return {
        body: { thread: { ...thread, messages: before.slice(-PAGE), hasMoreMessages: before.length > PAGE } },
      };
    },
  });
  // `vi.mocked` only changes the type, so the test must have mocked the module itself.
  vi.mocked(MessageCrypto.decrypt).mockImplementation(async (_thread, body) => body);

  /** Puts a message on the server, and answers its id. */
  function arrive(
    body: string,
    senderId = 'other',
    more?: Partial<OpenedMessage>,
    id = `m${messages.length}`,
  ): string {
    // `more` can change the kind or body, but not the sender or id, which come after it. The times
    // are a second apart, from zero, in order of arrival.
    messages.push({
      id,
      senderId,
      senderName: senderId,
      kind: 'text',
      body: JSON.stringify({ kind: 'text', body, ...more, senderId, messageId: id }),
      createdAt: new Date(messages.length * 1000).toISOString(),
      encryption: ENCRYPTED,
    });
    return id;
  }

  const chat = createThread('t', 'me');
  // Bodies 'a' and 'b' give 'ab', with '?' for a message that is not opened.
  const shown = () =>
    chat.store
      .get()
      .messages.map(({ opened }) => opened?.body ?? '?')
      .join('');
  return { server, thread, messages, chat, arrive, shown };
}
