import { useEffect, useState } from 'react';
import { endingAll } from '@/platform/event';
import { createQueue } from '@/platform/queue';
import { onPageEnd } from '@/platform/system/appState';
import { isOffline, onConnection } from '../connection';
import { useLatest } from '../latest';
import { useSession } from '../session';
import { createStore } from '../store';
import { arrivalOf } from './deliver';
import { sendingKey } from './key';
import type { Kind, Outgoing } from './outgoing';

/** Whoever empties a field holds the delete key a little too long, and would delete what came into it at once. */
const KEY_HELD = 1000;

export interface WritingRules<Draft> {
  empty: Draft;
  isEmpty(draft: Draft): boolean;
  /** Whether something else of the field would be in the way of words that come back into it. */
  isTaken?(draft: Draft, returning: Draft): boolean;
  /** The words stay in the field when they go out, to be corrected and sent once more. */
  staysOnceSent?: boolean;
  /**
   * The part of a half-written draft that its writer would miss, if any. It is kept on the device as it is typed, and
   * outlives the screen and the page.
   */
  unfinished(draft: Draft): Pick<Outgoing<Draft>, 'draft' | 'file'> | undefined;
}

/**
 * What somebody writes at one place, such as under a post. It leaves its field as it goes out, so that whatever is typed
 * there from then on is another thing, and comes back into the empty field if that fails.
 */
