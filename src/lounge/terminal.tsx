/*
 * Gives the lounge its look: the colours, and the monospaced text, text button and input that its
 * screens are built from. `Key` draws its label with `Mono`, and `Mono` and `MonoInput` share one
 * font style. In all three the caller's style comes last and wins over the defaults.
 */
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextProps,
  type ViewStyle,
} from 'react-native';
import { PlainText } from '@/design/controls/PlainText';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';

export const GREEN = '#75E873';
export const WHITE = '#FFFFFF';
/**
 * The same colour as `GREEN`: 75, E8 and 73 in hex are 117, 232 and 115. Change both together.
 */
export const green = (alpha: number) => `rgba(117,232,115,${alpha})`;
export const DIM = green(0.7);

interface MonoProps extends TextProps {
  color?: string;
  size?: number;
  rtl?: boolean;
}

/** Every text of the lounge. It runs from the left whatever it holds, unless it is told otherwise. */
export function Mono({ color = GREEN, size = 14, rtl = false, style, ...props }: MonoProps) {
  // The direction props stand before the caller's, which can therefore replace them.
  return (
    <PlainText
      {...directionProps(rtl)}
      {...props}
      style={[styles.mono, rtl ? styles.fromRight : styles.fromLeft, { color, fontSize: size }, style]}
    />
  );
}

/**
 * Apart from `text`, `size` and `style`, these go to `Tap` unchanged.
 */
interface KeyProps {
  text: string;
  /** For a screen reader, where the text does not say enough. */
  label?: string;
  hint?: string;
  size?: number;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  onPress(): void;
}

/** A button that is nothing but its text, such as "[refresh]". */
export function Key({ text, size = 13, style, ...tap }: KeyProps) {
  // Faint both while pressed and while disabled. The minimum of 44 by 44 points keeps a short text
  // such as "^C" easy to hit.
  return (
    <Tap
      role="button"
      {...tap}
      style={[styles.key, tap.disabled && styles.faint, style]}
      pressedStyle={styles.faint}
    >
      <Mono size={size}>{text}</Mono>
    </Tap>
  );
}

export function MonoInput({ style, ...props }: TextInputProps) {
  // The colours stand before the spread and can be replaced by props. `style` is taken out of the
  // props first, since passing it along with them would lose either the caller's style or the font
  // set here.
  return (
    <TextInput
      placeholderTextColor="rgba(255,255,255,0.45)"
      cursorColor={GREEN}
      selectionColor={green(0.45)}
      {...props}
      style={[styles.mono, styles.input, style]}
    />
  );
}

const styles = StyleSheet.create({
  mono: { fontFamily: 'monospace' },
  fromLeft: { textAlign: 'left', writingDirection: 'ltr' },
  fromRight: { textAlign: 'right', writingDirection: 'rtl' },
  key: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  faint: { opacity: 0.5 },
  input: {
    flex: 1,
    minWidth: 80,
    minHeight: 44,
    color: WHITE,
    fontSize: 14,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
