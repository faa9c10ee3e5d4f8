import { useState } from 'react';
import { accountGeneration } from './account';
import { failureMessage } from './failure';
import { createStore } from './store';
import { type Calls, createCalls, useCalls } from './wanted';

/** "dropped" is neither success nor failure: another action was running, and this one never began. */
export type Outcome = 'done' | 'failed' | 'dropped';

export interface RunOptions {
  /** Said when the failure has no words of its own. */
  fallback?: string;
  /** Takes the failure in place of `error`: for a dialog, or for words of the caller's choice. */
  onError?(message: string, failure: unknown): void;
}

/** Gets the question "is anybody still there?", to ask after a wait and before navigating. */
type Work = (wanted: () => boolean) => unknown;

interface ActionState {
  busy: boolean;
  /** Why the last action failed; it stays until the next one begins. */
  error: string | null;
}

/** One action at a time, for a store outside React. Screens take `useAction`. */
export function createAction(calls: Calls = createCalls()) {
  const store = createStore<ActionState>({ busy: false, error: null });
  const setError = (error: string | null) => store.patch({ error });

  /** Never rejects. The busy mark is set before it returns, so a second tap in the same frame is dropped. */
  async function run(work: Work, { fallback, onError }: RunOptions = {}): Promise<Outcome> {
    if (store.get().busy) return 'dropped';
    const generation = accountGeneration();
    store.set({ busy: true, error: null });
    try {
      await work(calls.begin());
      return 'done';
    } catch (failure) {
      if (generation === accountGeneration()) {
        const message = failureMessage(failure, fallback);
        if (onError) onError(message, failure);
        else setError(message);
      }
      return 'failed';
    } finally {
      store.patch({ busy: false });
    }
  }

  return { store, run, setError };
}

export type ActionRunner = ActionState & Pick<ReturnType<typeof createAction>, 'run' | 'setError'>;

/** One action at a time, with its busy mark and error. `run` and `setError` never change. */
export function useAction(): ActionRunner {
  const calls = useCalls();
  const [{ store, run, setError }] = useState(() => createAction(calls));
  return { ...store.use(), run, setError };
}
