import { senses } from './testHooks';

export async function isLikelyDriving(_first: boolean): Promise<boolean> {
  return senses().driving === true;
}
