// What the boards of the two games of secret roles share.

import { isRecord } from '@/core/isRecord';
import type { Pair, Value } from '@/design/sentence';
import { GREEN, RED } from '../../kit/colors';
import type { Seat } from '../../seats';

/** The evil side, bad news and suspicion. */
export const BAD = RED;
export const GOOD = GREEN;

export interface RosterEntry {
  seat: Seat;
  alive: boolean;
  note: string;
  tone?: string;
}

/** Chooses the reader's half of a pair of texts. */
export type Picker = (pair: Pair) => string;

/** "Sami, Maya" in both languages. */
export function listOf(items: Value[]): Pair {
  const places = items.map((_, index) => `{${index}}`);
  return [places.join(', '), places.join('، '), Object.fromEntries(items.entries())];
}

export const YOU: Pair = ['you', 'أنت'];
export const CHOOSE_A_PLAYER: Pair = ['Choose a player', 'اختار لاعب'];

/** A stored record by seat, or nothing for a text that is none. */
export function parseBySeat<Value>(text: string): Record<Seat, Value> | undefined {
  const record = JSON.parse(text);
  return isRecord(record) ? (record as Record<Seat, Value>) : undefined;
}
