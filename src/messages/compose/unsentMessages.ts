import type { Store } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import {
  messagesOnTheirWay,
  newKey,
  type OutgoingMessage,
  outgoingMessages,
} from '../state/outgoingMessages';
import { bodyOf, canBeEdited } from '../thread/chatMessage';
import { fateOf } from '../thread/onItsWay';
import type { ThreadStore } from '../thread/threadStore';
import type { AttachedPhoto, AttachedPhotos } from './attachedPhotos';
import type { ChatField, FieldState } from './chatField';

interface Host {
  chat: ThreadStore;
  userId: string;
  store: Pick<Store<FieldState & { photos: readonly AttachedPhoto[] }>, 'get' | 'patch'>;
  field: ChatField;
  photos: AttachedPhotos;
}

/**
 * The messages of a chat that did not get out, now or before the app was closed. They go back to where they were
 * written, and what has arrived all the same is forgotten.
 */
export function createUnsentMessages({ chat, userId, store, field, photos }: Host) {
  /** Those that have had their chance to go back. */
  const offered = new Set<string>();
  const renamed = new Set<string>();

  /**
   * Words whose place was taken become an edit of what stands there or, when it is too late for that or the message was
   * unsent, one of their own.
   */
  async function rename({ state: _, failure: __, key: taken, draft, ...record }: OutgoingMessage) {
    if (renamed.has(taken)) return;
    renamed.add(taken);
    const key = newKey();
    if (offered.has(taken)) offered.add(key);
    const there = chat.find(draft.edits ?? taken);
    const editing = there && canBeEdited(there, serverNow()) ? there : undefined;
    await outgoingMessages.keep(userId, { ...record, key, draft: { ...draft, edits: editing?.id } });
    const held = await outgoingMessages.at(userId, chat.id);
    if (!held.some((each) => each.key === key)) return;
    if (store.get().returned === taken)
      store.patch({ returned: key, editing, ...(editing && { replying: undefined }) });
    outgoingMessages.drop(userId, taken);
  }

  /** Words that came back stand in the fields of all tabs, until one of them has sent them. */
  function forgetSentElsewhere() {
    const { returned, editing, draft, photos: attached } = store.get();
    const isSent = (key: string) =>
      chat.find(key) !== undefined && !messagesOnTheirWay(chat.id).some((held) => held.key === key);
    if (returned && !editing && isSent(returned) && bodyOf(chat.find(returned)!) === draft) field.clear();
    for (const { key } of attached) if (key && isSent(key)) photos.forget(key);
  }

  function forgetArrived({ key, draft }: OutgoingMessage) {
    const held = store.get();
    if (held.returned === key) {
      chat.setError('');
      if (held.draft === draft.body) field.clear();
      else store.patch({ returned: undefined });
    }
    photos.forget(key);
    outgoingMessages.drop(userId, key);
  }

  function takeBack(message: OutgoingMessage) {
    const { key, draft } = message;
    offered.add(key);
    if (draft.kind === 'photo' && draft.file) void photos.giveBack(key, draft.file);
    else if (draft.kind === 'text' && !draft.forwards) field.takeBack(message);
  }

  return {
    /** To be called whenever the chat or what is on its way has changed. */
    settle() {
      const { loading, messages, thread } = chat.store.get();
      if (loading) return;
      forgetSentElsewhere();
      for (const message of messagesOnTheirWay(chat.id)) {
        const { state, key } = message;
        const fate = fateOf(messages, message);
        if (state === 'sending') offered.delete(key);
        else if (fate === 'taken') rename(message).catch(() => {});
        else if (fate === 'arrived') forgetArrived(message);
        else if (thread?.canSend && !offered.has(key)) takeBack(message);
      }
    },
  };
}
