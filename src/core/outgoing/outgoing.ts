import { useEffect } from 'react';
import { createQueue } from '@/platform/queue';
import { freed, hold, isHeld } from '@/platform/storage/holds';
import { onFolderChangedElsewhere } from '@/platform/storage/otherTabs';
import { accountGeneration, accountScope } from '../account';
import { failureMessage, isRefusal } from '../failure';
import { createStore, type Store } from '../store';
import { serverNow } from '../time/serverNow';
import { arrivalOf, deliver } from './deliver';
import type { Outgoing } from './record';
import { createShelf, type Failure, type Kept, type Seal } from './shelf';

export type { Outgoing } from './record';

/**
 * `waiting` for its writer to try again, `sending` in this tab or another one, or `refused`: as it stands, the server
 * will not take it.
 */
export interface OnItsWay<Draft = unknown> extends Kept<Draft> {
  state: 'waiting' | 'sending' | 'refused';
}

export type Outcome<Answer> =
  | { state: 'sent'; answer: Answer }
  | { state: 'waiting' | 'refused'; message: string; failure: unknown }
  /** Somebody else has it in hand, or it was taken back. */
  | { state: 'dropped' };

export interface OutgoingOptions<Draft, Answer> extends Partial<Seal> {
  /** Another way to the server than the record's own path and body. */
  send?(record: Kept<Draft>, signal: AbortSignal): Promise<Answer>;
  /** What a failure without words says. */
  otherwise?(record: Kept<Draft>): string;
  /** It goes out without its writer. Nobody could mend what the server refuses, so that is forgotten. */
  unattended?: boolean;
}

let newest = 0;

/** The server's time, never the same twice: records of one millisecond keep their order too. */
function inOrder(): number {
  newest = Math.max(serverNow(), newest + 1);
  return newest;
}

/** Whether a record says what it said before. Its files count as other ones as soon as they are picked anew. */
const isUnchanged = (one: Outgoing, other: Outgoing) =>
  JSON.stringify([one.body, one.file?.uri]) === JSON.stringify([other.body, other.file?.uri]);

const byAge = (one: Kept, other: Kept) => one.createdAt - other.createdAt;

const stateOf = ({ failure }: Kept) => (failure?.isFinal ? 'refused' : 'waiting');

function useFollowed<Value>(store: Store<Value>, follow: (userId: string) => void, userId: string | null) {
  useEffect(() => {
    if (userId && accountScope(userId)) follow(userId);
  }, [userId, follow]);
  return store.use();
}

/**
 * What people send of one kind, such as comments: each is kept on the device before the first try, until the server
 * has it or its writer drops it. What could not be sent waits for its writer, who finds it by its place; those of one
 * place go out one after another.
 */
