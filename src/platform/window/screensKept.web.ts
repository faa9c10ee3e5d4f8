/** The browser's own history leads to each. */
export const SCREENS_KEPT = Number.POSITIVE_INFINITY;
