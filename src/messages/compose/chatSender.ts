import {
  holdMessage,
  newKey,
  onDelivered,
  sendMessage,
  type Unaddressed,
  type Written,
} from '../state/outgoingMessages';
import { showDelivered } from '../thread/onItsWay';
import type { ThreadStore } from '../thread/threadStore';

type Sending = ReturnType<typeof sendMessage>;

export type ChatSender = ReturnType<typeof createChatSender>;

/** Sends the messages of one chat. Until they arrive they lie with `outgoingMessages`, which outlives the screen. */
export function createChatSender(chat: ThreadStore, userId: string) {
  let isOpen = false;

  function written(content: Unaddressed): Written {
    const { groupName, otherUser } = chat.store.get().thread ?? {};
    return { senderId: userId, to: groupName ?? otherUser?.name ?? '', ...content };
  }

  const post = (content: Unaddressed, key: string): Sending => sendMessage(chat.id, key, written(content));

  /** Shows what the server has got by now. */
  const refresh = () => void (isOpen && chat.reload());

  /** Follows a message to its end. Answers whether it has arrived. */
  async function follow(sending: Sending): Promise<boolean> {
    const outcome = await sending;
    if (outcome.state === 'sent') refresh();
    if (isOpen && 'message' in outcome) chat.setError(outcome.message);
    return outcome.state === 'sent';
  }

  return {
    post,
    follow,
    refresh,
    send: (content: Unaddressed, key = newKey()) => follow(post(content, key)),
    /** Keeps what is not ready to be posted. */
    hold: (content: Unaddressed, key: string) => holdMessage(chat.id, key, written(content)),

    /** For as long as the screen lives; the answer ends it. */
    open(): () => void {
      isOpen = true;
      const stop = onDelivered((sent) => {
        if (sent.place === chat.id) showDelivered(chat, sent);
      });
      return () => {
        isOpen = false;
        stop();
      };
    },
  };
}
