import { StyleSheet } from 'react-native';
import { Text } from '@/design/Text';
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

/** A written text with its links to tap, for use inside a `Text` that gives it its style. */
export function MessageText({ text }: { text: string }) {
  return linkPieces(text).map((piece, place) =>
    place % 2 ? (
      <Text
        {...inheritedDirection}
        key={place}
        preserveFont
        role="link"
        style={styles.link}
        onPress={() => follow(piece)}
      >
        {piece}
      </Text>
    ) : (
      piece !== '' && (
        <Text {...inheritedDirection} key={place} preserveFont>
          {piece}
        </Text>
      )
    ),
  );
}

const styles = StyleSheet.create({ link: { textDecorationLine: 'underline' } });
