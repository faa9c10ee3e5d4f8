import { useLayoutEffect } from 'react';
import { createStore } from '../store';

const open = createStore(0);

/** Counts the calling component among what lies over the app. */
export function useCoversApp(): void {
  useLayoutEffect(() => {
    open.set((held) => held + 1);
    return () => open.set((held) => held - 1);
  }, []);
}

/** Whether a sheet, a dialog or a question lies over the app. */
export const useAppCovered = (): boolean => open.use() > 0;
