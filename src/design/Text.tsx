import { Children, type ReactNode, useContext } from 'react';
import {
  // biome-ignore lint/style/noRestrictedImports: this is the wrapper that others take
  Text as PlatformText,
  type TextProps as PlatformTextProps,
  StyleSheet,
  type TextStyle,
} from 'react-native';
import { lineFor } from '@/platform/text/enlarged';
import { inNodes } from '@/platform/text/inNodes';
import { limitedLines } from '@/platform/text/limitedLines';
import { inOneLine } from '@/platform/text/lineEnd';
import { roomForLetters } from '@/platform/text/roomForLetters';
import { directionProps } from '@/platform/text/textDirection';
import { textFor } from '@/platform/text/textFor';
import { textKeys } from '@/platform/text/textKeys';
import { EMOJI_FAMILY } from './emojiFont';
import { neutralFamilies, resolveFontFamily, type TextWeight } from './fonts';
import { translated } from './publication/store';
import { hasArabicBlock, inWrittenOrder, splitEmoji, startsRightToLeft } from './scripts';
import { type TextSettings, TextSettingsContext } from './textSettings';
import { type TokenName, useZuiTheme } from './theme';

export interface TextProps extends PlatformTextProps {
  size?: number;
  weight?: TextWeight;
  /** A colour of the look, such as "fg2" or "accent". Any other colour goes into the style, which wins. */
  tone?: TokenName;
  /** Looks string children up in the text catalogue. */
  translate?: boolean;
  /** Of a heading: 1 names the whole page. */
  level?: 1 | 2 | 3;
  /** Keeps the style's own font family. */
  preserveFont?: boolean;
  /** Keeps its weight too, for a family that has several. */
  preserveWeight?: boolean;
}

const emojiStyle = { fontFamily: EMOJI_FAMILY };

function withEmojiFont(text: string, edge?: TextStyle): ReactNode {
  const pieces = splitEmoji(text);
  return pieces
    ? pieces.map((piece, place) =>
        place % 2 ? (
          <PlatformText key={place} style={[emojiStyle, edge]}>
            {piece}
          </PlatformText>
        ) : (
          piece || null
        ),
      )
    : text;
}

function ownStyle(
  style: TextStyle,
  settings: TextSettings,
  { preserveFont, preserveWeight }: Pick<TextProps, 'preserveFont' | 'preserveWeight'>,
  rtl: boolean,
): TextStyle {
  const { fontFamily, fontSize, fontWeight, lineHeight, textAlign } = style;
  const own: TextStyle = {};
  const family = preserveFont
    ? fontFamily
    : resolveFontFamily(settings.appFont, fontFamily, fontSize, fontWeight);
  if (family) {
    own.fontFamily = family;
    // The face carries the weight; a second one would be drawn on top of it.
    if (!preserveWeight) own.fontWeight = 'normal';
  }
  if (typeof fontSize === 'number') {
    own.fontSize = fontSize * settings.textScale;
    if (typeof lineHeight === 'number') own.lineHeight = lineHeight * settings.textScale;
  }
  if (rtl) {
    own.writingDirection = 'rtl';
    // Android aligns by the layout's direction, not the text's.
    if (!textAlign || textAlign === 'auto') own.textAlign = 'right';
  }
  return own;
}

/**
 * Every visible text of the app: in the reader's font, size and language, and running as it did in the field where
 * somebody typed it. It is drawn thousands of times, so it does little more than one style flatten and one look-up.
 */
export function Text({
  children,
  size,
  weight,
  tone,
  translate = false,
  preserveFont,
  preserveWeight,
  level = 2,
  style,
  ...props
}: TextProps) {
  const settings = useContext(TextSettingsContext);
  const theme = useZuiTheme();
  const asked: TextStyle = {};
  if (size !== undefined) asked.fontSize = size;
  if (size !== undefined || weight) asked.fontFamily = neutralFamilies[weight ?? 'regular'];
  if (tone) asked.color = theme.token(tone === 'accent' ? 'accent-ink' : tone);
  const flat: TextStyle = StyleSheet.flatten([asked, style]);
  const show = (text: string) => (translate ? translated(text, settings.locale) : text);
  // A red heart would be lost on the red of one's own messages.
  const edge = tone === 'on-accent' ? { textShadowColor: theme.token(tone), textShadowRadius: 2 } : undefined;
  const draw = (text: string) => (settings.emojiFont ? withEmojiFont(text, edge) : text);

  let content: ReactNode;
  let rtl = false;
  let mayHoldArabic = typeof children !== 'number';
  if (typeof children === 'string') {
    const text = show(children);
    mayHoldArabic = hasArabicBlock(text);
    rtl = flat.writingDirection !== 'ltr' && startsRightToLeft(text);
    const drawPart = (part: string) => draw(rtl ? inWrittenOrder(part) : part);
    const isLine = props.numberOfLines === 1 && !props.adjustsFontSizeToFit;
    content = isLine ? inOneLine(text, drawPart) : drawPart(text);
  } else if (Array.isArray(children)) {
    content = Children.map(children, (child) => (typeof child === 'string' ? draw(show(child)) : child));
  } else {
    content = children;
  }

  const own = ownStyle(flat, settings, { preserveFont, preserveWeight }, rtl);
  const grows = props.allowFontScaling !== false;
  const mostGrowth = grows ? (props.maxFontSizeMultiplier ?? settings.mostGrowth) : 1;
  const room =
    flat.lineHeight && mayHoldArabic
      ? roomForLetters({ ...flat, ...own }, typeof children !== 'string', mostGrowth)
      : undefined;
  if (grows && own.fontSize && own.lineHeight) {
    own.lineHeight = lineFor(own.fontSize, own.lineHeight, mostGrowth);
  }
  const Drawn = textFor(props, level);
  return (
    <Drawn
      {...directionProps(rtl)}
      {...(props.role === 'heading' && { 'aria-level': level })}
      {...(props.onPress && textKeys(props.onPress))}
      maxFontSizeMultiplier={settings.mostGrowth}
      {...props}
      selectable={false}
      style={[props.numberOfLines ? limitedLines(props.numberOfLines) : undefined, flat, own, room]}
    >
      {inNodes(content)}
    </Drawn>
  );
}
