import { inReadersLanguage } from '@/design/readersLanguage';
import { BLOCKED } from '../engine/protocol';
import { type OutgoingMessage, outgoingMessages } from '../state/outgoingMessages';
import { takeBack } from '../state/takenBack';
import { bodyOf, type ChatMessage } from '../thread/chatMessage';
import type { Desk } from './desk';

/** The text in the field, and the key under which it lies on the device: that of the message to be, or that failed. */
export interface Words {
  draft: string;
  returned?: string;
  /** A message that has come back into the field, for as long as its writer only adds to it. */
  back?: string;
  /** The message that they answer. An edit has none. */
  replying?: ChatMessage;
}

export interface FieldState extends Words {
  editing?: ChatMessage;
  /** Counts how often a message was chosen for that: each time the field takes the cursor. */
  choices: number;
  /** The words that were being written when the edit began. */
  aside?: Words;
}

const NO_WORDS: Words = { draft: '', returned: undefined, back: undefined };
const EMPTY: Words = { ...NO_WORDS, replying: undefined };
export const EMPTY_FIELD: FieldState = { ...EMPTY, choices: 0 };

const ENDS_IN_WORD = /[\p{L}\p{N}]$/u;
const BEGINS_WITH_WORD = /^[\p{L}\p{N}]/u;

/** Whoever types on may not have seen that their last message is back in the field: the next one is another word. */
function typedOn(back: string, draft: string): string {
  const added = draft.slice(back.length);
  return ENDS_IN_WORD.test(back) && BEGINS_WITH_WORD.test(added) ? `${back} ${added}` : draft;
}

/**
 * Its writer does not want any more what lies on the device, nor to hear why it failed. Of a message that stands in the
 * chat, only the other words go.
 */
export function giveUp({ userId, chat }: Desk, key: string): void {
  if (chat.find(key)) outgoingMessages.drop(userId, key);
  else takeBack(userId, chat.id, key);
  chat.setError('');
}

/** Says why a message is back where it was written. A block that had refused it is lifted, or one could not write there. */
export function explainReturn({ chat }: Desk, { failure }: OutgoingMessage): void {
  if (failure && failure.message !== inReadersLanguage(BLOCKED)) chat.setError(failure.message);
}

/** The text field of a chat: for a new text, an answer, or other words for a message that was sent. */
export function createChatField(desk: Desk) {
  const { get, patch: set } = desk.store;

  /** Empties the field. After an edit, the words that were being written before are back. */
  function clear() {
    const { editing, aside } = get();
    set({ ...EMPTY, ...(editing && aside), editing: undefined, aside: undefined });
  }

  function giveUpReturned() {
    const { returned } = get();
    if (returned) giveUp(desk, returned);
  }

  function cancel() {
    if (!get().editing) return set({ replying: undefined });
    giveUpReturned();
    clear();
  }

  return {
    clear,
    cancel,

    /** Whether the field holds other words for a message, which would be lost with a turn to another one. */
    isRewriting(): boolean {
      const { editing, draft } = get();
      return !!editing && !['', bodyOf(desk.chat.current(editing))].includes(draft.trim());
    },

    type(draft: string) {
      if (draft === '') giveUpReturned();
      const { draft: before, back } = get();
      const isAdded = back !== undefined && draft.length >= before.length && draft.startsWith(back);
      set(draft === '' ? NO_WORDS : isAdded ? { draft: typedOn(back, draft) } : { draft, back: undefined });
    },

    edit(editing: ChatMessage) {
      const { draft, returned, back, replying, aside, editing: before, choices } = get();
      const kept = before ? aside : { draft, returned, back, replying };
      set({ ...EMPTY, draft: bodyOf(editing), editing, aside: kept, choices: choices + 1 });
    },

    reply(replying: ChatMessage) {
      cancel();
      set({ replying, choices: get().choices + 1 });
    },

    /** A text that did not get out stands here again, unless something else is being written. */
    takeBack(message: OutgoingMessage, editing?: ChatMessage) {
      const { key, isUnfinished, draft: sent } = message;
      const { draft, returned, ...held } = get();
      // An earlier start of the app has left half an edit, and the words that it had set aside.
      const aside =
        isUnfinished && editing && returned ? { draft, returned, replying: held.replying } : undefined;
      if (held.editing || (draft !== '' && !aside)) return;
      const replying = held.replying ?? (sent.replyTo ? desk.chat.find(sent.replyTo) : undefined);
      set({
        draft: sent.body,
        returned: key,
        back: isUnfinished ? undefined : sent.body,
        editing,
        replying: editing ? undefined : replying,
        aside,
      });
      explainReturn(desk, message);
    },
  };
}

export type ChatField = ReturnType<typeof createChatField>;
