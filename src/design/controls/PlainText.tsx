// biome-ignore lint/style/noRestrictedImports: this is the wrapper that others take
import { StyleSheet, Text, type TextProps } from 'react-native';
import { controlFamily } from '@/platform/text/systemFamilies';
import { directionProps } from '@/platform/text/textDirection';
import { EMOJI_FAMILY } from '../emojiFont';
import { APP_FONT_DEFAULT, resolveFontFamily } from '../fonts';
import { startsRightToLeft } from '../scripts';

const alignedRight = { textAlign: 'right' } as const;

/** For a label that can neither wrap nor grow much: with the phone's own larger letters it takes what room there is. */
export const IN_LITTLE_ROOM = {
  numberOfLines: 1,
  adjustsFontSizeToFit: true,
  minimumFontScale: 0.75,
  maxFontSizeMultiplier: 1.3,
} as const;

/** Text of a control in the system's font and at a fixed size, whatever font and size the reader chose. */
export function PlainText({ children, style, ...props }: TextProps) {
  const rtl = typeof children === 'string' && startsRightToLeft(children);
  const { fontWeight } = StyleSheet.flatten(style) ?? {};
  const face = resolveFontFamily(APP_FONT_DEFAULT, undefined, undefined, fontWeight);
  const fontFamily = controlFamily(face, EMOJI_FAMILY);
  return (
    <Text
      {...directionProps(rtl)}
      {...(props.role === 'heading' && { 'aria-level': 2 })}
      selectable={false}
      {...props}
      style={[{ fontFamily }, rtl && alignedRight, style]}
    >
      {children}
    </Text>
  );
}
