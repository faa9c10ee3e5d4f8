import { baloot } from '../baloot/game';
import type { ArcadeGame } from '../catalogue';
import { dominoes } from '../dominoes/game';
import { dots } from '../duels/dotsGame';
import { chess, connectFour, ticTacToe, wizardsChess } from '../duels/game';
import { ludo } from '../ludo/game';
import { tileRun } from '../tileRun/game';
import { whist } from '../whist/game';
import { zembOne } from '../zembOne/game';
import type { TableGame } from './game';

/** The games played in turns. The other two need a server to keep their secrets and their clock. */
export type TurnGame = Exclude<ArcadeGame, 'mafia' | 'watertower'>;

export const TURN_GAMES: Record<TurnGame, TableGame> = {
  chess,
  wizards_chess: wizardsChess,
  connect_four: connectFour,
  tictactoe: ticTacToe,
  dots,
  dominoes,
  tile_run: tileRun,
  whist,
  zemb_one: zembOne,
  ludo,
  baloot,
};
