/*
 * Holds the home screen together: the three tabs, the dock that switches them, and the create fan,
 * lounge, Poof camera and tour that open over them. Home owns the shared state and hands callbacks
 * down; Dock measures its create button and reports the position, which opens the fan. A tab is
 * mounted on its first visit and then stays, merely out of sight. A change made in the fan comes
 * back as a higher `revision` for the timeline.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { memo, type ReactNode, type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { usePlayer } from '@/core/audio/playback';
import { useFeatureFlags } from '@/core/data/features';
import { markDone, wasDone } from '@/core/data/firstTime';
import { TabShown } from '@/core/data/refreshWhenShown';
import { useLatest } from '@/core/latest';
import { useHasNews } from '@/core/news/useNews';
import { uncovered } from '@/core/shell/covers';
import { AfterFirstFrame, NothingYet } from '@/core/shell/firstFrame';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { useStepBack } from '@/core/shell/stepBack';
import { ZuiFab } from '@/design/controls/Fab';
import { ZuiTabBar } from '@/design/controls/TabBar';
import { useCopy } from '@/design/copy';
import { DockIcon, type DockTab } from '@/design/icons/DockIcon';
import { Glyph } from '@/design/icons/Glyph';
import { useMeasures } from '@/design/publication/store';
import { inReadersLanguage } from '@/design/readersLanguage';
import { isDarkLook, useZuiTheme, zuiKinds } from '@/design/theme';
import { InboxTab } from '@/inbox/door';
import { GeeksLoungeModal } from '@/lounge/door';
import type { Point } from '@/platform/geometryTypes';
import { hasLatePhotos } from '@/platform/media/latePhotos';
import { announce } from '@/platform/system/announce';
import { StaysPut } from '@/platform/touch/secondTap';
import { BlurTarget, blursDeeply } from '@/platform/views/blur';
import { outOfSight } from '@/platform/views/outOfSight';
import { StatusBar } from '@/platform/views/statusBar';
import { beneath } from '@/platform/window/beneath';
import { POOF_PLACE } from '@/poofs/boof';
import { BoofCreatorModal } from '@/poofs/door';
import { onOpenBoofRequest, useBoofsTray } from '@/poofs/tray';
import { WatchDeskTab } from '@/watching/door';
import type { KeptFeed } from '../feed/keptFeed';
import { useKeptFeed } from '../feed/useFeed';
import { TimelineScreen } from '../TimelineScreen';
import { CreateFan } from './CreateFan';
import { ShellTour } from './ShellTour';
import { makeTourTargets } from './tourTargets';

/**
 * A tab is known everywhere by its index here, so TIMELINE and INBOX must be changed along with
 * this order. Any other index is drawn as the watch desk.
 */
export const DOCK_TABS: readonly { label: string; drawing: DockTab }[] = [
  { label: 'Timeline', drawing: 'timeline' },
  { label: 'Inbox', drawing: 'inbox' },
  { label: 'Vozez Izir', drawing: 'watchDesk' },
];
const TIMELINE = 0;
const INBOX = 1;
/** The shell is drawn again for every step of the player and the dock; the timeline only for news of its own. */
const TimelinePage = memo(TimelineScreen);
/**
 * The key under which this device remembers the tour. Under another key, readers who have seen the
 * tour would count as newcomers again.
 */
const TOUR_SEEN = 'zemb.shell-tour.seen';

const useDock = () => useMeasures('shared', 'dock');

/** The dock was drawn for a window this wide. */
const dockScale = (width: number) => 0.86 * Math.min(1, Math.max(0.78, width / 402));

interface HomeProps {
  /** The timeline has come and been drawn. */
  onRested(): void;
}

/** What a signed-in reader lands on: the tabs, their dock, and what opens from it. */
export function HomeScreen({ onRested }: HomeProps) {
  // Undefined means that the kept feed is not known yet, null that there is none. Home waits only
  // for the first, so its timeline has the final `kept` from its first render.
  const kept = useKeptFeed();
  return kept === undefined ? <NothingYet /> : <Home kept={kept} onRested={onRested} />;
}

