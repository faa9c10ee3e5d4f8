import { File } from 'expo-file-system';
import { DeviceEventEmitter } from 'react-native';
import { redirectSystemPath } from '@/routes/+native-intent';
import { PACKAGE, publish } from '../lounge/releases';
import { comeToFront } from './device/device';
import { device, openAs, press, see, server, start } from './phone';

test('from the timeline’s pill over a refused package and the permission to the installer', async () => {
  publish(server, 2, Buffer.alloc(PACKAGE.length));
  await openAs('layla_n');
  await press('Update app');
  await press('Check for updates');
  await press('Download update');
  await see(/is not the published update/);
  publish(server, 2, Buffer.concat([PACKAGE, Buffer.alloc(1)]));
  await press('Download update');
  await see(/is not the published update/);

  device.offline = true;
  const tries = jest.spyOn(File, 'createDownloadTask');
  device.room = PACKAGE.length - 1;
  await press('Download update');
  await see(/no room left/);
  device.room = PACKAGE.length;
  await press('Download update');
  await see(/download failed/);
  expect(tries).toHaveBeenCalledTimes(1);
  device.offline = false;
  publish(server, 2);
  device.breaksOff = /\.apk$/;
  await press('Download update');
  await see(/50%/);
  jest.advanceTimersByTime(60_000);
  await press('Allow Zemb to install updates');
  await see(/then return here/);
  device.installs = true;
  await comeToFront(false);
  await comeToFront(true);
  await press('Install update');
  await see(/Confirm the update/);
  expect(device.activities).toEqual([
    'android.settings.MANAGE_UNKNOWN_APP_SOURCES',
    'android.intent.action.VIEW',
  ]);
});

test('whoever lets the app install updates comes back to them, though Android ends it over that', async () => {
  const begin = () => redirectSystemPath({ path: 'zemb:///', initial: true });
  publish(server, 3);
  await openAs('layla_n', '/updates');
  await press('Check for updates');
  await press('Download update');
  await press('Allow Zemb to install updates');
  await comeToFront(false);
  device.installs = true;
  await start(await begin());
  await see('Install update');
  // The back button leads to the timeline, as it did before.
  DeviceEventEmitter.emit('hardwareBackPress');
  await press('Update app');
  expect(await begin()).toBe('zemb:///');
});
