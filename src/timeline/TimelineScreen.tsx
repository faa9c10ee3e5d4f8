/*
 * Joins the feed, its cover and the overlays into one screen. `useFeed` supplies rows, query and
 * loading states; the list draws them, and the cover, search sheet and Primes entrance change them
 * through `feed.setQuery`. Scroll positions take another path: they go to a store and to refs
 * instead of React state, so the list isn't redrawn while it moves. Local state decides which
 * overlay is mounted or open.
 */
import { useCallback, useContext, useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { vibrateFor } from '@/core/audio/sounds';
import { TabShown, useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { createStore, type Store } from '@/core/store';
import { List, type ListRef, type ListScroll } from '@/design/controls/List';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Wordmark } from '@/design/icons/Wordmark';
import { refreshDesign } from '@/design/publication/refresh';
import { railShown, useDesignRevision } from '@/design/publication/store';
import { Empty } from '@/design/states/Empty';
import { isDarkLook, useZuiTheme } from '@/design/theme';
import { isReduceMotionOn } from '@/platform/motion/reduceMotion';
import { PullArea, PullGap, usePull } from '@/platform/touch/pull';
import { refreshBoofsTray } from '@/poofs/tray';
import { useOpenedPoofs } from '@/poofs/useOpenedPoofs';
import { ScrollClock, type ScrollClockHandle } from './clock/ScrollClock';
import { HeroMarkDecoration } from './cover/HeroDecorations';
import { playRefreshSound } from './cover/RefreshRim';
import { TimelineCover } from './cover/TimelineCover';
import { HiddenEndNote, TimelineEndFlourish, useHiddenEndNote } from './endNote/EndNote';
import type { KeptFeed } from './feed/keptFeed';
import { type FeedState, useFeed } from './feed/useFeed';
import type { FeedRow } from './feedRow';
import { G, RAIL_X } from './geometry';
import { ListedRow, StatusBeyondCover, useRowActions } from './listedRows';
import { PrimesEntrance } from './PrimesEntrance';
import { ReactionPicker, type ReactionSelection } from './reactions/ReactionPicker';
import { SearchSheet } from './SearchSheet';
import type { TourTargets } from './shell/tourTargets';
import { useReturns } from './useReturns';

export interface TimelineScreenProps {
  /** Another value refreshes the timeline. */
  revision?: number;
  /** Another value scrolls to the top. */
  scrollToTop?: number;
  tourTargets?: TourTargets;
  /** What it shows until the server has answered. */
  kept?: KeptFeed | null;
  /** Called once the server's answer is drawn. */
  onRested?(): void;
}

const RIM_TIME = 800;
const ROW_HEIGHT = 230;
const BOTTOM_ROOM = 100;
/** Notes and menus stay above the shell's dock, which floats over the timeline. */
const DOCK_ROOM = 76;

/** The flourish leaves room below it for the hidden note, which stands above the dock. */
const END = (
  <View style={{ paddingBottom: 32 }}>
    <TimelineEndFlourish />
  </View>
);

const idOf = (row: FeedRow) => row.id;

/** The friends' posts as one list under the reader's cover. */
export function TimelineScreen({
  revision = 0,
  scrollToTop = 0,
  tourTargets,
  kept,
  onRested,
}: TimelineScreenProps) {
  useDesignRevision();
  const theme = useZuiTheme();
  const insets = useSafeAreaInsets();
  const { width } = useWindowDimensions();
  // A store made once and kept. `onScroll` writes to it, and `TopBar` subscribes to it by itself,
  // so the bar can change without redrawing this screen.
  const [barSolid] = useState(() => createStore(false));
  // Passed as a function so that the feed reads the scroll state at the moment it asks, not as it
  // was at the last redraw.
  const feed = useFeed(kept, () => !barSolid.get());
  const { rows, hero, query, refresh, error, olderError } = feed;
  const list = useRef<ListRef>(null);
  const clock = useRef<ScrollClockHandle>(null);
  const pull = usePull();
  const { selection, setSelection, closePicker } = usePicker();
  const [searching, setSearching] = useState(false);
  const [enteringPrimes, setEnteringPrimes] = useState(false);
  const [pulled, pullRefresh] = usePullRefresh(refresh);
  const poofs = useOpenedPoofs();
  const openSearch = useCallback(() => setSearching(true), []);
  const enterPrimes = useCallback(() => setEnteringPrimes(true), []);

  // A narrow window still gets a cover 220 high below the status bar: with `insets.top` at 47, the
  // height never falls under 267.
  const coverHeight = Math.max(width * G.coverAspect, insets.top + 220);
  // An error also counts as not rested, so `onRested` waits for a load that succeeded.
  const rested = !feed.loading && !feed.refreshing && !error;
  // Runs again after each later refresh that settles, and when the parent passes a new function,
  // so `onRested` has to bear repeated calls.
  useEffect(() => {
    if (rested) onRested?.();
  }, [rested, onRested]);
  // An empty timeline doesn't count as finished; it gets the empty state instead of the flourish.
  const finished = rested && rows.length > 0 && !feed.hasMore && !feed.loadingMore;
  // A refresh takes nothing away from under somebody who is reading at the very end.
  const ended = useRef(false);
  // `finished` turns false as soon as a refresh begins. The ref is left alone then, so a reader
  // who had reached the end keeps the flourish in the footer. It is set again when the refresh is
  // over, or during a full load.
  if (feed.loading || !feed.refreshing) ended.current = finished;
  // A search or a filter can run out of rows early, and that is not the end of the timeline: the
  // hidden note needs the unfiltered one.
  const plain = !searching && query.text === '' && query.type === '';
  const endNote = useHiddenEndNote(
    finished && plain && hero ? hero.viewerId : undefined,
    insets.bottom + BOTTOM_ROOM + 10,
  );

  useReturns(list, rows, feed.setQuery, closePicker);
  useRefreshWhenShown(feed.refreshQuietly);
  // Zero, the default, refreshes nothing. A screen that mounts with a higher value refreshes
  // straight away.
  useEffect(() => {
    if (revision > 0) refresh();
  }, [revision, refresh]);
  // The list is looked up after the motion setting has arrived, and may be gone by then. With
  // reduced motion it jumps instead of gliding.
  useEffect(() => {
    if (scrollToTop === 0) return;
    isReduceMotionOn().then((reduced) => list.current?.scrollToOffset({ offset: 0, animated: !reduced }));
  }, [scrollToTop]);

  const actions = useRowActions(hero?.viewerId ?? null, feed.react, setSelection, poofs.openBoofGroup);
  const firstId = rows[0]?.id;
  // No row is marked as last while older ones may follow. The id also stays undefined from page to
  // page, which spares `renderItem` a change.
  const lastId = feed.hasMore ? undefined : rows.at(-1)?.id;
  // Kept stable on purpose: a new function would make the list draw its rows again. First and last
  // are compared by id, so added rows matter only if they change one of these two.
  const renderItem = useCallback(
    ({ item }: { item: FeedRow }) => (
      <ListedRow
        row={item}
        pinned={item.timelinePinned}
        actions={actions}
        isLast={item.id === lastId}
        clock={clock}
        target={item.id === firstId ? tourTargets?.post : undefined}
      />
    ),
    [actions, firstId, lastId, tourTargets],
  );

  /** Runs for every frame of a scroll: nothing here may redraw the screen. */
  const onScroll = (event: ListScroll) => {
    const { y } = event.nativeEvent.contentOffset;
    pull.scrolled(y);
    // With a cover of 267 and `insets.top` at 47, the bar turns solid once `y` passes 172.
    barSolid.set(y > coverHeight - insets.top - 48);
    // This handler is set after `endNote.events` is spread on the list and so replaces the note's
    // own `onScroll`; without this call the note would miss scrolling.
    endNote.events.onScroll(event);
    clock.current?.scroll(event);
  };

  // Loading comes first, then the error, then the end. While `olderError` stands, `onEndNear` is
  // also unset, so older posts are fetched again by the retry button and not by scrolling on.
  function footer() {
    if (feed.loadingMore) return <Loading kind="inline" />;
    if (olderError !== null) return <Notice message={olderError} retry={feed.loadMore} />;
    return ended.current ? END : null;
  }

  // The overlays follow the list so that they lie above it. For the Primes entrance, the tab is
  // switched in `onCovered`, while the change can't be seen, and `onDone` unmounts the overlay.
  return (
    <View style={[styles.screen, { backgroundColor: theme.token('bg') }]}>
      <PullArea link={pull} onReached={tick} onRefresh={pullRefresh}>
        <List
          {...endNote.events}
          ref={list}
          items={rows}
          keyOf={idOf}
          estimatedHeight={ROW_HEIGHT}
          firstRowAlone
          renderItem={renderItem}
          estimatedHeaderHeight={coverHeight + G.headerGap}
          header={
            <View onLayout={(event) => clock.current?.header(event.nativeEvent.layout.height)}>
              <TimelineCover
                hero={hero}
                query={query}
                setQuery={feed.setQuery}
                height={coverHeight}
                refreshing={pulled || feed.loading}
                tourTargets={tourTargets}
                onSearch={openSearch}
                onPrimes={enterPrimes}
                onOwnPoofs={poofs.openBoofGroup}
              />
              <HeroMarkDecoration width={width} />
              <PullGap link={pull} height={G.headerGap}>
                {rows.length > 0 && railShown() && <RailStart />}
              </PullGap>
              {error !== null && <Notice message={error} retry={refresh} />}
            </View>
          }
          empty={<EmptyTimeline {...feed} />}
          footer={footer()}
          paddingBottom={insets.bottom + BOTTOM_ROOM}
          covered={selection !== null}
          onEndNear={olderError === null ? feed.loadMore : undefined}
          onDrag={closePicker}
          onScroll={onScroll}
        />
      </PullArea>
      <TopBar solid={barSolid} />
      <StatusBeyondCover beyond={barSolid} />
      <ScrollClock ref={clock} rows={rows} hero={coverHeight} />
      <HiddenEndNote note={endNote.note} bottom={insets.bottom + DOCK_ROOM} />
      {enteringPrimes && (
        <PrimesEntrance
          onCovered={() => feed.setQuery((held) => ({ ...held, tab: 'primes' }))}
          onDone={() => setEnteringPrimes(false)}
        />
      )}
      <ReactionPicker
        selection={selection}
        onClose={closePicker}
        onReact={feed.react}
        onOpen={actions.openPost}
        onDeleted={refresh}
        bottomRoom={DOCK_ROOM}
      />
      {searching && (
        <SearchSheet query={query} setQuery={feed.setQuery} onClose={() => setSearching(false)} />
      )}
      {poofs.overlays}
    </View>
  );
}

const tick = () => vibrateFor('refresh', 10);

/** The post whose reaction picker is open. */
function usePicker() {
  const [selection, setSelection] = useState<ReactionSelection | null>(null);
  // Stable, because the effect below depends on it and the screen hands it to the list and to
  // `useReturns`.
  const closePicker = useCallback(() => setSelection(null), []);
  const shown = useContext(TabShown);
  useEffect(() => {
    // The dock stays within reach beside the picker.
    if (!shown) closePicker();
  }, [shown, closePicker]);
  return { selection, setSelection, closePicker };
}

/** Refreshes after a pull, and tells whether one was let go just now: the avatar's rim runs that long in any case. */
function usePullRefresh(refresh: () => void) {
  const [pulled, setPulled] = useState(false);
  // The refresh isn't awaited: `pulled` falls after 800 ms whether the feed has answered or not.
  // An answer after 200 ms therefore leaves the rim running for another 600. A pull also renews
  // the design and the tray, which the other refreshes here don't do.
  const pullRefresh = useCallback(() => {
    playRefreshSound();
    setPulled(true);
    setTimeout(() => setPulled(false), RIM_TIME);
    refreshDesign(true);
    refreshBoofsTray();
    refresh();
  }, [refresh]);
  return [pulled, pullRefresh] as const;
}

/** Leads the rail of the rows up to the cover. */
function RailStart() {
  const { token } = useZuiTheme();
  // Centres the line on `RAIL_X`: a rail 2 wide at 30 would run from 29 to 31. Its height comes
  // from the `rail` style, which ties it to the top and bottom of its parent.
  const place = { left: RAIL_X - G.railWidth / 2, width: G.railWidth };
  return <View style={[styles.rail, place, { backgroundColor: token('border') }]} />;
}

function TopBar({ solid }: { solid: Store<boolean> }) {
  const theme = useZuiTheme();
  const insets = useSafeAreaInsets();
  // `use` subscribes this component alone. When the store holds false, `filled` is false, which a
  // style array ignores.
  const filled = solid.use() && {
    backgroundColor: theme.token('bg'),
    borderBottomColor: theme.token('border'),
  };
  // The bar lies over the cover, so it must let touches through to the controls beneath.
  return (
    <View pointerEvents="none" style={[styles.bar, { paddingTop: insets.top + 8 }, filled]}>
      <Wordmark height={20} ink={isDarkLook(theme.look) ? '#FFFFFF' : '#2A292E'} />
    </View>
  );
}

/**
 * An error yields nothing here because the list's header already shows it with a retry.
 */
function EmptyTimeline({ loading, error }: FeedState) {
  const { copy } = useCopy();
  if (loading) return <Loading kind="feed" />;
  return error === null ? <Empty message={copy('No moments here yet.', 'ما فيه ثوتات هنا لسا.')} /> : null;
}

/**
 * The bar's border is there from the start, only transparent, so turning solid changes colours and
 * doesn't shift the layout.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  rail: { position: 'absolute', top: 0, bottom: 0 },
  bar: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    alignItems: 'center',
    paddingBottom: 8,
    borderBottomWidth: 1,
    borderBottomColor: 'transparent',
  },
});
