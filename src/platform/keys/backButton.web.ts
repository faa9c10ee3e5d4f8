import { useEffect, useRef } from 'react';

const handlers: (() => boolean)[] = [];

function onKeyDown(event: KeyboardEvent) {
  // An open dialog closes itself on Escape.
  if (event.key !== 'Escape' || event.defaultPrevented || document.querySelector('[aria-modal="true"]'))
    return;
  for (const handler of [...handlers].reverse()) {
    if (handler()) {
      event.preventDefault();
      return;
    }
  }
}

/** Escape stands for the phone's back button. */
export function onBackButton(handler: () => boolean): () => void {
  const own = () => handler();
  if (handlers.length === 0) window.addEventListener('keydown', onKeyDown);
  handlers.push(own);
  return () => {
    const place = handlers.indexOf(own);
    if (place < 0) return;
    handlers.splice(place, 1);
    if (handlers.length === 0) window.removeEventListener('keydown', onKeyDown);
  };
}

export function useBackButton(handler: () => boolean, active = true) {
  const latest = useRef(handler);
  latest.current = handler;
  useEffect(() => (active ? onBackButton(() => latest.current()) : undefined), [active]);
}
