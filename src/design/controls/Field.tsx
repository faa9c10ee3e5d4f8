import { type Ref, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
} from 'react-native';
import { letterTyped } from '@/platform/keys/writing';
import { emojiFirst } from '@/platform/text/emojiFirst';
import { lineFor } from '@/platform/text/enlarged';
import { growsWithText } from '@/platform/text/growing';
import { useInWords } from '@/platform/text/labelWords';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import { useAppearance } from '../appearance';
import { EMOJI_FAMILY } from '../emojiFont';
import { font } from '../fonts';
import { hasArabicBlock, hasArabicScript, startsRightToLeft } from '../scripts';
import { useZuiTheme } from '../theme';
import { Icon } from './Icon';
import { well } from './well';

export interface FieldProps extends TextInputProps {
  /** The typography of multi-line writing. */
  composer?: boolean;
  ref?: Ref<TextInput>;
}

function fieldTypography(value: string | undefined, size: number, composer: boolean): TextStyle {
  const arabic = !!value && (composer ? hasArabicScript(value) : hasArabicBlock(value));
  const family: TextStyle = arabic ? { fontFamily: 'NaskhArabic' } : {};
  if (composer) {
    return {
      ...family,
      paddingVertical: 8,
      textAlignVertical: 'top',
      includeFontPadding: true,
      lineHeight: Math.ceil(size * (arabic ? 2.05 : 1.4)),
    };
  }
  return arabic ? { ...family, lineHeight: 28, paddingVertical: 14 } : family;
}

/** No keyboard puts a capital in front of a password, mends it as a word or learns it, also while it is revealed. */
const AS_TYPED = { autoCapitalize: 'none', autoCorrect: false } as const;

/** A phone keeps the line breaks of a pasted text also where a field shows them as blanks; a browser does not. */
const inOneLine = (typed: string) => typed.replace(/[\r\n]+$/, '').replace(/[\r\n]+/g, ' ');

/** The app's text input. A password field brings a button that reveals what was typed. */
export function Field({
  composer = false,
  style,
  secureTextEntry,
  onFocus,
  onBlur,
  onChangeText,
  ...props
}: FieldProps) {
  const theme = useZuiTheme();
  const size = 15 * useAppearance().textScale;
  const [revealed, setRevealed] = useState(false);
  const [focused, setFocused] = useState(false);
  const password = secureTextEntry === true;

  const rtl = startsRightToLeft(props.value || props.placeholder || '');

  const looks: StyleProp<TextStyle> = [
    font(size),
    styles.input,
    { color: theme.token('fg') },
    // Who brings a ground of their own draws its edge too.
    !StyleSheet.flatten(style)?.backgroundColor && well(theme),
    !composer && focused && { outlineColor: theme.token('accent-ink'), outlineWidth: 2 },
    fieldTypography(props.value, size, composer),
    composer && growsWithText,
    rtl && styles.rightToLeft,
    style,
    password && styles.password,
  ];
  const { fontFamily, fontSize = size, lineHeight } = StyleSheet.flatten(looks);
  const input = (
    <TextInput
      {...(props.value !== undefined && directionProps(rtl))}
      placeholderTextColor={theme.token('fg2')}
      selectionColor={theme.token('accent')}
      // On a phone on its side, Android would lay a page of its own over the app to write on.
      disableFullscreenUI
      {...(password && AS_TYPED)}
      {...props}
      aria-label={useInWords(props['aria-label'] ?? props.accessibilityLabel)}
      onChangeText={(typed) => {
        letterTyped();
        onChangeText?.(props.multiline ? typed : inOneLine(typed));
      }}
      onFocus={(event) => {
        setFocused(true);
        onFocus?.(event);
      }}
      onBlur={(event) => {
        setFocused(false);
        onBlur?.(event);
      }}
      secureTextEntry={password && !revealed}
      style={[
        looks,
        {
          fontFamily: emojiFirst(EMOJI_FAMILY, fontFamily),
          lineHeight: lineHeight && lineFor(fontSize, lineHeight),
        },
      ]}
    />
  );
  if (!password) return input;
  return (
    <View style={styles.wrapper}>
      {input}
      <Tap
        role="button"
        label={revealed ? 'Hide password' : 'Show password'}
        selected={revealed}
        margin={8}
        onPress={() => setRevealed(!revealed)}
        style={styles.reveal}
      >
        <Icon name={revealed ? 'eye-off-outline' : 'eye-outline'} size={20} color={theme.token('quiet')} />
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  input: {
    padding: 14,
    minHeight: 52,
    borderRadius: 12,
    outlineStyle: 'solid',
    outlineWidth: 0,
    outlineOffset: -2,
  },
  rightToLeft: { textAlign: 'right' },
  // By its side, for Arabic digits turn the field and the browser then its "end" too, but not the button.
  password: { paddingRight: 48 },
  wrapper: { justifyContent: 'center' },
  reveal: {
    position: 'absolute',
    end: 4,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
