// The arcade's colours that are the same in every look.

/** Coins, prizes and medals. */
export const GOLD = '#D9A520';
/** Words on gold: white ones are lost there. */
export const ON_GOLD = '#17171A';
export const GREEN = '#2F9E6B';
export const RED = '#E5484D';
export const TEAL = '#22A6B3';

/**
 * The blocks of the puzzles, by a block's colour index. Nothing else tells them apart: a bluer violet is as good as the
 * blue to whoever does not see green.
 */
export const BLOCK_COLORS = [RED, '#3B82F6', GREEN, '#E9A100', '#B044D8', TEAL] as const;

/** A seat has the colour at its index modulo 4. */
export const SEAT_COLORS = [RED, '#E9A100', GREEN, '#3B82F6'] as const;

export const seatColor = (seat: number): string => SEAT_COLORS[seat % SEAT_COLORS.length];
