import { useEffect } from 'react';
import { fetchAhead } from '@/platform/system/laterScripts';

/** Fetches what is likely to open next from this screen. Give it a list from outside the component. */
export function useNextScreens(screens: (() => Promise<unknown>)[]): void {
  useEffect(() => void fetchAhead(screens), [screens]);
}
