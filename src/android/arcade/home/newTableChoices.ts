// What the choices of the New table sheet come to, for an online table and for one on this phone.
import { clamp } from '@/core/clamp';
import {
  GAME_RULES,
  hasHiddenHands,
  hasOfflineTeams,
  isFixedTeams,
  isOnlineOnly,
  OFFLINE_RULES,
} from '../catalogue';
import type { Difficulty } from '../difficulty';
import type { ENTRY_FEES, NewRoomRequest, TURN_SECONDS } from '../table/room';
import { type ArcadeGame, TABLE_FACTS } from '../tableGames';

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

/** The table that the choices make of a game. They outlive a change of game, so some may not apply to it. */
export function planTable(game: ArcadeGame, choices: TableChoices) {
  const { players, botLevels = [] } = TABLE_FACTS[game];
  const online = choices.online || isOnlineOnly(game);
  const ruleOptions = (online ? GAME_RULES : OFFLINE_RULES)[game] ?? [];
  const [rule] = ruleOptions.find(([value]) => value === choices.rule) ?? ruleOptions[0] ?? [''];
  const asksPlayers = players[0] < players[1] && !isOnlineOnly(game);
  const offersTeams = asksPlayers && (online || hasOfflineTeams(game));
  const bots = choices.bots || hasHiddenHands(game);
  const levels = bots ? botLevels : [];
  return {
    online,
    ruleOptions,
    rule,
    asksPlayers,
    offersTeams,
    teams: offersTeams && choices.players === TWO_VS_TWO,
    seats: clamp(choices.players, ...players),
    bots,
    levels,
    difficulty: levels.length > 0 && !levels.includes(choices.difficulty) ? 'normal' : choices.difficulty,
    asksSpectators: !choices.isPrivate && !isOnlineOnly(game),
  };
}

export function totalPrize(game: ArcadeGame, choices: TableChoices): number {
  const { players, botsUpTo = players[1] } = TABLE_FACTS[game];
  return choices.entryFee * (isOnlineOnly(game) ? botsUpTo : planTable(game, choices).seats);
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
