import { hasKept } from '@/core/outgoing/shelf';
import { announcePosted } from '@/core/posting/postEvents';
import { lazyDoor } from '@/core/shell/lazyDoor';

const solo = lazyDoor(() => import('@/android/arcade/solo/host/results'));
const sharing = lazyDoor(() => import('./shares'));

/** Sends what a lost connection or an earlier start of the app has left and no writer has to see again. */
export async function sendLeftovers(userId: string): Promise<void> {
  if (hasKept(userId, 'solo-results')) await (await solo.open()).results.retryAll(userId);
  if (!hasKept(userId, 'shares')) return;
  await (await sharing.open()).shares.retryAll(userId);
  announcePosted();
}
