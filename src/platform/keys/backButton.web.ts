import { useLayoutEffect, useRef } from 'react';
import { hearBrowserBack } from './backEntry';

/** Each keeps its place among the others while it does not listen. */
const handlers = new Set<{ current: (() => boolean) | null }>();
const pressed = () => [...handlers].reverse().some(({ current }) => current?.());

function onKeyDown(event: KeyboardEvent) {
  if (event.key === 'Escape' && !event.repeat && !event.isComposing && pressed()) event.preventDefault();
}

function listen() {
  // On the way down: text fields let no key rise.
  window.addEventListener('keydown', onKeyDown, true);
  return hearBrowserBack({ wanted: () => [...handlers].some(({ current }) => current), pressed });
}

const catchNextBack = typeof history === 'undefined' ? undefined : listen();

/** Escape and the browser's Back stand for the phone's back button. */
export function useBackButton(handler: () => boolean, active = true) {
  const own = useRef<typeof handler>(null);
  own.current = active ? handler : null;
  // With the drawing itself: a key can come before a later effect has run.
  useLayoutEffect(() => {
    handlers.add(own);
    return () => void handlers.delete(own);
  }, []);
  useLayoutEffect(() => {
    if (active) catchNextBack?.();
  }, [active]);
}
