import { useLayoutEffect } from 'react';

let sheet: HTMLStyleElement | undefined;

/** A chosen tab or filter has another ground, which a system that chooses the colours takes away. */
const CHOSEN = `@media (forced-colors: active) {
  :where([aria-selected=true], [aria-pressed=true]) { outline: 2px solid Highlight; outline-offset: -2px }
}`;

/** Whether a view around it, or the window, cuts off what is drawn beyond two of its sides or more. */
function isCutOff(element: Element) {
  const own = element.getBoundingClientRect();
  for (let view = element.parentElement; view; view = view.parentElement) {
    if (view !== document.documentElement && getComputedStyle(view).overflow === 'visible') continue;
    const { left, top, right, bottom } = view.getBoundingClientRect();
    const room = [own.left - left, own.top - top, right - own.right, bottom - own.bottom];
    if (room.filter((pixels) => pixels < 2).length > 1) return true;
  }
  return false;
}

// A photo or a row that can be swiped fills such a view: nothing would be seen of a ring around it.
addEventListener('focusin', ({ target }) => {
  const focused = target as Element;
  // A screen or sheet that has just opened has the focus too, and is no control.
  const hasRing = focused.matches(':focus-visible:not(input, textarea, [tabindex="-1"])');
  focused.toggleAttribute('data-ring-inside', hasRing && isCutOff(focused));
});

/**
 * Colours the ring around whatever the keyboard has focused; a control's own outline wins over it. The line of the
 * page's ground inside it shows where a button stands on the ring's own colour.
 */
export function useFocusRing(color: string, ground: string) {
  useLayoutEffect(() => {
    sheet ??= document.head.appendChild(document.createElement('style'));
    sheet.textContent = `${CHOSEN}
:where(:focus-visible) { outline: 2px solid ${color}; outline-offset: 2px }
:where(:focus-visible:not(input, textarea)) { box-shadow: 0 0 0 2px ${ground} }
:where([data-ring-inside]:focus-visible) { outline: none; box-shadow: none }
:where([data-ring-inside]:focus-visible)::before { content: ''; position: absolute; inset: 0; z-index: 1;
  pointer-events: none; border: 2px solid ${color}; border-radius: inherit; box-shadow: inset 0 0 0 2px ${ground} }`;
  }, [color, ground]);
}
