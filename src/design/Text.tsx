import { Children, type ReactNode, useContext } from 'react';
import {
  Text as PlatformText,
  type TextProps as PlatformTextProps,
  StyleSheet,
  type TextStyle,
} from 'react-native';
import { directionProps } from '@/platform/text/textDirection';
import { EMOJI_FAMILY } from './emojiFont';
import { resolveFontFamily } from './fonts';
import { translated } from './publication/store';
import { isRightToLeft, splitEmoji } from './scripts';
import { type TextSettings, TextSettingsContext } from './textSettings';

export interface TextProps extends PlatformTextProps {
  /** Looks string children up in the text catalogue. */
  translate?: boolean;
  /** Keeps the style's own font family. */
  preserveFont?: boolean;
}

const emojiStyle = { fontFamily: EMOJI_FAMILY };

function withEmojiFont(text: string): ReactNode {
  const pieces = splitEmoji(text);
  return pieces
    ? pieces.map((piece, place) =>
        place % 2 ? (
          <PlatformText key={place} style={emojiStyle}>
            {piece}
          </PlatformText>
        ) : (
          piece || null
        ),
      )
    : text;
}

function ownStyle(style: TextStyle, settings: TextSettings, preserveFont: boolean, rtl: boolean): TextStyle {
  const { fontFamily, fontSize, fontWeight, lineHeight, textAlign } = style;
  const own: TextStyle = {};
  const family = preserveFont
    ? fontFamily
    : resolveFontFamily(settings.appFont, fontFamily, fontSize, fontWeight);
  if (family) {
    own.fontFamily = family;
    // The face carries the weight; a second one would be drawn on top of it.
    own.fontWeight = 'normal';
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
 * Every visible text of the app: in the reader's font, size and language. It is drawn thousands of times, so it
 * does one style flatten, one look-up and one test, and nothing else.
 */
export function Text({ children, translate = false, preserveFont = false, style, ...props }: TextProps) {
  const settings = useContext(TextSettingsContext);
  const flat = (StyleSheet.flatten(style) as TextStyle | undefined) ?? {};
  const show = (text: string) => (translate ? translated(text, settings.locale) : text);
  const draw = settings.emojiFont ? withEmojiFont : (text: string) => text;

  let content: ReactNode;
  let rtl = false;
  if (typeof children === 'string') {
    const text = show(children);
    rtl = flat.writingDirection !== 'ltr' && isRightToLeft(text);
    content = draw(text);
  } else if (Array.isArray(children)) {
    content = Children.map(children, (child) => (typeof child === 'string' ? draw(show(child)) : child));
  } else {
    content = children;
  }

  return (
    <PlatformText
      {...directionProps(rtl)}
      {...props}
      selectable={false}
      style={[flat, ownStyle(flat, settings, preserveFont, rtl)]}
    >
      {content}
    </PlatformText>
  );
}
