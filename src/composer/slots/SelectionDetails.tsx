/*
 * Describes the chosen item under the tile: its title, its artist if it has one, and a control
 * that depends on its type. A track with an artist gets a preview, and a book gets a button for
 * the reading status. The status lives with the parent: it comes in as bookStatus, and a choice
 * from the alert goes out through onBookStatus.
 */
import { StyleSheet, View } from 'react-native';
import { alert } from '@/design/controls/alert';
import { Icon } from '@/design/controls/Icon';
import { well } from '@/design/controls/well';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { SongArtworkPreview } from '@/media/SongPreview';
import { Tap } from '@/platform/touch/tap';
import { bookStatuses, bookStatusLabels } from '@/timeline/cards/bookStatus';
import type { BookStatus } from '@/timeline/post';
import type { ComposeSelection } from '../draft/selection';
import { artworkUrl } from './candidates';

export interface ReadingStatusProps {
  bookStatus: BookStatus;
  onBookStatus(status: BookStatus): void;
  disabled?: boolean;
}

/**
 * The same label names the button for accessibility and heads the alert, while the button's
 * visible text is the current status.
 */
function ReadingStatus({ bookStatus, onBookStatus, disabled }: ReadingStatusProps) {
  const theme = useZuiTheme();
  const { copy, pick } = useCopy();
  const label = copy('Reading status', 'حالة القراءة');
  // The entries follow the order of bookStatuses, and Cancel comes last without a handler, so
  // leaving the alert changes nothing.
  const offer = () =>
    alert(label, undefined, [
      ...bookStatuses.map((status) => ({
        text: pick(bookStatusLabels[status]),
        // Also runs when the current status is picked again, so the receiver must accept a
        // repeated value.
        onPress: () => onBookStatus(status),
      })),
      { text: copy('Cancel', 'إلغاء'), style: 'cancel' },
    ]);
  return (
    <Tap
      role="button"
      label={label}
      disabled={disabled}
      onPress={offer}
      margin={4}
      style={[styles.status, well(theme)]}
    >
      <Text size={14} weight="semibold" tone="fg">
        {pick(bookStatusLabels[bookStatus])}
      </Text>
      <Icon name="chevron-down" size={14} color={theme.token('fg2')} />
    </Tap>
  );
}

/** What stands under the tile once something is chosen. */
export function SelectionDetails({
  selected,
  ...reading
}: ReadingStatusProps & { selected: ComposeSelection }) {
  // The preview id falls back to the title when trackId is null or undefined. Two tracks with the
  // same title and no trackId would therefore share one id. The artwork is asked for at 40 points
  // and scale 2, matching the size of 40 given to the preview.
  const { targetType, trackId, title, artist } = selected;
  return (
    <View style={styles.row}>
      {targetType === 'track' && !!artist && (
        <SongArtworkPreview
          id={`composer-${trackId ?? title}`}
          title={title}
          artist={artist}
          artwork={artworkUrl(selected, 40, 2)}
          size={40}
          stopOnDisappear
        />
      )}
      <View style={styles.texts}>
        <Text size={15} weight="semibold" tone="fg" numberOfLines={2} style={styles.line}>
          {title}
        </Text>
        {!!artist && (
          <Text size={13} tone="quiet" numberOfLines={1} style={styles.line}>
            {artist}
          </Text>
        )}
      </View>
      {targetType === 'book' && <ReadingStatus {...reading} />}
    </View>
  );
}

/**
 * The texts take the width left by the preview and the status button, so a long title wraps or is
 * cut instead of pushing them out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  line: { textAlign: 'left' },
  status: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 36,
    paddingHorizontal: 14,
    borderRadius: 18,
  },
});
