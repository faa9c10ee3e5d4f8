import { useLayoutEffect, useRef } from 'react';
import { hearBrowserBack } from './backEntry';

const handlers = new Set<() => boolean>();
const pressed = () => [...handlers].reverse().some((handler) => handler());

function onKeyDown(event: KeyboardEvent) {
  if (event.key === 'Escape' && !event.repeat && !event.isComposing && pressed()) event.preventDefault();
}

function listen() {
  // On the way down: text fields let no key rise.
  window.addEventListener('keydown', onKeyDown, true);
  return hearBrowserBack({ wanted: () => handlers.size > 0, pressed });
}

const catchNextBack = typeof history === 'undefined' ? undefined : listen();

/** Escape and the browser's Back stand for the phone's back button. */
export function onBackButton(handler: () => boolean): () => void {
  const own = () => handler();
  handlers.add(own);
  catchNextBack?.();
  return () => void handlers.delete(own);
}

export function useBackButton(handler: () => boolean, active = true) {
  const latest = useRef(handler);
  latest.current = handler;
  // With the drawing itself: a key can come before a later effect has run.
  useLayoutEffect(() => (active ? onBackButton(() => latest.current()) : undefined), [active]);
}
