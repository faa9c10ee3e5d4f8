/*
 * Turns a post's text into blocks with `blocksOf` and draws each by its kind. Code blocks scroll
 * sideways, so long lines don't wrap; prose is split once more to colour the code within a line.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { PlainText } from '@/design/controls/PlainText';
import { hasArabicScript } from '@/design/scripts';
import { inheritedDirection } from '@/platform/text/textDirection';
import { GREEN, green, Mono, WHITE } from '../terminal';
import { blocksOf } from './postLines';

/** A post's words, with code between backquotes. */
export function LoungeBody({ body }: { body: string }) {
  // Decided once from the whole body, so all prose blocks run the same way. Code blocks don't
  // receive it.
  const rtl = hasArabicScript(body);
  // Splitting at backquotes puts code at the odd places: "run `ls` now" gives "run ", "ls" and "
  // now". After an unpaired backquote, the rest of the block is drawn as code.
  return (
    <View style={styles.blocks}>
      {blocksOf(body).map(({ text, isCode }, place) =>
        isCode ? (
          <ScrollView key={place} horizontal showsHorizontalScrollIndicator={false} style={styles.box}>
            <Mono size={12} style={styles.code}>
              {text}
            </Mono>
          </ScrollView>
        ) : (
          <Mono key={place} rtl={rtl} color={WHITE} style={styles.prose}>
            {text.split('`').map((piece, index) =>
              index % 2 ? (
                <PlainText {...inheritedDirection} key={index} style={styles.inline}>
                  {piece}
                </PlainText>
              ) : (
                piece
              ),
            )}
          </Mono>
        ),
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  blocks: { gap: 6 },
  box: { borderWidth: 1, borderColor: green(0.5) },
  code: { padding: 8 },
  prose: { lineHeight: 20 },
  inline: { color: GREEN, fontFamily: 'monospace' },
});
