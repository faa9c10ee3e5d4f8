/*
 * Draws one part of a chain as a compact row: a ring with a line below it, a short summary that
 * can be tapped, and a button for removal if the caller allows it. It keeps no state and only
 * reports taps. A part with a `postId` shows a check mark and can no longer be selected.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { well } from '@/design/controls/well';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import type { PostDraft } from '../draft/postDraft';
import { summaryOf } from './kindTexts';

/**
 * `disabled` blocks both selecting and removing. Without `onRemove` the row has no button for
 * removal at all.
 */
export interface ThreadPartRowProps {
  part: PostDraft;
  disabled: boolean;
  onSelect(): void;
  onRemove?: () => void;
}

/** A part of the chain other than the one at hand. */
export function ThreadPartRow({ part, disabled, onSelect, onRemove }: ThreadPartRowProps) {
  const theme = useZuiTheme();
  const chooser = useCopy();
  // The first photo goes before the video's still. With neither, the row is text alone.
  const picture = part.photos[0]?.uri ?? part.video?.still;
  return (
    <View style={styles.row}>
      <View style={styles.marker}>
        <View style={[styles.ring, { borderColor: theme.token('accent-ink') }]} />
        <View style={[styles.line, { backgroundColor: theme.alpha('accent', 0.3) }]} />
      </View>
      <Tap
        role="button"
        disabled={disabled || !!part.postId}
        onPress={onSelect}
        style={[styles.summary, well(theme)]}
        pressedStyle={styles.pressed}
      >
        <Text size={14} tone="quiet" numberOfLines={2} style={styles.text}>
          {summaryOf(part, chooser)}
        </Text>
        {!!picture && <Picture uri={picture} fit="cover" style={styles.thumbnail} />}
        {!!part.postId && <Icon name="checkmark-circle" size={18} color={theme.token('accent-ink')} />}
      </Tap>
      {onRemove && (
        <Tap
          role="button"
          label={chooser.copy('Remove from thread', 'إزالة من السلسلة')}
          disabled={disabled}
          onPress={onRemove}
          margin={8}
        >
          <Icon name="close-circle" size={20} color={theme.token('fg3')} />
        </Tap>
      )}
    </View>
  );
}

/**
 * The marker stretches to the row's height, and the line fills what is left below the ring, so it
 * grows with a summary of two lines. The ring's middle lies at 15 + 6 = 21, close to the middle of
 * a row of the least height, 44.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  marker: { width: 20, alignSelf: 'stretch', alignItems: 'center', gap: 3, paddingTop: 15 },
  ring: { width: 12, height: 12, borderRadius: 6, borderWidth: 2 },
  line: { flex: 1, width: 2, borderRadius: 1 },
  summary: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 44,
    paddingHorizontal: 12,
    paddingVertical: 6,
    borderRadius: 12,
  },
  pressed: { opacity: 0.7 },
  text: { flex: 1 },
  thumbnail: { width: 32, height: 32, borderRadius: 6 },
});
