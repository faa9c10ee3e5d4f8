/*
 * Draws the looks as a grid of two columns, each tile a tiny page in that look's colors with its
 * name below. The tiny page is painted from the tile's own `colors`, while border, name and tick
 * follow the theme in use. No choice is kept here: a press reports the slug, and the mark moves
 * when the parent passes another `selected`.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { useMirror } from '../mirror';
import type { LookTile } from './looks';

interface ThemeTilesProps {
  tiles: LookTile[];
  /**
   * Compared with the slugs of the tiles, so it has to be the name that tileOf gives.
   * 'original-dark' itself would mark no tile, as its tile is 'original'.
   */
  selected: string;
  onChoose(slug: string): void;
}

export function ThemeTiles({ tiles, selected, onChoose }: ThemeTilesProps) {
  const theme = useZuiTheme();
  // `row` turns the side-by-side parts around. The two lines of the preview are stacked, so they
  // need `mirrored` to move them to the right edge.
  const { mirrored, row } = useMirror();
  return (
    <View style={[styles.grid, row]}>
      {tiles.map(({ slug, label, colors }) => {
        const chosen = slug === selected;
        return (
          <Tap
            key={slug}
            role="button"
            selected={chosen}
            onPress={() => onChoose(slug)}
            style={[
              styles.tile,
              chosen && styles.chosen,
              { borderColor: theme.token(chosen ? 'accent-ink' : 'border') },
            ]}
            pressedStyle={styles.pressed}
          >
            <View style={[styles.preview, mirrored && styles.fromRight, { backgroundColor: colors.bg }]}>
              <View style={[styles.heading, { backgroundColor: colors.fg }]} />
              <View style={[styles.line, { backgroundColor: colors.fg2 }]} />
              <View style={[styles.foot, row]}>
                <View style={[styles.bar, { backgroundColor: colors.bg2 }]} />
                <View style={[styles.dot, { backgroundColor: colors.accent }]} />
              </View>
            </View>
            <View style={[styles.name, row]}>
              <Text translate size={13} weight="semibold" tone="fg" style={styles.label}>
                {label}
              </Text>
              {chosen && <Icon name="checkmark-circle" size={13} color={theme.token('accent-ink')} />}
            </View>
          </Tap>
        );
      })}
    </View>
  );
}

/**
 * A chosen tile has a thicker border and less padding, 5 + 2 against 6 + 1, so its content stays
 * in place. Change one pair and the other must follow. Two tiles of 48% leave 4% of the width,
 * which becomes the gap between the columns.
 */
const styles = StyleSheet.create({
  grid: { flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 12 },
  tile: { width: '48%', padding: 6, gap: 6, borderRadius: 18, borderWidth: 1 },
  chosen: { padding: 5, borderWidth: 2 },
  pressed: { opacity: 0.7 },
  preview: { padding: 10, gap: 6, borderRadius: 12 },
  fromRight: { alignItems: 'flex-end' },
  heading: { width: 34, height: 5, borderRadius: 3 },
  line: { width: 54, height: 4, borderRadius: 2 },
  foot: { alignSelf: 'stretch', alignItems: 'center', gap: 8, marginTop: 4 },
  bar: { flex: 1, height: 22, borderRadius: 7 },
  dot: { width: 14, height: 14, borderRadius: 7 },
  name: { alignItems: 'center', justifyContent: 'center', gap: 5 },
  label: { flexShrink: 1 },
});
