// Tic-tac-toe: the classic board, the 4×4 board, and the endless game where only three marks a seat stay.

import { type Random, randomInt } from '@/core/random';
import type { Difficulty } from '../difficulty';
import type { Seat, StepResult } from '../seats';
import { afterMark } from './afterMark';
import type { DuelPayload, DuelState } from './duelState';

/** Rows from the top, columns from the left, then the two diagonals: the first full one counts. */
function linesOf(size: number): number[][] {
  const steps = Array.from({ length: size }, (_, i) => i);
  return [
    ...steps.map((row) => steps.map((i) => row * size + i)),
    ...steps.map((column) => steps.map((i) => i * size + column)),
    steps.map((i) => i * (size + 1)),
    steps.map((i) => (i + 1) * (size - 1)),
  ];
}

export const LINES = { 3: linesOf(3), 4: linesOf(4) };

export function fullLine(board: readonly number[], mark: number): number[] {
  const lines = LINES[board.length === 16 ? 4 : 3];
  return lines.find((line) => line.every((cell) => board[cell] === mark)) ?? [];
}

export function applyTicTacToeMove(
  state: DuelState,
  seat: Seat,
  { index }: DuelPayload,
): StepResult<DuelState> {
  const cell = index as number;
  if (!Number.isInteger(index) || state.board[cell] !== 0) return { state, error: 'Choose an empty square.' };
  const board = withMark(state.board, cell, seat);
  return { state: afterMark(state, seat, board, fullLine(board, seat + 1), 'three_in_a_row') };
}

const withMark = (board: readonly number[], index: number, seat: Seat): number[] =>
  board.map((mark, cell) => (cell === index ? seat + 1 : mark));

const MARKS_KEPT = 3;

/** A move of the 4×4 or the endless game; nothing when it is refused. */
export function playVariant(state: DuelState, seat: Seat, index: number): DuelState | null {
  if (state.phase !== 'playing' || seat !== state.turnSeat) return null;
  if (!Number.isInteger(index) || state.board[index] !== 0) return null;
  const board = withMark(state.board, index, seat);
  if (!state.queues) return afterMark(state, seat, board, fullLine(board, seat + 1), 'line');
  const own = [...state.queues[seat], index];
  if (own.length > MARKS_KEPT) board[own.shift() as number] = 0;
  const queues: DuelState['queues'] = seat === 0 ? [own, state.queues[1]] : [state.queues[0], own];
  return { ...afterMark(state, seat, board, fullLine(board, seat + 1), 'line'), queues };
}

const SKILL: Record<Difficulty, number> = { easy: 0.45, normal: 0.8, hard: 1 };

/** Wins when it can, then blocks, then likes the centre; an easy bot often overlooks all three. */
export function chooseVariantMove(
  state: DuelState,
  seat: Seat,
  difficulty: Difficulty,
  random: Random = Math.random,
): number | null {
  const free = [...state.board.keys()].filter((cell) => state.board[cell] === 0);
  if (!free.length) return null;
  if (random() < SKILL[difficulty]) {
    const winning = (player: Seat) =>
      free.find((cell) => playVariant({ ...state, turnSeat: player }, player, cell)?.winnerSeat === player);
    const cell = winning(seat) ?? winning(1 - seat);
    if (cell !== undefined) return cell;
  }
  const middle = state.board.length === 16 ? [5, 6, 9, 10] : [4];
  const centre = difficulty === 'easy' ? [] : free.filter((cell) => middle.includes(cell));
  const choices = centre.length ? centre : free;
  return choices[randomInt(choices.length, random)];
}
