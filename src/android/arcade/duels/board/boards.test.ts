/*
 * Tests the logic behind the boards without drawing anything: what taps send, which way the board
 * faces, what the last turn changed and how box chains count. States start from `createDuelState`
 * or are small hand-made objects. The tap tests feed the choice from one `afterTap` into the next,
 * as a row of real taps would.
 */
import { expect, test } from 'vitest';
import { gridOf } from '../../boards/grid';
import type { ArcadeSeat } from '../../table/room';
import { applyDuelAction, createDuelState } from '../duel';
import type { DuelGame, DuelState } from '../duelState';
import { chainAfter, noChain } from './boxChain';
import {
  afterTap,
  type ChessChoice,
  fenBefore,
  NO_CHOICE,
  nameOfSquare,
  piecesOf,
  squaresFor,
} from './chessSquares';

/** The moves that these taps send, and what is chosen after them. */
function tapping(state: DuelState, names: string, from = NO_CHOICE) {
  let choice: ChessChoice = from;
  const moves = names.split(' ').flatMap((name) => {
    // Turns a name into 0 to 63 from a8: e2 is (8 - 2) * 8 + 4 = 52.
    const next = afterTap(state, choice, (8 - Number(name[1])) * 8 + 'abcdefgh'.indexOf(name[0]));
    choice = next.choice;
    return next.move ?? [];
  });
  return { moves, chosen: choice.square === null ? null : nameOfSquare(choice.square) };
}

// The legal moves are replaced, so only e2, g1 and b7 can be chosen. The knight promotion is
// listed before the queen's to show that list order does not decide.
test.each([
  ['e2', [], 'e2'],
  ['e2 g1', [], 'g1'],
  ['e2 e5', [], null],
  ['a1', [], null],
  ['e2 e4', ['e2e4'], null],
  ['b7 b8', ['b7b8q'], null],
])('taps on %s', (names, moves, chosen) => {
  const state = { ...createDuelState('chess'), legalMoves: ['e2e4', 'g1f3', 'b7b8n', 'b7b8q'] };
  expect(tapping(state, names)).toEqual({ moves: moves.map((move) => ({ action: 'move', move })), chosen });
});

test('a swap waits for two different pieces, and ignores every other square', () => {
  const state = createDuelState('wizards_chess');
  const swap = { spell: 'apparate', square: null } as const;
  expect(tapping(state, 'b1 e5 b8', swap)).toEqual({ moves: [], chosen: 'b1' });
  expect(tapping(state, 'b1 b1', swap)).toEqual({ moves: [], chosen: null });
  expect(tapping(state, 'b1 c1', swap).moves).toEqual([
    { action: 'spell', spell: 'apparate', square: 57, square2: 58 },
  ]);
});

test('black sees the board turned, except on a phone that is passed around', () => {
  // A bot or a user id in any seat means that the phone is not shared; an empty seat object stands
  // for the shared phone.
  const topLeft = (mySeat: number | null, seat: Partial<ArcadeSeat>) =>
    nameOfSquare(squaresFor({ mySeat, seats: [seat as ArcadeSeat] })[0]);
  expect([topLeft(1, { userId: 'u' }), topLeft(1, { isBot: true })]).toEqual(['h1', 'h1']);
  expect([topLeft(1, {}), topLeft(0, { userId: 'u' }), topLeft(null, { userId: 'u' })]).toEqual([
    'a8',
    'a8',
    'a8',
  ]);
});

test('whoever opens a match under way sees the last move', () => {
  // Seats alternate from 0, so the moves must be listed in playing order.
  const after = (game: DuelGame, moves: object[]) =>
    moves.reduce<DuelState>(
      (state, move, turn) => applyDuelAction(state, turn % 2, 'move', move).state,
      createDuelState(game),
    );
  const chess = after('chess', [{ move: 'e2e4' }, { move: 'e7e5' }]);
  const [before, now] = [fenBefore(chess), chess.fen].map(piecesOf);
  // Both positions already hold the white pawn on e4, so only black's reply differs: e7 empties
  // and e5 fills.
  const changed = now.flatMap((piece, square) => (piece === before[square] ? [] : nameOfSquare(square)));
  expect(changed).toEqual(['e7', 'e5']);
  const { cells } = gridOf(after('connect_four', [{ column: 3 }, { column: 3 }]));
  // With seven columns, 31 is 4 * 7 + 3: the second disc rests on the first, one row above the
  // bottom.
  expect(cells.findIndex(({ newest }) => newest)).toBe(31);
});

test('a chain of boxes grows while one player scores, and ends with the turn or the game', () => {
  const standing = ([first, second, turnSeat]: number[]) => ({
    activeSeats: [0, 2],
    scores: { 0: first, 2: second },
    turnSeat,
  });
  let chain = noChain(standing([0, 0, 0]));
  // Each row holds the score of seat 0, the score of seat 2 and the seat to move. The repeated row
  // shows that an unchanged score keeps the chain while the turn stays.
  const steps = [
    [1, 0, 0],
    [3, 0, 0],
    [3, 0, 0],
    [3, 0, 2],
    [4, 0, 0],
    [4, 2, 2],
    [0, 0, 0],
  ];
  const lengths = steps.map((step) => {
    chain = chainAfter(chain, standing(step));
    return chain.length;
  });
  expect(lengths).toEqual([1, 3, 3, 0, 1, 2, 0]);
});
