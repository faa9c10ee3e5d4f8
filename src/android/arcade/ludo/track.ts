// The squares of the Ludo board, and where a token stands on them.
import type { Pair } from '@/design/sentence';
import type { Seat } from '../seats';

/** Colours of seats 0 to 3. */
export const LUDO_COLORS = ['red', 'cyan', 'gold', 'green'] as const;

/** The shared square on which each seat enters. */
export const LUDO_START_OFFSETS = [0, 13, 26, 39] as const;

/** The entry squares and those eight beyond them: nobody is captured there. */
export const LUDO_SAFE_GLOBAL: ReadonlySet<number> = new Set([0, 8, 13, 21, 26, 34, 39, 47]);

export const LUDO_TRACK_LENGTH = 52;

// A token's progress: -1 in the yard, 0 to 50 on the shared track, 51 to 55 in its home lane, 56 home.
export const LUDO_YARD = -1;
export const LUDO_OUTER_MAX = 50;
export const LUDO_HOME_PROGRESS = 56;

/** The shared square of a token; none in the yard, in the home lane and at home. */
export const globalTrackIndex = (seat: Seat, progress: number): number | null =>
  progress < 0 || progress > LUDO_OUTER_MAX
    ? null
    : ((LUDO_START_OFFSETS[seat] ?? 0) + progress) % LUDO_TRACK_LENGTH;

/** Where a roll takes a token: any six that lets it leave the yard puts it on the entry square. */
export const progressAfter = (progress: number, dice: number): number =>
  progress === LUDO_YARD ? 0 : progress + dice;

const IN_ARABIC = { red: 'الأحمر', cyan: 'السماوي', gold: 'الذهبي', green: 'الأخضر' };

export function colorCalled(seat: Seat): Pair {
  const color = LUDO_COLORS[seat] ?? LUDO_COLORS[0];
  return [color.toUpperCase(), IN_ARABIC[color]];
}
export const colorName = (seat: Seat): string => colorCalled(seat)[0];
