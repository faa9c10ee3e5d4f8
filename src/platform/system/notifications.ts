import * as Notifications from 'expo-notifications';
import { belongsTo, type PushMessage, type PushSubject } from '../zembNative/pushFrames';
import { apiLevel } from './deviceInfo';

const CHANNEL = 'inbox';
const QUIET_CHANNEL = 'inbox-quiet';

/** Shown in the system's settings, and so in its language. To ask for that takes as long as to draw a row. */
const channelNames = () =>
  new Intl.DateTimeFormat().resolvedOptions().locale.startsWith('ar')
    ? ['الوارد', 'الوارد، بدون صوت']
    : ['Inbox', 'Inbox, without a sound'];

export const hasNotifications = (): boolean => true;

/** Whoever holds a notification to be rid of them switches off its channel alone. The app keeps the right. */
async function isChannelOn(): Promise<boolean> {
  const channel = await Notifications.getNotificationChannelAsync(CHANNEL);
  return channel?.importance !== Notifications.AndroidImportance.NONE;
}

/** Asks for the right to show notifications, unless it is given already. */
export async function askForNotifications(): Promise<boolean> {
  return (await Notifications.requestPermissionsAsync()).granted && isChannelOn();
}

/** Looks the right up, and never asks for it. */
export async function mayNotify(): Promise<boolean> {
  return (await Notifications.getPermissionsAsync()).granted && isChannelOn();
}

/** Android shows 25 of an app, and neither shows nor rings what comes after them. */
const MOST_SHOWN = 20;

/** The oldest makes room. In the inbox it is still there. */
async function makeRoom(): Promise<void> {
  const shown = await Notifications.getPresentedNotificationsAsync();
  const latestFirst = shown.sort((one, other) => other.date - one.date);
  for (const { request } of latestFirst.slice(MOST_SHOWN - 1)) {
    await Notifications.dismissNotificationAsync(request.identifier);
  }
}

/** It takes two or three. Where the system shows nothing of the app, it tells nobody. */
const MOST_LOOKS = 10;

/** The library answers long before it has shown anything. What is not there yet could not be taken away. */
async function untilShown(id: string): Promise<void> {
  for (let looks = 0; looks < MOST_LOOKS; looks += 1) {
    const shown = await Notifications.getPresentedNotificationsAsync();
    if (shown.some(({ request }) => request.content.data?.id === id)) return;
  }
}

export async function showNotification(message: PushMessage): Promise<void> {
  const { id, slot, title, body, subject, quiet } = message;
  // Without a handler nothing shows while the app is in front.
  Notifications.setNotificationHandler({
    handleNotification: async () => ({
      shouldShowBanner: true,
      shouldShowList: true,
      shouldPlaySound: true,
      shouldSetBadge: false,
    }),
  });
  const channelId = quiet ? QUIET_CHANNEL : CHANNEL;
  const [name, quietName] = channelNames();
  // The system asks the channel alone whether there is a sound.
  await Notifications.setNotificationChannelAsync(channelId, {
    name: quiet ? quietName : name,
    importance: quiet ? Notifications.AndroidImportance.LOW : Notifications.AndroidImportance.HIGH,
  });
  // What could not be made room for may still find some.
  await makeRoom().catch(() => {});
  await Notifications.scheduleNotificationAsync({
    identifier: slot,
    // Android 7 has no channels, and rings for each that does not refuse a sound.
    content: { title, body, data: { id, subject }, ...(apiLevel < 26 && { sound: !quiet }) },
    trigger: { channelId },
  });
  await untilShown(id).catch(() => {});
}

/** False once its reader has swiped it away. */
export async function isInShade(slot: string): Promise<boolean> {
  const shown = await Notifications.getPresentedNotificationsAsync();
  return shown.some(({ request }) => request.identifier === slot);
}

/** Takes away the notifications of one slot, or all. */
export async function dismissNotifications(slot?: string): Promise<void> {
  if (slot === undefined) return Notifications.dismissAllNotificationsAsync();
  for (const { request } of await Notifications.getPresentedNotificationsAsync()) {
    if (belongsTo(slot, request.identifier)) await Notifications.dismissNotificationAsync(request.identifier);
  }
}

/** Tells of each tap on a notification once, the one that started the app included. */
export function onNotificationTap(listener: (subject: PushSubject) => void): () => void {
  const hear = (tap: Notifications.NotificationResponse | null) => {
    const subject = tap?.notification.request.content.data?.subject;
    if (!subject) return;
    Notifications.clearLastNotificationResponse();
    listener(subject as PushSubject);
  };
  hear(Notifications.getLastNotificationResponse());
  const subscription = Notifications.addNotificationResponseReceivedListener(hear);
  return () => subscription.remove();
}
