import type { DirectionProps } from './textDirectionTypes';

// The browser guesses the direction from the first strong letter unless the element names one.
const leftToRight: DirectionProps = { dir: 'ltr', lang: 'en' };
const rightToLeft: DirectionProps = { dir: 'rtl', lang: 'ar' };

export const directionProps = (rtl: boolean): DirectionProps => (rtl ? rightToLeft : leftToRight);

/**
 * For a text inside another one: a direction of its own would cut it out of the sentence, and an English phrase
 * inside an Arabic one would change its word order at every link.
 */
export const inheritedDirection: DirectionProps = { dir: undefined, lang: undefined };
