/*
 * Draws a heading and a sideways scrolling row with one tile per cast member: a photo, a name, and
 * the character where there is one. An empty list would leave the heading standing alone, so
 * `TitleScreen` mounts this just for a cast of at least one.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { Poster } from '../Poster';
import type { CastMember } from './titleDocument';

export const Cast = ({ cast }: { cast: CastMember[] }) => (
  <View style={styles.block}>
    <Text role="heading" size={22} weight="bold" tone="fg">
      Cast
    </Text>
    <ScrollView
      horizontal
      tabIndex={0}
      showsHorizontalScrollIndicator={false}
      style={styles.edgeToEdge}
      contentContainerStyle={styles.row}
    >
      {cast.map(({ id, name, character, profilePath }) => (
        <View key={id} style={styles.tile}>
          <Poster path={profilePath} width={84} scale={3} style={styles.photo} />
          <Text size={15} weight="semibold" tone="fg" numberOfLines={1} style={styles.centered}>
            {name}
          </Text>
          {!!character && (
            <Text size={13} tone="quiet" numberOfLines={1} style={styles.centered}>
              {character}
            </Text>
          )}
        </View>
      ))}
    </ScrollView>
  </View>
);

/**
 * The margin of -20 undoes the page body's side padding of 20, so the tiles scroll from edge to
 * edge; the row's own 12 keeps the first one off the edge.
 */
const styles = StyleSheet.create({
  block: { marginTop: 30, gap: 12 },
  edgeToEdge: { flexGrow: 0, marginHorizontal: -20 },
  row: { gap: 8, paddingHorizontal: 12 },
  tile: { width: 104 },
  photo: { alignSelf: 'center', height: 84, marginBottom: 6, borderRadius: 42 },
  centered: { textAlign: 'center' },
});
