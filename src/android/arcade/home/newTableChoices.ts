// What the choices of the New table sheet come to, for an online table and for one on this phone.
import {
  type ArcadeGame,
  GAME_RULES,
  hasHiddenHands,
  hasOfflineTeams,
  isDuel,
  isFixedTeams,
  isOnlineOnly,
  OFFLINE_RULES,
} from '../catalogue';
import { DIFFICULTIES, type Difficulty } from '../difficulty';
import type { ENTRY_FEES, NewRoomRequest, TURN_SECONDS } from '../table/room';

/** The players choice that stands for two against two. */
export const TWO_VS_TWO = 5;

export interface TableChoices {
  online: boolean;
  isPrivate: boolean;
  spectators: boolean;
  audience: 'friends' | 'inner_circle';
  bots: boolean;
  difficulty: Difficulty;
  players: 2 | 3 | 4 | typeof TWO_VS_TWO;
  entryFee: (typeof ENTRY_FEES)[number];
  turnTimeSec: (typeof TURN_SECONDS)[number];
  /** Empty for the game's default. */
  rule: string;
}

export const DEFAULT_CHOICES: TableChoices = {
  online: true,
  isPrivate: false,
  spectators: false,
  audience: 'friends',
  bots: true,
  difficulty: 'normal',
  players: 2,
  entryFee: 100,
  turnTimeSec: 30,
  rule: '',
};

function botLevels(game: ArcadeGame, bots: boolean): readonly Difficulty[] {
  if (game === 'tile_run') return ['easy', 'normal'];
  return (bots && isDuel(game)) || isFixedTeams(game) ? DIFFICULTIES : [];
}

/** The table that the choices make of a game. They outlive a change of game, so some may not apply to it. */
export function planTable(game: ArcadeGame, choices: TableChoices) {
  const online = choices.online || isOnlineOnly(game);
  const ruleOptions = (online ? GAME_RULES : OFFLINE_RULES)[game] ?? [];
  const [rule] = ruleOptions.find(([value]) => value === choices.rule) ?? ruleOptions[0] ?? [''];
  const asksPlayers = !isDuel(game) && !isFixedTeams(game) && !isOnlineOnly(game);
  const offersTeams = asksPlayers && (online || hasOfflineTeams(game));
  const bots = choices.bots || hasHiddenHands(game);
  return {
    online,
    ruleOptions,
    rule,
    asksPlayers,
    offersTeams,
    teams: offersTeams && choices.players === TWO_VS_TWO,
    seats: isDuel(game) ? 2 : isFixedTeams(game) ? 4 : Math.min(4, choices.players),
    bots,
    levels: botLevels(game, bots),
    difficulty: game === 'tile_run' && choices.difficulty === 'hard' ? 'normal' : choices.difficulty,
    asksSpectators: !choices.isPrivate && !isOnlineOnly(game),
  };
}

export function totalPrize(game: ArcadeGame, choices: TableChoices): number {
  const players = game === 'mafia' ? 7 : game === 'watertower' ? 10 : planTable(game, choices).seats;
  return choices.entryFee * players;
}

export function newRoomRequest(game: ArcadeGame, choices: TableChoices): NewRoomRequest {
  const { seats, teams, rule, asksSpectators } = planTable(game, choices);
  return {
    game,
    maxPlayers: isOnlineOnly(game) ? undefined : seats,
    teamMode: teams || isFixedTeams(game),
    fillBots: false,
    isPrivate: choices.isPrivate,
    mode: rule || undefined,
    allowSpectators: asksSpectators && choices.spectators,
    spectatorAudience: choices.audience,
    entryFee: choices.entryFee,
    turnTimeSec: choices.turnTimeSec,
  };
}

/** A table on this phone is all in the parameters of its route. */
export function offlineParams(game: ArcadeGame, choices: TableChoices) {
  const { bots, difficulty, seats, teams, rule } = planTable(game, choices);
  return {
    game,
    bots: bots ? '1' : '0',
    difficulty,
    players: String(seats),
    teams: teams ? '1' : '0',
    rules: rule,
  };
}
