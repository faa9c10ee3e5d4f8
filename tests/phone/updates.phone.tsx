/*
 * Takes an app update from the first notice to Android's installer, and checks the way back when
 * the system ends the app in between. Releases are published on the test server, sound or altered,
 * and the device object decides on connection, free room and permission. The order matters in the
 * long first test, as each step starts from the state the one before has left. The later tests
 * start the app again through redirectSystemPath, which answers with the place that was left.
 */
import { File } from 'expo-file-system';
import { BackHandler, DeviceEventEmitter } from 'react-native';
import { takePhoto } from '@/media/pickMedia';
import { leaveFrom } from '@/platform/system/placeLeft';
import { redirectSystemPath } from '@/routes/+native-intent';
import { PACKAGE, publish } from '../lounge/releases';
import { comeToFront } from './device/device';
import { device, openAs, press, see, server, settle, signIn, start } from './phone';

test('from the timeline’s pill over a refused package and the permission to the installer', async () => {
  // As long as the real package but filled with zeros, so comparing sizes alone would let it
  // through.
  publish(server, 2, Buffer.alloc(PACKAGE.length));
  await openAs('layla_n');
  await press('Update app');
  await press('Check for updates');
  await press('Download update');
  await see(/is not the published update/);
  // Now the real bytes come with one more behind them, which has to be refused too.
  publish(server, 2, Buffer.concat([PACKAGE, Buffer.alloc(1)]));
  await press('Download update');
  await see(/is not the published update/);

  device.offline = true;
  const tries = jest.spyOn(File, 'createDownloadTask');
  // One byte too few. The missing room is reported although the phone is offline, so it is looked
  // at before any download begins.
  device.room = PACKAGE.length - 1;
  await press('Download update');
  await see(/no room left/);
  device.room = PACKAGE.length;
  await press('Download update');
  await see(/download failed/);
  // Two presses but one task: the try without room never got as far as making one.
  expect(tries).toHaveBeenCalledTimes(1);
  device.offline = false;
  publish(server, 2);
  device.breaksOff = /\.apk$/;
  await press('Download update');
  await see(/50%/);
  // The download stopped at 50%. It has to go on by itself within this minute, as nothing is
  // pressed before the next step appears.
  jest.advanceTimersByTime(60_000);
  await press('Allow Zemb to install updates');
  await see(/then return here/);
  device.installs = true;
  // Leaving and returning is what a visit to Android's settings looks like to the app, and the
  // granted permission has to be noticed then.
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
  // The remembered place serves one start. Asked again, the plain link comes back unchanged, or
  // later starts would land on the updates too.
  expect(await begin()).toBe('zemb:///');
});

test.each([
  // The link that had opened it before is told again.
  ['timeline', 'Create a post', 'zemb://post/1'],
  ['sign-in', 'Sign up', 'zemb:///'],
])(
  'where the app was brought back to, the back button leads to the %s, and then out',
  async (place, sign, openedBy) => {
    if (place === 'timeline') {
      await signIn('layla_n');
      device.endsBehind = true;
      // Not awaited, because the app is to end behind the camera and the photo may never come back
      // to this call.
      void takePhoto({ place: '/updates' });
      await settle();
    } else await leaveFrom('/updates');
    // Leaving is replaced by nothing, so the test can go on after it, and calls counted in the
    // other case are cleared.
    const leave = jest.spyOn(BackHandler, 'exitApp').mockClear().mockReturnValue();
    const pressBack = () => DeviceEventEmitter.emit('hardwareBackPress');
    await start(await redirectSystemPath({ path: openedBy, initial: true }));
    pressBack();
    await see(sign);
    await settle();
    expect(leave).not.toHaveBeenCalled();
    // The first press led to the screen below. Nothing is left beneath that one, so this press has
    // to leave the app, once.
    pressBack();
    expect(leave).toHaveBeenCalledTimes(1);
  },
);
