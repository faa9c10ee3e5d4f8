/*
 * Loads the desk for one month and shows it in two segments: suggestions and shows to continue
 * under "Now", the release calendar under "Next". The requested month is part of the URL, so
 * choosing another in the calendar changes what is loaded. The last answer is held on to, and
 * stands in when a load ends without one. Marking an episode posts it and then reloads the desk.
 * Load and mark failures share one notice at the top, whose retry repeats whichever is shown.
 */
import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { useLatest } from '@/core/latest';
import { useToday } from '@/core/time/whileShown';
import { BarMenu } from '@/design/controls/BarMenu';
import { BarButton, ShellBar } from '@/design/controls/bars';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Refresh } from '@/design/controls/Refresh';
import { ZuiSegmented } from '@/design/controls/Segmented';
import { sectionEnabled, useMeasures } from '@/design/publication/store';
import { useZuiTheme } from '@/design/theme';
import { type ContinueSegment, ContinueWatching } from './ContinueWatching';
import { monthOf, monthToShow } from './calendar';
import { ReleaseCalendar } from './ReleaseCalendar';
import { SuggestionFan } from './SuggestionFan';
import { type Month, type SentEpisode, type UpNextEntry, WATCH_DESK, type WatchDesk } from './watchDesk';

/** The third tab: what to watch now, and what comes next. */
export function WatchDeskScreen() {
  const measure = useMeasures('watch-desk', 'watchDeskScreen');
  const { token } = useZuiTheme();
  const router = useRouter();
  const insets = useSafeAreaInsets();
  // Null until somebody picks a month, which means the current one.
  const [chosen, choose] = useState<Month | null>(null);
  // Compared as months counted through: February 2026 is 24314 and March 24315, so once March has
  // begun a chosen February gives way to it.
  const requested = monthToShow(chosen, monthOf(useToday()));
  const [segment, setSegment] = useState<'now' | 'next'>('now');
  const [continueSegment, setContinueSegment] = useState<ContinueSegment>('next');
  const [menuOpen, setMenuOpen] = useState(false);
  const {
    data: answer,
    error,
    loading,
    reload,
    refresh,
  } = useRemote<WatchDesk>(`${WATCH_DESK}?year=${requested.year}&month=${requested.month}`);
  // Where another month cannot be had, the one before stays, and with it the way back and all that is on the desk.
  const latest = useRef(answer);
  // Set during render, so the line below already sees an answer that has just come.
  latest.current = answer ?? latest.current;
  // During a load only what the load itself offers is shown, and the held answer does not pose as
  // the month being fetched. It returns when the load is over.
  const data = loading ? answer : latest.current;
  useRefreshWhenShown(refresh);
  const page = useRef<ScrollView>(null);
  // The sticky bar covers the top of the page, so the calendar's scroll stops short by its height:
  // a day at 760 under a bar of 60 scrolls to 700. With a load error there is no such scroll, and
  // the notice stays in view.
  const barHeight = useRef(0);
  const scrollTo = (top: number) => page.current?.scrollTo({ y: top, animated: false });
  // The shows stand far below the place that says why a mark failed.
  const { saving, markFailure, mark, markAgain } = useMarking(reload, () => scrollTo(0));
  // A load error comes before a failed mark, and the notice picks its retry in the same order.
  const failure = error ?? markFailure;
  // Returns the handler rather than navigating, so it can be called while the menu is being built.
  const openList = (section: string) => () => router.push({ pathname: '/lists', params: { section } });

  return (
    <View style={[styles.fill, { paddingTop: insets.top }]}>
      <ScrollView
        ref={page}
        // The calendar opens further down, and the way back to "Now" stays in sight.
        stickyHeaderIndices={[0]}
        showsVerticalScrollIndicator={false}
        refreshControl={<Refresh refreshing={loading && !!data} onRefresh={reload} />}
        contentContainerStyle={[
          styles.column,
          { gap: measure('spacing'), paddingBottom: 120 + insets.bottom },
        ]}
      >
        <View
          onLayout={({ nativeEvent }) => {
            barHeight.current = nativeEvent.layout.height;
          }}
          style={[styles.bar, { backgroundColor: token('bg') }]}
        >
          <ShellBar
            leading={<BarButton icon="search" label="Search" onPress={() => router.push('/discover')} />}
            center={
              sectionEnabled('watchDesk', 'tabs') && (
                <ZuiSegmented
                  capsule
                  options={['Now', 'Next']}
                  selected={segment === 'now' ? 0 : 1}
                  onChange={(index) => {
                    // Leaving "Next" unmounts the calendar, so its picked day and folds are
                    // forgotten, and coming back measures the opening place anew.
                    setSegment(index ? 'next' : 'now');
                    scrollTo(0);
                  }}
                />
              )
            }
            trailing={<BarButton icon="list" label="Lists" onPress={() => setMenuOpen(true)} />}
          />
        </View>
        {!!failure && <Notice message={failure} retry={error ? reload : markAgain} />}
        {loading && !data && <Loading kind="grid" />}
        {segment === 'next' && data && (
          <ReleaseCalendar
            items={data.upcoming ?? []}
            year={data.year}
            month={data.month}
            loading={loading}
            change={(year, month) => {
              // The calendar shows the month of the answer, which after a failure can differ from
              // the requested one. Choosing the requested month again leaves the URL as it was.
              choose({ year, month });
              // It may be the one that failed.
              if (error) void reload();
            }}
            onOpenAt={(top) => !error && scrollTo(top - barHeight.current)}
          />
        )}
        {segment === 'now' && sectionEnabled('watchDesk', 'content') && !!data?.suggestions?.length && (
          <SuggestionFan suggestions={data.suggestions} />
        )}
        {segment === 'now' && sectionEnabled('watchDesk', 'continue') && (
          <ContinueWatching
            desk={data}
            loading={loading}
            segment={continueSegment}
            onSegment={setContinueSegment}
            saving={saving}
            onMark={mark}
          />
        )}
      </ScrollView>
      <BarMenu
        open={menuOpen}
        onClose={() => setMenuOpen(false)}
        top={insets.top + 80}
        groups={[
          [
            { label: 'Watched', icon: 'checkmark-circle-outline', onPress: openList('watched') },
            { label: 'Favorites', icon: 'heart-outline', onPress: openList('favorites') },
          ],
          [{ label: 'Leaderboard', icon: 'trophy-outline', onPress: () => router.push('/leaderboard') }],
        ]}
      />
    </View>
  );
}

