import { onActiveChange } from './appState';

const requestLock = () => navigator.wakeLock?.request().catch(() => undefined);

export function keepAwake(): () => void {
  let lock = requestLock();
  // The browser takes the lock away whenever the page is hidden.
  const unsubscribe = onActiveChange((active) => {
    if (active) lock = requestLock();
  });
  return () => {
    unsubscribe();
    lock?.then((held) => held?.release()).catch(() => {});
  };
}
