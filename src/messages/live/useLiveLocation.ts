/*
 * Ties the stored share and the calls that start and stop it to the session's user id, so callers
 * give none.
 */
import { useSession } from '@/core/session';
import { stopShare } from './ending';
import { useShareOf } from './share';
import { startShare } from './sharing';

/** The signed-in user's live location. */
export function useLiveLocation() {
  const { userId } = useSession();
  return {
    share: useShareOf(userId),
    start: (threadId: string, seconds: number) => startShare(userId, threadId, seconds),
    stop: () => stopShare(userId),
  };
}