function Home({ kept, onRested }: HomeProps & { kept: KeptFeed | null }) {
  const theme = useZuiTheme();
  const flags = useFeatureFlags();
  const playback = usePlayer();
  // Made once by the initialiser and then the same object for as long as Home lives. The memoised
  // timeline and the effect that measures for the tour both rely on that identity.
  const [targets] = useState(makeTourTargets);
  const shell = useRef<View>(null);
  const pages = useRef<View>(null);
  const [selected, setSelected] = useState(TIMELINE);
  // Tabs visited so far, in order of first visit. Going from the timeline to the inbox and back
  // gives [0], [0, 1] and again [0, 1].
  const [mounted, setMounted] = useState([TIMELINE]);
  const [revision, setRevision] = useState(0);
  // A count and not a flag, so that every further press on the timeline tab is a change that the
  // page can notice.
  const [scrollToTop, setScrollToTop] = useState(0);
  // Having a point is what makes the fan open. Dock sets it, CreateFan clears it, and no separate
  // flag has to be kept in step.
  const [anchor, setAnchor] = useState<Point | null>(null);
  const [loungeVisible, setLoungeVisible] = useState(false);
  // Photos already waiting for this place when Home mounts open the creator straight away.
  const [creatorOpen, setCreatorOpen] = useState(() => hasLatePhotos(POOF_PLACE));
  const [tourVisible, closeTour] = useTour(() => setSelected(TIMELINE));
  const { q } = useLocalSearchParams<{ q?: string }>();
  // A tag may be tapped in a post that was opened from the inbox.
  useEffect(() => {
    // Compared with undefined, so an empty `q` brings the timeline forward too.
    if (q !== undefined) setSelected(TIMELINE);
  }, [q]);
  // The timeline opens a Poof for the inbox, and a hidden page can show nothing.
  useEffect(() => onOpenBoofRequest(() => setSelected(TIMELINE)), []);

  // Every other screen has a title, which a phone says.
  const sayTab = useLatest(() => announce(inReadersLanguage(DOCK_TABS[selected].label)));
  const wasLeft = useRef(false);
  useFocusEffect(
    useCallback(() => {
      // The first focus is silent; only coming back from another screen says the tab's name.
      if (wasLeft.current) sayTab();
      return () => {
        wasLeft.current = true;
      };
    }, [sayTab]),
  );

  // Every tab press comes through here. Pressing the timeline while it shows only scrolls it up
  // and leaves playback alone; any other press stops playback, even one on the tab already shown.
  function select(tab: number) {
    if (tab === TIMELINE && selected === TIMELINE) {
      setScrollToTop((times) => times + 1);
      return;
    }
    playback.stop();
    setSelected(tab);
    // Returning the same array for a known tab avoids duplicates, which would also clash as React
    // keys.
    setMounted((held) => (held.includes(tab) ? held : [...held, tab]));
  }

  // Stepping back leads from any other tab to the timeline. The condition keeps this from counting
  // as a second press on the timeline, which would scroll it.
  useStepBack(() => select(TIMELINE), selected !== TIMELINE);

  function hold(tab: number) {
    // Only an explicit false shuts the lounge; while the flags are still unknown it opens.
    if (tab !== TIMELINE || anchor || flags?.geeks_lounge === false) return;
    playback.stop();
    setSelected(TIMELINE);
    setLoungeVisible(true);
  }

  const page = (tab: number): ReactNode => {
    switch (tab) {
      case TIMELINE:
        // Each prop has to keep its identity between renders, or the memo around this page is
        // lost. An inline callback here would redraw the timeline at every step of the player.
        return (
          <TimelinePage
            revision={revision}
            scrollToTop={scrollToTop}
            tourTargets={targets}
            kept={kept}
            onRested={onRested}
          />
        );
      case INBOX:
        return <InboxTab />;
      default:
        return <WatchDeskTab />;
    }
  };

  // Handed to the pages and the dock alike, for as long as the fan or the tour lies over them.
  const covered = anchor !== null || tourVisible;
  return (
    <View ref={shell} collapsable={false} style={[styles.fill, { backgroundColor: theme.token('bg') }]}>
      <BlurTarget target={pages}>
        {mounted.map((tab) => (
          <View key={tab} {...beneath(covered)} style={tab === selected ? styles.fill : outOfSight}>
            <TabShown value={tab === selected}>{page(tab)}</TabShown>
          </View>
        ))}
      </BlurTarget>
      <StatusBar style={selected === TIMELINE || isDarkLook(theme.look) ? 'light' : 'dark'} />
      <StaysPut>
        {/* It comes with the second row. */}
        <AfterFirstFrame>
          <Dock
            selected={selected}
            targets={targets}
            pages={pages}
            fanOpen={anchor !== null}
            covered={covered}
            onSelect={select}
            onHold={hold}
            onCreate={setAnchor}
            onPoof={() => setCreatorOpen(true)}
          />
        </AfterFirstFrame>
        <CreateFan
          anchor={anchor}
          onClose={() => setAnchor(null)}
          onChanged={() => setRevision((times) => times + 1)}
        />
      </StaysPut>
      <GeeksLoungeModal visible={loungeVisible} onExit={() => setLoungeVisible(false)} />
      {creatorOpen && <BoofCreatorModal visible onClose={() => setCreatorOpen(false)} />}
      {tourVisible && <ShellTour targets={targets} shell={shell} close={closeTour} />}
    </View>
  );
}

interface DockProps {
  selected: number;
  targets: ReturnType<typeof makeTourTargets>;
  pages: RefObject<View | null>;
  fanOpen: boolean;
  covered: boolean;
  onSelect(tab: number): void;
  onHold(tab: number): void;
  /**
   * Called again while the fan is open if the window changes size, with the button's new middle.
   */
  onCreate(anchor: Point): void;
  onPoof(): void;
}

