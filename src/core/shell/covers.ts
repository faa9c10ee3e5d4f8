import { useLayoutEffect } from 'react';
import { changeScene } from '@/platform/touch/secondTap';
import { useLatest } from '../latest';
import { createStore, until } from '../store';
import { wait } from '../time/wait';

/** How long a sheet rises, or a dialog fades in. */
const COMING_MS = 250;

/** The latest last. */
const open = createStore<readonly { close(): void }[]>([]);

/** Counts the calling component among what lies over the app. */
export function useCoversApp(onClose: () => void): void {
  const close = useLatest(onClose);
  useLayoutEffect(() => {
    const own = { close };
    open.set([...open.get(), own]);
    const coming = setTimeout(changeScene, COMING_MS);
    return () => {
      clearTimeout(coming);
      open.set(open.get().filter((each) => each !== own));
      changeScene();
    };
  }, [close]);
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
  for (const cover of [...open.get()].reverse()) cover.close();
  await uncovered();
}
