// The one public record of the two-seat games: nothing is hidden in a duel, so boards draw it as it is.
import type { Pair } from '@/design/sentence';
import type { Seat } from '../seats';
import type { PieceLetter } from './chessRules';

export type DuelGame = 'chess' | 'wizards_chess' | 'connect_four' | 'tictactoe';

export type DuelResult =
  | 'check'
  | 'checkmate'
  | 'draw'
  | 'four_in_a_row'
  | 'three_in_a_row'
  | 'line'
  | 'resignation'
  | 'stalemate'
  | 'insufficient_material'
  | 'fifty_moves'
  | 'repetition';

export interface DuelState {
  game: DuelGame;
  phase: 'playing' | 'finished';
  activeSeats: Seat[];
  turnSeat: Seat;
  turnCount: number;
  winnerSeat: Seat | null;
  /** "check" is the only result of a match that goes on. */
  result: DuelResult | null;
  /** The grid row by row from the top: 0 empty, else the seat + 1. Unused in chess. */
  board: number[];
  moves: string[];
  fen: string | null;
  /** Chess only: from, to and promotion letter, such as e7e8q. */
  legalMoves: string[];
  winningLine: number[];
  magic: WizardMagic | null;
  /** Endless tic-tac-toe: each seat's cells, oldest first. */
  queues?: [number[], number[]];
  turnDeadlineAt: number | null;
  forfeitedSeats: Seat[];
}

/** An action's fields as they arrive, unchecked. */
export interface DuelPayload {
  move?: unknown;
  column?: unknown;
  index?: unknown;
  spell?: unknown;
  square?: unknown;
  square2?: unknown;
}

export const WIZARD_SPELLS = ['incendio', 'protego', 'apparate'] as const;
export type WizardSpell = (typeof WIZARD_SPELLS)[number];
export const SPELL_NAMES: Record<WizardSpell, Pair> = {
  incendio: ['Incendio', 'إنسنديو'],
  protego: ['Protego', 'بروتيغو'],
  apparate: ['Apparate', 'أباريت'],
};

/** Squares run from 0 (a8) to 63 (h1). */
export interface WizardMagic {
  /** Casts left, by seat. */
  charges: [Record<WizardSpell, number>, Record<WizardSpell, number>];
  runes: number[];
  /** This seat's piece on the square cannot be taken or burned by the other seat. */
  ward: { square: number; seat: Seat } | null;
  /** The side to move has no chess move left but can cast. */
  spellOnly: boolean;
  /** What happened last, in English. */
  log: string;
  /** The same in both languages; matches from before have none. */
  told?: Pair;
  event: WizardEvent | null;
  lastMove: { from: number; to: number } | null;
  targets: Record<WizardSpell, number[]>;
  /** The pieces each seat has removed. */
  captured: [PieceLetter[], PieceLetter[]];
  /** How often each position stood. */
  positions: Record<string, number>;
}

export interface WizardEvent {
  kind: 'move' | 'capture' | 'rune' | 'checkmate' | WizardSpell;
  squares: number[];
  victim: 'w' | 'b' | null;
}
