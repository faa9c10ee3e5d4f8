import { addScreenshotListener, requestPermissionsAsync } from 'expo-screen-capture';
import { emit } from './events';

let watching: { remove(): void } | undefined;
let asked = false;

/** Starts to look out for screenshots. Gives whether a recording runs: the system does not say, so never. */
export async function protectedWatch(): Promise<boolean> {
  // Before Android 14 a screenshot is noticed only as a new photo, which takes the right to see those. Later versions
  // grant it unasked.
  if (!asked) requestPermissionsAsync().catch(() => {});
  asked = true;
  watching ??= addScreenshotListener(() => emit('protectedCapture', { kind: 'screenshot', active: true }));
  return false;
}

export async function protectedUnwatch(): Promise<void> {
  watching?.remove();
  watching = undefined;
}
