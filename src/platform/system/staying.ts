import { AppRegistry, NativeModules } from 'react-native';

/** Each beat wakes the phone; after a few minutes more the networks forget a silent line. */
export const STANDING_BEAT = 4 * 60_000;

/**
 * Without a window the code hears what arrives, but its timers stand still. So the service starts this task whenever
 * there may be more to do, also when Android has ended the app and brings only the service back: they run until it ends,
 * at every frame, or for a minute at most.
 */
const TASK = 'zemb.standing';
let onRoused = async (_mayHaveSlept: boolean) => {};

AppRegistry.registerHeadlessTask(
  TASK,
  () =>
    ({ mayHaveSlept }) =>
      onRoused(mayHaveSlept).catch(() => {}),
);

/**
 * Runs for some seconds whenever the app is left, until the system ends it: what was sent just before, such as a photo that
 * is still being sealed, would otherwise wait for the reader's return.
 */
AppRegistry.registerHeadlessTask('zemb.leaving', () => () => new Promise(() => {}));

/**
 * What the app's code has to do when it runs without any screen: `mayHaveSlept` unless it has only called `stayRunning`.
 */
export function whenRoused(work: (mayHaveSlept: boolean) => Promise<void>): void {
  onRoused = work;
}

/** Keeps the app's code running after it is closed, under a standing notice as the system demands, and rouses it. */
export const stayRunning = (): Promise<void> => NativeModules.ZembDevice.stay();

export const stopRunning = (): Promise<void> => NativeModules.ZembDevice.leave();
