import { createEvent } from '../event';
import { hold, isHeld } from '../storage/holds';
import { belongsTo, type PushMessage, type PushSubject } from '../zembNative/pushFrames';
import { needHttps } from './https.web';

/** Those of this tab, each with its hold on the slot: all tabs have one shade. */
const shown = new Map<Notification, ReturnType<typeof hold>>();
const tapped = createEvent<[subject: PushSubject]>();

const inShade = (slot: string) => `zemb-in-shade-${slot}`;

function forget(notification: Notification) {
  shown
    .get(notification)
    ?.then((release) => release?.())
    .catch(() => {});
  shown.delete(notification);
}

/**
 * Phones' browsers leave them to pages with a service worker: an iPhone's knows none, and Chrome on Android gives the right
 * and then refuses each. It does so before it looks at what it is given, and what cannot be copied shows nowhere. Only
 * a Safari before 16 takes it all the same.
 */
export function hasNotifications(): boolean {
  if (typeof Notification === 'undefined') return false;
  try {
    new Notification('', { data: () => {} }).close();
    return true;
  } catch (refusal) {
    return !(refusal instanceof TypeError);
  }
}

/** Asks for the right to show notifications, unless it is given already. */
export async function askForNotifications(): Promise<boolean> {
  needHttps();
  return hasNotifications() && (await Notification.requestPermission()) === 'granted';
}

/** Looks the right up, and never asks for it. */
export const mayNotify = async (): Promise<boolean> =>
  hasNotifications() && Notification.permission === 'granted';

export async function showNotification({ slot, title, body, subject, quiet }: PushMessage): Promise<void> {
  // One that only takes over the place of another makes no sound.
  if (!quiet) await dismissNotifications(slot);
  const notification = new Notification(title, { body, tag: slot, icon: '/favicon.ico' });
  shown.set(notification, hold(inShade(slot), 'shared'));
  notification.onclose = () => forget(notification);
  notification.onclick = () => {
    window.focus();
    notification.close();
    tapped.tell(subject);
  };
}

/** Shown by whichever tab. False once its reader has closed it. */
export const isInShade = (slot: string): Promise<boolean> => isHeld(inShade(slot));

/** Takes away the notifications of one slot, or all. */
export async function dismissNotifications(slot?: string): Promise<void> {
  for (const notification of [...shown.keys()]) {
    if (slot !== undefined && !belongsTo(slot, notification.tag)) continue;
    notification.close();
    forget(notification);
  }
}

/** Tells of each tap on a notification of this page. */
export const onNotificationTap = tapped.on;
