import type { Store } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import { endingAll } from '@/platform/event';
import {
  messagesOnTheirWay,
  newKey,
  type OutgoingMessage,
  outgoingMessages,
} from '../state/outgoingMessages';
import type { ChatMessage } from '../thread/chatMessage';
import type { ThreadStore } from '../thread/threadStore';
import type { AttachedPhoto, AttachedPhotos } from './attachedPhotos';
import type { ChatField, FieldState } from './chatField';
import { nextStep, type Step } from './nextStep';

export interface Moving {
  /** The keys of messages that are just getting another key, and may go back into the field under it. */
  moving: readonly string[];
}

interface Host {
  chat: ThreadStore;
  userId: string;
  store: Pick<Store<FieldState & Moving & { photos: readonly AttachedPhoto[] }>, 'get' | 'patch'>;
  field: ChatField;
  photos: AttachedPhotos;
}

/** Sees to the messages of a chat that did not get out, as `nextStep` says. */
export function createUnsentMessages({ chat, userId, store, field, photos }: Host) {
  const offered = new Set<string>();
  const renamed = new Set<string>();

  function forget({ key, draft }: OutgoingMessage, editing?: ChatMessage) {
    const held = store.get();
    if (held.returned === key) {
      chat.setError('');
      if (held.draft === draft.body) field.clear();
      else store.patch({ returned: undefined, ...(editing && { editing, replying: undefined }) });
    }
    if (held.aside?.returned === key && held.aside.draft === draft.body) store.patch({ aside: undefined });
    photos.forget(key);
    outgoingMessages.drop(userId, key);
  }

  async function rename(
    { state: _, failure: __, key: taken, draft, ...record }: OutgoingMessage,
    editing?: ChatMessage,
  ) {
    renamed.add(taken);
    const key = newKey();
    if (offered.has(taken)) offered.add(key);
    store.patch({ moving: [...store.get().moving, taken, key] });
    try {
      await outgoingMessages.keep(userId, { ...record, key, draft: { ...draft, edits: editing?.id } });
      const held = await outgoingMessages.at(userId, chat.id);
      if (!held.some((each) => each.key === key)) return;
      if (store.get().returned === taken)
        store.patch({ returned: key, editing, ...(editing && { replying: undefined }) });
      outgoingMessages.drop(userId, taken);
    } finally {
      store.patch({ moving: store.get().moving.filter((each) => each !== taken && each !== key) });
    }
  }

  function take(step: Step) {
    switch (step.do) {
      case 'emptyField':
        chat.setError('');
        return field.clear();
      case 'takeOutPhoto':
        return photos.forget(step.key);
      case 'forget':
        return forget(step.message, step.editing);
      case 'rename':
        return void rename(step.message, step.editing).catch(() => {});
      case 'giveBackWords':
        offered.add(step.message.key);
        return field.takeBack(step.message);
      case 'giveBackPhoto':
        offered.add(step.key);
        return void photos.giveBack(step.key, step.file);
      default:
        return step satisfies never;
    }
  }

  function stepNow(): Step | undefined {
    const onTheirWay = messagesOnTheirWay(chat.id);
    for (const { key, state } of onTheirWay) if (state === 'sending') offered.delete(key);
    return nextStep({
      chat: chat.store.get(),
      composer: store.get(),
      onTheirWay,
      offered,
      renamed,
      now: serverNow(),
    });
  }

  function settle() {
    for (let step = stepNow(); step; step = stepNow()) take(step);
  }

  return {
    /** Words that came back lie on the device as they were then, and may have changed since, like what they answer. */
    async keepGrown(): Promise<void> {
      const field = store.get();
      for (const { returned, draft: body } of [field, field.aside ?? field]) {
        const before = messagesOnTheirWay(chat.id).find(({ key }) => key === returned);
        if (!before || before.state === 'sending') continue;
        const replyTo = field.editing ? before.draft.replyTo : field.replying?.id;
        if (before.draft.body === body && before.draft.replyTo === replyTo) continue;
        await outgoingMessages.keep(userId, { ...before, draft: { ...before.draft, body, replyTo } });
        await outgoingMessages.at(userId, chat.id);
      }
    },

    /**
     * For as long as the chat is in front; the answer ends it. The same chat may lie below, opened from another place:
     * what is sent or thrown away here would come back there.
     */
    seeTo(): () => void {
      const stop = endingAll(outgoingMessages.subscribe(settle), chat.store.subscribe(settle));
      outgoingMessages.at(userId, chat.id).then(settle, () => {});
      return stop;
    },
  };
}
