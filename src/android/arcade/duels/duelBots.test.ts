/*
 * Compares the bots' choices with those of a simple search over the same positions. Random play
 * makes a position, the plain search and the real bot each pick a move from it, and the two picks
 * must be identical, not just equally good. Chess is judged here by chess.js, so the comparison
 * covers the project's own chess rules too, while the grid games go through the normal duel rules.
 */
import { Chess } from 'chess.js';
import { describe, expect, it } from 'vitest';
import { seeded, shuffled } from '@/core/random';
import { DIFFICULTIES, type Difficulty } from '../difficulty';
import { applyDuelAction, createDuelState } from './duel';
import { chooseDuelMove } from './duelBots';
import type { DuelGame, DuelState } from './duelState';

// The bots in their plainest form, slow and without any shortcut: what the fast ones must agree with.

interface PlainNode {
  moves(): string[];
  play(move: string): void;
  undo(): void;
  /**
   * The value for the side to move, or null when the search has to look further.
   */
  score(depth: number): number | null;
}

/**
 * Each level takes the best of the negated values of its replies. A node without moves would give
 * minus infinity, so score has to settle finished games before the loop.
 */
function plainSearch(node: PlainNode, depth: number, alpha: number, beta: number): number {
  const score = node.score(depth);
  if (score !== null) return score;
  let best = Number.NEGATIVE_INFINITY;
  for (const move of node.moves()) {
    node.play(move);
    const value = -plainSearch(node, depth - 1, -beta, -alpha);
    node.undo();
    best = Math.max(best, value);
    alpha = Math.max(alpha, value);
    if (alpha >= beta) break;
  }
  return best;
}

function plainChoice<T>(node: PlainNode, candidates: [key: string, answer: T][], depth: number): T | null {
  let best = Number.NEGATIVE_INFINITY;
  let choice: T | null = null;
  for (const [key, answer] of candidates) {
    node.play(key);
    // Later candidates are searched against the best so far. One that is no better may come back
    // as a mere bound, which is harmless because only a strictly higher value replaces the choice,
    // so the first of equals stays.
    const value = -plainSearch(node, depth - 1, Number.NEGATIVE_INFINITY, -best);
    node.undo();
    if (value > best) {
      best = value;
      choice = answer;
    }
  }
  return choice;
}

const WORTH = { p: 1, n: 3, b: 3, r: 5, q: 9, k: 0 };
const CHESS_DEPTH = { easy: 1, normal: 2, hard: 3 };
const GRID_DEPTH = {
  tictactoe: { easy: 1, normal: 3, hard: 9 },
  connect_four: { easy: 1, normal: 3, hard: 5 },
};

function plainChess(game: Chess, difficulty: Difficulty, random: () => number): string | null {
  const node: PlainNode = {
    moves: () => game.moves(),
    play: (move) => void game.move(move),
    undo: () => void game.undo(),
    score: (depth) => {
      // The side to move is the one mated. A mate found with 2 levels left costs it 1002 and one
      // at the last level 1000, so the quicker mate is preferred.
      if (game.isCheckmate()) return -1000 - depth;
      if (game.isDraw()) return 0;
      if (depth > 0) return null;
      const pieces = game.board().flat();
      return pieces.reduce((sum, piece) => {
        if (!piece) return sum;
        return sum + (piece.color === game.turn() ? WORTH[piece.type] : -WORTH[piece.type]);
      }, 0);
    },
  };
  // Moves are played by their short notation but answered as from and to squares, such as e2e4,
  // the form in which the bot replies.
  const candidates = game.moves({ verbose: true }).map((move): [string, string] => [move.san, move.lan]);
  return plainChoice(node, shuffled(candidates, random), CHESS_DEPTH[difficulty]);
}

