/** The server beats this often and the device answers; two missed beats mean that the line is dead. */
export const BEAT = 30_000;
export const longestSilence = (beat: number): number => 2 * beat + 10_000;

export interface Beat {
  kind: 'beat';
}
