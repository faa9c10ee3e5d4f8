import { AppState } from 'react-native';

export const isActive = (): boolean => AppState.currentState === 'active';

/** Calls the listener when the app comes to the front (true) or leaves it (false). */
export function onActiveChange(listener: (active: boolean) => void): () => void {
  let active = isActive();
  const subscription = AppState.addEventListener('change', (state) => {
    if ((state === 'active') === active) return;
    active = !active;
    listener(active);
  });
  return () => subscription.remove();
}

/** Only a browser tells its page that it is closed or loaded anew. */
export const onPageEnd =
  (_listener: () => void): (() => void) =>
  () => {};

/** Calls the listener whenever the window gets the focus, also after a dialog or the notification shade. */
export function onWindowFocus(listener: () => void): () => void {
  const subscription = AppState.addEventListener('focus', listener);
  return () => subscription.remove();
}
