import { AppState } from 'react-native';

export const isActive = (): boolean => AppState.currentState === 'active';

/** A phone goes dark soon after it was left. */
export const isAttended = isActive;

/** Calls the listener when the app comes to the front (true) or leaves it (false), and the system may end it. */
export function onActiveChange(listener: (active: boolean) => void): () => void {
  let active = isActive();
  const subscription = AppState.addEventListener('change', (state) => {
    if ((state === 'active') === active) return;
    active = !active;
    listener(active);
  });
  return () => subscription.remove();
}

/** Calls the listener as the app is left, for the last time perhaps: the system may end it behind another one. */
export const onLeave = (listener: () => void): (() => void) =>
  onActiveChange((active) => active || listener());

/** Calls the listener when a reader comes back to the app. */
export const onReturn = (listener: () => void): (() => void) =>
  onActiveChange((active) => active && listener());

/** Only a browser tells its page that it is closed or loaded anew. */
export const onPageEnd =
  (_listener: () => void): (() => void) =>
  () => {};

let focused = true;
const onFocus = (listener: (focused: boolean) => void) => [
  AppState.addEventListener('focus', () => listener(true)),
  AppState.addEventListener('blur', () => listener(false)),
];
onFocus((now) => {
  focused = now;
});

/** False also while the app is in front, but a dialog of the system or the notification shade lies over it. */
export const hasFocus = (): boolean => focused;

/** Calls the listener whenever the window gets the focus (true) or loses it (false). */
export function onFocusChange(listener: (focused: boolean) => void): () => void {
  const subscriptions = onFocus(listener);
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}
