import { retryPictures } from '@/platform/pictures/missing';
import { createStore } from './store';

const offline = createStore(false);

/** Whether the last call of the current account reached no server. */
export const isOffline = offline.get;
export const useOffline = offline.use;
/** Calls the listener at every change of the flag; gives the function that ends this. */
export const onConnection = offline.subscribe;

/** Only the API client calls this: any answer of the server clears the flag, a call without one sets it. */
export function setOffline(value: boolean): void {
  const isBack = offline.get() && !value;
  offline.set(value);
  if (isBack) retryPictures();
}
