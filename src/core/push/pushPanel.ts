import { failureMessage } from '@/core/failure';
import { createStore } from '@/core/store';
import { createCalls } from '@/core/wanted';
import { inReadersLanguage } from '@/design/readersLanguage';
import type { Pair } from '@/design/sentence';
import { askForNotifications, hasNotifications, mayNotify } from '@/platform/system/notifications';
import { hasAppSettings, openAppSettings } from '@/platform/system/openUrl';
import { wait } from '../time/wait';
import {
  getPushConfig,
  isPushOn,
  pushBatterySettings,
  removeFcmPush,
  removePush,
  startPush,
  syncPush,
} from './registration';

export interface PushPanelState {
  /** Where the push server is; empty while the account has none, or the device shows no notifications. */
  origin: string;
  /** "silenced" while the connection is on, but Android shows nothing of what it brings. */
  status: 'idle' | 'waiting' | 'enabled' | 'silenced';
  /** Nothing is known of the server yet. */
  isFresh: boolean;
  busy: boolean;
  message: string;
}

const NOT_ALLOWED = hasAppSettings
  ? 'Allow notifications in Android settings to continue.'
  : "Allow notifications for this site in your browser's settings to continue.";
const NOT_SHOWN: Pair = [
  'This browser shows no notifications from Zemb.',
  'هذا المتصفح ما يعرض إشعارات زمب.',
];
const CONNECTING_TRIES = 20;
const CONNECTING_WAIT = 500;

/** What the notification settings do for one user. */
export function createPushPanel(userId: string | null) {
  const store = createStore<PushPanelState>({
    origin: '',
    status: 'idle',
    isFresh: true,
    busy: true,
    message: '',
  });
  const set = store.patch;
  const calls = createCalls();
  /** The system's question about notifications sends the app away and back: no check may overtake the answer. */
  let switching = false;

  /** What comes of it shows for as long as nothing newer has begun. */
  function begin(change?: Partial<PushPanelState>) {
    const newest = calls.begin();
    set({ busy: true, message: '', ...change });
    const show = (next: Partial<PushPanelState>) => void (newest() && set(next));
    return { newest, show };
  }

  return {
    store,
    close: calls.drop,

    async check(): Promise<void> {
      if (switching) return;
      const { newest, show } = begin();
      try {
        const reading = getPushConfig();
        reading.catch(() => {});
        const ready = !!userId && (await isPushOn(userId));
        // The device knows long before the server answers, and then nothing has to move on the page.
        if (ready && store.get().isFresh) show({ status: 'enabled' });
        const { config } = await reading;
        if (!newest()) return;
        const isShown = hasNotifications();
        show({ origin: config?.embedded && isShown ? config.origin : '' });
        const enabled = ready && config !== null;
        if (enabled) await syncPush(userId);
        // Who takes the right back does so in the system's settings, and the app is not told.
        if (enabled && !(await mayNotify()))
          show({ status: 'silenced', message: inReadersLanguage(isShown ? NOT_ALLOWED : NOT_SHOWN) });
        else if (!isShown) show({ status: 'idle', message: inReadersLanguage(NOT_SHOWN) });
        else show({ status: enabled ? 'enabled' : 'idle' });
      } catch (error) {
        show({ message: failureMessage(error, 'Could not check notifications.') });
      } finally {
        show({ busy: false, isFresh: false });
      }
    },

    async enable(): Promise<void> {
      const { origin, busy } = store.get();
      if (!userId || !origin || busy) return;
      switching = true;
      const { show } = begin({ status: 'waiting' });
      try {
        if (!(await askForNotifications())) throw new Error(NOT_ALLOWED);
        await startPush(userId, origin);
        // Only a ready channel can be registered, and connecting takes a moment. Many have left the page by then.
        let ready = await isPushOn(userId);
        for (let tries = 0; !ready && tries < CONNECTING_TRIES; tries += 1) {
          await wait(CONNECTING_WAIT);
          ready = await isPushOn(userId);
        }
        if (!ready) return;
        await syncPush(userId);
        show({ status: 'enabled' });
      } catch (error) {
        show({ status: 'idle', message: failureMessage(error, 'Could not enable notifications.') });
      } finally {
        switching = false;
        show({ busy: false });
      }
    },

    async turnOff(): Promise<void> {
      if (!userId || store.get().busy) return;
      switching = true;
      const { show } = begin();
      const ends = await Promise.allSettled([removeFcmPush(userId), removePush(userId)]);
      switching = false;
      const failed = ends.some((end) => end.status === 'rejected');
      show({
        busy: false,
        status: 'idle',
        message: failed
          ? 'Notifications are off on this device. Could not remove its registration from the server.'
          : '',
      });
    },

    async allowBackground(): Promise<void> {
      await pushBatterySettings().catch(() =>
        set({ message: 'Open Android battery settings and allow Zemb to run in the background.' }),
      );
    },

    async openPermissions(): Promise<void> {
      await openAppSettings().catch((error) => set({ message: failureMessage(error) }));
    },
  };
}
