import { useFocusEffect } from 'expo-router';
import { type ArcadeProgress, dayKey, onDay } from '../progress';
import { changeProgress, storedProgress, syncCoinsFromServer } from './progressStore';

const sync = () => void syncCoinsFromServer();

function update(change: (held: ArcadeProgress) => ArcadeProgress): void {
  changeProgress(change).catch(() => {});
}

/** The player's record, null until it is read. The wallet is asked for whenever the screen gains the focus. */
export function useProgress(): [ArcadeProgress | null, typeof update] {
  const record = storedProgress.use();
  const loaded = storedProgress.useLoaded();
  useFocusEffect(sync);
  const today = dayKey(new Date());
  if (!loaded) return [null, update];
  return [record.day === today ? record : onDay(record, today), update];
}
