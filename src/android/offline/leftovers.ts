import { accountGeneration } from '@/core/account';
import { accountFolder } from '@/core/data/offlineCache';
import { hasKept } from '@/core/outgoing/shelf';
import { wait } from '@/core/time/wait';
import { files } from '@/platform/storage/files';
import { unasked } from '@/platform/system/laterScripts';
import { givenUp } from './givingUp';
import { flush } from './outbox';

/** What goes out without its writer, by the names under which it is kept. */
const UNATTENDED = {
  'solo-results': async () => (await import('@/android/arcade/solo/host/results')).results,
  'boof-deeds': async () => (await import('@/poofs/deeds')).deeds,
  'taken-back': async () => (await import('@/messages/state/takenBack')).takenBack,
  /** The last, for its writer may be asked about it. */
  'given-up': async () => givenUp,
};

const closedOver = () => import('@/composer/send/closedOver');
const boofCalls = () => import('@/poofs/boofCalls');

const PATIENCE = 3000;

const hasDrafts = (userId: string) =>
  files.list(accountFolder(userId)).some((folder) => /\/(continues-|\w+-draft)[^/]*\/$/.test(folder));

/** What the server does not have yet of a kind. */
export const unsentOf = async (userId: string, name: keyof typeof UNATTENDED) =>
  hasKept(userId, name) ? (await UNATTENDED[name]()).at(userId) : [];

/** Sends what nobody has to look at again. */
async function sendUnattended(userId: string): Promise<void> {
  for (const [name, open] of Object.entries(UNATTENDED)) {
    if (hasKept(userId, name)) await (await unasked(async () => open())).retryAll(userId);
  }
}

/** The last chance of what a sign-out would delete. A device without a connection does not wait for it. */
export const sendBeforeSignOut = (userId: string): Promise<void> =>
  Promise.race([sendUnattended(userId).catch(() => {}), wait(PATIENCE)]);

/** Sends what a lost connection or an earlier start of the app has left and no writer has to see again. */
export async function sendLeftovers(userId: string): Promise<void> {
  void flush(userId, accountGeneration());
  if (hasDrafts(userId)) await (await unasked(closedOver)).sendClosedOver(userId);
  // Those in the making go when they are old.
  if (hasKept(userId, 'poofs')) await (await unasked(boofCalls)).leftBoofs(userId);
  await sendUnattended(userId);
}
