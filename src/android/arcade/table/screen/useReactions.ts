import { useEffect, useRef, useState } from 'react';
import { useAfter } from '@/core/time/debounce';
import { recordGame } from '../../rewards/progressStore';
import { buzz, sfx, useSettings } from '../../ui';
import { followMatch } from '../matchesStore';
import type { TableSource } from '../room';
import { obviousToken, reactionTo } from './reactions';

const AUTO_MOVE_MS = 450;

/** The matches whose end was met here. A table can be open twice, for a nudge opens it above its own screen. */
const ended = new Set<string>();

/** Vibrates, sounds and counts the result as rooms arrive. Answers the number of wins that it has seen. */
export function useReactions({ table, offline }: TableSource): number {
  const [wins, setWins] = useState(0);
  const seen = useRef(table);
  useEffect(() => {
    const before = seen.current;
    seen.current = table;
    if (table && !offline) void followMatch(table);
    if (!table || !before) return;
    const { turnBegan, cue, won } = reactionTo(table, before, offline);
    if (won !== undefined) {
      const match = `${table.id} ${table.matchTiming?.startedAtMs}`;
      if (ended.has(match)) return;
      ended.add(match);
    }
    if (turnBegan) buzz(30);
    if (cue) sfx(cue);
    if (won !== undefined && offline) recordGame(table.game, won);
    if (won) setWins((count) => count + 1);
  }, [table, offline]);
  return wins;
}

export function useAutoMove({ table, busy, play }: TableSource): void {
  const token = useSettings().autoMove && table && !busy ? obviousToken(table) : null;
  // Every version of the room gets the whole pause. The player's other phone may be the first to move.
  useAfter(`${token} ${table?.version}`, token === null ? null : AUTO_MOVE_MS, () =>
    play({ action: 'move', tokenIndex: token }, true),
  );
}
