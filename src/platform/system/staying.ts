import BackgroundService from 'react-native-background-actions';

/** Keeps the app's code running after it is closed, under a standing notice as the system demands. */
export async function stayRunning(): Promise<void> {
  if (BackgroundService.isRunning()) return;
  // The service lasts as long as its task; stopping the service ends both.
  await BackgroundService.start(() => new Promise(() => {}), {
    taskName: 'Notifications',
    taskTitle: 'Zemb',
    taskDesc: 'Connected for notifications',
    taskIcon: { name: 'notification_icon', type: 'drawable' },
    linkingURI: 'zemb://',
    foregroundServiceType: ['remoteMessaging'],
  });
}

export async function stopRunning(): Promise<void> {
  if (BackgroundService.isRunning()) await BackgroundService.stop();
}
