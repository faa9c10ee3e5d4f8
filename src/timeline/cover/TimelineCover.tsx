/*
 * Lays out the head of the timeline over the reader's cover picture or a built-in one: search at
 * the top, and avatar, place and tab control at the bottom. The query belongs to the caller; the
 * cover merges partial changes into it and offers a step back for whatever differs from the plain
 * friends timeline. The avatar combines the arcade nudge with the reader's own Poofs, and the tab
 * control switches between friends, circle and Primes. Opening the search, the Primes or a Poof is
 * left to the caller's callbacks.
 */
import { useRouter } from 'expo-router';
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { vibrateFor } from '@/core/audio/sounds';
import { useWeather } from '@/core/data/useWeather';
import { useSession } from '@/core/session';
import { AfterFirstFrame } from '@/core/shell/firstFrame';
import { useStepBack } from '@/core/shell/stepBack';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { zuiMetrics } from '@/design/controls/metrics';
import { useCopy } from '@/design/copy';
import { Glyph } from '@/design/icons/Glyph';
import { PrimesMark } from '@/design/icons/marks';
import { ON_PICTURE } from '@/design/onPicture';
import { Text } from '@/design/Text';
import { isDarkLook, useZuiTheme } from '@/design/theme';
import { Art } from '@/platform/pictures/art';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { Gradient } from '@/platform/views/gradient';
import { BoofRing } from '@/poofs/BoofRing';
import type { BoofGroup } from '@/poofs/boof';
import { useBoofsTray } from '@/poofs/tray';
import { TimelineUpdatePill } from '@/updates/door';
import type { FeedQuery, FeedState } from '../feed/useFeed';
import { G } from '../geometry';
import type { TourTargets } from '../shell/tourTargets';
import { useArcadeNudge, Wiggle } from './HeroDecorations';
import { RefreshRim } from './RefreshRim';

export interface TimelineCoverProps extends Pick<FeedState, 'hero' | 'query' | 'setQuery'> {
  height: number;
  /** Runs the avatar's rim. */
  refreshing: boolean;
  /**
   * Refs for views inside the cover. Those views are marked `collapsable={false}`, because Android
   * may otherwise flatten them away and leave nothing to measure.
   */
  tourTargets?: TourTargets;
  onSearch(): void;
  onPrimes(): void;
  onOwnPoofs(group: BoofGroup): void;
}

const BUILT_IN = require('../../../assets/cover.jpg');

/** The head of the timeline: the reader's picture, city and weather, search, and the way to other timelines. */
export const TimelineCover = memo(function TimelineCover({
  hero,
  query,
  setQuery,
  height,
  refreshing,
  tourTargets,
  onSearch,
  onPrimes,
  onOwnPoofs,
}: TimelineCoverProps) {
  const insets = useSafeAreaInsets();
  // The look decides how far the upper shade reaches. With a top inset of 50 it is 122 high in
  // dark looks, to cover the wordmark too, and 70 in the others.
  const { look } = useZuiTheme();
  // Merges into the query held at that moment and not the one last rendered, so two changes in a
  // row do not undo each other.
  const change = (next: Partial<FeedQuery>) => setQuery((held) => ({ ...held, ...next }));
  const searching = query.text !== '' || query.type !== '';
  // Clears both fields, since either one alone counts as searching, and leaves the tab as it is.
  const clearSearch = () => change({ text: '', type: '' });
  // Armed only away from the friends tab, as the next one is only during a search; on the plain
  // timeline neither takes the step.
  useStepBack(() => change({ tab: 'friends' }), query.tab !== 'friends');
  useStepBack(clearSearch, searching);
  return (
    <View style={[styles.cover, { height, paddingTop: insets.top }]}>
      {hero?.cover ? (
        <>
          <Picture uri={hero.cover} style={styles.picture} />
          <Gradient colors={['rgba(0,0,0,0)', 'rgba(0,0,0,0.55)']} style={styles.veil} />
          {/* White are also the phone's clock and, in dark looks, the wordmark below it. */}
          <Gradient
            colors={['rgba(0,0,0,0.55)', 'rgba(0,0,0,0)']}
            style={[styles.shade, { height: isDarkLook(look) ? insets.top + 72 : 1.4 * insets.top }]}
          />
        </>
      ) : (
        <Art fills source={BUILT_IN} />
      )}
      <View style={styles.top}>
        <View ref={tourTargets?.search} collapsable={false}>
          <Tap
            role="search"
            label="Search your timeline"
            onPress={onSearch}
            style={[styles.search, { height: zuiMetrics['search-field'].height }]}
          >
            <Glyph name="search" size={16} color="#FFFFFF" />
            <Text numberOfLines={1} size={13} style={styles.searchText}>
              {query.text ||
                (query.type === 'girls_only' && 'Girls only') ||
                hero?.pinned ||
                'Search your timeline'}
            </Text>
            {searching && (
              <Tap role="button" label="Clear search" margin={10} onPress={clearSearch}>
                <Glyph name="close" size={16} color="#FFFFFF" />
              </Tap>
            )}
          </Tap>
        </View>
        <AfterFirstFrame>
          <TimelineUpdatePill />
        </AfterFirstFrame>
      </View>
      <View ref={tourTargets?.hero} collapsable={false} style={styles.hero}>
        <HeroAvatar
          name={hero?.name}
          picture={hero?.avatar}
          refreshing={refreshing}
          onOwnPoofs={onOwnPoofs}
        />
        <Place city={hero?.city} name={hero?.name} />
        <View style={styles.tab}>
          <AfterFirstFrame>
            <TabControl
              tab={query.tab}
              circle={hero?.circle === true}
              primes={hero?.primes === true}
              onTab={(tab) => change({ tab })}
              onPrimes={onPrimes}
            />
          </AfterFirstFrame>
        </View>
      </View>
    </View>
  );
});

