/*
 * Checks the timer and the record of cleared rows that surround the rules. Two cases share one T
 * piece, once in the air and once resting on the floor, and compare the `since` keys that decide
 * whether the wait starts again.
 */
import { expect, test } from 'vitest';
import { fall, ghostY, hardDrop, rotate, type StackState, shift, startStack } from './rules';
import { afterWait, waitOf, wellAfter } from './well';

const T = 3;
const falling: StackState = { ...startStack(), piece: { kind: T, x: 3, y: 4, turn: 0 } };
const lying = { ...falling, piece: { ...falling.piece, y: ghostY(falling) } };
const wait = (game: StackState) => waitOf(game, 'normal');

test('moving a falling piece buys no time; each row it falls starts the wait again', () => {
  expect(wait(falling).ms).toBe(580);
  // In the air `since` holds the row and the kind, not the column or turn.
  expect(wait(rotate(shift(falling, 1)))).toEqual(wait(falling));
  expect(wait(afterWait(falling)).since).not.toBe(wait(falling).since);
  expect(afterWait(falling)).toEqual(fall(falling));
});

test('a lying piece gets the lock delay anew with every move, and then locks', () => {
  expect(wait(lying).ms).toBe(450);
  expect(wait(shift(lying, 1)).since).not.toBe(wait(lying).since);
  expect(afterWait(lying).board.filter((kind) => kind === T)).toHaveLength(4);
});

test('the rows of a clear are those that the piece filled where it landed', () => {
  // The bottom row is filled except for columns 3 to 5, just where the T's flat side lands.
  const board = falling.board.map((_, cell) => (cell >= 190 && (cell < 193 || cell > 195) ? 1 : 0));
  const well = wellAfter({ game: { ...falling, board }, cleared: [] }, hardDrop);
  expect(well.cleared).toEqual([19]);
  expect(wellAfter(well, fall).cleared).toBe(well.cleared);
});
