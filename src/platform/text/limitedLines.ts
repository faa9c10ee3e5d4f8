import type { TextStyle } from 'react-native';

/** What a text with `numberOfLines` needs beside its style: on the phone nothing. */
export const limitedLines = (_most: number): TextStyle | undefined => undefined;
