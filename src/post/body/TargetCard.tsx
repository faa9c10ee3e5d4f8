/*
 * Shows a compact linked card with a heading chosen by target type, the title, an optional detail
 * line and artwork at the end. The detail text comes ready from `targetMeta`. A track gets a song
 * preview in place of a plain picture.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { SongArtworkPreview } from '@/media/SongPreview';
import { Picture } from '@/platform/pictures/picture';
import { TitleLink } from '@/timeline/cards/TitleLink';
import type { FeedRow } from '@/timeline/feedRow';
import { targetMeta } from './activityWords';

/** The title that a thought is about. */
export function TargetCard({ row }: { row: FeedRow }) {
  // The token lookup gives the background from the current theme, so it is set inline and not in
  // the static styles.
  const { token } = useZuiTheme();
  // The default keeps the title a string for the type; `Thought` draws this card only when the
  // title is not empty.
  const { targetType, targetTitle = '', artwork } = row;
  // An empty result drops the whole text line, so no blank row or gap is left under the title.
  const meta = targetMeta(row);
  return (
    <TitleLink title={row.title} style={[styles.card, { backgroundColor: token('bg2') }]}>
      <View style={styles.texts}>
        <Text translate size={10} weight="bold" tone="quiet" style={styles.left}>
          {targetType === 'track' ? 'Listening' : targetType === 'game' ? 'Playing' : 'Watching'}
        </Text>
        <Text size={14} weight="bold" tone="fg" style={styles.left}>
          {targetTitle}
        </Text>
        {meta !== '' && (
          <Text size={12} tone="quiet" style={styles.left}>
            {meta}
          </Text>
        )}
      </View>
      {targetType === 'track' ? (
        <SongArtworkPreview
          id={row.id}
          title={targetTitle}
          artist={row.targetSubtitle ?? ''}
          artwork={artwork}
          size={40}
        />
      ) : (
        artwork && <Picture uri={artwork} style={styles.artwork} />
      )}
    </TitleLink>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 10, borderRadius: 8 },
  texts: { flex: 1, gap: 1 },
  left: { textAlign: 'left' },
  artwork: { width: 32, height: 32, borderRadius: 6 },
});
