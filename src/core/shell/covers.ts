import { useLayoutEffect } from 'react';
import { changeScene } from '@/platform/touch/secondTap';
import { useLatest } from '../latest';
import { createStore, until } from '../store';
import { wait } from '../time/wait';

interface Covering {
  close(): void;
  holdsWork(): boolean;
}

/** How long a sheet rises, or a dialog fades in. */
const COMING_MS = 250;

/** The latest last. */
const open = createStore<readonly Covering[]>([]);

/** Counts the calling component among what lies over the app. With `holdsWork` it would lose something by closing. */
export function useCoversApp(onClose: () => void, holdsWork = false): void {
  const close = useLatest(onClose);
  const holds = useLatest(() => holdsWork);
  useLayoutEffect(() => {
    const own = { close, holdsWork: holds };
    open.set([...open.get(), own]);
    const coming = setTimeout(changeScene, COMING_MS);
    return () => {
      clearTimeout(coming);
      open.set(open.get().filter((each) => each !== own));
      changeScene();
    };
  }, [close, holds]);
}

/** Whether a sheet, a dialog or a question lies over the app. */
export const useAppCovered = (): boolean => open.use().length > 0;

/** Ends once nothing lies over the app: at once, or when the last of it has closed. */
export async function uncovered(): Promise<void> {
  while (open.get().length > 0) {
    await until(open, ({ length }) => length === 0);
    // Where one gives way to another, nothing is open for a moment.
    await wait(0);
  }
}

/** For what opens a screen from outside the app: closes all that would lie over it, and ends once nothing does. */
export async function leaveCovers(): Promise<void> {
  for (const cover of [...open.get()].reverse()) if (!cover.holdsWork()) cover.close();
  await uncovered();
}
