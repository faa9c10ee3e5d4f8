import { AppRegistry, NativeModules } from 'react-native';

// The service starts the task itself, also when Android has ended the app and brings only the service back. So it is
// known as soon as the code has loaded.
const TASK = 'zemb.standing';
let onStart = async () => {};

AppRegistry.registerHeadlessTask(TASK, () => async () => {
  await onStart().catch(() => {});
  // Timers run for as long as the task does. The service ends it.
  await new Promise(() => {});
});

/** What the app's code has to do when it runs without any screen. */
export function whenStanding(work: () => Promise<void>): void {
  onStart = work;
}

/** Keeps the app's code running after it is closed, under a standing notice as the system demands. */
export const stayRunning = (): Promise<void> => NativeModules.ZembDevice.stay();

export const stopRunning = (): Promise<void> => NativeModules.ZembDevice.leave();
