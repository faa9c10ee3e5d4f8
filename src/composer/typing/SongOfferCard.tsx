/*
 * Draws an offered song with its cover, title and artist next to two buttons, one that attaches it
 * and one that dismisses it. Both actions arrive with the SongOffer that useMusicLink builds, so
 * the card only forwards taps and keeps no state.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { well } from '@/design/controls/well';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { SongCover } from '../slots/SongCover';
import type { SongOffer } from './useMusicLink';

/**
 * `disabled` reaches the attach button alone, so an offer can still be dismissed while it is set.
 * The double negation before the artist matters for an empty name: it yields false, where the
 * empty string itself would be a bare text child of a View, which React Native does not accept.
 */
export function SongOfferCard({ song, attach, dismiss, disabled }: SongOffer & { disabled: boolean }) {
  const theme = useZuiTheme();
  // Each wording is passed in English and Arabic side by side, so a change to one has to be made
  // to the other too.
  const { copy } = useCopy();
  return (
    <View style={[styles.card, well(theme)]}>
      <SongCover song={song} size={40} />
      <View style={styles.texts}>
        <Text size={14} weight="semibold" tone="fg" numberOfLines={1} style={styles.line}>
          {song.title}
        </Text>
        {!!song.artist && (
          <Text size={12} tone="quiet" numberOfLines={1} style={styles.line}>
            {song.artist}
          </Text>
        )}
      </View>
      <Tap
        role="button"
        disabled={disabled}
        onPress={attach}
        margin={6}
        style={[styles.attach, { backgroundColor: theme.token('accent') }]}
      >
        <Text size={13} weight="bold" tone="on-accent">
          {copy('Attach song', 'إرفاق الأغنية')}
        </Text>
      </Tap>
      <Tap role="button" label={copy('Dismiss', 'تجاهل')} onPress={dismiss} margin={8}>
        <Icon name="close" size={18} color={theme.token('fg2')} />
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 10, borderRadius: 14 },
  texts: { flex: 1 },
  line: { textAlign: 'left' },
  attach: { minHeight: 32, paddingHorizontal: 12, borderRadius: 16, justifyContent: 'center' },
});
