import * as Notifications from 'expo-notifications';

/** Asks for the right to show notifications, unless it is given already. */
export async function askForNotifications(): Promise<boolean> {
  return (await Notifications.requestPermissionsAsync()).granted;
}
