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
  const { table, error } = match.held.use();
  const { play, rematch } = match;
  const online = { start: nothing, join: nothing, seat: nothing, retry: nothing };
  return { table, error, busy: botToPlay(table), offline: true, play, rematch, ...online };
}
