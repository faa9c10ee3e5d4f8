import { createQueue } from '@/platform/queue';
import { hold } from '@/platform/storage/holds';
import { stopIfAborted } from '../abort';
import { accountScope } from '../account';
import { connectivityError, failureMessage, isGone, isRefusal } from '../failure';
import { serverNow } from '../time/serverNow';
import { wait } from '../time/wait';
import { arrivalOf, deliver, type Parcel } from './deliver';
import { createEntries, type OnItsWay, stateOf } from './entries';
import type { Outgoing } from './record';
import { createShelf, type Kept, type Seal } from './shelf';

export type { OnItsWay } from './entries';
export type { Outgoing } from './record';

export type Outcome<Answer> =
  | { state: 'sent'; answer: Answer }
  | { state: 'waiting' | 'refused'; message: string; failure: unknown }
  /** Somebody else has it in hand, or it was taken back. */
  | { state: 'dropped' };

export interface OutgoingOptions<Draft, Answer> extends Partial<Seal> {
  /** Another way to the server than the record's own path and body. */
  send?(record: Kept<Draft> & Parcel, signal: AbortSignal): Promise<Answer>;
  /** The words for a failure that has none. */
  otherwise?(record: Kept<Draft>): string;
  /** Goes out without its writer. Nobody could mend what the server refuses, so that is forgotten. */
  unattended?: boolean;
}

export interface SendOptions<Draft = unknown> {
  /** False where the writer still has before them what they sent: if it fails, it does not wait at its place as well. */
  waits?: boolean;
  /** For what is still being made, such as a photo that becomes smaller: it has its turn already, and goes out as this. */
  whole?: Promise<Outgoing<Draft>>;
}

/** A phone that changes its network breaks calls off until it has the other one. A dead line lasts longer. */
const LINE_CHANGES = 5000;
const PAUSE = 1000;

/** What a record has said of itself until it is sent. */
const UNSENT = { state: undefined, failure: undefined, isUnkept: undefined, isUnfinished: undefined };

let newest = 0;

/** The server's time, never the same twice: records of one millisecond keep their order too. */
function inOrder(): number {
  newest = Math.max(serverNow(), newest + 1);
  return newest;
}

/** Whether a record says what it said before. Its files count as other ones as soon as they are picked anew. */
const isUnchanged = (one: Outgoing, other: Outgoing) =>
  JSON.stringify([one.body, one.file?.uri]) === JSON.stringify([other.body, other.file?.uri]);

/**
 * What people send of one kind, such as comments: each is kept on the device before the first try, until the server
 * has it or its writer drops it. What could not be sent waits for its writer, who finds it by its place; those of one
 * place go out one after another.
 */
