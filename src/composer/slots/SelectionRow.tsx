/*
 * Draws one search hit as a pressable row with artwork, a title and a second line of text. Artwork
 * turns a selection into a picture of a given size and is exported so that other views load
 * pictures the same way.
 */
import { PixelRatio, StyleSheet, View } from 'react-native';
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import type { ComposeSelection } from '../draft/selection';
import { artworkUrl } from './candidates';

/**
 * Partial on purpose of the lookup below: a type without an entry is labelled Movie.
 */
const TYPE_LABELS: Partial<Record<ComposeSelection['targetType'], Pair>> = {
  book: ['Book', 'كتاب'],
  show: ['Show', 'مسلسل'],
  game: ['Game', 'لعبة'],
};

export function Artwork({ of, width, height }: { of: ComposeSelection; width: number; height: number }) {
  // A book cover is shown whole, while other artwork is cropped to fill its box.
  const fit = of.targetType === 'book' ? 'contain' : 'cover';
  return (
    <Picture keepsFoot uri={artworkUrl(of, width, PixelRatio.get())} fit={fit} style={{ width, height }} />
  );
}

interface SelectionRowProps {
  result: ComposeSelection;
  disabled?: boolean;
  onPress(): void;
}

/** One hit of a search for a song, title, game or book. */
export function SelectionRow({ result, ...tap }: SelectionRowProps) {
  const theme = useZuiTheme();
  const { pick } = useCopy();
  // The second line prefers the artist. Without one, a game from 2017 reads "Game · 2017", and one
  // without a year just "Game".
  const { targetType, title, artist, year } = result;
  const type = pick(TYPE_LABELS[targetType] ?? ['Movie', 'فيلم']);
  // Tracks get a square and other types an upright box. The same numbers size the clipping frame
  // and the picture, so the two must stay together.
  const size = { width: 32, height: targetType === 'track' ? 32 : 46 };
  // Used twice: as the ground behind the artwork and as the row's colour while pressed.
  const tint = { backgroundColor: theme.token('bg3') };
  return (
    <Tap role="button" {...tap} style={styles.row} pressedStyle={tint}>
      <View style={[styles.artwork, size, tint]}>
        <Artwork of={result} {...size} />
      </View>
      <View style={styles.texts}>
        <Text size={15} weight="semibold" tone="fg" numberOfLines={1} style={styles.line}>
          {title}
        </Text>
        <Text size={13} tone="quiet" numberOfLines={1} style={styles.line}>
          {artist || (year ? `${type} · ${year}` : type)}
        </Text>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 48, padding: 4, borderRadius: 10 },
  artwork: { borderRadius: 5, overflow: 'hidden' },
  texts: { flex: 1 },
  line: { textAlign: 'left' },
});
