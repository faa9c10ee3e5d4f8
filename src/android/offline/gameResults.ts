import { hasKept } from '@/core/outgoing/shelf';
import { lazyDoor } from '@/core/shell/lazyDoor';

const solo = lazyDoor(() => import('@/android/arcade/solo/host/results'));

/** Sends the results of games that a lost connection or an earlier start of the app has left. */
export async function sendLeftResults(userId: string): Promise<void> {
  if (hasKept(userId, 'solo-results')) await (await solo.open()).results.retryAll(userId);
}
