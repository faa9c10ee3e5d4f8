/*
 * Draws a song's artwork in a square, or a note icon on a tinted ground when the song has no
 * poster path.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import type { ComposeSelection } from '../draft/selection';
import { Artwork } from './SelectionRow';

/** The artwork of a song that came by a link, which need not have any. */
export function SongCover({ song, size }: { song: ComposeSelection; size: number }) {
  const theme = useZuiTheme();
  // The caller's size drives everything: at 48 the artwork is 48 by 48 and the icon 24. Clipping
  // at the frame gives the artwork its rounded corners.
  return (
    <View style={[styles.cover, { width: size, height: size, backgroundColor: theme.alpha('accent', 0.12) }]}>
      {song.posterPath ? (
        <Artwork of={song} width={size} height={size} />
      ) : (
        <Icon name="musical-notes" size={size / 2} color={theme.token('accent-ink')} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  cover: { borderRadius: 10, overflow: 'hidden', alignItems: 'center', justifyContent: 'center' },
});
