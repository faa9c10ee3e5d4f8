/** Red, amber, green and blue: a seat has the colour at its index modulo 4. */
export const SEAT_COLORS = ['#E5484D', '#E9A100', '#2F9E6B', '#3B82F6'] as const;

/** Coins, prizes and medals, in every look. */
export const GOLD = '#D9A520';
