/*
 * Keeps a player's private read of each seat on the phone and steps it through a fixed cycle with
 * every tap.
 */
import { storedPer } from '@/core/data/storedValue';
import type { Pair } from '@/design/sentence';
import type { Seat } from '../../seats';
import { BAD, GOOD, parseBySeat } from './town';

/**
 * The order is the cycle of taps, and 'clear' also stands for a seat without a read.
 */
const READS = ['clear', 'trust', 'suspect', 'mafia'] as const;
type Read = (typeof READS)[number];

const READ_TAGS: Record<Read, { label: Pair; color?: string }> = {
  clear: { label: ['Clear', 'ما عليه'] },
  trust: { label: ['Trust', 'أثق فيه'], color: GOOD },
  suspect: { label: ['Sus', 'مشكوك'], color: '#E9A100' },
  mafia: { label: ['Mafia?', 'مافيا؟'], color: BAD },
};

/**
 * Stored values are not checked one by one, so an unknown read falls back to 'clear' here.
 */
export const tagOf = (read: Read | undefined) => READ_TAGS[READS.find((known) => known === read) ?? 'clear'];

const readsAt = storedPer<Record<Seat, Read>>((id) => `zemb.mafia.reads.${id}`, {
  fallback: {},
  parse: parseBySeat,
});

/** What a player thinks of each of the others. It never leaves the phone. */
export function useReads(roomId: string, userId: string | null) {
  const stored = readsAt(`${roomId}.${userId ?? 'guest'}`);
  const reads = stored.use();
  function next(seat: Seat) {
    // After 'mafia' comes (3 + 1) % 4 = 0, 'clear' again. An unknown read has index -1 and lands
    // there too.
    const read = READS[(READS.indexOf(reads[seat] ?? 'clear') + 1) % READS.length];
    void stored.update((held) => ({ ...held, [seat]: read }));
  }
  return [reads, next] as const;
}
