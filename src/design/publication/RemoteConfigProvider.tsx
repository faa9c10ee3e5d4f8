import { type ReactNode, useEffect } from 'react';
import { onActiveChange } from '@/platform/system/appState';
import { refreshDesign, restoreDesign } from './refresh';

/** Keeps the published design current while the app runs; it holds back nothing below it. */
export function RemoteConfigProvider({ children }: { children: ReactNode }) {
  useEffect(() => {
    restoreDesign().then(() => refreshDesign(true));
    return onActiveChange((active) => {
      if (active) refreshDesign();
    });
  }, []);
  return children;
}
