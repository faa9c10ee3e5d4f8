/*
 * Answers from the `driving` flag of `senses()`; an unset flag means no.
 */
import { senses } from './senses';

export async function isLikelyDriving(_first: boolean): Promise<boolean> {
  return senses().driving === true;
}
