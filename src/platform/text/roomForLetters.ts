import { PixelRatio, type TextStyle } from 'react-native';
import { growthOf } from './enlarged';

/**
 * Android cuts a text off at its box. Where lines stand closer than the font has them, that takes the dots of a last ي,
 * which then reads ى, and vowel marks. So the box reaches beyond the lines, and what stands around it stays in its
 * place. Letters and marks take two sizes in all.
 *
 * A text in pieces gets no room above: Android would look for the touched piece that much too far down.
 */
export function roomForLetters(style: TextStyle, inPieces: boolean, most?: number): TextStyle | undefined {
  const { fontSize = 0, lineHeight = 0, height, minHeight, backgroundColor, borderWidth } = style;
  // A box that has a size or can be seen stays as it is.
  if (height ?? minHeight ?? backgroundColor ?? borderWidth) return undefined;
  const density = PixelRatio.get();
  // Letters and lines grow with the phone's own size of letters, and margins do not.
  const pixels = Math.ceil((fontSize - lineHeight / 2) * growthOf(fontSize, most) * density);
  if (pixels <= 0) return undefined;
  // Android draws below the lines only if the room is whole pixels, which it rounds down to.
  const room = (pixels + 1e-5) / density;
  const above = inPieces ? 0 : room;
  const sides = style as Record<string, number | undefined>;
  const {
    margin = 0,
    marginVertical = margin,
    marginTop = marginVertical,
    marginBottom = marginVertical,
  } = sides;
  const { padding = 0, paddingVertical = padding } = sides;
  const { paddingTop = paddingVertical, paddingBottom = paddingVertical } = sides;
  // Such as "auto".
  if (!Number.isFinite(marginTop + marginBottom + paddingTop + paddingBottom)) return undefined;
  return {
    marginTop: marginTop - above,
    marginBottom: marginBottom - room,
    paddingTop: paddingTop + above,
    paddingBottom: paddingBottom + room,
  };
}
