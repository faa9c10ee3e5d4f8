import { addScreenshotListener, requestPermissionsAsync } from 'expo-screen-capture';
import { DeviceEventEmitter } from 'react-native';
import { apiLevel } from '../system/deviceInfo';

/** The first system that tells a window of its screenshots. */
const TELLS_SINCE = 34;

/** The library hears those of the first window alone, and there is a new one when the app was closed and opened again. */
export function onScreenshot(listener: () => void): { remove(): void } {
  if (apiLevel < TELLS_SINCE) return addScreenshotListener(listener);
  return DeviceEventEmitter.addListener('zembScreenshot', listener);
}

let asked = false;

/**
 * Before Android 14 a screenshot is noticed only as a new photo, which takes the right to see those. Later versions
 * grant it unasked.
 */
export function askToSeeScreenshots(): void {
  if (!asked) requestPermissionsAsync().catch(() => {});
  asked = true;
}
