import { StyleSheet } from 'react-native';
import { inWrittenOrder } from '@/design/scripts';
import { Text, type TextProps } from '@/design/Text';
import { inheritedDirection } from '@/platform/text/textDirection';
import { linkPieces } from './linkRules';
import { openAppLink } from './openAppLink';

function follow(link: string) {
  try {
    openAppLink(link);
  } catch {
    // Anybody may write anything that looks like a link.
  }
}

interface MessageTextProps extends Pick<TextProps, 'tone'> {
  text: string;
  onLongPress?(): void;
}

/**
 * A written text with its links to tap, for use inside a `Text` that gives it its style. A phone's link takes the whole
 * touch, so what a long press of the text does has to be done by its links too.
 */
export function MessageText({ text, tone, onLongPress }: MessageTextProps) {
  return linkPieces(inWrittenOrder(text)).map((piece, place) =>
    place % 2 ? (
      <Text
        {...inheritedDirection}
        key={place}
        preserveFont
        tone={tone}
        role="link"
        style={styles.link}
        onPress={() => follow(piece)}
        onLongPress={onLongPress}
      >
        {piece}
      </Text>
    ) : (
      piece !== '' && (
        <Text {...inheritedDirection} key={place} preserveFont tone={tone}>
          {piece}
        </Text>
      )
    ),
  );
}

const styles = StyleSheet.create({ link: { textDecorationLine: 'underline' } });
