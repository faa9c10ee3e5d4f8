/*
 * Shows the reader's watched titles or favourites, narrowed to shows or movies by the switch in
 * the header. Both lists come from the same answer, which also tells which watched titles are
 * favourites. The grid waits until its width has been measured, because the size of the tiles
 * follows from it. An action on a tile reloads the answer, and the entries and the favourite marks
 * are then worked out anew.
 */
import { useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { Refresh } from '@/design/controls/Refresh';
import { ZuiSegmented } from '@/design/controls/Segmented';
import { Empty } from '@/design/states/Empty';
import { Text } from '@/design/Text';
import { useInWords } from '@/platform/text/labelWords';
import { useScreenTitle } from '@/platform/text/screenTitle';
import { WATCH_DESK } from '../desk/watchDesk';
import { PosterGrid, PostersComing, tileSize } from '../PosterGrid';
import type { TitleKind } from '../title/titleDocument';
import { DeskTile } from './DeskTile';
import { favoritesOf, type ListEntry, type WatchLists } from './watchLists';

const SIDE = 16;
/**
 * Names a tile in the grid and a title in the set of favourites. Both sides of that lookup have to
 * use this one function, or no title would be found there.
 */
const keyOf = ({ kind, targetId }: ListEntry) => `${kind}-${targetId}`;

/** The reader's watched titles, or their favourites. */
export function Lists({ section }: { section?: string }) {
  // Any other section, and none at all, means the watched titles.
  const favorites = section === 'favorites';
  // Its header only chooses between the two kinds.
  useScreenTitle(useInWords(favorites ? 'Favorites' : 'Watched'));
  const { data, error, loading, reload, refresh } = useRemote<WatchLists>(WATCH_DESK);
  // A title that was opened from here may belong here no more.
  useRefreshWhenShown(refresh);
  const [kind, setKind] = useState<TitleKind>('show');
  // 0 means not measured yet. The size reckoned from it in the next line is not used, because the
  // grid is not mounted until the width is above 0.
  const [width, setWidth] = useState(0);
  const size = tileSize(width, SIDE);
  // The set of favourites is made before the filter by kind and in both sections, since the tiles
  // of the watched list need it for their menus. Before the first answer both results are empty.
  // Keeping them in a memo also keeps renderTile the same until the answer, the section or the
  // kind changes.
  const { entries, hearts } = useMemo(() => {
    const favorited = favoritesOf(data ?? {});
    const listed = favorites ? favorited : (data?.watched ?? []);
    return {
      entries: listed.filter((entry) => entry.kind === kind),
      hearts: new Set(favorited.map(keyOf)),
    };
  }, [data, favorites, kind]);
  // It depends on hearts, so after a reload the tiles are drawn with the new favourite marks.
  const renderTile = useCallback(
    (item: ListEntry) => (
      <DeskTile
        key={keyOf(item)}
        item={item}
        size={size}
        watched={!favorites}
        favorited={hearts.has(keyOf(item))}
        onChanged={reload}
      />
    ),
    [size, favorites, hearts, reload],
  );
  // A layout of 0 falls back to the last width, so the grid stays mounted. The size as key does
  // the opposite on purpose: tiles of another size get a fresh grid. The refresh spinner turns
  // only when there is data already, as the placeholders stand for the first load. Until then the
  // count is a single space, which holds the height of its line so that nothing jumps when the
  // number comes.
  return (
    <Page
      title={
        <ZuiSegmented
          capsule
          options={['Shows', 'Movies']}
          selected={kind === 'show' ? 0 : 1}
          onChange={(index) => setKind(index ? 'movie' : 'show')}
        />
      }
    >
      {!!error && <Notice message={error} retry={reload} />}
      {/* A covered page measures 0 in the browser, and would lose the reader's place. */}
      <View style={styles.fill} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)}>
        {width > 0 && (
          <PosterGrid
            key={size}
            items={entries}
            keyOf={keyOf}
            size={size}
            side={SIDE}
            renderTile={renderTile}
            refreshControl={<Refresh refreshing={loading && !!data} onRefresh={reload} />}
            header={
              <View style={styles.count}>
                <Text size={14} tone="quiet">
                  {data ? `${entries.length} ${entries.length === 1 ? 'title' : 'titles'}` : ' '}
                </Text>
              </View>
            }
            empty={
              loading ? (
                <PostersComing side={SIDE} />
              ) : error ? null : (
                <Empty figure="watchDesk" message={favorites ? 'No favorites yet.' : 'Nothing here yet.'} />
              )
            }
          />
        )}
      </View>
    </Page>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  count: { paddingHorizontal: SIDE, paddingVertical: 12 },
});
