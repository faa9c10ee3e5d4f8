import { useEffect, useState } from 'react';
import { useSession } from '../session';
import { createStore } from '../store';
import { sendingKey } from './key';
import type { Kind, Outgoing } from './outgoing';

export interface WritingRules<Draft> {
  empty: Draft;
  isEmpty(draft: Draft): boolean;
  /** What is left once `sent` has arrived: what was added meanwhile, or `now` itself if nothing of `sent` stands there. */
  rest(now: Draft, sent: Draft): Draft;
}

/** The words that were typed on after `sent` had gone out. */
export const wordsAfter = (now: string, sent: string): string =>
  now.startsWith(sent) ? now.slice(sent.length).trimStart() : now;

/**
 * What somebody writes at one place, such as under a post. It stays there until the server has it, and what failed
 * after its writer had left comes back into the empty field.
 */
export function createWriting<Draft, Answer>(
  kind: Kind<Draft, Answer>,
  userId: string,
  place: string,
  { empty, isEmpty, rest }: WritingRules<Draft>,
) {
  const store = createStore(empty);
  let key = sendingKey();
  let isSending = false;
  /** What failed under the key, and stands in the field of every tab. */
  let failed: Draft | undefined;

  /** Once another tab has sent what failed, only the same words still mean it. */
  function keepApart(draft: Draft): void {
    const isHeld = kind.held(place).some((each) => each.key === key);
    if (failed !== undefined && !isHeld && !isEmpty(rest(draft, failed))) key = sendingKey();
    failed = undefined;
  }

  async function takeBack(): Promise<void> {
    const found = await kind.at(userId, place);
    const left = found.filter(({ state, draft }) => state !== 'sending' && draft).at(-1);
    if (!left?.draft || isSending || !isEmpty(store.get())) return;
    key = left.key;
    failed = left.draft;
    store.set(left.draft);
  }

  return {
    store,
    takeBack,
    change(draft: Draft): void {
      const held = store.get();
      store.set(draft);
      if (isSending || isEmpty(held) || !isEmpty(draft)) return;
      // Whoever empties the field does not want to send it any more.
      kind.drop(userId, key);
      key = sendingKey();
      failed = undefined;
    },
    /** Throws the failure; the draft then stands as it was. */
    async send(record: Pick<Outgoing, 'path' | 'body' | 'file'>): Promise<Answer | undefined> {
      const sent = store.get();
      keepApart(sent);
      isSending = true;
      const outcome = await kind.send(userId, { ...record, key, place, draft: sent });
      isSending = false;
      if (outcome.state === 'dropped') return;
      const now = store.get();
      const left = rest(now, sent);
      if (outcome.state === 'sent') {
        key = sendingKey();
        store.set(left);
        void takeBack();
        return outcome.answer;
      }
      // Whatever else stands there by now is a thing of its own; this one waits until there is room.
      if (left === now) key = sendingKey();
      else failed = sent;
      throw outcome.failure;
    },
  };
}

const WORDS: WritingRules<string> = { empty: '', isEmpty: (text) => text.trim() === '', rest: wordsAfter };

/** A text field whose words go out from here. Give its component the place as its key. */
export function useWriting<Answer>(kind: Kind<string, Answer>, place: string) {
  const { userId } = useSession();
  const [writing] = useState(() => createWriting(kind, userId ?? '', place, WORDS));
  useEffect(() => void writing.takeBack(), [writing]);
  return { text: writing.store.use(), write: writing.change, send: writing.send };
}
