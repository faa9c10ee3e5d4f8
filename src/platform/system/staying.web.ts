import { BEAT } from '../network/beat';

export const STANDING_BEAT = BEAT;

/** A page runs for as long as it is open, and no longer. */
export async function stayRunning(): Promise<void> {}

export async function stopRunning(): Promise<void> {}

export function whenRoused(_work: (mayHaveSlept: boolean) => Promise<void>): void {}
