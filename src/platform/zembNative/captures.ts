import { emit } from './events';
import { askToSeeScreenshots, onScreenshot } from './screenshots';

let watching: { remove(): void } | undefined;

/** Starts to look out for screenshots. Gives whether a recording runs: the system does not say, so never. */
export async function protectedWatch(): Promise<boolean> {
  askToSeeScreenshots();
  watching ??= onScreenshot(() => emit('protectedCapture', { kind: 'screenshot', active: true }));
  return false;
}

export async function protectedUnwatch(): Promise<void> {
  watching?.remove();
  watching = undefined;
}
