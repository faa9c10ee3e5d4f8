import { useCallback } from 'react';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { utcDay } from '@/core/time/dates';
import { useToday } from '@/core/time/whileShown';
import type { ArcadeProgress } from '../progress';
import { changeProgress, progressOn, storedProgress, syncCoinsFromServer } from './progressStore';

function update(change: (held: ArcadeProgress) => ArcadeProgress): void {
  changeProgress(change).catch(() => {});
}

/**
 * The player's record, null until it is read. The wallet is asked for whenever the screen gains the focus, and under an
 * open screen when its next day begins.
 */
export function useProgress(): [ArcadeProgress | null, typeof update] {
  const record = storedProgress.use();
  const loaded = storedProgress.useLoaded();
  const today = useToday();
  const walletDay = useToday(utcDay);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each day has its own wallet
  useFocusEffect(useCallback(() => void syncCoinsFromServer(), [walletDay]));
  if (!loaded) return [null, update];
  return [progressOn(today, record), update];
}
