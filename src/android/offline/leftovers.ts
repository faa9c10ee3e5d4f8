import type { SoloGame } from '@/android/arcade/catalogue';
import { accountGeneration } from '@/core/account';
import { accountFolder } from '@/core/data/offlineCache';
import { hasKept } from '@/core/outgoing/shelf';
import { announcePosted } from '@/core/posting/postEvents';
import { lazyDoor } from '@/core/shell/lazyDoor';
import { wait } from '@/core/time/wait';
import { files } from '@/platform/storage/files';
import { tellGivenUp } from './givingUp';
import { flush } from './outbox';

const solo = lazyDoor(() => import('@/android/arcade/solo/host/results'));
/** Earlier versions kept the pictures of posts here that are shared by one tap. */
const sharing = lazyDoor(() => import('@/core/outgoing/outgoing'));
const poofs = lazyDoor(() => import('@/poofs/deeds'));
const composing = lazyDoor(() => import('@/composer/send/closedOver'));

const PATIENCE = 3000;

const hasDrafts = (userId: string) =>
  files.list(accountFolder(userId)).some((folder) => /\/(continues-|\w+-draft)[^/]*\/$/.test(folder));

/** The solo games whose results the server does not have yet, one for each result. */
export async function unsentGames(userId: string): Promise<SoloGame[]> {
  if (!hasKept(userId, 'solo-results')) return [];
  const waiting = await (await solo.open()).results.at(userId);
  return waiting.map(({ place }) => place as SoloGame);
}

/** The ends of the paths by which the server is still to hear what was done with Poofs: "report", "discard". */
export async function unsentPoofDeeds(userId: string): Promise<string[]> {
  if (!hasKept(userId, 'boof-deeds')) return [];
  const waiting = await (await poofs.open()).deeds.at(userId);
  return waiting.map(({ path }) => path.slice(path.lastIndexOf('/') + 1));
}

/** Sends what nobody has to look at again. */
export async function sendUnattended(userId: string): Promise<void> {
  if (hasKept(userId, 'solo-results')) await (await solo.open()).results.retryAll(userId);
  if (hasKept(userId, 'boof-deeds')) await (await poofs.open()).deeds.retryAll(userId);
  if (!hasKept(userId, 'shares')) return;
  await (await sharing.open()).createOutgoing('shares', { unattended: true }).retryAll(userId);
  announcePosted();
}

/** The last chance of what a sign-out would delete. A device without a connection does not wait for it. */
export const sendBeforeSignOut = (userId: string): Promise<void> =>
  Promise.race([sendUnattended(userId).catch(() => {}), wait(PATIENCE)]);

/** Sends what a lost connection or an earlier start of the app has left and no writer has to see again. */
export async function sendLeftovers(userId: string): Promise<void> {
  void flush(userId, accountGeneration());
  tellGivenUp(userId).catch(() => {});
  if (hasDrafts(userId)) await (await composing.open()).sendClosedOver(userId);
  await sendUnattended(userId);
}
