import { View } from 'react-native';
import { Path, Svg } from '@/platform/views/svg';
import { inkOf, type SuitCode } from './faces';

const OUTLINES: Record<SuitCode, string> = {
  S: 'M50 3C38 24 7 38 7 60c0 12 9 20 20 20 8 0 15-4 19-10-1 11-5 20-13 27h34c-8-7-12-16-13-27 4 6 11 10 19 10 11 0 20-8 20-20C93 38 62 24 50 3z',
  H: 'M50 94C38 74 5 57 5 32 5 17 15 8 28 8c10 0 18 6 22 16C54 14 62 8 72 8c13 0 23 9 23 24 0 25-33 42-45 62z',
  D: 'M50 4L88 50 50 96 12 50z',
  C: 'M38 42a21 21 0 1 1 24 0 21 21 0 1 1-8 26c1 12 5 22 13 29H33c8-7 12-17 13-29a21 21 0 1 1-8-26z',
};

const WHOLE = { flexShrink: 0 };

export interface SuitProps {
  suit: SuitCode;
  size: number;
  /** The suit's own ink without it. */
  color?: string;
}

export const Pip = ({ suit, size, color }: SuitProps) => (
  <Svg width={size} height={size} viewBox="0 0 100 100" style={WHOLE}>
    <Path d={OUTLINES[suit]} fill={color ?? inkOf(suit)} />
  </Svg>
);

/** A pip among words, of which a screen reader says the same letter as of a card. */
export const Suit = (pip: SuitProps) => (
  <View collapsable={false} role="img" aria-label={pip.suit}>
    <Pip {...pip} />
  </View>
);
