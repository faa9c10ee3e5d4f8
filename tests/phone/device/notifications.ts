// The system's shade, and the native half of the library in front of it.
import { AndroidImportance } from 'expo-notifications/build/NotificationChannelManager.types';
import { AppState, DeviceEventEmitter } from 'react-native';
import { device, expo, grants, held, may, nothing, type Shown } from './device';

interface Content extends Omit<Shown, 'id'> {
  data: object;
  sound?: boolean;
}

const RIGHT = 'POST_NOTIFICATIONS';
const channels = new Map<string, AndroidImportance>();
/** As its person has left it. */
const importanceOf = (id: string) =>
  device.channelsOff.includes(id) ? AndroidImportance.NONE : channels.get(id);
/** Those that wait for the app to say how they are to be shown. */
const arrived = new Map<string, Content>();
let lastTap: object | null = null;

/** The library hands its data on as text. */
const requestOf = (identifier: string, { data, ...content }: Content) => ({
  date: Date.now(),
  request: { identifier, content: { ...content, dataString: JSON.stringify(data) } },
});

/** A later one takes the place of an earlier one of its name. */
const dismiss = (id: string) => {
  device.notifications = device.notifications.filter((shown) => shown.id !== id);
};

const onTheirWay = new Set<() => void>();

/**
 * The app hears that it is done before anything shows, and a look overtakes that too. The system says nothing when it may
 * not show them, nor when there are too many.
 */
function show(id: string, content: Content) {
  const arrive = () => {
    if (!onTheirWay.delete(arrive) || !may(RIGHT)) return;
    dismiss(id);
    if (device.notifications.length < 25) device.notifications.push({ ...content, id });
  };
  onTheirWay.add(arrive);
  setTimeout(arrive, 50);
}

/** A tap is told as it comes, and kept for an app that it has only started. */
export function tap(content: Shown & { data?: object }) {
  lastTap = {
    actionIdentifier: 'expo.modules.notifications.actions.DEFAULT',
    notification: requestOf(content.id, content as Shown & Content),
  };
  DeviceEventEmitter.emit('onDidReceiveNotificationResponse', lastTap);
}

/** React Native's own emitter brings their events. */
const events = { addListener() {}, removeListeners() {} };

Object.assign(expo.modules, {
  ExpoNotificationPermissionsModule: {
    getPermissionsAsync: held(RIGHT),
    requestPermissionsAsync: grants(RIGHT),
  },
  ExpoNotificationChannelManager: {
    setNotificationChannelAsync: async (id: string, { importance }: { importance: AndroidImportance }) =>
      void channels.set(id, importance),
    getNotificationChannelAsync: async (id: string) =>
      channels.has(id) ? { id, importance: importanceOf(id) } : null,
  },
  ExpoNotificationScheduler: {
    async scheduleNotificationAsync(id: string, asked: Content, trigger: { channelId: string }) {
      if (!channels.has(trigger.channelId)) throw new Error(`No channel is called ${trigger.channelId}.`);
      // Before Android 8 there are no channels.
      const rings =
        device.system < 26 ? asked.sound !== false : importanceOf(trigger.channelId)! > AndroidImportance.LOW;
      const content = { ...asked, rings };
      // While the app is in front, the library asks it; without an answer nothing shows.
      if (AppState.currentState !== 'active') show(id, content);
      else {
        arrived.set(id, content);
        DeviceEventEmitter.emit('onHandleNotification', { id, notification: requestOf(id, content) });
      }
      return id;
    },
  },
  ExpoNotificationsHandlerModule: {
    ...events,
    async handleNotificationAsync(id: string, look: { shouldShowBanner: boolean; shouldShowList: boolean }) {
      const content = arrived.get(id);
      if (!content) throw new Error(`Notification ${id} was already handled.`);
      arrived.delete(id);
      if (look.shouldShowBanner || look.shouldShowList) show(id, content);
    },
  },
  ExpoNotificationPresenter: {
    async getPresentedNotificationsAsync() {
      const shown = device.notifications.map((each) => requestOf(each.id, { data: {}, ...each }));
      for (const arrive of onTheirWay) arrive();
      return shown;
    },
    dismissNotificationAsync: async (id: string) => dismiss(id),
    dismissAllNotificationsAsync: async () => void device.notifications.splice(0),
  },
  ExpoNotificationsEmitter: {
    ...events,
    getLastNotificationResponse: () => lastTap,
    clearLastNotificationResponse() {
      lastTap = null;
    },
  },
  ExpoPushTokenManager: {
    ...events,
    getDevicePushTokenAsync: () => Promise.reject(new Error('Default FirebaseApp is not initialized')),
  },
  NotificationsServerRegistrationModule: { getRegistrationInfoAsync: async () => null },
  ExpoNotificationChannelGroupManager: {},
  ExpoNotificationCategoriesModule: {},
  ExpoBackgroundNotificationTasksModule: { registerTaskAsync: nothing },
  ExpoBadgeModule: {},
});
