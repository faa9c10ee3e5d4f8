import { type ReactNode, useEffect } from 'react';
import { announce } from '../system/announce';
import { useIsFocused } from '../window/isFocused';
import { textOf } from './textOf';

/** All screens are one window or page: nothing else would tell a screen reader which of them is in front now. */
export function useScreenTitle(words: ReactNode): void {
  const inFront = useIsFocused();
  const title = textOf(words);
  useEffect(() => {
    if (inFront && title) announce(title);
  }, [inFront, title]);
}