function plainGrid(state: DuelState, difficulty: Difficulty): number | null {
  const columns = state.game === 'connect_four';
  const stack = [state];
  const top = () => stack[stack.length - 1];
  const order = columns ? [3, 2, 4, 1, 5, 0, 6] : [4, 0, 2, 6, 8, 1, 3, 5, 7];
  const node: PlainNode = {
    // For Connect Four the numbers 0 to 6 are also the cells of the top row, so an empty one means
    // that the column has room.
    moves: () => order.filter((cell) => top().board[cell] === 0).map(String),
    play: (move) => {
      const payload = columns ? { column: Number(move) } : { index: Number(move) };
      // The rules return a new state and leave the old one alone, so taking a move back is just
      // dropping the top of the stack.
      stack.push(applyDuelAction(top(), top().turnSeat, 'move', payload).state);
    },
    undo: () => void stack.pop(),
    score: (depth) => {
      if (top().phase === 'finished') return top().result === 'draw' ? 0 : -1000 - depth;
      return depth > 0 ? null : 0;
    },
  };
  const candidates = node.moves().map((move): [string, number] => [move, Number(move)]);
  return plainChoice(node, candidates, GRID_DEPTH[state.game as 'tictactoe'][difficulty]);
}

/** Positions of random play. Chess pieces like to step back, so that positions come up again. */
function randomPosition(game: DuelGame, moves: number, random: () => number): DuelState {
  let state = createDuelState(game);
  const last = ['', ''];
  for (let played = 0; played < moves; played += 1) {
    const options =
      game === 'chess'
        ? state.legalMoves.map((move) => ({ move }))
        : [...state.board.keys()].filter((cell) => !state.board[cell]).map((index) => ({ index }));
    // After g1f3 this gives f3g1. The empty text at the start and a turned-round promotion are
    // never legal, so they lead to a random move.
    const back = last[played % 2].slice(2) + last[played % 2].slice(0, 2);
    const payload =
      state.legalMoves.includes(back) && random() < 0.5
        ? { move: back }
        : options[Math.floor(random() * options.length)];
    if ('move' in payload) last[played % 2] = payload.move;
    const next = applyDuelAction(state, state.turnSeat, 'move', payload).state;
    // The finishing move is thrown away, so the position returned is always one in which a bot
    // still has to move.
    if (next.phase === 'finished') break;
    state = next;
  }
  return state;
}

// The plain chess bot takes seconds for one hard move: POSITIONS=500 compares for as long as one likes.
const POSITIONS = Number(process.env.POSITIONS ?? 0);

describe('duel bots', () => {
  it.each(['tictactoe', 'connect_four'] as const)('%s: choose as the plain search does', (game) => {
    const random = seeded(11);
    for (let n = 0; n < 40; n += 1) {
      const state = randomPosition(game, Math.floor(random() * (game === 'tictactoe' ? 8 : 36)) + 1, random);
      for (const difficulty of DIFFICULTIES)
        expect(chooseDuelMove(state, difficulty)).toEqual({
          action: 'move',
          [game === 'tictactoe' ? 'index' : 'column']: plainGrid(state, difficulty),
        });
    }
  });

  it('chess: choose as the plain search does', () => {
    const random = seeded(Number(process.env.SEED ?? 23));
    for (let n = 0; n < Math.max(POSITIONS, 6); n += 1) {
      const state = randomPosition('chess', Math.floor(random() * 160), random);
      for (const difficulty of POSITIONS ? DIFFICULTIES : (['easy', 'normal'] as const)) {
        const game = new Chess();
        // Replaying the whole record, instead of loading the position, lets chess.js know the
        // earlier positions and notice repetitions.
        for (const move of state.moves) game.move(move);
        const seed = Math.floor(random() * 1e6) + 1;
        // Both sides shuffle with the same seed, so they agree among equal moves only if both also
        // list the legal moves in the same order.
        const move = plainChess(game, difficulty, seeded(seed));
        // The position is put on both sides so that a failed comparison shows it.
        expect([state.fen, chooseDuelMove(state, difficulty, seeded(seed))]).toEqual([
          state.fen,
          { action: 'move', move },
        ]);
      }
    }
  }, 36_000_000);
});
