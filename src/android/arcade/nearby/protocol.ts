// What two phones say to each other. The host alone decides a move; the guest shows what it is sent.

import { randomInt } from '@/core/random';
import type { Seat } from '../seats';

export const NEARBY_GAME = 'tictactoe' as const;
export const VERSION = 2;
export const CODE_LENGTH = 6;
const LONGEST_MESSAGE = 1024;
/** Without the letters and digits that are taken for each other. */
const CODE_ALPHABET = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

export interface NearbyMatch {
  /** Nine cells in reading order: 0 empty, else the seat + 1. */
  board: number[];
  turn: Seat;
  winner: Seat | null;
  over: boolean;
  /** Rises with every move, so that a second tap on an old board is harmless. */
  version: number;
}

export type NearbyMessage =
  | { t: 'join'; v: typeof VERSION }
  | ({ t: 'state'; v: typeof VERSION } & NearbyMatch)
  | { t: 'move'; index: number; version: number }
  | { t: 'again' };

export const newCode = (): string =>
  Array.from({ length: CODE_LENGTH }, () => CODE_ALPHABET[randomInt(CODE_ALPHABET.length)]).join('');

const isUpTo = (highest: number, value: unknown): value is number =>
  Number.isSafeInteger(value) && (value as number) >= 0 && (value as number) <= highest;

function fieldsOf(text: string): Record<string, unknown> {
  try {
    return text.length > LONGEST_MESSAGE ? {} : (JSON.parse(text) ?? {});
  } catch {
    return {};
  }
}

/** A message made of checked fields only; null for whatever is to be ignored. */
export function readMessage(text: string): NearbyMessage | null {
  const { t, v, board, turn, winner, over, version, index } = fieldsOf(text);
  if (t === 'again') return { t };
  if (t === 'join') return v === VERSION ? { t, v } : null;
  if (!isUpTo(Infinity, version)) return null;
  if (t === 'move') return isUpTo(8, index) ? { t, index, version } : null;
  if (t !== 'state' || v !== VERSION || typeof over !== 'boolean') return null;
  if (!isUpTo(1, turn) || (winner !== null && !isUpTo(1, winner))) return null;
  const isBoard = Array.isArray(board) && board.length === 9 && board.every((cell) => isUpTo(2, cell));
  return isBoard ? { t, v, board, turn, winner, over, version } : null;
}
