/*
 * Checks that generated puzzles have exactly one solution, and how placing, notes, erasing, undo
 * and hints change the state and the score. Most tests open a few cells of one solved board, so
 * that the expected points can be worked out by hand. Seeds fix the random choices. Where an
 * operation must not apply, several tests ask for the very same object back, not just an equal
 * one.
 */
import { describe, expect, test } from 'vitest';
import { DIFFICULTIES, type Difficulty } from '@/android/arcade/difficulty';
import { frozen } from '@/android/arcade/testing/matches';
import { seeded } from '@/core/random';
import { GIVENS, UNITS } from './puzzle';
import {
  autoNotes,
  candidates,
  countSolutions,
  erase,
  note,
  place,
  type SudokuState,
  startSudoku,
  takeHint,
  undo,
} from './rules';

const solved = startSudoku('easy', seeded(1)).solution;

/** A game in which only these cells are still open. */
function open(cells: number[], rest: Partial<SudokuState> = {}): SudokuState {
  const board = solved.map((digit, cell) => (cells.includes(cell) ? 0 : digit));
  // Units that are full from the start must count as done, or the first digit placed would earn
  // 150 points for each of them as well.
  const full = UNITS.filter((unit) => unit.cells.every((cell) => board[cell] !== 0));
  // The base is a normal game, so the third mistake ends it, whatever difficulty a test gives to
  // place. What is in rest comes last and wins.
  return frozen({
    ...startSudoku('normal', seeded(2)),
    solution: solved,
    board,
    given: board.map((digit) => digit !== 0),
    done: full.map(({ name }) => name),
    ...rest,
  });
}

/**
 * Another digit from 1 to 9: 4 gives 5, and 9 gives 1.
 */
const wrong = (cell: number) => (solved[cell] % 9) + 1;

test('solutions are counted up to the limit and the budget', () => {
  expect(countSolutions(solved)).toBe(1);
  expect(countSolutions(Array(81).fill(0))).toBe(2);
  // With no steps allowed the search gives up at once and answers the limit, although this board
  // has one solution.
  expect(countSolutions(solved, 3, 0)).toBe(3);
  const clash = [...solved];
  clash[0] = 0;
  clash[1] = solved[0];
  // Cell 0 has no digit left: its row lacks only the old digit of cell 1, which column 0 already
  // holds elsewhere.
  expect(countSolutions(clash)).toBe(0);
});

test.each(DIFFICULTIES)('%s puzzles have exactly one solution', (difficulty) => {
  for (let seed = 0; seed < 40; seed += 1) {
    const { solution, board } = startSudoku(difficulty, seeded(seed));
    for (const { cells } of UNITS) expect(new Set(cells.map((cell) => solution[cell])).size).toBe(9);
    expect(board.every((digit, cell) => digit === 0 || digit === solution[cell])).toBe(true);
    // Without a budget the search runs to its end, so a 1 here cannot come from giving up early.
    expect(countSolutions(board, 2, Number.POSITIVE_INFINITY)).toBe(1);
    const givens = board.filter((digit) => digit !== 0).length;
    // Digits go in pairs, so the last pair may pass the target by one: an easy puzzle can go from
    // 44 to 42 with a target of 43.
    expect(givens).toBeGreaterThanOrEqual(GIVENS[difficulty] - 1);
    // Some hard ones cannot lose any more digits.
    expect(givens).toBeLessThanOrEqual(GIVENS[difficulty] + (difficulty === 'hard' ? 5 : 0));
  }
  expect(startSudoku(difficulty, seeded(7))).toEqual(startSudoku(difficulty, seeded(7)));
});

