import { baloot } from '../baloot/game';
import { dominoes } from '../dominoes/game';
import { dots } from '../duels/dotsGame';
import { chess, connectFour, ticTacToe, wizardsChess } from '../duels/game';
import { ludo } from '../ludo/game';
import type { ArcadeGame, RoleGame } from '../tableGames';
import { tileRun } from '../tileRun/game';
import { whist } from '../whist/game';
import { zembOne } from '../zembOne/game';
import type { TableGame } from './game';

/** The games played in turns. Only a server can keep the secrets and the clock of the others. */
export type TurnGame = Exclude<ArcadeGame, RoleGame>;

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
