// What is done to a conversation rather than sent into it.
import { sameAccount } from '@/core/account';
import { failureMessage } from '@/core/failure';
import { postingStatus } from '@/core/posting/postingStatus';
import { endShareWith } from '../live/ending';
import { letGoOf } from '../state/deleteConversation';
import type { ThreadAction } from '../state/records';
import { sendThreadAction } from '../state/sendThreadAction';
import { takeBack } from '../state/takenBack';
import { type ChatMessage, isPending, pendingKey } from './chatMessage';
import type { ThreadStore } from './threadStore';

/**
 * Answers whether it was done. The chat's notice tells why not, where "Try again" does it `again`, and the top of the screen
 * tells whoever has left the chat.
 */
async function attempt(
  chat: ThreadStore,
  work: () => Promise<unknown>,
  again: () => unknown,
  fallback?: string,
) {
  chat.setError('');
  const isSeen = chat.sameFocus();
  const isSameAccount = sameAccount();
  try {
    await work();
    return true;
  } catch (failure) {
    const message = failureMessage(failure, fallback);
    chat.setError(message, again);
    if (!isSeen() && isSameAccount()) postingStatus.tellUndone(message);
    return false;
  }
}

const act = (chat: ThreadStore, body: ThreadAction) => () => sendThreadAction(chat.path, body);

const UNDONE = 'Could not save this change.';

export async function actOnThread(
  chat: ThreadStore,
  body: ThreadAction,
  again: () => unknown,
): Promise<boolean> {
  const done = await attempt(chat, act(chat, body), again, UNDONE);
  if (done) await chat.load();
  return done;
}

export async function unsend(chat: ThreadStore, message: ChatMessage): Promise<void> {
  if (isPending(message)) return takeBack(chat.userId, chat.id, pendingKey(message));
  const work = act(chat, { action: 'unsend', messageId: message.id });
  if (!(await attempt(chat, work, () => unsend(chat, message), UNDONE))) return;
  // A load takes a while on a slow line, and refreshes the newest page only: the message may lie before it.
  chat.replace(message.id, { ...message, isUnsent: true, body: '', opened: undefined });
  void endShareWith(chat.userId, { target: message.id });
  await chat.load();
}

const pinnedIn = (chat: ThreadStore) => chat.store.get().thread?.pinnedMessage ?? null;

/** Pins a message, or takes the pin off the one that has it. */
export const togglePin = (chat: ThreadStore, message: ChatMessage): Promise<void> =>
  changePin(chat, pinnedIn(chat)?.id === message.id ? null : message);

/** It shows at once. */
async function changePin(chat: ThreadStore, pinned: ChatMessage | null): Promise<void> {
  const previous = pinnedIn(chat);
  chat.setPinned(pinned);
  const pin = act(chat, { action: 'pin_message', messageId: pinned?.id ?? null });
  const done = await attempt(chat, pin, () => changePin(chat, pinned), 'Could not change the pin.');
  chat.setPinned(done ? pinned : previous);
  if (done) await chat.reload();
}

/** Takes the chat out of the list until its next message. */
export async function hideThread(chat: ThreadStore, again: () => unknown): Promise<boolean> {
  const done = await attempt(chat, act(chat, { action: 'hide' }), again);
  if (done) await letGoOf(chat.userId, chat.path);
  return done;
}
