import {
  holdMessage,
  newKey,
  type Sending,
  sendMessage,
  type Unaddressed,
  type Written,
} from '../state/outgoingMessages';
import type { Desk } from './desk';

export type ChatSender = ReturnType<typeof createChatSender>;

/** Sends the messages of one chat. Until they arrive they lie with `outgoingMessages`. */
export function createChatSender(desk: Desk) {
  function written(content: Unaddressed): Written {
    const { groupName, otherUser } = desk.chat.store.get().thread ?? {};
    return { senderId: desk.userId, to: groupName ?? otherUser?.name ?? '', ...content };
  }

  const post = (content: Unaddressed, key: string, whole?: Promise<Unaddressed>): Sending =>
    sendMessage(desk.chat.id, key, written(content), { whole: whole?.then(written) });

  /** Shows what the server has got by now. */
  const refresh = () => void (desk.screens > 0 && desk.chat.reload());

  /** Follows a message to its end. Answers whether it has arrived. */
  async function follow(sending: Sending): Promise<boolean> {
    desk.chat.setError('');
    const outcome = await sending;
    // Only its answer may have been lost.
    if (outcome.state !== 'dropped') refresh();
    if ('message' in outcome) desk.chat.setError(outcome.message);
    return outcome.state === 'sent';
  }

  return {
    post,
    follow,
    refresh,
    send: (content: Unaddressed, key = newKey()) => follow(post(content, key)),
    /** Keeps what is not ready to be posted. With `isUnfinished` its writer has not tapped "Send" either. */
    hold: (content: Unaddressed, key: string, isUnfinished?: true) =>
      holdMessage(desk.chat.id, key, written(content), isUnfinished),
  };
}
