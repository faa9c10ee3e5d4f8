import { router } from 'expo-router';
import type { ReactNode } from 'react';
import type { TextStyle } from 'react-native';
import { openTimeline } from '@/core/shell/openTimeline';
import { hasArabicBlock, inWrittenOrder } from '@/design/scripts';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { arcadeLink } from '@/messages/text/arcadeLink';
import { openAppLink } from '@/messages/text/openAppLink';
import { inheritedDirection } from '@/platform/text/textDirection';
import { isPlain, type MarkupRun, markupRuns, pieces, type TextPiece } from './markup';

function follow({ text, kind }: TextPiece): void {
  if (kind === 'mention') {
    router.push(`/profile/${text.slice(1)}`);
  } else if (kind === 'tag') {
    // The timeline searches for it.
    openTimeline({ q: text });
  } else {
    const table = arcadeLink(text);
    if (table) router.push(`/arcade/table/${table.roomId}`);
    else openAppLink(text);
  }
}

function styleOf({ bold, italic, strike }: MarkupRun): TextStyle | undefined {
  if (!bold && !italic && !strike) return undefined;
  return {
    ...(bold && { fontFamily: 'SourceSansBold' }),
    ...(italic && { fontStyle: 'italic' }),
    ...(strike && { textDecorationLine: 'line-through' }),
  };
}

const runsOf = (text: string, draw: (words: string) => ReactNode) =>
  markupRuns(inWrittenOrder(text)).map((run, place) => (
    // The bold face below has no Arabic letters; the reader's own has.
    <Text
      {...inheritedDirection}
      key={place}
      preserveFont={!run.bold || !hasArabicBlock(run.text)}
      style={styleOf(run)}
    >
      {draw(run.text)}
    </Text>
  ));

/** A written text with its markup, for use inside a `Text`. */
export const styled = (text: string): ReactNode => (isPlain(text) ? text : runsOf(text, (words) => words));

/** The same with its references to tap, inside a `Text` with this ink. */
export function Linked({ ink, children }: { ink: string; children: string }) {
  const { token } = useZuiTheme();
  // Cards may be dark in a light look.
  const accent = token(ink === token('card-ink') ? 'accent' : 'accent-ink');
  return runsOf(children, (words) =>
    pieces(words).map((piece, index) =>
      piece.kind ? (
        <Text
          {...inheritedDirection}
          key={index}
          preserveFont
          role="link"
          style={{ color: accent }}
          onPress={() => follow(piece)}
        >
          {piece.text}
        </Text>
      ) : (
        piece.text
      ),
    ),
  );
}
