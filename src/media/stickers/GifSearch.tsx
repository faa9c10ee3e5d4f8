/*
 * Searches GIFs for the text in a field and shows the hits, or the GIFs used last while there are
 * neither hits nor text. A tapped GIF is stored among the account's recent ones and goes to the
 * host as a sticker. Failures are not shown here: they go to the host with a way to repeat the
 * search, and the host is also told when hits have made the block taller, so that it can scroll
 * there.
 */
import { useEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { failureMessage } from '@/core/failure';
import { useLatest } from '@/core/latest';
import { useSession } from '@/core/session';
import { useCalls } from '@/core/wanted';
import { Text } from '@/design/Text';
import { SearchField } from '../SearchField';
import { gifAsSticker, readRecentGifs, rememberGif, searchGifs } from './gifs';
import { PictureGrid } from './PictureGrid';
import type { GifResult, Sticker } from './stickerTypes';

export interface FailedSearch {
  message: string;
  again(): void;
}

interface GifSearchProps {
  onSelect(sticker: Sticker): void;
  /** Null as a search begins. */
  onFailure(failed: FailedSearch | null): void;
  /** Hits have appeared under the field, which stands at `top` in its parent. */
  onHits(top: number): void;
}

/** A field to search GIFs with, over its hits or the GIFs that were used last. */
export function GifSearch({ onSelect, onFailure, onHits }: GifSearchProps) {
  const { userId } = useSession();
  const searches = useCalls();
  const [query, setQuery] = useState('');
  const [hits, setHits] = useState<GifResult[]>([]);
  const [recent, setRecent] = useState<GifResult[]>([]);
  // Height at the last layout, kept in a ref because a change of it needs no new render.
  const height = useRef(0);

  useEffect(() => {
    if (userId) readRecentGifs(userId).then(setRecent);
  }, [userId]);

  /** Tried again, it looks for what stands in the field by then. */
  const search: () => void = useLatest(() => {
    // Both outcomes ask `wanted` first, so a search that has been given up changes neither the
    // hits nor the message.
    const wanted = searches.begin();
    onFailure(null);
    searchGifs(query).then(
      (found) => wanted() && setHits(found),
      (failure) => wanted() && onFailure({ message: failureMessage(failure), again: search }),
    );
  });

  function take(gif: GifResult) {
    // The sticker is handed over without waiting for the file. The list that comes back has this
    // GIF in front, also when writing it failed.
    if (userId) rememberGif(userId, gif).then(setRecent);
    onSelect(gifAsSticker(gif));
  }

  function laidOut({ nativeEvent: { layout } }: LayoutChangeEvent) {
    // Only growth counts: going from 150 to 350 with hits reports the position, while shrinking or
    // an equal height does not move the host.
    if (hits.length > 0 && layout.height > height.current) onHits(layout.y);
    height.current = layout.height;
  }

  // Text in the field hides the recent GIFs even before it is searched for. Emptying the field
  // does not bring them back while hits are still there.
  const showsRecent = hits.length === 0 && query.trim() === '' && recent.length > 0;
  const pictures = (showsRecent ? recent : hits).map((gif) => ({
    id: gif.id,
    uri: gif.previewURL,
    label: gif.title || 'GIF',
    onPress: () => take(gif),
  }));
  return (
    <View onLayout={laidOut} style={styles.search}>
      <SearchField label="Search GIFs" value={query} onChangeText={setQuery} onSubmitEditing={search} />
      {showsRecent && (
        <Text translate size={13} weight="bold" tone="quiet">
          Recent GIFs
        </Text>
      )}
      <PictureGrid pictures={pictures} size={100} />
    </View>
  );
}

const styles = StyleSheet.create({
  search: { gap: 12 },
});