interface HeroAvatarProps {
  name?: string;
  picture?: string;
  refreshing: boolean;
  onOwnPoofs(group: BoofGroup): void;
}

/**
 * Holds the time of the newest Poof, so a group that gains one gets a new key and counts as unseen
 * again.
 */
const poofsKey = ({ userId, latestAt }: BoofGroup) => `${userId}:${latestAt}`;

/** The reader's avatar: a tap opens their newest Poofs once and else the profile, a hold the arcade. */
function HeroAvatar({ name, picture, refreshing, onOwnPoofs }: HeroAvatarProps) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const router = useRouter();
  const { userId } = useSession();
  const nudge = useArcadeNudge();
  // Lives only as long as this component: after a remount the same Poofs are offered once more.
  const [seenKey, setSeenKey] = useState<string>();
  // Undefined when the reader has no Poofs or has just opened them. The label, the ring and what a
  // tap does all follow from this one value.
  const poofs = useBoofsTray().authors.find((group) => group.isOwn && poofsKey(group) !== seenKey);
  // Avatar, rim and ring share this size so that they lie on one another; the tip sits 6 above it.
  const size = G.heroAvatar;
  const accent = theme.token('accent');
  return (
    <View>
      {nudge.tip && (
        <View pointerEvents="none" style={[styles.tip, { bottom: size + 6 }]}>
          <Text
            size={11}
            weight="bold"
            tone="on-accent"
            style={[styles.tipText, { backgroundColor: accent }]}
          >
            {copy('Hold me', 'اضغط مطوّلاً')}
          </Text>
          <View style={[styles.tipPointer, { borderTopColor: accent }]} />
        </View>
      )}
      <Tap
        role="button"
        label={poofs ? copy('Your Poof', 'بوفك') : copy('My profile', 'ملفي')}
        hint="Hold to open Zemb Arcade"
        longPressLabel="Zemb Arcade"
        onHold={(held) => (held ? nudge.pressIn() : nudge.pressOut())}
        onLongPress={nudge.open}
        delayLongPress={500}
        onPress={() => {
          // Comes before either way out, because the nudge has to know that the press was a tap
          // before the screen may lose focus.
          nudge.letGo();
          // A browser's address is passed on to friends, whom "me" would lead to themselves.
          if (!poofs)
            return router.push({ pathname: '/profile/[handle]', params: { handle: userId ?? 'me' } });
          // On the next render `poofs` is undefined, so the ring goes and a second tap leads to
          // the profile. A newer Poof changes the key and brings the ring back.
          setSeenKey(poofsKey(poofs));
          onOwnPoofs(poofs);
        }}
      >
        <Wiggle rotate={nudge.rotate}>
          <ZuiAvatar name={name || 'Zemb'} imageUri={picture} metrics={{ size }} />
          <RefreshRim size={size} refreshing={refreshing} />
          {poofs && <BoofRing unseenCount={1} totalCount={poofs.totalCount} size={size} />}
        </Wiggle>
      </Tap>
    </View>
  );
}