function Dock({ selected, targets, pages, fanOpen, covered, onSelect, onHold, onCreate, onPoof }: DockProps) {
  const dock = useDock();
  const { canCreate } = useBoofsTray();
  const { copy } = useCopy();
  const hasNews = useHasNews();
  const isNew = (tab: number) => tab === INBOX && hasNews;
  const theme = useZuiTheme();
  const insets = useSafeAreaInsets();
  const { width, height } = useWindowDimensions();
  // 0.86 from a width of 402 upwards, about 0.68 at 320, and never below about 0.67, which is
  // reached at a width of 313.
  const scale = dockScale(width);
  const accent = theme.token('accent');
  // Reports the middle of the button in window coordinates: one at 340, 780 that measures 52 by 52
  // gives 366, 806. Without a mounted button nothing is reported and the fan does not open.
  const openFan = () =>
    targets.create.current?.measureInWindow((x, y, width, height) =>
      onCreate({ x: x + width / 2, y: y + height / 2 }),
    );
  // biome-ignore lint/correctness/useExhaustiveDependencies: another window size moves the button, and its fan with it
  useEffect(() => {
    // Without this check a mere change of window size would open a closed fan.
    if (fanOpen) openFan();
  }, [width, height]);
  const side = dock('horizontalPadding');
  return (
    <View
      {...beneath(covered)}
      ref={targets.tabs}
      pointerEvents="box-none"
      style={[styles.dock, { left: side, right: side, bottom: insets.bottom + dock('bottomPadding') }]}
    >
      <ZuiTabBar
        items={DOCK_TABS.map(({ label, drawing }, tab) => ({
          label,
          // Being selected wins over having news, so the inbox icon loses its news colour while
          // the inbox is shown.
          icon: (ink, size) => (
            <DockIcon
              tab={drawing}
              size={size}
              ink={ink}
              detail={
                tab === selected ? accent : isNew(tab) ? zuiKinds.reaction : theme.alpha('dock-icon', 0.5)
              }
            />
          ),
          hint: isNew(tab) ? copy('Something is new', 'وصلك جديد') : undefined,
        }))}
        selected={selected}
        onSelect={onSelect}
        onLongSelect={onHold}
        labels
        labelSize={11 * scale}
        blurTarget={pages}
        metrics={{
          padding: 6 * scale,
          itemPadding: dock('tabItemPadding') * scale,
          iconSize: dock('tabIconSize') * scale,
          trailingGap: dock('spacing') * scale,
          ...(blursDeeply && { fillOpacity: 0.55 }),
        }}
        trailing={(height) => {
          // A height of 0 or none falls back to the dock's own measure, so the button never gets
          // an empty size. The glyph follows from whichever size was chosen.
          const size = height || dock('createSize') * scale;
          return (
            <View ref={targets.create} collapsable={false}>
              <ZuiFab
                glass
                open={fanOpen}
                label="Create a post"
                icon={(color, glyphSize) => <Glyph name="plus" size={glyphSize} color={color} />}
                metrics={{ size, glyphSize: size * dock('createGlyphRatio') }}
                onPress={openFan}
                onLongPress={canCreate && !fanOpen ? onPoof : undefined}
                longPressLabel="Open Poof camera"
              />
            </View>
          );
        }}
      />
    </View>
  );
}

/** Shows the tour once on each device, and again when the route asks for it. */
function useTour(beforeShown: () => void) {
  const router = useRouter();
  const { tour } = useLocalSearchParams<{ tour?: string }>();
  const [visible, setVisible] = useState(false);
  const prepare = useLatest(beforeShown);

  useFocusEffect(
    useCallback(() => {
      let wanted = true;
      (async () => {
        // A replay passes even when the tour is marked as seen; any other value of `tour` counts
        // like none.
        if ((await wasDone(TOUR_SEEN)) && tour !== 'replay') return;
        // Under the questions to a newcomer, Back would end it unseen.
        await uncovered();
        // A link may have opened another screen over this one: the tour waits until the reader is back.
        if (!wanted) return;
        // Marked before it is shown. If marking fails, the catch below ends the attempt and no
        // tour appears.
        await markDone(TOUR_SEEN);
        // Focus can also be lost while the mark is being written.
        if (!wanted) return;
        // The timeline has to be in front before the first card comes, since a page out of sight
        // has nothing to point at.
        prepare();
        setVisible(true);
      })().catch(() => {});
      // Runs when the screen loses focus or `tour` changes, and stops an attempt that is still
      // waiting.
      return () => {
        wanted = false;
      };
    }, [tour, prepare]),
  );

  const close = useCallback(() => {
    setVisible(false);
    // Left in the route, "replay" would start the tour again at every return to this screen.
    if (tour !== undefined) router.setParams({ tour: undefined });
  }, [tour, router]);
  return [visible, close] as const;
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  dock: { position: 'absolute' },
});
