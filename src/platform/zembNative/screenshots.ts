import { requestPermissionsAsync } from 'expo-screen-capture';

export { addScreenshotListener as onScreenshot } from 'expo-screen-capture';

let asked = false;

/**
 * Before Android 14 a screenshot is noticed only as a new photo, which takes the right to see those. Later versions
 * grant it unasked.
 */
export function askToSeeScreenshots(): void {
  if (!asked) requestPermissionsAsync().catch(() => {});
  asked = true;
}