export function createOutgoing<Draft = unknown, Answer = unknown>(
  name: string,
  { send, seal, open, otherwise, unattended = false }: OutgoingOptions<Draft, Answer> = {},
) {
  const shelf = createShelf<Draft>(name, seal && open ? { seal, open } : undefined);
  const queues = new Map<string, ReturnType<typeof createQueue>>();
  /** The sends of this tab. */
  const sending = new Map<string, AbortController>();
  /** When the last one got through. */
  let arrivedAt = 0;
  /**
   * Holds on what waits for its turn, and on what its writer still works on, until that is sent or this tab ends: no
   * `retryAll` may send it.
   */
  const reserved = new Map<string, ReturnType<typeof hold>>();

  const lockOf = (key: string) => `zemb-outgoing-${name}-${key}`;

  /** The server may have it although this device never heard so. */
  async function isOver({ key, failure, isCorrected, isUnfinished }: Kept<Draft>): Promise<boolean> {
    if (failure?.isFinal) return unattended;
    // What goes out by itself is sent again, for its sender takes in the answer. Under its key it counts once.
    if (unattended || seal || isCorrected || isUnfinished) return false;
    return (await arrivalOf(key)).hasArrived;
  }

  const entries = createEntries(shelf, { isSending: (key) => sending.has(key), lockOf, isOver });

  /** Whether the next one from its place waits for it. */
  const isFollowed = ({ place, createdAt }: Kept<Draft>) =>
    entries
      .get()
      .some((each) => each.place === place && each.state === 'sending' && each.createdAt > createdAt);

  function forget(userId: string, key: string): void {
    shelf.remove(userId, key);
    entries.put(key);
  }

  /** While the line changes, those that wait for this one stay behind it. */
  async function deliverInOrder(record: Kept<Draft> & Parcel, signal: AbortSignal, begun: number) {
    for (;;) {
      try {
        const answer = await (send ? send(record, signal) : deliver<Answer>(record, { signal }));
        arrivedAt = Date.now();
        return answer;
      } catch (failure) {
        const isChanging =
          connectivityError(failure) && Date.now() - Math.max(begun, arrivedAt) < LINE_CHANGES;
        if (!isChanging || !isFollowed(record)) throw failure;
        await wait(PAUSE);
        stopIfAborted(signal);
      }
    }
  }

  async function attempt(
    userId: string,
    { isUnkept, ...record }: Omit<OnItsWay<Draft>, 'state'>,
    signal: AbortSignal,
    { waits = true, begun }: SendOptions<Draft> & { begun: number },
  ): Promise<Outcome<Answer>> {
    const { key } = record;
    const release = (await reserved.get(key)) ?? (await hold(lockOf(key)));
    reserved.delete(key);
    if (!release) return { state: 'dropped' };
    try {
      const parcel = { ...record, attempt: String(record.tried) };
      const answer = await deliverInOrder(parcel, signal, begun);
      forget(userId, key);
      return { state: 'sent', answer };
    } catch (error) {
      // Taken back, or its account is gone: then it lies on the disk as it was.
      if (signal.aborted) return { state: 'dropped' };
      const message = failureMessage(error, otherwise?.(record));
      const failure = { message, isFinal: isRefusal(error) };
      const left = { ...record, failure };
      // Its writer finds no way back to a place that is gone.
      const isForgotten = !waits || isGone(error) || (unattended && failure.isFinal);
      // The other tabs look whether it is still held when its file changes.
      release();
      if (isForgotten) shelf.remove(userId, key);
      else if (shelf.has(userId, key)) await shelf.write(userId, left).catch(() => {});
      const state = stateOf(left);
      if (!signal.aborted) entries.put(key, isForgotten ? undefined : { ...left, isUnkept, state });
      // Whoever hears of it may know that it has arrived all the same, and drops it.
      return signal.aborted ? { state: 'dropped' } : { state, message, failure: error };
    } finally {
      release();
    }
  }

  async function start(
    userId: string,
    left: Kept<Draft>,
    options: SendOptions<Draft> = {},
  ): Promise<Outcome<Answer>> {
    const scope = accountScope(userId);
    if (!scope || sending.has(left.key)) return { state: 'dropped' };
    // The clock may have been set back since the last try.
    const record = { ...left, ...UNSENT, tried: Math.max(inOrder(), (left.tried ?? 0) + 1) };
    entries.follow(userId);
    const begun = Date.now();
    const controller = new AbortController();
    const stop = () => controller.abort();
    scope.signal.addEventListener('abort', stop);
    sending.set(record.key, controller);
    takeHold(userId, record.key);
    entries.put(record.key, { ...record, state: 'sending' });
    async function written(): Promise<Omit<OnItsWay<Draft>, 'state'>> {
      const whole = options.whole ? { ...record, ...(await options.whole) } : record;
      // A full disk is no reason not to send.
      const kept = controller.signal.aborted
        ? whole
        : await shelf.keep(userId, whole).catch(() => ({ ...whole, isUnkept: true as const }));
      // Taken back meanwhile, it must not lie there until its turn comes: the app may end before.
      if (controller.signal.aborted && !scope?.signal.aborted && !sending.has(record.key))
        forget(userId, record.key);
      return kept;
    }
    const writing = written();
    const inTurn = queues.get(record.place) ?? createQueue();
    queues.set(record.place, inTurn);
    try {
      return await inTurn<Outcome<Answer>>(async () => {
        const kept = await writing;
        if (!controller.signal.aborted)
          return attempt(userId, kept, controller.signal, { ...options, begun });
        await release(record.key);
        return { state: 'dropped' };
      });
    } finally {
      scope.signal.removeEventListener('abort', stop);
      if (sending.get(record.key) === controller) sending.delete(record.key);
    }
  }

  /** Until it is released, or sent, no other tab sends it or says that it waits for its writer. */
  function takeHold(userId: string, key: string): void {
    if (reserved.has(key)) return;
    reserved.set(
      key,
      hold(lockOf(key)).catch(() => undefined),
    );
    accountScope(userId)?.signal.addEventListener('abort', releaseAll);
  }

  /** Under a key that is there already it keeps its place in the order, but for half a message that is now whole. */
  function dated(record: Outgoing<Draft>): Kept<Draft> {
    const before = entries.get().find(({ key }) => key === record.key);
    const isCorrected =
      before && (before.isCorrected || (!before.isUnfinished && !isUnchanged(before, record)));
    return {
      createdAt: before && (record.isUnfinished || !before.isUnfinished) ? before.createdAt : inOrder(),
      tried: before?.tried,
      ...(isCorrected && !unattended && { isCorrected }),
      ...record,
    };
  }

  const isFrom = (place?: string) => (each: Kept) => place === undefined || each.place === place;

  /** The records that have not arrived from one place or from all, oldest first, as far as they are known at this moment. */
  const held = (place?: string): readonly OnItsWay<Draft>[] => entries.get().filter(isFrom(place));

  /** The same, read from the device. */
  async function at(userId: string, place?: string): Promise<readonly OnItsWay<Draft>[]> {
    if (!accountScope(userId)) return [];
    entries.follow(userId);
    await entries.read(userId);
    return held(place);
  }

  async function release(key: string): Promise<void> {
    const held = reserved.get(key);
    reserved.delete(key);
    (await held)?.();
  }

  const releaseAll = () => [...reserved.keys()].forEach(release);

  return {
    /** Keeps something and sends it. What is sent again under its key takes the place of what was there. Never rejects. */
    send: (userId: string, record: Outgoing<Draft>, options?: SendOptions<Draft>) =>
      start(userId, dated(record), options),
    /** Only keeps it: it goes out with the next `retryAll`, unless it is sent or dropped before. */
    keep: (userId: string, record: Outgoing<Draft>) => shelf.keep(userId, dated(record)),
    /** Keeps what is not finished: it waits for nobody else until its account, this tab or the app has ended. */
    async reserve(userId: string, record: Outgoing<Draft>): Promise<Kept<Draft>> {
      takeHold(userId, record.key);
      return shelf.keep(userId, dated(record));
    },
    /** A reserved record waits from now on for whoever comes to its place. */
    release,
    retry: (userId: string, key: string): Promise<Outcome<Answer>> => {
      const found = held().find((each) => each.key === key);
      return found ? start(userId, found) : Promise.resolve({ state: 'dropped' });
    },
    /** Tries again whatever may go through by now. For what goes out without its writer. */
    async retryAll(userId: string): Promise<void> {
      for (const record of await at(userId)) if (record.state === 'waiting') await start(userId, record);
    },
    /** Its writer does not want it any more, or has sent it under another key. */
    drop(userId: string, key: string): void {
      sending.get(key)?.abort();
      sending.delete(key);
      forget(userId, key);
    },
    held,
    at,
    /** The same for a component. */
    use: (userId: string | null, place?: string): readonly OnItsWay<Draft>[] =>
      entries.use(userId).filter(isFrom(place)),
    subscribe: entries.subscribe,
    bytesOf: shelf.bytesOf,
    /** Prepares a chosen file of a kind that is kept encrypted, so that the record is written as soon as it is sent. */
    sealAhead: shelf.sealAhead,
  };
}

export type Kind<Draft, Answer> = ReturnType<typeof createOutgoing<Draft, Answer>>;
