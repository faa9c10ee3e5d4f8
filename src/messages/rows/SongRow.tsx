/*
 * Shows a song with its artwork, title and artist, and plays a preview when the words are tapped.
 * The row and the artwork's button share one playback key, made from the message's id, so
 * `playing` holds for both. The address of the preview is fetched only on a tap.
 */
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { usePlayback } from '@/core/audio/playback';
import { Text } from '@/design/Text';
import { fetchSongPreviewUrl, SongArtworkPreview } from '@/media/SongPreview';
import { Tap } from '@/platform/touch/tap';
import type { MessageData } from '../state/content';

export interface SongRowProps {
  /** The message's. */
  id: string;
  song: MessageData;
  own: boolean;
  onLongPress(): void;
}

/** The artwork's own button plays under this name too. */
export const soundOfSong = (messageId: string) => `song:dm:${messageId}`;

/**
 * The defaults fill in for missing fields, and the search uses them too: without a title it looks
 * for "Song" with an empty artist.
 */
export function SongRow({
  id,
  song: { title = 'Song', artist = '', artwork },
  own,
  onLongPress,
}: SongRowProps) {
  const key = soundOfSong(id);
  const playback = usePlayback(key);
  const { playing } = playback;
  const { run } = useAction();

  // `search` comes before the fetch, and its answer is asked only after it, together with
  // `wanted`. The fetch takes time, and a preview that arrives late must not start if either says
  // no. Without a preview nothing starts.
  async function play(wanted: () => boolean) {
    const mayStart = playback.search();
    const preview = await fetchSongPreviewUrl(title, artist);
    if (preview && wanted() && mayStart()) playback.toggle(key, preview);
  }

  return (
    <View style={styles.row}>
      <SongArtworkPreview
        id={`dm:${id}`}
        {...{ title, artist, artwork }}
        size={64}
        borderRadius={12}
        buttonSize={32}
      />
      <Tap
        role="button"
        label={playing ? `Pause preview of ${title}` : `Play preview of ${title}`}
        hint={artist}
        onPress={() => (playing ? playback.stop() : run(play, { quiet: true }))}
        onLongPress={onLongPress}
        style={styles.words}
      >
        <Text numberOfLines={1} size={16} weight="bold" tone={own ? 'on-accent' : 'fg'} style={styles.line}>
          {title}
        </Text>
        <Text numberOfLines={1} size={14} tone={own ? 'on-accent' : 'quiet'} style={styles.line}>
          {artist}
        </Text>
        <Text size={12} weight="semibold" tone={own ? 'on-accent' : 'accent'}>
          {playing ? 'Playing 30s preview' : 'Tap to play preview'}
        </Text>
      </Tap>
    </View>
  );
}

/**
 * The least height equals the artwork's size of 64, so the words can be tapped along its whole
 * height.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  words: {
    flexShrink: 1,
    minWidth: 130,
    minHeight: 64,
    paddingLeft: 12,
    alignItems: 'flex-start',
    justifyContent: 'center',
  },
  line: { maxWidth: '100%' },
});
