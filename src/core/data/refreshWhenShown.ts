import { createContext, useCallback, useContext, useRef } from 'react';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { onReturn } from '@/platform/system/appState';
import { useLatest } from '../latest';

/** Whether the tab that holds a screen is the shown one. */
export const TabShown = createContext(true);

/**
 * Calls the newest `fn` when a shown screen comes back, from another screen, tab or app, or its reader does. What another
 * subject shows is loaded by its own hook: a second request would swallow the failure of that.
 */
export function useRefreshWhenShown(fn: () => void): void {
  const shown = useContext(TabShown);
  const opened = useRef(false);
  const newest = useLatest(fn);
  useFocusEffect(
    useCallback(() => {
      if (!shown) return;
      if (opened.current) newest();
      opened.current = true;
      return onReturn(newest);
    }, [shown, newest]),
  );
}
