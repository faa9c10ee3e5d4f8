import type { TextProps } from 'react-native';

// The browser guesses the direction from the first strong letter unless the element names one.
const leftToRight = { dir: 'ltr' } as TextProps;
const rightToLeft = { dir: 'rtl' } as TextProps;

export const directionProps = (rtl: boolean): TextProps => (rtl ? rightToLeft : leftToRight);
