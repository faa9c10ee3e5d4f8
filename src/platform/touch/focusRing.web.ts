import { useLayoutEffect } from 'react';

let sheet: HTMLStyleElement | undefined;

/** Colours the ring around whatever the keyboard has focused; a control's own outline wins over it. */
export function useFocusRing(color: string) {
  useLayoutEffect(() => {
    sheet ??= document.head.appendChild(document.createElement('style'));
    sheet.textContent = `:where(:focus-visible) { outline: 2px solid ${color}; outline-offset: 2px }`;
  }, [color]);
}
