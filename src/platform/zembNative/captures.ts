/*
 * Passes screenshots and recordings on as `protectedCapture` events from the start of a watch
 * until its end. Stopping without a start does nothing.
 */
import { emit } from './events';
import { isRecording, onRecording } from './recordings';
import { askToSeeScreenshots, onScreenshot } from './screenshots';

let watching: { remove(): void }[] | undefined;

/** Starts to look out for screenshots and recordings. Gives whether a recording runs. */
export async function protectedWatch(): Promise<boolean> {
  askToSeeScreenshots();
  // Starting twice keeps the first listeners, so one capture is not reported twice.
  watching ??= [
    onScreenshot(() => emit('protectedCapture', { kind: 'screenshot', active: true })),
    onRecording((active) => emit('protectedCapture', { kind: 'recording', active })),
  ];
  return isRecording();
}

export async function protectedUnwatch(): Promise<void> {
  for (const each of watching ?? []) each.remove();
  watching = undefined;
}
