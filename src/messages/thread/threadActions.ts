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

/** Answers whether it was done; the chat's notice tells why not, and the top of the screen whoever has left the chat. */
async function attempt(chat: ThreadStore, work: () => Promise<unknown>, fallback?: string) {
  chat.setError('');
  const isSeen = chat.sameFocus();
  const isSameAccount = sameAccount();
  try {
    await work();
    return true;
  } catch (failure) {
    const message = failureMessage(failure, fallback);
    chat.setError(message);
    if (!isSeen() && isSameAccount()) postingStatus.tellUndone(message);
    return false;
  }
}

const act = (chat: ThreadStore, body: ThreadAction) => () => sendThreadAction(chat.path, body);

const UNDONE = 'Could not save this change.';

export async function actOnThread(chat: ThreadStore, body: ThreadAction): Promise<boolean> {
  const done = await attempt(chat, act(chat, body), UNDONE);
  if (done) await chat.load();
  return done;
}

export async function unsend(chat: ThreadStore, message: ChatMessage): Promise<void> {
  if (isPending(message)) return takeBack(chat.userId, chat.id, pendingKey(message));
  if (!(await attempt(chat, act(chat, { action: 'unsend', messageId: message.id }), UNDONE))) return;
  // A load takes a while on a slow line, and refreshes the newest page only: the message may lie before it.
  chat.replace(message.id, { ...message, isUnsent: true, body: '', opened: undefined });
  void endShareWith(chat.userId, { target: message.id });
  await chat.load();
}

/** Pins a message, or takes the pin off the one that has it. It shows at once. */
export async function togglePin(chat: ThreadStore, message: ChatMessage): Promise<void> {
  const previous = chat.store.get().thread?.pinnedMessage ?? null;
  const pinned = previous?.id === message.id ? null : message;
  chat.setPinned(pinned);
  const pin = act(chat, { action: 'pin_message', messageId: pinned?.id ?? null });
  const done = await attempt(chat, pin, 'Could not change the pin.');
  chat.setPinned(done ? pinned : previous);
  if (done) await chat.reload();
}

/** Takes the chat out of the list until its next message. */
export async function hideThread(chat: ThreadStore): Promise<boolean> {
  const done = await attempt(chat, act(chat, { action: 'hide' }));
  if (done) await letGoOf(chat.userId, chat.path);
  return done;
}
