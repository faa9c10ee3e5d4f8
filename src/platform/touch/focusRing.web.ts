import { useLayoutEffect } from 'react';

let sheet: HTMLStyleElement | undefined;

/** A chosen tab or filter has another ground, which a system that chooses the colours takes away. */
const CHOSEN = `@media (forced-colors: active) {
  :where([aria-selected=true], [aria-pressed=true]) { outline: 2px solid Highlight; outline-offset: -2px }
}`;

/**
 * Colours the ring around whatever the keyboard has focused; a control's own outline wins over it. The line of the
 * page's ground inside it shows where a button stands on the ring's own colour.
 */
export function useFocusRing(color: string, ground: string) {
  useLayoutEffect(() => {
    sheet ??= document.head.appendChild(document.createElement('style'));
    sheet.textContent = `${CHOSEN}
:where(:focus-visible) { outline: 2px solid ${color}; outline-offset: 2px }
:where(:focus-visible:not(input, textarea)) { box-shadow: 0 0 0 2px ${ground} }`;
  }, [color, ground]);
}
