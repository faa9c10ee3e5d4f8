import type { ReactNode } from 'react';
import type { TextStyle } from 'react-native';

/** What a single line needs, and the text inside it that ends it: on the phone nothing. */
export const lineWithEnd: { line?: TextStyle; end?: TextStyle } = {};

/** A text of a single line. */
export const inOneLine = (text: string, draw: (text: string) => ReactNode): ReactNode => draw(text);
