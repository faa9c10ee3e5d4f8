import { createEvent, endingAll } from '../event';

export const isActive = (): boolean => globalThis.document?.visibilityState !== 'hidden';

/** A phone's browser may drop a page that has left the front, and tells it nothing more. */
export function onActiveChange(listener: (active: boolean) => void): () => void {
  const changed = () => listener(isActive());
  document.addEventListener('visibilitychange', changed);
  return () => document.removeEventListener('visibilitychange', changed);
}

const AWAY_MS = 10 * 60_000;
/** Whoever reads without a touch is rarely silent for longer, and whoever has gone out waits for their phone to ring. */
const UNATTENDED_MS = 2 * 60_000;
const takenUp = createEvent();
let touchedAt = Date.now();

function touched(): void {
  const restedFor = Date.now() - touchedAt;
  touchedAt += restedFor;
  if (restedFor > AWAY_MS) takenUp.tell();
}
for (const kind of ['pointermove', 'pointerdown', 'keydown', 'wheel'])
  globalThis.window?.addEventListener?.(kind, touched, { capture: true, passive: true });
// Or the first touch after a return would be a second one.
globalThis.document?.addEventListener?.('visibilitychange', () => {
  touchedAt = Date.now();
});

/** False for a page that is open on a computer while its reader may have left: what comes there has not been read. */
export const isAttended = (): boolean => isActive() && Date.now() - touchedAt < UNATTENDED_MS;

/** Calls the listener as the app is left, for the last time perhaps: the system may end it behind another one. */
export const onLeave = (listener: () => void): (() => void) =>
  onActiveChange((active) => active || listener());

/** Calls the listener when a reader comes back to the page, which may have been in sight all night. */
export const onReturn = (listener: () => void): (() => void) =>
  endingAll(
    onActiveChange((active) => active && listener()),
    takenUp.on(listener),
  );

export function onPageEnd(listener: () => void): () => void {
  globalThis.window?.addEventListener('pagehide', listener);
  return () => globalThis.window?.removeEventListener('pagehide', listener);
}

/** False also while the page is seen, but another window has the keyboard. */
export const hasFocus = (): boolean => document.hasFocus();

/** Calls the listener whenever the page gets the focus (true) or loses it (false). */
export function onFocusChange(listener: (focused: boolean) => void): () => void {
  const changed = () => listener(hasFocus());
  window.addEventListener('focus', changed);
  window.addEventListener('blur', changed);
  return () => {
    window.removeEventListener('focus', changed);
    window.removeEventListener('blur', changed);
  };
}
