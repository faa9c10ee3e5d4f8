// The browser cuts a long line off at its far side. A value that runs against the line begins there: of "You: بكرة الساعة
// خمسة" the hour would stay, and the day go. So a last value is cut off by itself, where it ends.
import { createElement, type ReactNode } from 'react';
import type { TextStyle } from 'react-native';
import { limitedLines } from './limitedLines';

export const lineWithEnd = {
  // An Arabic line, too, stands at the left.
  line: { display: 'flex', justifyContent: 'left', whiteSpace: 'pre' } as object as TextStyle,
  // Its own line breaks count for nothing.
  end: { ...limitedLines(1), textOverflow: 'ellipsis', whiteSpace: 'nowrap' } as object as TextStyle,
};

const { line, end } = lineWithEnd;
const whole = { ...line, display: 'inline-flex', maxWidth: '100%' };
const start = { ...end, whiteSpace: 'pre', flexShrink: 0, maxWidth: '100%' };

/** `setApart` marks what runs against its line. */
const lastValue = /\u2068[^\u2066-\u2069]*\u2069$/;

export function inOneLine(text: string, draw: (text: string) => ReactNode): ReactNode {
  const at = text.search(lastValue);
  if (at <= 0) return draw(text);
  return createElement(
    'span',
    { style: whole },
    createElement('span', { style: start }, draw(text.slice(0, at))),
    createElement('bdi', { style: end }, draw(text.slice(at + 1, -1))),
  );
}
