/*
 * Turns the text parameters of an address into a complete setup for an offline table, with a
 * default for whatever is missing or unknown.
 */
import { clamp } from '@/core/clamp';
import { hasOfflineTeams, isArcadeGame, isOnlineOnly, OFFLINE_RULES } from '../catalogue';
import { TABLE_FACTS } from '../tableGames';
import type { OfflineTableSetup } from './offlineRoom';

export type OfflineParams = Partial<Record<keyof OfflineTableSetup, string>>;

/** The table that an address asks for; none for a game that this phone cannot play alone. */
export function offlineSetupOf(params: OfflineParams): OfflineTableSetup | null {
  const { game = '', bots, difficulty, players, teams, rules } = params;
  if (!isArcadeGame(game) || isOnlineOnly(game)) return null;
  // Bots are on unless "0" is given, teams off unless "1" is. For players, "3.7" becomes 3, while
  // "abc" and "0" become 2, before the game's own range is applied.
  return {
    game,
    bots: bots !== '0',
    difficulty: difficulty === 'easy' || difficulty === 'hard' ? difficulty : 'normal',
    players: clamp(Math.floor(Number(players)) || 2, ...TABLE_FACTS[game].players),
    teams: teams === '1' && hasOfflineTeams(game),
    rules: OFFLINE_RULES[game]?.find(([value]) => value === rules)?.[0] ?? '',
  };
}
