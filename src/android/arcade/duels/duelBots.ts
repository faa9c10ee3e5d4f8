// The opponents of the duels. They look a few moves ahead; among equal chess moves chance decides.

import { type Random, shuffled } from '@/core/random';
import { wait } from '@/core/time/wait';
import type { Difficulty } from '../difficulty';
import { ChessBoard, moveText, replayChess } from './chessRules';
import { ChessSearch } from './chessSearch';
import { applyDuelAction } from './duel';
import type { DuelState, WizardSpell } from './duelState';
import { searchConnectFour, searchTicTacToe } from './gridSearch';

/**
 * Each form can be handed to applyDuelAction as it is, the action by itself and the whole object
 * as the payload.
 */
export type DuelMove =
  | { action: 'move'; move: string }
  | { action: 'move'; column: number }
  | { action: 'move'; index: number }
  | { action: 'spell'; spell: WizardSpell; square: number; square2?: number };

/**
 * Counted in single moves of either side, the bot's own first. Nine covers a whole game of
 * tic-tac-toe.
 */
const DEPTHS = {
  tictactoe: { easy: 1, normal: 3, hard: 9 },
  connect_four: { easy: 1, normal: 3, hard: 5 },
  chess: { easy: 1, normal: 2, hard: 3 },
};

/** Long searches stop for the screen after this time. */
const SLICE_MS = 12;

/** A search that can be left at every `yield` and taken up again. */
type Search = Generator<void, DuelMove | null>;

function* searchDuel(state: DuelState, difficulty: Difficulty, random: Random): Search {
  if (state.phase !== 'playing') return null;
  if (state.game === 'tictactoe') {
    // This search runs in one go, without a yield.
    const index = searchTicTacToe(state, DEPTHS.tictactoe[difficulty]);
    return index === null ? null : { action: 'move', index };
  }
  if (state.game === 'connect_four') {
    const column = yield* searchConnectFour(state, DEPTHS.connect_four[difficulty]);
    return column === null ? null : { action: 'move', column };
  }
  // While a chess move is left the bot never casts a spell. Otherwise wizard chess is searched to
  // the same depths as chess.
  if (state.game === 'wizards_chess' && !state.legalMoves.length) return onlySpell(state);
  const move = yield* searchChess(state, DEPTHS.chess[difficulty], random);
  return move === null ? null : { action: 'move', move };
}

function* searchChess(state: DuelState, depth: number, random: Random): Generator<void, string | null> {
  const wizard = state.game === 'wizards_chess';
  // Chess replays its record to know which positions have already stood. Wizard chess starts from
  // the stored position alone and has no such history to pass on.
  const game = wizard
    ? { board: new ChessBoard(state.fen ?? undefined), seen: undefined }
    : replayChess(state.moves);
  if (!game) return null;
  // A ward may forbid some of the moves that chess allows.
  const moves = game.board.moves().filter((move) => !wizard || state.legalMoves.includes(moveText(move)));
  const search = new ChessSearch(game.board, game.seen);
  let best = Number.NEGATIVE_INFINITY;
  let choice: string | null = null;
  // Only a strictly better value replaces the choice below, so among equals the first in shuffled
  // order wins.
  for (const move of shuffled(moves, random)) {
    const value = search.worth(move, depth, best);
    if (value > best) {
      best = value;
      choice = moveText(move);
    }
    // One pause for each move at the root: a slice can be no shorter than the search of one such
    // move.
    yield;
  }
  return choice;
}

/** A wizard without a chess move casts what it can. */
function onlySpell(state: DuelState): DuelMove | null {
  const { protego, incendio, apparate } = state.magic?.targets ?? { protego: [], incendio: [], apparate: [] };
  if (protego.length) return { action: 'spell', spell: 'protego', square: protego[0] };
  if (incendio.length) return { action: 'spell', spell: 'incendio', square: incendio[0] };
  for (const square of apparate) {
    // With targets a, b, c the pairs tried begin with a-b and a-c, and every two different squares
    // meet at least once. A square may also be paired with itself, so the rules decide.
    for (const square2 of apparate.slice(1)) {
      const move = { action: 'spell', spell: 'apparate', square, square2 } as const;
      // The cast is only a trial: its resulting state is dropped, and just the absence of an error
      // counts.
      if (!applyDuelAction(state, state.turnSeat, 'spell', move).error) return move;
    }
  }
  return null;
}

export function chooseDuelMove(
  state: DuelState,
  difficulty: Difficulty,
  random: Random = Math.random,
): DuelMove | null {
  const search = searchDuel(state, difficulty, random);
  let step = search.next();
  // The pauses are passed over, so the answer comes within this call.
  while (!step.done) step = search.next();
  return step.value;
}

/** The same choice, made in slices so that the screen goes on drawing. */
export async function chooseDuelMoveSlowly(
  state: DuelState,
  difficulty: Difficulty,
  random: Random = Math.random,
): Promise<DuelMove | null> {
  const search = searchDuel(state, difficulty, random);
  let started = Date.now();
  let step = search.next();
  while (!step.done) {
    // The clock is read only between steps, so a slice may outlast the limit by the time of one
    // root move.
    if (Date.now() - started >= SLICE_MS) {
      await wait(0);
      started = Date.now();
    }
    step = search.next();
  }
  return step.value;
}
