import { useCallback } from 'react';
import { useLatest } from '@/core/latest';
import { useWhileShown } from '@/core/time/whileShown';
import { type KeyListener, watchKeys } from '@/platform/keys/gameKeys';
import type { Direction } from '../directions';

export const ARROWS: Record<string, Direction> = {
  ArrowUp: 'up',
  ArrowLeft: 'left',
  ArrowDown: 'down',
  ArrowRight: 'right',
};
export const ARROW_KEYS = Object.keys(ARROWS);

/** Hears a keyboard while the game is in sight. Keep `keys` outside the component. */
export function useKeys(keys: readonly string[], listener: KeyListener): void {
  const newest = useLatest(listener);
  useWhileShown(useCallback(() => watchKeys(keys, newest), [keys, newest]));
}
