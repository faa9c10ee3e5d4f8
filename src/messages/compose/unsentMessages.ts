import { serverNow } from '@/core/time/serverNow';
import { endingAll } from '@/platform/event';
import { messagesOnTheirWay, type OutgoingMessage, outgoingMessages } from '../state/outgoingMessages';
import type { ChatMessage } from '../thread/chatMessage';
import type { AttachedPhotos } from './attachedPhotos';
import type { ChatField } from './chatField';
import type { Desk } from './desk';
import { nextStep, type Step } from './nextStep';

/** Sees to the messages of a chat that did not get out, as `nextStep` says. */
export function createUnsentMessages(desk: Desk, field: ChatField, photos: AttachedPhotos) {
  const { userId, store } = desk;
  const offered = new Set<string>();

  function forget({ key, draft, failure }: OutgoingMessage, editing?: ChatMessage) {
    const held = store.get();
    if (held.returned === key) {
      if (held.draft === draft.body) field.clear();
      else store.patch({ returned: undefined, ...(editing && { editing, replying: undefined }) });
    }
    if (held.aside?.returned === key && held.aside.draft === draft.body) store.patch({ aside: undefined });
    photos.forget(key);
    outgoingMessages.drop(userId, key);
    const { error } = desk.chat.store.get();
    // What failed with it still says why.
    const isLeft = messagesOnTheirWay(desk.chat.id).some((each) => each.failure?.message === error);
    if (failure?.message === error && !isLeft) desk.chat.setError('');
  }

  function take(step: Step) {
    switch (step.do) {
      case 'emptyField':
        desk.chat.setError('');
        return field.clear();
      case 'takeOutPhoto':
        return photos.forget(step.key);
      case 'forget':
        return forget(step.message, step.editing);
      case 'turnField':
        return store.patch({ editing: step.editing, ...(step.editing && { replying: undefined }) });
      case 'giveBackWords':
        offered.add(step.message.key);
        return field.takeBack(step.message, step.editing);
      case 'giveBackPhoto':
        offered.add(step.key);
        return void photos.giveBack(step.key, step.file);
      default:
        return step satisfies never;
    }
  }

  function stepNow(): Step | undefined {
    const onTheirWay = messagesOnTheirWay(desk.chat.id);
    for (const { key, state } of onTheirWay) if (state === 'sending') offered.delete(key);
    return nextStep({
      chat: desk.chat.store.get(),
      composer: store.get(),
      onTheirWay,
      offered,
      now: serverNow(),
    });
  }

  let isSettling = false;

  /** Each step changes what is looked at here, and calls this again in its middle. */
  function settle() {
    if (isSettling) return;
    isSettling = true;
    try {
      for (let step = stepNow(); step; step = stepNow()) take(step);
    } finally {
      isSettling = false;
    }
  }

  /** For as long as a screen of the chat is in front; the answer ends it. */
  return function seeTo(): () => void {
    const stop = endingAll(
      outgoingMessages.subscribe(settle),
      desk.chat.store.subscribe(settle),
      // After the edit of another message, words are back that may have arrived meanwhile.
      store.subscribe(settle),
    );
    outgoingMessages.at(userId, desk.chat.id).then(settle, () => {});
    return stop;
  };
}
