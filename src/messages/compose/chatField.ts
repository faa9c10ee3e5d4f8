import type { Store } from '@/core/store';
import { type OutgoingMessage, outgoingMessages } from '../state/outgoingMessages';
import { bodyOf, type ChatMessage } from '../thread/chatMessage';
import type { ThreadStore } from '../thread/threadStore';

/** The text in the field, and the key of the message that it was before a send of it failed. */
interface Words {
  draft: string;
  returned?: string;
}

export interface FieldState extends Words {
  /** At most one of the two is set. */
  replying?: ChatMessage;
  editing?: ChatMessage;
  /** Counts how often a message was chosen for that: each time the field takes the cursor. */
  choices: number;
  /** The words that were being written when the edit began. */
  aside?: Words;
}

const EMPTY: Words = { draft: '', returned: undefined };
export const EMPTY_FIELD: FieldState = { ...EMPTY, choices: 0 };

/** The text field of one open chat: for a new text, an answer, or other words for a message that was sent. */
export function createChatField(
  chat: ThreadStore,
  userId: string,
  { get, patch: set }: Pick<Store<FieldState>, 'get' | 'patch'>,
) {
  /** Empties the field. After an edit, the words that were being written before are back. */
  function clear() {
    const { editing, aside = EMPTY } = get();
    set({ ...(editing ? aside : EMPTY), editing: undefined, aside: undefined, replying: undefined });
  }

  /** Nobody wants the words any more that came back, nor to hear why they did. */
  function giveUpReturned() {
    const { returned } = get();
    if (!returned) return;
    outgoingMessages.drop(userId, returned);
    chat.setError('');
  }

  function cancel() {
    if (!get().editing) return set({ replying: undefined });
    giveUpReturned();
    clear();
  }

  return {
    clear,
    cancel,

    type(draft: string) {
      if (draft === '') giveUpReturned();
      set(draft === '' ? EMPTY : { draft });
    },

    edit(editing: ChatMessage) {
      const { draft, returned, aside, editing: before, choices } = get();
      const kept = before ? aside : { draft, returned };
      set({
        ...EMPTY,
        draft: bodyOf(editing),
        editing,
        replying: undefined,
        aside: kept,
        choices: choices + 1,
      });
    },

    reply(replying: ChatMessage) {
      cancel();
      set({ replying, choices: get().choices + 1 });
    },

    /** A text that did not get out stands here again, unless something else is being written. */
    takeBack({ key, draft: { body, edits, replyTo }, failure }: OutgoingMessage) {
      const held = get();
      const editing = edits ? chat.find(edits) : undefined;
      if (held.draft !== '' || held.editing || (edits && !editing)) return;
      const replying = held.replying ?? (replyTo ? chat.find(replyTo) : undefined);
      set({ draft: body, returned: key, editing, replying: editing ? undefined : replying });
      if (failure) chat.setError(failure.message);
    },
  };
}

export type ChatField = ReturnType<typeof createChatField>;
