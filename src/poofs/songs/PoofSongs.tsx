/*
 * Lets the user pick a song from stored lists or a search and hands it to the caller. The trimmed
 * text of the field decides what stands below it: recent or favourite songs while it is blank,
 * nothing for one character, then a spinner, and the server's answer once typing has paused. Both
 * ways end in the same rows, where a tap puts the song among the recent ones before reporting it,
 * and a long press toggles it as a favourite. Closing after a choice is left to the caller.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { ComposeSelection } from '@/composer/draft/selection';
import { useRemote } from '@/core/data/remote';
import { mediaUrl } from '@/core/mediaUrls';
import { useDebounced } from '@/core/time/debounce';
import { Action } from '@/design/controls/Action';
import { Icon } from '@/design/controls/Icon';
import { Notice } from '@/design/controls/Notice';
import { ZuiSegmented } from '@/design/controls/Segmented';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { Spinner } from '@/design/states/Spinner';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { SearchField } from '@/media/SearchField';
import { SongArtworkPreview } from '@/media/SongPreview';
import { Tap } from '@/platform/touch/tap';
import {
  favoriteSongs,
  isAmong,
  type PoofSong,
  recentSongs,
  rememberSong,
  songKey,
  toggleFavorite,
} from './songLists';

const SHORTEST_QUERY = 2;

interface Choosing {
  onSelect(song: PoofSong): void;
}

/** The sheet in which a Poof gets its song. */
export function PoofSongs({ onSelect, onClose }: Choosing & { onClose(): void }) {
  const { copy } = useCopy();
  const [search, setSearch] = useState('');
  const [tab, setTab] = useState(0);
  const typed = search.trim();
  // Lags behind `typed` until that has stood still for 350 ms, so that not each keystroke sends a
  // request.
  const query = useDebounced(typed, 350);
  // `tab` is an index into this array, which also feeds the segmented control. Both `use()` calls
  // run on every render, as hooks must, whichever tab is open.
  const tabs = [
    {
      name: copy('Recent', 'الأخيرة'),
      songs: recentSongs.use(),
      empty: copy('Search for a song to add to your Poof.', 'ابحث عن أغنية تحطها مع البوف.'),
    },
    {
      name: copy('Favorites', 'المفضلة'),
      songs: favoriteSongs.use(),
      empty: copy('Hold a song to save it here.', 'اضغط مطولًا على أغنية لحفظها هنا.'),
    },
  ];

  // Serves stored songs as well as found ones: picking a recent song again moves it to the front.
  function select(song: PoofSong) {
    rememberSong(song);
    onSelect(song);
  }

  function list() {
    if (typed === '') return <SongRows songs={tabs[tab].songs} empty={tabs[tab].empty} onSelect={select} />;
    if (typed.length < SHORTEST_QUERY) return null;
    // Without this, the rows found for the earlier text would stand under the new one until the
    // delay is over.
    if (query !== typed) return <Spinner style={styles.spinner} />;
    // The key gives each query a component of its own, so no state held for the last one carries
    // over.
    return <PoofSongResults key={query} query={query} onSelect={select} />;
  }

  return (
    <ZuiSheet visible title={copy('Sound', 'صوت')} onDismiss={onClose}>
      <View style={styles.sheet}>
        <SearchField value={search} onChangeText={setSearch} label={copy('Search a song', 'ابحث عن أغنية')} />
        {typed === '' && (
          <ZuiSegmented
            capsule
            compact
            options={tabs.map(({ name }) => name)}
            selected={tab}
            onChange={setTab}
          />
        )}
        <ScrollView style={styles.list} keyboardShouldPersistTaps="handled">
          {list()}
        </ScrollView>
        <Action quiet label={copy('Cancel', 'إلغاء')} onPress={onClose} />
      </View>
    </ZuiSheet>
  );
}

function PoofSongResults({ query, onSelect }: Choosing & { query: string }) {
  const { copy } = useCopy();
  // Encoded, since a title such as "Q&A" would otherwise end the parameter at the `&`.
  const { data, error, reload } = useRemote<ComposeSelection[]>(
    `/api/mobile/compose/candidates?kind=listening&q=${encodeURIComponent(query)}`,
  );
  // Data goes first: an error shows only while there is nothing to list.
  if (!data)
    return error ? <Notice message={error} retry={() => reload()} /> : <Spinner style={styles.spinner} />;
  // Absent fields become null; without a `trackId`, `songKey` falls back to title and artist.
  const songs = data.map(({ trackId, title, artist, posterPath }) => ({
    trackId: trackId ?? null,
    title,
    artist: artist ?? null,
    artworkUrl: posterPath ?? null,
  }));
  return <SongRows songs={songs} empty={copy('No songs found.', 'ما لقينا أغاني.')} onSelect={onSelect} />;
}

function SongRows({ songs, empty, onSelect }: Choosing & { songs: PoofSong[]; empty: string }) {
  const favorites = favoriteSongs.use();
  if (songs.length === 0) return <Notice message={empty} />;
  return songs.map((song) => (
    <SongRow key={songKey(song)} song={song} isFavorite={isAmong(favorites, song)} onSelect={onSelect} />
  ));
}

function SongRow({ song, isFavorite, onSelect }: Choosing & { song: PoofSong; isFavorite: boolean }) {
  const { copy } = useCopy();
  const theme = useZuiTheme();
  // Names what a long press would do now, not the state the song is in.
  const label = isFavorite ? copy('Remove favorite', 'احذف من المفضلة') : copy('Add favorite', 'أضف للمفضلة');
  return (
    <View style={styles.row}>
      <SongArtworkPreview
        stopOnDisappear
        id={`poof-picker:${songKey(song)}`}
        title={song.title}
        artist={song.artist ?? ''}
        artwork={mediaUrl(song.artworkUrl)}
        size={42}
      />
      <Tap
        role="button"
        longPressLabel={label}
        onPress={() => onSelect(song)}
        onLongPress={() => toggleFavorite(song)}
        style={styles.names}
      >
        <Text numberOfLines={1} size={15} weight="semibold" tone="fg" style={styles.name}>
          {song.title}
        </Text>
        {!!song.artist && (
          <Text numberOfLines={1} size={13} tone="quiet" style={styles.name}>
            {song.artist}
          </Text>
        )}
      </Tap>
      {isFavorite && <Icon name="heart" size={18} color={theme.token('accent-ink')} />}
    </View>
  );
}

const styles = StyleSheet.create({
  sheet: { flexShrink: 1, gap: 10 },
  list: { minHeight: 112, maxHeight: 320 },
  spinner: { padding: 32 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  names: { flex: 1, minHeight: 56, paddingVertical: 4, justifyContent: 'center' },
  name: { textAlign: 'left' },
});
