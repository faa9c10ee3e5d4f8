import { sameAccount } from './account';
import { failureMessage } from './failure';
import { createStore } from './store';
import { type Calls, createCalls } from './wanted';

/** "dropped" is neither success nor failure: something else was running, and this one never began. */
export type Outcome = 'done' | 'failed' | 'dropped';

export interface FailureOptions {
  /** Said when the failure has no words of its own. */
  fallback?: string;
  /** Takes the failure in place of `error`: for a dialog, or for words of the caller's choice. */
  onError?(message: string, failure: unknown): void;
  /** For what nobody misses who has left, such as a reading, and for a caller that tells them itself. */
  quiet?: boolean;
}

export interface RunOptions extends FailureOptions {
  /**
   * Names what is done, to what: "add" and the id of a pack. Beside something else it waits its turn, and only the
   * same deed again is dropped. Without a name it is dropped whatever runs.
   */
  deed?: string;
  /** Names a setting: of the choices that wait only the last is carried out. */
  setting?: string;
}

interface Waiting {
  name: string;
  begin(isWanted: boolean): void;
}

/** Gets the question "is anybody still there?", to ask after a wait and before navigating. */
type Work = (wanted: () => boolean) => unknown;

export interface ActionState {
  busy: boolean;
  /** Why the last action failed; it stays until the next one begins. */
  error: string | null;
}

/**
 * One action at a time, for a store outside React. Screens take `useAction`. `tellIfLeft` hears of each failure that
 * matters also to somebody who has left its place.
 */
export function createAction(calls: Calls = createCalls(), tellIfLeft?: (message: string) => void) {
  const store = createStore<ActionState>({ busy: false, error: null });
  const waiting: Waiting[] = [];
  let running: string | undefined;
  let wanted = () => true;
  const setError = (error: string | null) => store.patch({ error });

  /** Says why something failed that took no turn, as if it had been run. */
  function fail(failure: unknown, { fallback, onError = setError, quiet }: FailureOptions = {}): void {
    const message = failureMessage(failure, fallback);
    onError(message, failure);
    if (!quiet) tellIfLeft?.(message);
  }

  /** Answers whether it may begin, once all that came before it has ended. */
  async function turn({ deed, setting }: RunOptions): Promise<boolean> {
    const name = setting ?? deed;
    if (name === undefined) return false;
    const earlier = waiting.findIndex((one) => one.name === name);
    if (setting === undefined && (running === name || earlier >= 0)) return false;
    if (earlier >= 0) waiting.splice(earlier, 1)[0].begin(false);
    return new Promise((begin) => waiting.push({ name, begin }));
  }

  /** Never rejects. The busy mark is set before it returns, so a second tap in the same frame is dropped. */
  async function run(work: Work, options: RunOptions = {}): Promise<Outcome> {
    const isSameAccount = sameAccount();
    if (store.get().busy) {
      if (!(await turn(options))) return 'dropped';
    } else {
      store.set({ busy: true, error: null });
      wanted = calls.begin();
    }
    running = options.setting ?? options.deed;
    try {
      if (!isSameAccount()) return 'dropped';
      await work(wanted);
      return 'done';
    } catch (failure) {
      if (isSameAccount()) fail(failure, options);
      return 'failed';
    } finally {
      const next = waiting.shift();
      if (next) next.begin(true);
      else store.patch({ busy: false });
    }
  }

  return { store, run, setError, fail };
}
