export interface DirectionProps {
  dir?: 'ltr' | 'rtl';
}

// The browser guesses the direction from the first strong letter unless the element names one.
const leftToRight: DirectionProps = { dir: 'ltr' };
const rightToLeft: DirectionProps = { dir: 'rtl' };

export const directionProps = (rtl: boolean): DirectionProps => (rtl ? rightToLeft : leftToRight);
