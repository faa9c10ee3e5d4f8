export const isActive = (): boolean => globalThis.document?.visibilityState !== 'hidden';

/** Calls the listener when the page comes to the front (true) or leaves it (false). */
export function onActiveChange(listener: (active: boolean) => void): () => void {
  const changed = () => listener(isActive());
  document.addEventListener('visibilitychange', changed);
  return () => document.removeEventListener('visibilitychange', changed);
}

export function onPageEnd(listener: () => void): () => void {
  window.addEventListener('pagehide', listener);
  return () => window.removeEventListener('pagehide', listener);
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
