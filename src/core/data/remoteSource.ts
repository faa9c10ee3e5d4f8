import { accountGeneration } from '@/core/account';
import { request, requestErrorDetail } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { failureKind, failureMessage, isGone } from '@/core/failure';
import { createRecent } from '@/core/recent';
import { createStore } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import { createCalls } from '@/core/wanted';
import { createEvent, endingAll } from '@/platform/event';
import { readCache, saveCache } from './offlineCache';
import { beginRead } from './readOrder';

export interface RemoteState<T> {
  /** The shown answer; null before the first one. */
  data: T | null;
  /** Why the last `reload` failed. */
  error: string | null;
  errorDetail: string | null;
  loading: boolean;
  /** When the shown answer was taken in, or last asked for anew: its ages are told by this time. 0 before. */
  fetchedAt: number;
}

/** Where an answer is kept for use without a connection. */
export interface OfflineCopy {
  userId: string;
  name: string;
}

const KEPT_ANSWERS = 60;
const answers = createRecent<unknown>(KEPT_ANSWERS);

/** Remembers an answer as the newest one; the oldest makes room. */
export const keepAnswer = answers.set;

/** Has the kept copy of an answer at hand where there is no newer one: on a line that hangs that takes its time. */
export async function recallAnswer(path: string, { userId, name }: OfflineCopy): Promise<void> {
  const key = keyOf(path);
  const copy = await readCache(userId, name);
  if (copy !== null && answers.get(key) === undefined) keepAnswer(key, copy);
}

/** For what somebody has just changed elsewhere, and must not be offered as it was. */
export const forgetAnswer = (path: string) => answers.delete(keyOf(path));

/** A screen that was left has changed something only now. It may be open again, and show what it read before that. */
const changedLate = createEvent<[key: string]>();

const keyOf = (path: string) => `${accountGeneration()}:${path}`;

/** `read` is the answer's place in the order of all reads. */
export type Transform<T> = (answer: never, read: number) => T | Promise<T>;

/** What one open screen shows of one server path. */
export function createRemoteSource<T>(path: string, transform?: Transform<T>, offline?: OfflineCopy) {
  const known = answers.get(keyOf(path)) as T | undefined;
  const store = createStore<RemoteState<T>>({
    data: known ?? null,
    error: null,
    errorDetail: null,
    loading: known === undefined,
    fetchedAt: known === undefined ? 0 : serverNow(),
  });
  const set = store.patch;
  const calls = createCalls();
  /** Nothing has been read since the connection was lost, or since a reading failed. */
  let behind = false;
  let isLeft = false;

  async function load(quiet: boolean): Promise<void> {
    const newest = calls.begin();
    const key = keyOf(path);
    const read = beginRead();
    behind = false;
    if (isLeft) changedLate.tell(key);
    if (!quiet) set({ loading: true, error: null, errorDetail: null });
    try {
      const answer = await request<never>(path);
      const data = transform ? await transform(answer, read) : answer;
      if (key !== keyOf(path)) return;
      if (offline) void saveCache(offline.userId, offline.name, data);
      if (!newest()) return;
      keepAnswer(key, data);
      set({ data, error: null, errorDetail: null, loading: false, fetchedAt: serverNow() });
    } catch (thrown) {
      behind = true;
      if (isGone(thrown)) {
        // Deleted, or taken from this reader: it must not live on in the app's memory.
        answers.delete(key);
        if (newest()) set({ data: null });
      }
      // A quiet call may have overtaken the first one, and then there is nothing to be quiet for.
      if (!quiet || store.get().data === null) return showFailure(thrown, newest);
      // The shown answer stays, but grows old, and a reload that this call overtook must not seem to run for ever.
      if (newest()) set({ loading: false, fetchedAt: serverNow() });
    }
  }

  /** Without a connection the kept copy serves; else it is said why there is nothing new. */
  async function showFailure(thrown: unknown, newest: () => boolean): Promise<void> {
    const copy =
      offline && failureKind(thrown) === 'noConnection'
        ? await readCache<T>(offline.userId, offline.name)
        : null;
    if (!newest()) return;
    if (copy !== null) return set({ data: copy, loading: false, fetchedAt: serverNow() });
    const failure = thrown instanceof Error ? thrown : new Error('Please try again.');
    set({ error: failureMessage(failure), errorDetail: requestErrorDetail(failure), loading: false });
  }

  const reload = () => load(false);
  const refresh = () => load(true);
  return {
    store,
    reload,
    refresh,
    /** Loads for a screen that opens; gives the function that ends its calls. */
    open(): () => void {
      isLeft = false;
      void (store.get().fetchedAt ? refresh() : reload());
      // Without a connection others have gone on, and what was changed here may have arrived unheard.
      const stopListening = endingAll(
        onConnection(() => {
          if (isOffline()) behind = true;
          else if (behind) void (store.get().error ? reload() : refresh());
        }),
        changedLate.on((key) => key === keyOf(path) && void refresh()),
      );
      return () => {
        isLeft = true;
        stopListening();
        calls.drop();
      };
    },
  };
}
