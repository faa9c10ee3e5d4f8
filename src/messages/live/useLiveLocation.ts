import { useSession } from '@/core/session';
import { useShareOf } from './share';
import { startShare, stopShare } from './sharing';

/** The signed-in user's live location. */
export function useLiveLocation() {
  const { userId } = useSession();
  return {
    share: useShareOf(userId),
    start: (threadId: string, seconds: number) => startShare(userId, threadId, seconds),
    stop: () => stopShare(userId),
  };
}
