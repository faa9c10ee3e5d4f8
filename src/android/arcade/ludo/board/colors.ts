import { GREEN, RED, TEAL } from '../../kit/colors';

/** By seat. They are the same in every look: an accent of gold or green would be another player's colour. */
export const SEAT_TINTS = [RED, TEAL, '#E9A100', GREEN];
