/*
 * Stores a note for each seat of a table and fills whatever a note lacks from a blank one.
 */
import { storedPer } from '@/core/data/storedValue';
import type { Seat } from '../../seats';
import type { WaterTowerRoleId } from '../waterTowerRoles';
import { parseBySeat } from './town';

export interface TownNote {
  lean: 'good' | 'unknown' | 'evil';
  role?: WaterTowerRoleId;
  text: string;
}

const BLANK: TownNote = { lean: 'unknown', text: '' };

const notesAt = storedPer<Record<Seat, TownNote>>((roomId) => `zemb.watertower.notes.${roomId}`, {
  fallback: {},
  parse: parseBySeat,
});

/** The notes on the players of one table. They belong to the phone, whoever is signed in. */
export function useTownNotes(roomId: string) {
  const stored = notesAt(roomId);
  const notes = stored.use();
  return {
    noteOn: (seat: Seat): TownNote => ({ ...BLANK, ...notes[seat] }),
    // Later spreads win: the change goes over the held note, and that over the blank. Writing only
    // a text on a fresh seat gives lean 'unknown' with that text, and the other seats stay as they
    // were.
    write: (seat: Seat, change: Partial<TownNote>) =>
      void stored.update((held) => ({ ...held, [seat]: { ...BLANK, ...held[seat], ...change } })),
  };
}
