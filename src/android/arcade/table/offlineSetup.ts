import { hasOfflineTeams, isArcadeGame, isDuel, OFFLINE_RULES } from '../catalogue';
import type { OfflineTableSetup } from './offlineRoom';

export type OfflineParams = Partial<Record<keyof OfflineTableSetup, string>>;

/** The table that an address asks for; none for a game that this phone cannot play alone. */
export function offlineSetupOf(params: OfflineParams): OfflineTableSetup | null {
  const { game = '', bots, difficulty, players, teams, rules } = params;
  if (!isArcadeGame(game) || game === 'mafia' || game === 'watertower') return null;
  return {
    game,
    bots: bots !== '0',
    difficulty: difficulty === 'easy' || difficulty === 'hard' ? difficulty : 'normal',
    players: isDuel(game) ? 2 : Math.min(4, Math.max(2, Math.floor(Number(players)) || 2)),
    teams: teams === '1' && hasOfflineTeams(game),
    rules: OFFLINE_RULES[game]?.find(([value]) => value === rules)?.[0] ?? '',
  };
}
