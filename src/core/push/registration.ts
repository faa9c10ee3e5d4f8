/*
 * Keeps a user's two push registrations in step with the server: the messaging token and this
 * device's embedded channel. startPush starts the channel, lifts the opt-out and registers the
 * token; syncPush registers the channel later, once the native side reports it ready.
 * removeFcmPush and removePush end one each. Each registration is remembered in memory so that it
 * is not repeated within a minute, and the signal of the account's scope ends work for a user who
 * is no longer current.
 */
import { stopIfAborted } from '@/core/abort';
import { accountScope } from '@/core/account';
import { request } from '@/core/api';
import { hasStatus } from '@/core/failure';
import { ORIGIN } from '@/core/mediaUrls';
import { within } from '@/core/time/within';
import { createQueue } from '@/platform/queue';
import { deleteItem, getItem, setItem } from '@/platform/storage/secureStore';
import { ZembNative } from '@/platform/zembNative';
import { read } from '@/platform/zembNative/answers';

export interface PushConfig {
  config: null | { embedded: boolean; origin: string };
}

export interface PushDeviceRegistration {
  token: string;
  environment: 'fcm';
  appVersion?: string;
}

export interface EmbeddedPushRegistration {
  owner: string;
  installation: string;
  endpoint: string;
  p256dh: string;
  auth: string;
  appVersion?: string;
}

const REPEAT_AFTER = 60_000;
const REMOVAL_LIMIT = 4000;

/**
 * Filled at once when a removal is asked for, so a registration already running sees it. The
 * stored key holds the same choice for when this set is empty.
 */
const optedOut = new Set<string>();
/**
 * Written only after the server and the native side have both accepted, so a failed attempt is not
 * held back by the repeat limit.
 */
let lastToken: { owner: string; token: string; time: number } | undefined;
let lastEmbedded: { owner: string; fingerprint: string; time: number } | undefined;

const optOutKey = (owner: string) => `zemb.fcm.disabled.${owner}`;

/** Runs the jobs of the messaging token one after another, so that no removal overtakes a registration. */
const inTurn = createQueue();

/**
 * Name "2.1" with code 40 gives "2.1 (40)". A failure gives undefined, so that a registration goes
 * out without a version rather than not at all.
 */
async function versionText(): Promise<string | undefined> {
  try {
    const { versionName, versionCode } = await read(ZembNative.appUpdateInfo());
    return `${versionName} (${versionCode})`;
  } catch {
    return undefined;
  }
}

const messagingToken = () => ZembNative.fcmToken().catch(() => null);

/** Registers the messaging token for the owner; false when there is nothing to register. */
export function syncFcmPush(owner: string): Promise<boolean> {
  const scope = accountScope(owner);
  // A function and not a value, because the account or the opt-out can change during each wait.
  const unwanted = () => !scope || scope.signal.aborted || optedOut.has(owner);
  return inTurn(async () => {
    // Asked before the read to save it, and again after it for a change that came meanwhile.
    if (unwanted() || (await getItem(optOutKey(owner))) === '1' || unwanted()) return false;
    const token = await messagingToken();
    if (!token) return false;
    // Both owner and token must match. A registration 59 999 ms old is then left as it is, and one
    // of 60 000 ms is sent again.
    const known = lastToken?.owner === owner && lastToken.token === token;
    if (known && Date.now() - lastToken!.time < REPEAT_AFTER) return true;
    const body: PushDeviceRegistration = { token, environment: 'fcm', appVersion: await versionText() };
    await request('/api/mobile/push-devices', { method: 'POST', body, signal: scope!.signal, again: true });
    // A removal may have come during the request. The owner is then not set, and the removal,
    // queued behind this job, takes the token off the server.
    if (unwanted()) return false;
    await ZembNative.fcmOwner(owner);
    lastToken = { owner, token, time: Date.now() };
    return true;
  });
}

export async function clearPushOwner(): Promise<void> {
  lastToken = undefined;
  await ZembNative.fcmOwner(null);
}

/** Ends the token's registration; with an owner, for as long as that user leaves notifications off. */
export function removeFcmPush(owner?: string): Promise<void> {
  const scope = owner === undefined ? undefined : accountScope(owner);
  // Without an owner there is no account to outlive, so such a removal runs to its end.
  const over = () => owner !== undefined && (!scope || scope.signal.aborted);
  if (owner !== undefined) optedOut.add(owner);
  // Done at once rather than in turn, so the device drops the owner even while an earlier job is
  // still busy.
  const cleared = clearPushOwner();
  // Only keeps a failure from counting as unhandled while the job waits its turn; the await below
  // still throws it.
  cleared.catch(() => {});
  return inTurn(async () => {
    await cleared;
    if (over()) return;
    // The owner is cleared a second time because a registration ahead in the queue may have set it
    // after the first.
    await Promise.all([
      clearPushOwner(),
      owner === undefined ? undefined : setItem(optOutKey(owner), '1'),
      messagingToken().then(async (token) => {
        if (token && !over()) {
          await removal('/api/mobile/push-devices', { token, environment: 'fcm' }, scope?.signal);
        }
      }),
    ]);
  });
}

