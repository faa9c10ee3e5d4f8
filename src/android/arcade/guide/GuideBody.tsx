/*
 * Draws the content that the welcome pages and a game's intro card have in common: an opening with
 * title and intro, then a card of points. It returns a fragment, so the surrounding page or scroll
 * view decides the spacing between the two blocks.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Card, GameTile, useArcadeCopy } from '../ui';
import type { GameGuide } from './walkthrough';

/**
 * The keys double as the allowed values of the "on" prop, so a new place to show guides needs just
 * an entry here.
 */
const SIZES = {
  page: { tile: 64, title: 26, intro: 15 },
  sheet: { tile: 60, title: 24, intro: 14 },
};

/** A guide's title, its opening words and its points. */
export function GuideBody({ guide, on }: { guide: GameGuide; on: keyof typeof SIZES }) {
  const { token } = useZuiTheme();
  const { pick } = useArcadeCopy();
  const sizes = SIZES[on];
  // The tile appears only for a guide that names a game. Points are keyed by the first text of
  // their title, so these texts must differ within one guide.
  return (
    <>
      <View style={styles.opening}>
        {guide.game && <GameTile game={guide.game} size={sizes.tile} />}
        <Text role="heading" size={sizes.title} weight="bold" tone="fg" style={styles.centered}>
          {pick(guide.title)}
        </Text>
        <Text size={sizes.intro} tone="quiet" style={styles.centered}>
          {pick(guide.intro)}
        </Text>
      </View>
      <Card style={styles.points}>
        {guide.points.map(({ icon, title, detail }) => (
          <View key={title[0]} style={styles.point}>
            <View style={[styles.badge, { backgroundColor: token('accent') }]}>
              <Icon name={icon} size={16} color={token('on-accent')} />
            </View>
            <View style={styles.texts}>
              <Text size={15} weight="bold" tone="fg">
                {pick(title)}
              </Text>
              <Text size={13} tone="quiet">
                {pick(detail)}
              </Text>
            </View>
          </View>
        ))}
      </Card>
    </>
  );
}

/**
 * The badge's radius is half its 32 points, which makes it a circle, and flex on the texts lets
 * long lines wrap beside it.
 */
const styles = StyleSheet.create({
  opening: { alignItems: 'center', gap: 8, paddingTop: 8 },
  centered: { textAlign: 'center' },
  points: { gap: 16 },
  point: { flexDirection: 'row', gap: 12 },
  badge: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 2 },
});