export function createOutgoing<Draft = unknown, Answer = unknown>(
  name: string,
  { send, seal, open, otherwise, unattended = false }: OutgoingOptions<Draft, Answer> = {},
) {
  type Entry = OnItsWay<Draft>;
  const shelf = createShelf<Draft>(name, seal && open ? { seal, open } : undefined);
  const store = createStore<readonly Entry[]>([]);
  const queues = new Map<string, ReturnType<typeof createQueue>>();
  /** The sends of this tab. */
  const sending = new Map<string, AbortController>();
  /** What the device had no room for. It lives as long as this tab. */
  const unkept = new Set<string>();
  /** Holds on what its writer still works on, until it is sent or this tab ends: no `retryAll` may send it. */
  const reserved = new Map<string, ReturnType<typeof hold>>();
  let owner: { userId: string; generation: number; stopListening(): void } | undefined;
  let changes = 0;

  const lockOf = (key: string) => `zemb-outgoing-${name}-${key}`;

  function change(key: string, entry?: Entry): void {
    changes += 1;
    const held = store.get();
    const all = held.flatMap((each) => (each.key === key ? (entry ?? []) : each));
    if (entry && !held.some((each) => each.key === key)) all.push(entry);
    store.set(all.sort(byAge));
  }

  const isHopeless = ({ isFinal }: Failure) => unattended && isFinal;

  /** As it lies on the device; nothing when the server has it, although the app was closed before it heard so. */
  async function entryOf(userId: string, record: Kept<Draft>): Promise<Entry[]> {
    const { key, failure } = record;
    if (sending.has(key)) return [{ ...record, state: 'sending' }];
    if (await isHeld(lockOf(key))) {
      // Another tab sends it. Should that one be closed meanwhile, nothing else would tell.
      freed(lockOf(key)).then(
        () => read(userId),
        () => {},
      );
      return [{ ...record, state: 'sending' }];
    }
    const mayHaveArrived = !failure && !seal && !record.isCorrected;
    const isOver = failure ? isHopeless(failure) : mayHaveArrived && (await arrivalOf(key)).hasArrived;
    if (isOver) {
      shelf.remove(userId, key);
      return [];
    }
    return [{ ...record, state: stateOf(record) }];
  }

  async function read(userId: string): Promise<void> {
    const before = changes;
    const found = await shelf.read(userId);
    const entries = (await Promise.all(found.map((record) => entryOf(userId, record)))).flat();
    if (owner?.userId !== userId) return;
    if (before !== changes) return read(userId);
    const isHere = ({ key }: Entry) => unkept.has(key);
    // A send that has just begun may not have reached the disk.
    const hasBegun = ({ key }: Entry) => sending.has(key) && !found.some((each) => each.key === key);
    const here = store.get().filter((entry) => isHere(entry) || hasBegun(entry));
    store.set([...entries.filter((entry) => !isHere(entry)), ...here].sort(byAge));
  }

  /** Follows the account, whose records other tabs may change. */
  function follow(userId: string): void {
    if (owner?.userId === userId && owner.generation === accountGeneration()) return;
    owner?.stopListening();
    unkept.clear();
    const reread = () => void read(userId).catch(() => {});
    owner = {
      userId,
      generation: accountGeneration(),
      stopListening: onFolderChangedElsewhere(shelf.folderOf(userId), reread),
    };
    store.set([]);
    reread();
  }

  function forget(userId: string, key: string): void {
    unkept.delete(key);
    shelf.remove(userId, key);
    change(key);
  }

  async function attempt(userId: string, record: Kept<Draft>, signal: AbortSignal): Promise<Outcome<Answer>> {
    const { key } = record;
    const release = (await reserved.get(key)) ?? (await hold(lockOf(key)));
    reserved.delete(key);
    if (!release) return { state: 'dropped' };
    try {
      const answer = await (send ? send(record, signal) : deliver<Answer>(record, { signal }));
      forget(userId, key);
      return { state: 'sent', answer };
    } catch (error) {
      // Taken back, or its account is gone: then it lies on the disk as it was.
      if (signal.aborted) return { state: 'dropped' };
      const message = failureMessage(error, otherwise?.(record));
      const failure = { message, isFinal: isRefusal(error) };
      const left = { ...record, failure };
      // The other tabs look whether it is still held when its file changes.
      release();
      if (isHopeless(failure)) shelf.remove(userId, key);
      else if (shelf.has(userId, key)) await shelf.write(userId, left).catch(() => {});
      if (signal.aborted) return { state: 'dropped' };
      const state = stateOf(left);
      change(key, isHopeless(failure) ? undefined : { ...left, state });
      return { state, message, failure: error };
    } finally {
      release();
    }
  }

  async function start(userId: string, record: Kept<Draft>): Promise<Outcome<Answer>> {
    const scope = accountScope(userId);
    if (!scope || sending.has(record.key)) return { state: 'dropped' };
    follow(userId);
    const { failure: _, ...fresh } = record;
    const controller = new AbortController();
    const stop = () => controller.abort();
    scope.signal.addEventListener('abort', stop);
    sending.set(record.key, controller);
    change(record.key, { ...fresh, state: 'sending' });
    const keeping = shelf.keep(userId, fresh).then(
      (kept) => {
        unkept.delete(record.key);
        return kept;
      },
      () => {
        // A full disk is no reason not to send.
        unkept.add(record.key);
        return fresh;
      },
    );
    const inTurn = queues.get(record.place) ?? createQueue();
    queues.set(record.place, inTurn);
    try {
      return await inTurn<Outcome<Answer>>(async () => {
        const kept = await keeping;
        if (!controller.signal.aborted) return attempt(userId, kept, controller.signal);
        // Taken back while it was being written.
        if (!scope.signal.aborted) shelf.remove(userId, record.key);
        return { state: 'dropped' };
      });
    } finally {
      scope.signal.removeEventListener('abort', stop);
      if (sending.get(record.key) === controller) sending.delete(record.key);
    }
  }

  /** Under a key that is there already it keeps its place in the order. */
  function dated(record: Outgoing<Draft>): Kept<Draft> {
    const before = store.get().find(({ key }) => key === record.key);
    const isCorrected = before && (before.isCorrected || !isUnchanged(before, record));
    return {
      createdAt: before?.createdAt ?? inOrder(),
      ...(isCorrected && !unattended && { isCorrected }),
      ...record,
    };
  }

  return {
    /** Keeps something and sends it. What is sent again under its key takes the place of what was there. Never rejects. */
    send: (userId: string, record: Outgoing<Draft>) => start(userId, dated(record)),
    /** Only keeps it: it goes out with the next `retryAll`, unless it is sent or dropped before. */
    keep: (userId: string, record: Outgoing<Draft>) => shelf.keep(userId, dated(record)),
    /** Keeps what is not finished: it goes out by itself only once this tab or the app has ended. */
    async reserve(userId: string, record: Outgoing<Draft>): Promise<void> {
      const { key } = record;
      if (!reserved.has(key))
        reserved.set(
          key,
          hold(lockOf(key)).catch(() => undefined),
        );
      await shelf.keep(userId, dated(record));
    },
    retry: (userId: string, key: string): Promise<Outcome<Answer>> => {
      const held = store.get().find((each) => each.key === key);
      if (!held) return Promise.resolve({ state: 'dropped' });
      const { state: _, ...record } = held;
      return start(userId, record);
    },
    /** Tries again whatever may go through by now. For what goes out without its writer. */
    async retryAll(userId: string): Promise<void> {
      if (!accountScope(userId)) return;
      follow(userId);
      await read(userId);
      for (const { state, ...record } of store.get()) if (state === 'waiting') await start(userId, record);
    },
    /** Its writer does not want it any more, or has sent it under another key. */
    drop(userId: string, key: string): void {
      sending.get(key)?.abort();
      sending.delete(key);
      forget(userId, key);
    },
    /** What is on its way from one place or from all, oldest first. */
    use: (userId: string | null, place?: string): readonly Entry[] =>
      useFollowed(store, follow, userId).filter(
        // The last account's are still here until this one is followed.
        (each) => owner?.userId === userId && (place === undefined || each.place === place),
      ),
    /** The same for a store outside React, as far as it is known at this moment. */
    held: (place: string): readonly Entry[] => store.get().filter((each) => each.place === place),
    subscribe: store.subscribe,
    async at(userId: string, place: string): Promise<readonly Entry[]> {
      if (!accountScope(userId)) return [];
      follow(userId);
      await read(userId);
      return store.get().filter((each) => each.place === place);
    },
    bytesOf: shelf.bytesOf,
  };
}

export type Kind<Draft, Answer> = ReturnType<typeof createOutgoing<Draft, Answer>>;
