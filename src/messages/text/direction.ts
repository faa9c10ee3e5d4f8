import type { TextStyle } from 'react-native';
import { startsRightToLeft } from '@/design/scripts';
import { directionProps } from '@/platform/text/textDirection';

const RIGHT_TO_LEFT: TextStyle = { writingDirection: 'rtl', textAlign: 'right' };
const LEFT_TO_RIGHT: TextStyle = { writingDirection: 'ltr', textAlign: 'left' };

/** The props of a `Text` that runs the way of its first letter, whatever follows. */
export function byFirstLetter(text: string, style?: TextStyle) {
  const rtl = startsRightToLeft(text);
  return { ...directionProps(rtl), style: [style, rtl ? RIGHT_TO_LEFT : LEFT_TO_RIGHT] };
}
