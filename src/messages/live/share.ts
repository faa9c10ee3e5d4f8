import { accountCode } from '@/core/account';
import { storedPer } from '@/core/data/storedValue';

export interface LiveLocationShare {
  /** The user who started it. */
  owner: string;
  thread: string;
  /** The message that began it. */
  target: string;
  /** Its end, in milliseconds. */
  until: number;
  /** The id of the message that ends it, from the moment at which it is to end. Its readers may not know yet. */
  ending?: string;
}

/** An account has one at most. It lies on the device, so that its owner can end it after a restart too. */
export const shareOf = storedPer<LiveLocationShare | null>(
  (userId) => `zemb.live-location.${accountCode(userId)}`,
  { fallback: null, parse: JSON.parse },
);

export const useShareOf = (userId: string | null): LiveLocationShare | null => shareOf(userId ?? '').use();