/** Names a channel of this device. */
export type PushChannel = Pick<EmbeddedPushRegistration, 'owner' | 'installation'>;

const removal = (path: string, body: PushDeviceRegistration | PushChannel, account?: AbortSignal) =>
  within(
    REMOVAL_LIMIT,
    (signal) => request(path, { method: 'DELETE', body, signal, reportAccessLost: false }),
    account,
  );

export async function startPush(owner: string, pushOrigin: string): Promise<void> {
  const scope = accountScope(owner);
  if (!scope) return;
  await ZembNative.pushStart(owner, ORIGIN, pushOrigin);
  stopIfAborted(scope.signal);
  // Lifted only after the native start, so a failed start leaves the opt-out as it was. Both the
  // stored key and the set must be cleared before syncFcmPush, which returns false on either.
  await deleteItem(optOutKey(owner));
  stopIfAborted(scope.signal);
  optedOut.delete(owner);
  // The embedded channel works without the token, so a failure here does not fail the start.
  await syncFcmPush(owner).catch(() => false);
}

/** Registers the owner's channel once it is ready, and has it deliver. */
export async function syncPush(owner: string): Promise<void> {
  const scope = accountScope(owner);
  if (!scope) return;
  const state = await readPush();
  if (scope.signal.aborted || state.owner !== owner || !state.installation) return;
  if (state.status === 'unregistered') return removePush(owner);
  const { installation, endpoint, p256dh, auth } = state;
  // A channel that is still connecting is no error: this returns without a request, and the caller
  // has to come back once it is ready.
  if (state.mode !== 'embedded' || state.status !== 'ready' || !endpoint || !p256dh || !auth) return;

  const appVersion = await versionText();
  stopIfAborted(scope.signal);
  // A change in any of these, such as a new endpoint, gives another text and so a new registration
  // within the same minute.
  const fingerprint = JSON.stringify([installation, endpoint, p256dh, auth, appVersion]);
  const known = lastEmbedded?.owner === owner && lastEmbedded.fingerprint === fingerprint;
  if (!known || Date.now() - lastEmbedded!.time >= REPEAT_AFTER) {
    const body: EmbeddedPushRegistration = { owner, installation, endpoint, p256dh, auth, appVersion };
    await request('/api/mobile/android-push', { method: 'POST', body, signal: scope.signal, again: true });
    stopIfAborted(scope.signal);
    lastEmbedded = { owner, fingerprint, time: Date.now() };
  }
  // Runs on each sync of a ready channel, also when the registration was recent enough to skip.
  await ZembNative.pushResume(owner);
}

export async function removePush(owner: string): Promise<void> {
  // Forgotten first, so that turning notifications on again within a minute registers anew.
  lastEmbedded = undefined;
  // The device stops before the server is told, so the channel is off even if the request fails.
  // No installation means there is nothing to remove there.
  const installation = await ZembNative.pushStop(owner);
  if (installation) await removal('/api/mobile/android-push', { owner, installation });
}

/** Stops a channel that another user left running on this device. */
export async function discardOtherPush(userId: string | null): Promise<void> {
  const { owner } = await readPush();
  // With a null userId any owner counts as another. Only the device is stopped; no removal goes to
  // the server.
  if (owner && owner !== userId) await ZembNative.pushStop(owner);
}

export const readPush = () => read(ZembNative.pushState());

/** Whether notifications reach an account on this device, as far as Zemb's own switch goes. */
export async function isPushOn(userId: string): Promise<boolean> {
  const { owner, status, mode } = await readPush();
  return owner === userId && status === 'ready' && mode === 'embedded';
}

export async function getPushConfig(): Promise<PushConfig> {
  try {
    return await request<PushConfig>('/api/mobile/android-push');
  } catch (error) {
    // 404 is read as an account without push; other failures go on to the caller, so they are not
    // taken for that.
    if (hasStatus(error, 404)) return { config: null };
    throw error;
  }
}

export const pushBatterySettings = (): Promise<void> => ZembNative.pushBatterySettings();
