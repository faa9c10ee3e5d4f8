import { useEffect } from 'react';
import { NativeModules, processColor } from 'react-native';

/** Makes the window behave as a phone's, which this one is. */
export function preparePhoneWindow(): void {}

/** Has the window and what the system draws in it follow the look's paper. */
export function useWindowGround(paper: string | false, _ink: string): void {
  useEffect(() => {
    if (!paper) return;
    const color = processColor(paper);
    // A published look may hold what is no colour.
    if (typeof color === 'number') NativeModules.ZembLook.wear(color);
  }, [paper]);
}
