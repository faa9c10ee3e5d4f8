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

export function onWindowFocus(listener: () => void): () => void {
  window.addEventListener('focus', listener);
  return () => window.removeEventListener('focus', listener);
}