/** One mark at a time. Its failure stays until a later mark has succeeded. */
function useMarking(reload: () => Promise<void>, showFailure: () => void) {
  const { busy, run } = useAction();
  // Kept after the mark has ended, since markAgain repeats it.
  const [latest, setLatest] = useState<UpNextEntry | null>(null);
  const [markFailure, setMarkFailure] = useState('');
  // Another month may be chosen while a mark is under way, and `reload` changes with it.
  const reloadShown = useLatest(reload);
  const mark = (entry: UpNextEntry) =>
    run(
      async () => {
        const { showId, seasonNumber, episodeId } = entry;
        // Set inside the action, so an entry counts as the latest only once its work has begun.
        setLatest(entry);
        await request(WATCH_DESK, {
          method: 'POST',
          body: { action: 'episode', showId, seasonNumber, episodeId } satisfies SentEpisode,
          again: true,
        });
        // Awaited within the action, so the entry counts as saving until the desk is fresh. If
        // this throws, the line that clears the old failure is not reached.
        await reloadShown();
        setMarkFailure('');
      },
      {
        fallback: 'Could not update progress.',
        onError(message) {
          setMarkFailure(message);
          showFailure();
        },
      },
    );
  // `saving` names the entry only while the action is busy. Before any mark, markAgain does
  // nothing.
  return { saving: busy ? latest : null, markFailure, mark, markAgain: () => latest && mark(latest) };
}

/**
 * Against the column's padding of 20, the bar's margin of -16 leaves it 4 from each edge.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { flexGrow: 1, paddingHorizontal: 20 },
  /** The bar brings its own side room. */
  bar: { marginHorizontal: -16 },
});