function Place({ city, name }: { city?: string; name?: string }) {
  // The city may be missing. The reader's name then takes its line, and a fixed text stands in
  // while there is no weather; empty strings count as missing too.
  const weather = useWeather(city);
  return (
    <View style={styles.place}>
      <Text numberOfLines={1} size={13} weight="semibold" style={ON_PICTURE}>
        {city || name || ''}
      </Text>
      <Text numberOfLines={1} size={10} style={ON_PICTURE}>
        {weather || 'Local weather'}
      </Text>
    </View>
  );
}

/**
 * `circle` and `primes` tell what the reader has access to, while `tab` tells what is being read;
 * the control needs both, since the two can disagree.
 */
interface TabControlProps {
  tab: FeedQuery['tab'];
  circle: boolean;
  primes: boolean;
  onTab(tab: FeedQuery['tab']): void;
  onPrimes(): void;
}

/** The star of the inner circle, which also hides the way to the Primes; and the way back from there. */
function TabControl({ tab, circle, primes, onTab, onPrimes }: TabControlProps) {
  // Among the Primes this mark replaces the star whatever the other props say, so there is a way
  // out even if access has ended.
  if (tab === 'primes') {
    return (
      <Tap
        role="button"
        label="Leave Zemb Primes"
        onPress={() => onTab('friends')}
        style={[styles.tab, styles.touchedWhole]}
      >
        <PrimesMark size={30} />
      </Tap>
    );
  }
  const inCircle = tab === 'circle';
  // The last tie to a circle may end while its posts are read: the star stays as the way back.
  const isOpen = circle || inCircle;
  // With access to the Primes alone the star still shows: a tap then does nothing, and only a hold
  // leads anywhere.
  if (!isOpen && !primes) return null;
  // False without access to the Primes. Spreading false adds no props, so the star then has
  // neither a hold nor a hint of one.
  const hold = primes && {
    hint: 'Hold to open Zemb Primes',
    longPressLabel: 'Zemb Primes',
    delayLongPress: 450,
    onLongPress: () => {
      // Answers the hold under the finger before the view changes.
      vibrateFor('navigation', 10);
      onPrimes();
    },
  };
  // A tap toggles: from the circle it leads back to friends, from friends into the circle.
  return (
    <Tap
      {...hold}
      role="button"
      label="Inner Circle"
      selected={inCircle}
      onPress={() => isOpen && onTab(inCircle ? 'friends' : 'circle')}
      style={[styles.tab, styles.touchedWhole]}
    >
      <Glyph name="starFilled" size={24} color={inCircle ? '#FFD27A' : '#FFFFFF'} />
    </Tap>
  );
}

/**
 * `tab` sizes both the slot in the hero row and the button inside it. The slot keeps its 48 points
 * while the control is still to come or renders nothing, so the place beside it does not shift.
 */
const styles = StyleSheet.create({
  // The white words stand on this until the picture has come.
  cover: { justifyContent: 'space-between', zIndex: 1, backgroundColor: '#3F6B79' },
  picture: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
  // Somebody's own picture may be as white as the words on it.
  veil: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 120 },
  shade: { position: 'absolute', left: 0, right: 0, top: 0 },
  // The room above the search is the floating wordmark's.
  top: { paddingTop: 36, paddingHorizontal: 16, gap: 8 },
  search: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderRadius: 999,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  searchText: { flex: 1, color: '#FFFFFF' },
  hero: {
    zIndex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: zuiMetrics.hero.gap,
    paddingLeft: zuiMetrics.hero.insetStart,
    paddingRight: 14,
    paddingBottom: zuiMetrics.hero.insetBottom,
  },
  tip: { position: 'absolute', left: 0, width: 140, alignItems: 'flex-start' },
  tipText: {
    borderRadius: 11,
    paddingHorizontal: 9,
    paddingVertical: 5,
    overflow: 'hidden',
  },
  tipPointer: {
    marginLeft: 18,
    borderTopWidth: 5,
    borderLeftWidth: 4,
    borderRightWidth: 4,
    borderLeftColor: 'transparent',
    borderRightColor: 'transparent',
  },
  place: { flex: 1, alignItems: 'flex-start' },
  tab: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  // A hold replaces the star under the finger, and a browser never ends a touch whose target has gone.
  touchedWhole: { pointerEvents: 'box-only' },
});
