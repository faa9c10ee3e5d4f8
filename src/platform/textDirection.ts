import type { TextProps } from 'react-native';

const leftToRight: TextProps = {};
const rightToLeft: TextProps = {};

/** What a text needs beside its style to run in the given direction. The phone finds out by itself. */
export const directionProps = (rtl: boolean): TextProps => (rtl ? rightToLeft : leftToRight);
