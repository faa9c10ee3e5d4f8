/*
 * Shows the words of a post in the direction the caller has settled, and adds an invitation card
 * when `arcadeLink` finds a table in them. Words that may hold markup or references go through
 * `Linked`; the rest are put straight into the text.
 */
import { StyleSheet } from 'react-native';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';
import { InviteCard } from '@/messages/cards/door';
import { arcadeLink } from '@/messages/text/arcadeLink';
import { directionProps } from '@/platform/text/textDirection';
import { Box } from '@/platform/views/box';
import { LINE_15 } from '../geometry';
import { Linked } from './LinkedText';
import { isPlain } from './markup';

export interface PostTextProps {
  text: string;
  rightToLeft: boolean;
  italic?: boolean;
  color: string;
}

/** A post's words. A link to an arcade table becomes an invitation to it. */
export function PostText({ text, rightToLeft, italic = false, color }: PostTextProps) {
  const invite = arcadeLink(text);
  // With an invitation the caption takes the place of the full text. If it is empty, `body` below
  // is false and the card stands alone.
  const words = invite ? invite.caption : text;
  const body = words !== '' && (
    <Text
      {...directionProps(rightToLeft)}
      style={[rightToLeft ? styles.rightToLeft : styles.leftToRight, italic && styles.italic, { color }]}
    >
      {isPlain(words) ? words : <Linked ink={color}>{words}</Linked>}
    </Text>
  );
  // Without an invitation the text is returned bare, with no box or gap around it.
  if (!invite) return body;
  return (
    <Box style={styles.invited}>
      {body}
      <InviteCard roomId={invite.roomId} />
    </Box>
  );
}

const styles = StyleSheet.create({
  leftToRight: { ...font(15), lineHeight: LINE_15, textAlign: 'left', writingDirection: 'ltr' },
  rightToLeft: { ...font(15), fontFamily: 'NaskhArabic', lineHeight: LINE_15, textAlign: 'right' },
  italic: { fontStyle: 'italic' },
  invited: { gap: 8 },
});