export function createWriting<Draft, Answer>(
  kind: Kind<Draft, Answer>,
  userId: string,
  place: string,
  {
    empty,
    isEmpty,
    isTaken = (draft) => !isEmpty(draft),
    staysOnceSent = false,
    unfinished,
  }: WritingRules<Draft>,
) {
  const store = createStore(empty);
  let key = sendingKey();
  /** The keys of what is being sent from here. */
  const goingOut = new Set<string>();
  let isSeen = false;
  /** The draft that failed under the key, and stands in the field of every tab. */
  let failed: Draft | undefined;
  /** The draft that lies on the device as it stands here. */
  let noted = empty;
  const inTurn = createQueue();
  let tellArrival: (() => void) | undefined;
  /** Runs while nothing may come back into the field that was just emptied. */
  let emptied: ReturnType<typeof setTimeout> | undefined;

  function renew(): void {
    key = sendingKey();
    failed = undefined;
  }

  /** Once what failed has arrived, or another tab has thrown it away, whatever else stands here is a thing of its own. */
  function leaveToOtherTab(): void {
    if (failed === undefined || kind.held(place).some((each) => each.key === key)) return;
    const isDone = store.get() === failed;
    renew();
    if (!isDone) return;
    store.set(empty);
    tellArrival?.();
  }

  function settle(): void {
    if (goingOut.size > 0) return;
    leaveToOtherTab();
    const waiting = kind.held(place).filter(({ state, draft }) => state !== 'sending' && draft);
    // What was being written has the field before what has failed, of which the oldest comes first.
    const left = waiting.findLast(({ isUnfinished }) => isUnfinished) ?? waiting[0];
    if (!left?.draft || emptied || isTaken(store.get(), left.draft)) return;
    key = left.key;
    failed = left.draft;
    noted = left.draft;
    store.set(left.draft);
    void leaveArrived().catch(() => {});
  }

  async function noteNewest(): Promise<void> {
    const draft = store.get();
    // A draft that is being sent lies there already.
    if (goingOut.has(key) || draft === noted) return;
    noted = draft;
    const own = key;
    const left = unfinished(draft);
    if (!left) return kind.drop(userId, own);
    const record = { key: own, place, path: '', body: {}, isUnfinished: true, ...left } as const;
    const kept = await kind.reserve(userId, record);
    // Emptied meanwhile.
    if (own !== key && !goingOut.has(own)) kind.drop(userId, own);
    // From now on its file goes by the copy, so that there is but one.
    else if (kept.draft && kept.file?.uri !== left.file?.uri && store.get() === draft) {
      noted = kept.draft;
      store.set(kept.draft);
    }
  }
  const letGo = () => kind.release(key);
  /** What is noted after its writer has left waits for them at once, and not only from the next start on. */
  const note = () => void inTurn(() => noteNewest().finally(() => isSeen || letGo())).catch(() => {});

  const isCorrected = () => failed !== undefined && store.get() !== failed;

  /** Only the answer to what failed may be lost: then the next words must not take its place. */
  async function leaveArrived(): Promise<void> {
    const own = key;
    const isPlain = () =>
      kind.held(place).some((each) => each.key === own && !each.isCorrected && !each.isUnfinished);
    if (staysOnceSent || !isPlain() || !(await arrivalOf(own)).hasArrived) return;
    // Meanwhile other words may have failed under the same key.
    if (own === key && !isCorrected() && isPlain()) kind.drop(userId, own);
  }

  return {
    store,
    /** Whether something is on its way from this place, also what an earlier visit has sent. */
    useIsSending: () =>
      kind.use(userId, place).some(({ state, isUnfinished }) => state === 'sending' && !isUnfinished),
    /**
     * For as long as the field is seen; the answer ends it. `onArrival` hears when the server has got what an earlier
     * visit or another tab was still sending, or what seemed to have failed: whatever was read before that is behind.
     */
    open(onArrival?: () => void): () => void {
      tellArrival = onArrival;
      const sentElsewhere = () =>
        kind
          .held(place)
          .filter((each) => each.state === 'sending' && each.key !== key && !goingOut.has(each.key));
      let awaited = sentElsewhere();
      isSeen = true;
      // Takes back what the last visit has left, unless it has arrived.
      const look = () => kind.at(userId, place).then(settle, () => {});
      void look();
      return endingAll(
        // What stays in its field, or is being corrected there, goes out once more under its key, and counts once.
        onConnection(() => {
          if (isOffline() || staysOnceSent || isCorrected()) return;
          if (failed === undefined) void look();
          else void leaveArrived().catch(() => {});
        }),
        kind.subscribe(() => {
          settle();
          const held = kind.held(place).map((each) => each.key);
          const hasArrived = awaited.some((each) => !held.includes(each.key));
          awaited = sentElsewhere();
          if (hasArrived) onArrival?.();
        }),
        // A page that is being closed waits for no turn: the last letters are written down in this moment, or never.
        onPageEnd(() => void noteNewest().catch(() => {})),
        () => {
          isSeen = false;
          void inTurn(letGo);
        },
      );
    },
    change(draft: Draft): void {
      const unwanted = !isEmpty(store.get()) && isEmpty(draft) ? key : undefined;
      if (unwanted) {
        renew();
        clearTimeout(emptied);
        emptied = setTimeout(() => {
          emptied = undefined;
          // Now there is room for what has failed meanwhile.
          if (isSeen) settle();
        }, KEY_HELD);
      }
      store.set(draft);
      note();
      // Whoever empties the field does not want to send it any more, unless it is on its way.
      if (unwanted && !goingOut.has(unwanted)) kind.drop(userId, unwanted);
    },
    /** Throws the failure; the draft then stands as it was, unless something else was begun meanwhile. */
    async send(record: Pick<Outgoing, 'path' | 'body' | 'file'>): Promise<Answer | undefined> {
      const sent = store.get();
      const own = key;
      goingOut.add(own);
      if (!staysOnceSent) {
        renew();
        noted = empty;
        store.set(empty);
      }
      // A note that is just being written must not come after.
      await inTurn(async () => {});
      const outcome = await kind.send(userId, { ...record, key: own, place, draft: sent });
      goingOut.delete(own);
      if (outcome.state === 'dropped') return;
      const isThere = own === key;
      if (outcome.state === 'sent') {
        if (isThere) {
          renew();
          // What has arrived needs no keeping, though its last letter may not have been noted yet.
          noted = sent;
          note();
        }
        settle();
        return outcome.answer;
      }
      const isKept = kind.held(place).some((each) => each.key === own);
      if (isThere && isKept) {
        failed = sent;
        note();
      } else if (isThere) renew();
      // It lies nowhere else.
      else if (!isKept && !isTaken(store.get(), sent)) store.set(sent);
      settle();
      throw outcome.failure;
    },
  };
}

export const WORDS: WritingRules<string> = {
  empty: '',
  isEmpty: (text) => text.trim() === '',
  unfinished: (text) => (text.trim() === '' ? undefined : { draft: text }),
};

/** A field whose content goes out from here. Give its component the place as its key. */
export function useWriting<Draft, Answer>(
  kind: Kind<Draft, Answer>,
  place: string,
  rules: WritingRules<Draft>,
  onArrival?: () => void,
) {
  const { userId } = useSession();
  const [writing] = useState(() => createWriting(kind, userId ?? '', place, rules));
  const hearArrival = useLatest(() => onArrival?.());
  useEffect(() => writing.open(hearArrival), [writing, hearArrival]);
  const isSending = writing.useIsSending();
  return { text: writing.store.use(), write: writing.change, send: writing.send, isSending };
}
