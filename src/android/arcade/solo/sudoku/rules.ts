// A game of Sudoku: only right digits enter the board. Every operation answers a new state, or the very same
// one when it does not apply.

import type { Random } from '@/core/random';
import type { Difficulty } from '../../difficulty';
import { candidates, makePuzzle, PEERS, sizeOf, UNITS } from './puzzle';

export { candidates, countSolutions } from './puzzle';

interface Snapshot {
  board: readonly number[];
  notes: readonly number[];
}

export interface SudokuState extends Snapshot {
  solution: readonly number[];
  given: readonly boolean[];
  /** Cell by cell in reading order: 0 is empty. */
  board: readonly number[];
  /** Pencil marks: bit d stands for digit d. */
  notes: readonly number[];
  mistakes: number;
  maxMistakes: number;
  /** Hints left. */
  hints: number;
  /** Right digits since the last mistake or hint. */
  streak: number;
  score: number;
  status: 'playing' | 'won' | 'lost';
  /** For undo, oldest first. */
  past: readonly Snapshot[];
  /** The names of the rows, columns and boxes that were full once. */
  done: readonly string[];
  /** The cells that were filled once: to erase a digit and enter it again brings nothing. */
  found: readonly number[];
}

const MAX_PAST = 40;
const UNIT_POINTS = 150;

export const SUDOKU_SCORING: Record<Difficulty, { mult: number; speed: number; clean: number }> = {
  easy: { mult: 1, speed: 450, clean: 250 },
  normal: { mult: 2, speed: 900, clean: 500 },
  hard: { mult: 3, speed: 1400, clean: 900 },
};

const isFull = (board: readonly number[]) => !board.includes(0);
const fullUnits = (board: readonly number[]) =>
  UNITS.filter(({ cells }) => cells.every((cell) => board[cell] !== 0)).map(({ name }) => name);

export function startSudoku(difficulty: Difficulty, random: Random = Math.random): SudokuState {
  const { solution, puzzle } = makePuzzle(difficulty, random);
  return {
    solution,
    given: puzzle.map((digit) => digit !== 0),
    board: puzzle,
    notes: puzzle.map(() => 0),
    mistakes: 0,
    maxMistakes: difficulty === 'easy' ? 5 : 3,
    hints: difficulty === 'hard' ? 2 : 3,
    streak: 0,
    score: 0,
    status: 'playing',
    past: [],
    done: fullUnits(puzzle),
    found: [],
  };
}

const withCell = (cells: readonly number[], cell: number, value: number): number[] =>
  cells.map((old, i) => (i === cell ? value : old));

const remember = ({ past, board, notes }: SudokuState): Snapshot[] =>
  [...past, { board, notes }].slice(-MAX_PAST);

function fill(state: SudokuState, cell: number, digit: number): SudokuState {
  const board = withCell(state.board, cell, digit);
  const notes = withCell(state.notes, cell, 0);
  for (const peer of PEERS[cell]) notes[peer] &= ~(1 << digit);
  const completed = fullUnits(board).filter((name) => !state.done.includes(name));
  return {
    ...state,
    board,
    notes,
    past: remember(state),
    done: [...state.done, ...completed],
    found: [...new Set([...state.found, cell])],
    score: state.score + UNIT_POINTS * completed.length,
  };
}

export function place(
  state: SudokuState,
  cell: number,
  digit: number,
  difficulty: Difficulty,
  seconds: number,
): SudokuState {
  if (state.status !== 'playing' || state.given[cell] || state.board[cell] === digit) return state;
  if (digit !== state.solution[cell]) {
    const mistakes = state.mistakes + 1;
    return { ...state, mistakes, streak: 0, status: mistakes >= state.maxMistakes ? 'lost' : 'playing' };
  }
  const { mult, speed, clean } = SUDOKU_SCORING[difficulty];
  const next = fill(state, cell, digit);
  if (!state.found.includes(cell)) {
    next.streak += 1;
    next.score += 40 * mult + 10 * Math.min(next.streak, 12);
  }
  if (isFull(next.board)) {
    next.status = 'won';
    next.score += Math.max(0, speed - 2 * seconds) + (state.mistakes === 0 ? clean : 0);
  }
  return next;
}

export function note(state: SudokuState, cell: number, digit: number): SudokuState {
  if (state.status !== 'playing' || state.board[cell] !== 0) return state;
  const notes = withCell(state.notes, cell, state.notes[cell] ^ (1 << digit));
  return { ...state, notes, past: remember(state) };
}

export function erase(state: SudokuState, cell: number): SudokuState {
  const isBlank = state.board[cell] === 0 && state.notes[cell] === 0;
  if (state.status !== 'playing' || state.given[cell] || isBlank) return state;
  return {
    ...state,
    board: withCell(state.board, cell, 0),
    notes: withCell(state.notes, cell, 0),
    past: remember(state),
  };
}

/** Points, mistakes and hints stay as they are. */
export function undo(state: SudokuState): SudokuState {
  const before = state.past.at(-1);
  if (state.status !== 'playing' || !before) return state;
  return { ...state, ...before, past: state.past.slice(0, -1) };
}

export function autoNotes(state: SudokuState): SudokuState {
  if (state.status !== 'playing') return state;
  const notes = state.board.map((digit, cell) => (digit === 0 ? candidates(state.board, cell) : 0));
  return { ...state, notes, past: remember(state) };
}

/** The empty cell that leaves the least choice. */
function easiestCell(board: readonly number[]): number {
  let easiest = -1;
  let fewest = 10;
  board.forEach((digit, cell) => {
    const choices = digit === 0 ? sizeOf(candidates(board, cell)) : 10;
    if (choices >= fewest) return;
    easiest = cell;
    fewest = choices;
  });
  return easiest;
}

/** Fills the cell, or the easiest one when it is filled already, and answers which one that was. */
export function takeHint(state: SudokuState, cell: number): { state: SudokuState; cell: number } {
  const target = state.board[cell] === 0 ? cell : easiestCell(state.board);
  if (state.status !== 'playing' || state.hints <= 0 || target < 0) return { state, cell };
  const next = fill(state, target, state.solution[target]);
  next.hints -= 1;
  next.streak = 0;
  if (isFull(next.board)) next.status = 'won';
  return { state: next, cell: target };
}
