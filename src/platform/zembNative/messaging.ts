import * as Notifications from 'expo-notifications';
import { Linking } from 'react-native';

/** The registration token of the phone's push messaging; nothing in a build without its settings. */
export async function fcmToken(): Promise<string | null> {
  const token = await Notifications.getDevicePushTokenAsync();
  return typeof token.data === 'string' ? token.data : null;
}

export const pushBatterySettings = (): Promise<void> =>
  Linking.sendIntent('android.settings.IGNORE_BATTERY_OPTIMIZATION_SETTINGS');
