/*
 * Renders an author's name, either alone on one line that shrinks to fit or followed by their
 * words in the same paragraph. For the second form `authorLine` settles the direction and the
 * strings set around the parts, and `isPlain` decides whether the words need `Linked` at all.
 */
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { directionProps, inheritedDirection } from '@/platform/text/textDirection';
import { authorLine } from '../direction';
import { LINE_15 } from '../geometry';
import { Linked } from './LinkedText';
import { isPlain } from './markup';

export interface AuthorNameProps {
  name: string;
  color: string;
  size?: number;
  /**
   * Without it the name has neither the link role nor a press handler, and stays ordinary text.
   */
  onOpen?: () => void;
}

export const AuthorName = ({ name, color, size = 13, onOpen }: AuthorNameProps) => (
  <Text
    numberOfLines={1}
    adjustsFontSizeToFit
    role={onOpen && 'link'}
    onPress={onOpen}
    size={size}
    weight="bold"
    style={[styles.left, { color }]}
  >
    {name}
  </Text>
);

export interface AuthorLineProps {
  name: string;
  text?: string;
  ink: string;
  /**
   * Also handed to `Linked`, which compares it with the card ink to choose the colour of links.
   */
  textInk: string;
  onOpen?: () => void;
  italic?: boolean;
}

/** A name and what they said, each in its own direction. */
export function AuthorLine({ name, text, ink, textInk, onOpen, italic = false }: AuthorLineProps) {
  // `mark` goes before the name, while `open` and `close` enclose the words on both the plain and
  // the linked path.
  const { rightToLeft, mark, open, close } = authorLine(name, text ?? '');
  // Plain words, the usual case, need no elements of their own.
  const words =
    !text || isPlain(text) ? (
      `${open}${text}${close}`
    ) : (
      <>
        {open}
        <Linked ink={textInk}>{text}</Linked>
        {close}
      </>
    );
  // Without text the colon is dropped and `words` is not rendered; that check matters, because the
  // template above would otherwise print "undefined".
  return (
    <Text
      {...directionProps(rightToLeft)}
      style={[styles.line, rightToLeft ? styles.right : styles.left, { color: textInk }]}
    >
      {mark}
      <Text
        {...inheritedDirection}
        role={onOpen && 'link'}
        onPress={onOpen}
        style={[styles.name, { color: ink }]}
      >
        {text ? `${name}: ` : name}
      </Text>
      {!!text && (italic ? <Text style={styles.italic}>{words}</Text> : words)}
    </Text>
  );
}

const styles = StyleSheet.create({
  line: { ...font(15), lineHeight: LINE_15 },
  name: font(15, 'bold'),
  italic: { fontStyle: 'italic' },
  left: { textAlign: 'left' },
  right: { textAlign: 'right' },
}) as Record<string, StyleProp<TextStyle>>;
