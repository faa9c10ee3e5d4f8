/*
 * Gathers the arcade games under their ids in one shape: `inTurns` wraps each turn game, while the
 * two social games are `OnlineGame` objects already.
 */
import type { ArcadeGame } from '@/android/arcade/catalogue';
import { TURN_GAMES, type TurnGame } from '@/android/arcade/table/games';
import type { OnlineGame } from './game';
import { mafia, waterTower } from './socialGames';
import { inTurns } from './turns';

const turnGames = Object.fromEntries<OnlineGame>(
  Object.entries(TURN_GAMES).map(([id, game]) => [id, inTurns(game)]),
) as Record<TurnGame, OnlineGame>;

export const GAMES: Record<ArcadeGame, OnlineGame> = { ...turnGames, mafia, watertower: waterTower };
