import type { ArcadeGame } from '@/android/arcade/catalogue';
import type { OnlineGame } from './game';
import { mafia, waterTower } from './socialGames';
import { TURN_GAMES } from './turnGames';

export const GAMES: Record<ArcadeGame, OnlineGame> = { ...TURN_GAMES, mafia, watertower: waterTower };
