// The rules of the duels: one action of one seat gives the next state, or the same state with a reason.

import type { Random } from '@/core/random';
import { isDuel } from '../catalogue';
import type { Seat, StepResult } from '../seats';
import { ChessBoard, countPosition, moveText, replayChess } from './chessRules';
import { applyConnectFourMove, CONNECT_FOUR_CELLS } from './connectFour';
import type { DuelGame, DuelPayload, DuelState } from './duelState';
import { applyTicTacToeMove } from './ticTacToe';
import { applyWizardAction, createWizardTurn } from './wizardChess';

export const isDuelGame = (game: string): game is DuelGame => isDuel(game);

/**
 * Seat 0 starts every game. The chess games also get their position and the list of legal moves,
 * which later moves are checked against.
 */
export function createDuelState(game: DuelGame): DuelState {
  const state: DuelState = {
    game,
    phase: 'playing',
    activeSeats: [0, 1],
    turnSeat: 0,
    turnCount: 0,
    winnerSeat: null,
    result: null,
    board: new Array(game === 'connect_four' ? CONNECT_FOUR_CELLS : 9).fill(0),
    moves: [],
    fen: null,
    legalMoves: [],
    winningLine: [],
    magic: null,
    turnDeadlineAt: null,
    forfeitedSeats: [],
  };
  if (game === 'wizards_chess') {
    const { fen, legalMoves, magic } = createWizardTurn();
    return { ...state, fen, legalMoves, magic };
  }
  if (game === 'chess') {
    const board = new ChessBoard();
    return { ...state, fen: board.fen(), legalMoves: board.moves().map(moveText) };
  }
  return state;
}

/** `random` places the new runes of wizard chess. */
export function applyDuelAction(
  state: DuelState,
  seat: Seat,
  action: string,
  payload: DuelPayload = {},
  random: Random = Math.random,
): StepResult<DuelState> {
  // The caller gets back the very object it passed in, so a refused action can be told from an
  // accepted one by identity as well as by the error.
  const refuse = (error: string) => ({ state, error });
  if (state.phase === 'finished') return refuse('This match has finished.');
  if (!state.activeSeats.includes(seat)) return refuse('Join this table before playing.');
  // This stands before the turn check, because a player may give up while the other is thinking.
  if (action === 'forfeit') {
    return {
      state: {
        ...state,
        phase: 'finished',
        winnerSeat: 1 - seat,
        result: 'resignation',
        legalMoves: [],
        forfeitedSeats: [seat],
      },
    };
  }
  if (seat !== state.turnSeat) return refuse('Wait for your turn.');
  // Wizard chess has spells besides moves, so it must branch off before other actions are refused.
  // The default value of the payload covers only undefined, hence the fallback for null.
  if (state.game === 'wizards_chess') return applyWizardAction(state, seat, action, payload ?? {}, random);
  if (action !== 'move') return refuse('Invalid game action.');
  const apply = { connect_four: applyConnectFourMove, tictactoe: applyTicTacToeMove, chess: applyChessMove };
  return apply[state.game](state, seat, payload ?? {});
}

/** The record of the game is played again, so that a position which stood three times is noticed. */
function applyChessMove(state: DuelState, seat: Seat, { move }: DuelPayload): StepResult<DuelState> {
  // Looking in the stored list first spares the replay for an illegal move, and it also refuses a
  // payload that is not a string.
  const game = state.legalMoves.includes(move as string) ? replayChess(state.moves) : null;
  const chosen = game?.board.moves().find((legal) => moveText(legal) === move);
  if (!game || chosen === undefined) return { state, error: 'That move is not legal.' };
  const { board, seen } = game;
  // The notation describes a move from the position before it, so it has to be taken before the
  // move is made.
  const san = board.san(chosen);
  board.make(chosen);
  // From here on the board belongs to the other side: no moves left means mate when in check and
  // stalemate otherwise. A hundred half moves are the fifty moves of each side.
  const legalMoves = board.moves();
  const check = board.inCheck();
  const mate = check && !legalMoves.length;
  const over =
    !legalMoves.length ||
    board.halfMoves >= 100 ||
    board.insufficientMaterial() ||
    countPosition(board, seen) >= 3;
  // Mate is tested first because it also counts as over. Stalemate, repetition and the other
  // endings all become a plain draw, and check is reported only while play goes on.
  return {
    state: {
      ...state,
      phase: over ? 'finished' : 'playing',
      turnSeat: board.turn,
      turnCount: state.turnCount + 1,
      winnerSeat: mate ? seat : null,
      result: mate ? 'checkmate' : over ? 'draw' : check ? 'check' : null,
      moves: [...state.moves, san],
      fen: board.fen(),
      legalMoves: over ? [] : legalMoves.map(moveText),
    },
  };
}
