import type { ArcadeGame } from '../catalogue';
import type { OfflineGameAdapter } from './adapter';
import { dots, duel, ludo, ticTacToe } from './boardAdapters';
import { baloot, dominoes, tileRun, whist, zembOne } from './handAdapters';

/** The games played in turns. The other two need a server to keep their secrets and their clock. */
export type TurnGame = Exclude<ArcadeGame, 'mafia' | 'watertower'>;

export const ADAPTERS: Record<TurnGame, OfflineGameAdapter> = {
  chess: duel('chess'),
  wizards_chess: duel('wizards_chess'),
  connect_four: duel('connect_four'),
  tictactoe: ticTacToe,
  dots,
  dominoes,
  tile_run: tileRun,
  whist,
  zemb_one: zembOne,
  ludo,
  baloot,
};
