// What the boards of the two games of secret roles share.

import { isRecord } from '@/core/isRecord';
import type { Pair } from '../../catalogue';
import { GREEN, RED } from '../../kit/colors';
import type { Seat } from '../../seats';
import { type ArcadeRoom, seatAt } from '../../table/room';

/** The evil side, bad news and suspicion. */
export const BAD = RED;
export const GOOD = GREEN;

/** A player who has left the table is known by the number of the seat. */
export const seatName = (room: ArcadeRoom<unknown>, seat: Seat): string =>
  seatAt(room, seat)?.name ?? `#${seat + 1}`;

export interface RosterEntry {
  seat: Seat;
  alive: boolean;
  note: string;
  tone?: string;
}

/** Chooses the reader's half of a pair of texts. */
export type Picker = (pair: Pair) => string;

/** "Sami, Maya" in both languages. */
export const listOf = (items: string[]): Pair => [items.join(', '), items.join('، ')];

export const YOU: Pair = ['you', 'أنت'];
export const CHOOSE_A_PLAYER: Pair = ['Choose a player', 'اختار لاعب'];

/** A stored record by seat, or nothing for a text that is none. */
export function parseBySeat<Value>(text: string): Record<Seat, Value> | undefined {
  const record = JSON.parse(text);
  return isRecord(record) ? (record as Record<Seat, Value>) : undefined;
}
