/*
 * Checks the minefield rules on fields drawn as text, where the mines are known, and on fresh ones
 * planted by the first dig. `field` builds a planted state, the moves `dig`, `flag` and `hint` are
 * chained on it, and `openCells` lists what was opened.
 */
import { describe, expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { DIFFICULTIES, type Difficulty } from '../../difficulty';
import { frozen } from '../../testing/matches';
import { dig, flag, hint, type MinefieldState, neighbours, startMines } from './rules';

/** A planted field: "*" a mine, "." closed. */
function field(rows: string[], change: Partial<MinefieldState> = {}): MinefieldState {
  // Since the state is marked as planted, `dig` places no mines, so the numbers around them have
  // to be worked out here. The rest, such as one shield and two hints, comes from normal.
  const mines = [...rows.join('')].map((mark) => mark === '*');
  const size = { cols: rows[0].length, rows: rows.length };
  return frozen({
    ...startMines('normal'),
    ...size,
    count: mines.filter(Boolean).length,
    cells: mines.map((mine, cell) => ({
      mine,
      open: false,
      flag: false,
      near: neighbours(size, cell).filter((other) => mines[other]).length,
    })),
    planted: true,
    ...change,
  });
}

const openCells = ({ cells }: MinefieldState) => [...cells.keys()].filter((cell) => cells[cell].open);

// Rows are held between the least of the difficulty and 18. The mines follow from the size: 9 * 18
// * 0.17 = 27.54 gives 28.
test.each<[Difficulty, number, number, number]>([
  ['easy', 0, 10, 10],
  ['easy', 14, 14, 14],
  ['normal', 13, 13, 20],
  ['normal', 40, 18, 28],
  ['hard', 17, 17, 37],
])('%s fitted to %i rows has %i rows and %i mines', (difficulty, fit, rows, count) => {
  expect(startMines(difficulty, fit)).toMatchObject({ rows, count });
});

test.each(DIFFICULTIES)('the first dig on %s opens an area, wherever it is', (difficulty) => {
  const start = frozen(startMines(difficulty));
  for (const cell of start.cells.keys()) {
    const next = dig(start, cell, difficulty, 0, seeded(cell));
    expect(next.cells.filter(({ mine }) => mine)).toHaveLength(start.count);
    // No mine lies around the first cell, so its number is 0 and the dig spreads to all its
    // neighbours.
    expect(openCells(next)).toEqual(expect.arrayContaining([cell, ...neighbours(start, cell)]));
    expect(next.shields).toBe(start.shields);
  }
});

test('a small field spares at least the first cell', () => {
  const tight = frozen({
    ...startMines('hard'),
    cols: 4,
    rows: 4,
    cells: startMines('hard').cells.slice(0, 16),
  });
  // Sparing the neighbours of cell 5 would leave 7 places for 15 mines, so only the cell itself is
  // spared. It is the one safe cell, and opening it wins.
  for (let seed = 0; seed < 50; seed += 1)
    expect(dig({ ...tight, count: 15 }, 5, 'hard', 0, seeded(seed)).status).toBe('won');
});

describe('digging', () => {
  const rows = ['*....', '.....', '.....', '....*'];

  test('an empty cell opens everything up to the numbers, but no flag', () => {
    const flagged = flag(field(rows), 2);
    const next = dig(flagged, 15, 'normal', 0);
    // Cells 0 and 19 are mines and 2 has the flag. As 2 is safe but closed, the game goes on with
    // 17 cells paid.
    expect(next.cells.map(({ open }) => (open ? 1 : 0)).join('')).toBe('01011111111111111110');
    expect(next).toMatchObject({ status: 'playing', score: 17 * 15 });
  });

  test('the last safe cell wins, with a bonus for time', () => {
    // 500 seconds under par earn 1500 on top of the bonus of 1200; past par just the bonus is
    // left.
    expect(dig(field(rows), 15, 'normal', 100)).toMatchObject({ status: 'won', score: 18 * 15 + 2700 });
    expect(dig(field(rows), 15, 'normal', 700).score).toBe(18 * 15 + 1200);
  });

  test('a shield flags the mine; the next one loses', () => {
    const saved = dig(field(rows), 0, 'normal', 0);
    expect(saved).toMatchObject({ status: 'playing', shields: 0, score: 0 });
    expect(saved.cells[0]).toMatchObject({ flag: true, open: false });
    const lost = dig(saved, 19, 'normal', 0);
    expect(lost.status).toBe('lost');
    // A loss opens the mines without a flag, so the one that the shield flagged stays closed.
    expect(openCells(lost)).toEqual([19]);
    expect(dig(lost, 2, 'normal', 0)).toBe(lost);
    expect(hint(lost)).toBe(lost);
  });

  test('a satisfied number opens what is around it, a wrong flag included in the count', () => {
    const number = dig(field(['*.*', '...', '...', '...'], { shields: 0 }), 4, 'normal', 0);
    expect(openCells(dig(number, 4, 'normal', 0))).toEqual([4]);
    const right = dig(flag(flag(number, 0), 2), 4, 'normal', 0);
    expect(right.status).toBe('won');
    // Two flags match the number 2, but cell 2 is an unflagged mine and gets opened.
    expect(dig(flag(flag(number, 0), 1), 4, 'normal', 0).status).toBe('lost');
    const shielded = dig({ ...flag(flag(number, 0), 1), shields: 1 }, 4, 'normal', 0);
    expect(shielded).toMatchObject({ status: 'playing', shields: 0 });
    expect(shielded.cells[2].flag).toBe(true);
  });
});

describe('hints', () => {
  test('the first one points at the middle', () => {
    const hinted = hint(startMines('easy'));
    // Before planting, the hint is the middle cell: row 5 of 10, column 4 of 8.
    expect(hinted).toMatchObject({ hinted: 5 * 8 + 4, hints: 1 });
    expect(dig(hinted, 0, 'easy', 0, seeded(1)).hinted).toBe(null);
  });

  test('then at what the numbers give away, else at a safe cell beside an open one', () => {
    const number = dig(field(['*....', '.....', '....*']), 1, 'normal', 0);
    // The flag satisfies the 1 in cell 1, so its first closed safe neighbour is certain. Without
    // the flag, the choice is random among the safe cells that touch cell 1.
    expect(hint(flag(number, 0)).hinted).toBe(2);
    for (let seed = 0; seed < 20; seed += 1)
      expect([2, 5, 6, 7]).toContain(hint(number, seeded(seed)).hinted);
  });

  test('nothing is spent when no safe cell is left to show', () => {
    // The only safe cell has a flag, and hints pass over flagged cells.
    const state = flag(field(['*.']), 1);
    expect(hint(state)).toBe(state);
  });
});
