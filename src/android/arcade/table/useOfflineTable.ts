import { useCallback, useMemo } from 'react';
import { useWhileShown } from '@/core/time/whileShown';
import { useCopy } from '@/design/copy';
import { botToPlay, type OfflineTableSetup } from './offlineRoom';
import { offlineTable } from './offlineTable';
import type { TableSource } from './room';

const nothing = () => {};

/** Deals anew whenever a value of the setup changes. */
export function useOfflineTable(setup: OfflineTableSetup): TableSource {
  const { copy } = useCopy();
  // biome-ignore lint/correctness/useExhaustiveDependencies: another language or an equal setup is no new match.
  const match = useMemo(() => {
    const names = { you: copy('You', 'أنت'), bot: copy('Bot', 'روبوت'), player: copy('Player', 'لاعب') };
    return offlineTable(setup, names);
  }, [JSON.stringify(setup)]);
  // What a bot plays is to be seen, and heard nowhere else.
  useWhileShown(useCallback(() => match.open(), [match]));
  const { table, error, stalled } = match.held.use();
  const { play, rematch, retry } = match;
  const lobby = { start: nothing, join: nothing, seat: nothing };
  return { table, error, stalled, busy: botToPlay(table), offline: true, play, rematch, retry, ...lobby };
}
