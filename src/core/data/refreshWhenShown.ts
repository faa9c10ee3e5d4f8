import { createContext, useCallback, useContext, useRef } from 'react';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { onReturn } from '@/platform/system/appState';

/** Whether the tab that holds a screen is the shown one. */
export const TabShown = createContext(true);

/** Calls `fn` when a shown screen comes back, from another screen, tab or app, or its reader does. */
export function useRefreshWhenShown(fn: () => void): void {
  const shown = useContext(TabShown);
  const opened = useRef(false);
  useFocusEffect(
    useCallback(() => {
      if (!shown) return;
      if (opened.current) fn();
      opened.current = true;
      return onReturn(fn);
    }, [shown, fn]),
  );
}