describe('placing', () => {
  test('streaks, full rows and boxes, and the bonus at the end', () => {
    // Only column 1 gets full, as cells 0 and 9 keep the row and the box open: 150 on top of 120
    // for the digit and 10 for a streak of one.
    const hard = place(open([0, 1, 9]), 1, solved[1], 'hard', 0);
    expect(hard.score).toBe(3 * 40 + 10 + 150);
    const three = place(open([0, 80]), 0, solved[0], 'normal', 0);
    expect([three.score, three.done.slice(-3)]).toEqual([80 + 10 + 450, ['r0', 'c0', 'b0']]);
    const streak = place(open([0, 80], { streak: 40 }), 0, solved[0], 'normal', 0);
    // The streak of 41 counts as 12, hence 120.
    expect(streak.score).toBe(80 + 120 + 450);

    const last = (seconds: number, mistakes: number) => {
      const { status, score } = place(open([0], { mistakes }), 0, solved[0], 'normal', seconds);
      // The last digit itself brings 80 + 10 + 450 = 540; what remains is the bonus for speed and
      // for no mistakes.
      return [status, score - 540];
    };
    // 900 - 2 * 200 + 500 = 1000, then 0 + 500. At 900 seconds the speed bonus would be negative
    // and is cut to 0, and the mistake costs the other 500.
    expect([last(200, 0), last(450, 0), last(900, 1)]).toEqual([
      ['won', 1000],
      ['won', 500],
      ['won', 0],
    ]);
  });

  test('wrong digits never enter the board, and the third ends the game', () => {
    let state = place(open([0, 1], { streak: 5 }), 0, wrong(0), 'normal', 0);
    // A mistake adds nothing to past, so undo cannot take it back.
    expect(state).toMatchObject({ mistakes: 1, streak: 0, status: 'playing', past: [] });
    expect(state.board[0]).toBe(0);
    for (const cell of [0, 1]) state = place(state, cell, wrong(cell), 'normal', 0);
    expect(state.status).toBe('lost');
    expect(place(state, 0, solved[0], 'normal', 0)).toBe(state);
    expect([erase(state, 0), undo(state), autoNotes(state), note(state, 0, 1)]).toEqual(Array(4).fill(state));
  });
});

test('notes follow the digits, and undo brings them back', () => {
  const state = open([0, 1, 80]);
  const digit = solved[0];
  const noted = note(note(state, 1, digit), 80, digit);
  expect(noted.notes[1]).toBe(1 << digit);
  expect(note(noted, 1, digit).notes[1]).toBe(0);
  expect(note(noted, 2, digit)).toBe(noted);
  const placed = place(noted, 0, digit, 'normal', 0);
  // Cell 1 shares a row with cell 0 and loses the note; cell 80 shares no unit with it and keeps
  // its own.
  expect([placed.notes[1], placed.notes[80]]).toEqual([0, 1 << digit]);
  const back = undo(placed);
  expect(back).toMatchObject({ board: noted.board, notes: noted.notes, score: placed.score });
  const auto = autoNotes(state);
  expect([auto.notes[0], auto.notes[5]]).toEqual([candidates(state.board, 0), 0]);
});

test('a digit that was there before scores nothing, however it went and came', () => {
  const again = (filled: SudokuState, removed: SudokuState) => {
    const { score, streak, board } = place(removed, 0, solved[0], 'normal', 0);
    // The cell stays in found and its units in done after the digit is gone, so neither digit nor
    // units pay twice.
    expect([score, streak, board[0]]).toEqual([filled.score, filled.streak, solved[0]]);
  };
  const placed = place(open([0, 80]), 0, solved[0], 'normal', 0);
  const erased = erase(placed, 0);
  expect(erase(erased, 0)).toBe(erased);
  expect(erase(erased, 40)).toBe(erased);
  again(placed, erased);
  again(placed, undo(placed));
  const hinted = takeHint(open([0, 80]), 0).state;
  again(hinted, erase(hinted, 0));
});

test('a hint fills the cell, or the easiest one when it is filled', () => {
  // Each open cell in the top three rows has three choices and cell 80 only one, so a hint on the
  // filled cell 50 goes there. It completes r8 and b8 for 300; column 8 stays open.
  const state = open([...Array(27).keys(), 80], { streak: 4, hints: 2 });
  expect(takeHint(state, 1).cell).toBe(1);
  const hinted = takeHint(state, 50);
  expect(hinted.cell).toBe(80);
  expect(hinted.state).toMatchObject({ hints: 1, streak: 0, score: 300 });
  const none = { ...state, hints: 0 };
  expect(takeHint(none, 1)).toEqual({ state: none, cell: 1 });
  const won = takeHint(open([0]), 0).state;
  // Winning by a hint pays the three units, but neither the digit nor the bonus at the end.
  expect([won.status, won.score]).toEqual(['won', 450]);
});

test('a whole game, placed cell by cell', () => {
  const difficulty: Difficulty = 'hard';
  let state = startSudoku(difficulty, seeded(3));
  for (let cell = 0; cell < 81; cell += 1)
    state = place(frozen(state), cell, state.solution[cell], difficulty, 100);
  expect(state).toMatchObject({ status: 'won', mistakes: 0 });
  // Given cells pass through place unchanged. More than 40 digits are placed, so past is at its
  // cap.
  expect([state.done.length, state.past.length]).toEqual([27, 40]);
});
