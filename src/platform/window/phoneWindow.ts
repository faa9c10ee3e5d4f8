import { setBackgroundColorAsync } from 'expo-system-ui';
import { useEffect } from 'react';

/** Makes the window behave as a phone's, which this one is. */
export function preparePhoneWindow(): void {}

/** Colours the window itself: it shows between two screens that move, and its own colour follows the system's look. */
export function useWindowGround(paper: string, _ink: string): void {
  useEffect(() => {
    setBackgroundColorAsync(paper).catch(() => {});
  }, [paper]);
}
