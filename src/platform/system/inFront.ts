import { isActive, onReturn } from './appState';

/** Ends once the app is in front: at once, or at its reader's return. */
export const inFront = (): Promise<void> =>
  new Promise((resolve) => {
    if (isActive()) return resolve();
    const stop = onReturn(() => {
      stop();
      resolve();
    });
  });
