import { accountScope } from '@/core/account';
import { request } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { hasStatus, isRefusal, isUnsettled } from '@/core/failure';
import { onNews } from '@/core/news/news';
import { whileActive } from '@/core/time/poller';
import { serverNow } from '@/core/time/serverNow';
import { metresBetween } from '@/platform/sensors/distance';
import {
  askForLocation,
  currentPosition,
  locationAllowed,
  type Position,
  watchPosition,
} from '@/platform/sensors/location';
import { freed, hold, isHeld } from '@/platform/storage/holds';
import { threadPath } from '../engine/protocol';
import { roomContent } from '../state/content';
import { MessageCrypto } from '../state/messageCrypto';
import { newKey } from '../state/outgoingMessages';
import { stopShare } from './ending';
import { type LiveLocationShare, shareOf } from './share';

const BETWEEN_UPDATES_MS = 20_000;
/** An update within this time after the last one needs movement. */
const RESTING_MS = 120_000;
const MOVEMENT_METRES = 25;

const placeOf = ({ latitude, longitude }: Position) => ({ lat: latitude, lon: longitude });

let starting = false;

/** Begins a share, after ending the one that runs. */
export async function startShare(owner: string | null, thread: string, seconds: number): Promise<void> {
  const account = owner && accountScope(owner);
  if (!account) return;
  // A browser's question may be waved away without an answer, and the next start then asks anew.
  if (!(await askForLocation())) throw new Error('Location access is needed to share your location.');
  if (starting) return;
  starting = true;
  try {
    await stopShare(owner);
    const place = placeOf(await currentPosition('balanced'));
    // Finding a position takes a while, and the engine sends as whoever is signed in.
    if (account.signal.aborted) return;
    const until = serverNow() + seconds * 1000;
    const content = roomContent('Live location', 'live_location', { ...place, until: until / 1000 });
    const share = { owner, thread, until };
    const id = newKey();
    const target = await MessageCrypto.send(thread, content, { id }).catch(async (failure) => {
      // It may have arrived, and its owner could not end it.
      if (isUnsettled(failure)) await shareOf(owner).set({ ...share, target: id, ending: newKey() });
      throw failure;
    });
    await shareOf(owner).set({ ...share, target });
  } finally {
    starting = false;
  }
}

const stopQuietly = (owner: string) => void stopShare(owner).catch(() => {});

/**
 * Sends updates while the app is in front, and the stop when the time is up, or once there is a connection if it is
 * due already. The answer ends both, and sends nothing.
 */
export function followShare(share: LiveLocationShare): () => void {
  const { owner, thread, target, until, ending } = share;
  if (ending) {
    stopQuietly(owner);
    return onConnection(() => !isOffline() && stopQuietly(owner));
  }
  let last: { at: number; position?: Position } = { at: Date.now() };
  let sending = false;

  function isDue(position: Position): boolean {
    // The clock may have been set back.
    const elapsed = Math.abs(Date.now() - last.at);
    if (sending || serverNow() >= until || elapsed < BETWEEN_UPDATES_MS) return false;
    return (
      !last.position || elapsed >= RESTING_MS || metresBetween(last.position, position) >= MOVEMENT_METRES
    );
  }

  async function update(position: Position) {
    sending = true;
    // The time of the fix, not of the answer: the next fix comes a beat after this one, and would be too early.
    const at = Date.now();
    try {
      // Another tab may have ended it.
      const now = await shareOf(owner).load();
      if (now?.target === target && !now.ending) {
        const content = roomContent('Location update', 'live_update', { target, ...placeOf(position) });
        await MessageCrypto.send(thread, content);
        last = { at, position };
      }
    } catch (failure) {
      // After any other failure the next fix tries again.
      endIfOver(failure);
    }
    sending = false;
  }

  /** Its message or conversation may have been taken away on another device, or its reader blocked. */
  function endIfOver(failure: unknown) {
    if (isRefusal(failure) || hasStatus(failure, 403)) stopQuietly(owner);
  }
  const check = () => request(`${threadPath(thread)}/messages/${target}`).catch(endIfOver);

  /**
   * What was allowed "only this time" is over after a while behind other apps, and the share's owner would believe to be
   * seen. Asked once each time: the question itself leaves the app, and each return begins here.
   */
  let asked = false;
  async function mayLocate(): Promise<boolean> {
    if (await locationAllowed()) asked = false;
    else if (!asked) {
      asked = true;
      return askForLocation();
    }
    return true;
  }

  /** In one tab: another one takes over when this is closed or left. */
  async function watch(wanted: () => boolean): Promise<(() => void) | undefined> {
    const name = `zemb-live-location-${target}`;
    if (!(await isHeld(name)) && !(await mayLocate().catch(() => true))) stopQuietly(owner);
    if (!wanted()) return undefined;
    const release = await hold(name);
    if (!release) {
      await freed(name);
      return wanted() ? watch(wanted) : undefined;
    }
    const remove = await watchPosition(BETWEEN_UPDATES_MS, MOVEMENT_METRES, (position) => {
      if (wanted() && isDue(position)) void update(position);
    }).catch(() => undefined);
    return () => {
      remove?.();
      release();
    };
  }

  const stopWatching = whileActive(() => {
    // The timer below stands still while the device sleeps.
    if (serverNow() >= until) {
      stopQuietly(owner);
      return;
    }
    void check();
    const stopHearing = onNews('inbox', check);
    let watching = true;
    const watcher = watch(() => watching);
    return () => {
      watching = false;
      stopHearing();
      void watcher.then((end) => end?.());
    };
  });
  const end = setTimeout(() => stopQuietly(owner), Math.max(0, until - serverNow()));

  return () => {
    stopWatching();
    clearTimeout(end);
  };
}
