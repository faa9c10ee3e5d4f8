import { createStore } from '@/core/store';

export interface LiveLocationShare {
  /** The user who started it. */
  owner: string;
  thread: string;
  /** The message that began it. */
  target: string;
  /** Its end, in milliseconds. */
  until: number;
}

/** There is one at most. It outlives a sign-out, but rests until its owner is back. */
export const runningShare = createStore<LiveLocationShare | null>(null);

export function useShareOf(userId: string | null): LiveLocationShare | null {
  const share = runningShare.use();
  return share?.owner === userId ? share : null;
}
