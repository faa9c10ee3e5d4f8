import { clamp } from '../clamp';

/** How far the server's clock is ahead of this device's. */
let ahead = 0;

/**
 * The time by the server's clock, for all that is compared with a time of the server or sent to it. A device may run
 * hours slow or fast; until the first answer its own clock has to do.
 */
export const serverNow = (): number => Date.now() + ahead;

/**
 * Takes in the time that an answer tells. It was written at some moment since the question, so as long as what is
 * known fits into that while, a slow answer moves no countdown.
 */
export function noteServerTime(time: number, askedAt: number): void {
  ahead = clamp(ahead, time - Date.now(), time - askedAt);
}
