import type { TextStyle } from 'react-native';

export const growsWithText = { fieldSizing: 'content', '--grows': 'yes' } as TextStyle;

const fitted = new WeakMap<HTMLTextAreaElement, string>();

function fitFields() {
  for (const field of document.querySelectorAll('textarea')) {
    const { value, clientWidth, style } = field;
    const state = `${clientWidth} ${value}`;
    if (fitted.get(field) === state || !getComputedStyle(field).getPropertyValue('--grows')) continue;
    fitted.set(field, state);
    style.height = '0';
    style.height = `${field.scrollHeight + field.offsetHeight - field.clientHeight}px`;
  }
}

// Many browsers do not know the first rule yet. React writes each text that a field gets into the page as well.
if (globalThis.CSS && !CSS.supports('field-sizing', 'content'))
  new MutationObserver(fitFields).observe(document, { subtree: true, childList: true });
