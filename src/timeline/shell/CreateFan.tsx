/*
 * Shows the create menu as a fan of tiles around the button whose window position comes in as
 * `anchor`, and carries out the choice made there. Every opening asks the server for the features
 * and for the sleep and playing states, and the answers decide which tiles show and what they say.
 * A choice either posts a new sleep or playing state, or closes the fan and moves on to the
 * composer. CreateFan holds this state across openings; OpenFan, which only lays out and draws, is
 * mounted anew for each one.
 */
import { useRouter } from 'expo-router';
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { playUiSound } from '@/core/audio/sounds';
import { failureMessage } from '@/core/failure';
import { type ComposeFeatures, fetchTermsAhead } from '@/core/posting/composeTerms';
import { useSession } from '@/core/session';
import { usePainted } from '@/core/shell/firstFrame';
import { useCopy } from '@/design/copy';
import { Glyph, type GlyphName } from '@/design/icons/Glyph';
import { Text } from '@/design/Text';
import { useZuiTheme, ZuiSurface } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { Keyframes } from '@/platform/motion/animated';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { leftToRight } from '@/platform/text/layoutDirection';
import { Tap } from '@/platform/touch/tap';
import { Overlay } from '@/platform/window/Overlay';
import { FAN_TIME, fanLayout, tileFrames } from './fanLayout';
import {
  PLAYING,
  type PlayingStatus,
  type SentPlayingEnd,
  type SentSleep,
  SLEEP,
  type SleepStatus,
} from './moments';

/**
 * `kind` is also what the composer receives as its route parameter, unless the tile sends a sleep
 * or playing change instead.
 */
interface FanItem {
  kind: 'thought' | 'photo' | 'listening' | 'watching' | 'playing' | 'checkin' | 'sleep';
  label: string;
  glyph: GlyphName;
  /** Shown only with this feature on; its place in the fan stays empty otherwise. */
  feature?: keyof ComposeFeatures;
}

/**
 * The order here is the order on the arc: each index is worth 15 degrees, from 0 level with the
 * button to 6 straight above it. An eighth entry would swing past the vertical.
 */
export const FAN_ITEMS: readonly FanItem[] = [
  { kind: 'thought', label: 'Zemba', glyph: 'badgeText' },
  { kind: 'photo', label: 'Photo', glyph: 'badgePhoto', feature: 'photo_posts' },
  { kind: 'listening', label: 'Listening', glyph: 'music', feature: 'listening_to' },
  { kind: 'watching', label: 'Watching', glyph: 'film', feature: 'watching_something' },
  { kind: 'playing', label: 'Playing', glyph: 'gaming' },
  { kind: 'checkin', label: 'Check in', glyph: 'badgePlace', feature: 'place_checkin' },
  { kind: 'sleep', label: 'Sleep', glyph: 'moon' },
];

export interface CreateFanProps {
  /** The middle of the create button in the window; the fan is open while there is one. */
  anchor: Point | null;
  onClose(): void;
  /** The reader fell asleep, woke up or stopped playing. */
  onChanged(): void;
}

/** What can be created, swinging out of the create button. */
export function CreateFan({ anchor, onClose, onChanged }: CreateFanProps) {
  const router = useRouter();
  // Empty means that tiles with a `feature` stay hidden. The prefetch below or an earlier opening
  // may already have filled it when the fan opens.
  const [features, setFeatures] = useState<ComposeFeatures>({});
  const [asleep, setAsleep] = useState(false);
  /** Whether `asleep` is the server's answer to this opening. Until then a tap could wake somebody up. */
  const [certain, setCertain] = useState(false);
  // False also when its request failed. The tile then leads to the composer instead of ending a
  // session.
  const [playing, setPlaying] = useState(false);
  const open = anchor !== null;
  const { busy, error, run, setError } = useAction(open);
  const painted = usePainted();
  const { userId } = useSession();

  useEffect(() => {
    if (!open) return;
    let wanted = true;
    // What failed at an earlier opening may be long over.
    setError(null);
    // Features and sleep must both arrive, or none of the three answers is applied and the sleep
    // tile stays disabled. The playing request has its own catch, so its failure alone does not
    // hold up the rest.
    Promise.all([
      request<ComposeFeatures>('/api/features/compose'),
      request<SleepStatus>(SLEEP),
      request<PlayingStatus>(PLAYING).catch(() => ({ playing: false })),
    ])
      .then(([on, sleep, play]) => {
        // The fan may have closed while the answers were on their way; a late one must not set
        // `certain` for an opening it does not belong to.
        if (!wanted) return;
        setFeatures(on);
        setAsleep(sleep.asleep);
        setPlaying(play.playing);
        setCertain(true);
      })
      .catch((failure) => wanted && setError(failureMessage(failure, '')));
    // Closing withdraws certainty but keeps `features`, `asleep` and `playing`. The next opening
    // can draw the last known tiles at once, with sleep disabled until it is confirmed.
    return () => {
      wanted = false;
      setCertain(false);
    };
  }, [open, setError]);

  useEffect(() => {
    if (!painted || !userId) return;
    // The first opening then has all its tiles, also without a connection.
    void fetchTermsAhead(userId).then((known) => known && setFeatures(known));
  }, [painted, userId]);

  // The callbacks run only after the request has succeeded: first the tile's own `done`, then the
  // timeline is told, then the fan closes. When the request rejects, none of them runs, so the fan
  // stays open and can show the error.
  function act(path: string, body: object, done: () => void, fallback: string) {
    const send = async () => {
      await request(path, { method: 'POST', body, again: true, chooses: 'moment' });
      done();
      onChanged();
      onClose();
    };
    void run(send, { fallback });
  }

  function choose(kind: FanItem['kind']) {
    // One change at a time: `asleep` is sent as the opposite of what is shown, so a second tap
    // must not start from a state that is just being changed.
    if (busy) return;
    if (kind === 'playing' && playing) {
      act(PLAYING, {} satisfies SentPlayingEnd, () => setPlaying(false), 'Could not stop playing session.');
    } else if (kind === 'sleep') {
      // `asleep` is the value from before the tap, so the sound belongs to falling asleep and not
      // to waking up.
      const fellAsleep = () => !asleep && playUiSound('moon_drop', 'composer');
      const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
      act(
        SLEEP,
        { asleep: !asleep, timeZone } satisfies SentSleep,
        fellAsleep,
        'Could not update sleep status.',
      );
    } else {
      // Also the way for "playing" while no session is on: the composer starts one, the fan only
      // ends it.
      onClose();
      router.push({ pathname: '/composer', params: { kind } });
    }
  }

  // Stands below the hooks because React needs the same hooks in the same order on every render,
  // open or closed.
  if (!anchor) return null;
  // `place` is taken before filtering, so a hidden tile leaves a gap and the others do not move.
  // Without photos, "listening" still has place 2, at 30 degrees.
  const items = FAN_ITEMS.map((item, place) => ({ ...item, place }))
    .filter(({ feature }) => !feature || features[feature])
    .map((item) => {
      // A running action disables every tile; uncertainty about sleep disables only that one.
      const disabled = busy || (item.kind === 'sleep' && !certain);
      if (item.kind === 'playing' && playing)
        return { ...item, disabled, label: 'Stop playing', glyph: 'pause' as const };
      if (item.kind === 'sleep' && asleep)
        return { ...item, disabled, label: 'Wake up', glyph: 'sun' as const };
      return { ...item, disabled };
    });
  return <OpenFan anchor={anchor} items={items} error={error} onChoose={choose} onClose={onClose} />;
}

interface OpenFanProps {
  anchor: Point;
  /**
   * `place` is the index in FAN_ITEMS, not in this filtered list.
   */
  items: (FanItem & { place: number; disabled: boolean })[];
  error: string | null;
  onChoose(kind: FanItem['kind']): void;
  onClose(): void;
}

const DARKENING = [
  { at: 0, opacity: 0 },
  { at: 1, opacity: 1 },
];

function OpenFan({ anchor, items, error, onChoose, onClose }: OpenFanProps) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const { width } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const reduced = useReduceMotion();
  const frame = useRef<View>(null);
  // Where the overlay starts in the window. The anchor is measured in the window but tiles are
  // placed inside the overlay, so this is subtracted: an anchor at y 800 in an overlay starting at
  // 24 gives a centre at 776.
  const [origin, setOrigin] = useState<Point>({ x: 0, y: 0 });
  const accent = theme.token('accent-ink');

  const centre = { x: anchor.x - origin.x, y: anchor.y - origin.y };
  // On a window 402 wide the scale is about 0.81, which makes touch areas of 58 and, with enough
  // room, a radius of about 197.
  const { scale, hit, offset } = fanLayout({ centre, width, top: insets.top });

  return (
    <Overlay
      aria-label="Create menu"
      onClose={onClose}
      ref={frame}
      style={leftToRight}
      onLayout={() => frame.current?.measureInWindow((x, y) => setOrigin({ x, y }))}
    >
      <Keyframes
        running={reduced === false}
        frames={DARKENING}
        duration={200}
        style={StyleSheet.absoluteFill}
      >
        <Tap role="button" label="Close create menu" style={styles.scrim} onPress={onClose} />
      </Keyframes>
      {items.map(({ kind, label, glyph, place, disabled }) => {
        const { x, y } = offset(place);
        // `offset` gives the middle of a tile, while the style needs its corner. With the centre
        // at 450, x at -100 and a touch area of 72, left is 314.
        const left = centre.x + x - hit / 2;
        const top = centre.y + y - hit / 2;
        return (
          <Tap
            key={kind}
            role="button"
            label={kind === 'thought' ? copy('Zemba', 'زمبة') : label}
            disabled={disabled}
            onPress={() => onChoose(kind)}
            style={[styles.tile, styles.centred, { left, top, width: hit, height: hit }]}
            pressedStyle={styles.pressed}
          >
            <Arriving place={place} x={x} y={y}>
              <ZuiSurface
                role="floating"
                radius={14}
                style={[styles.centred, { width: 48 * scale, height: 48 * scale }]}
              >
                <Glyph name={glyph} size={21 * scale} color={accent} />
              </ZuiSurface>
            </Arriving>
          </Tap>
        );
      })}
      <Tap
        role="button"
        label="Close create menu"
        onPress={onClose}
        style={[
          styles.close,
          styles.centred,
          { left: centre.x - 24, top: centre.y - 24, backgroundColor: theme.token('bg2') },
        ]}
      >
        <Glyph name="close" size={28} color={accent} />
      </Tap>
      {!!error && (
        <View style={[styles.error, { backgroundColor: theme.token('bg') }]}>
          <Text aria-live="polite" size={15} tone="fg">
            {error}
          </Text>
        </View>
      )}
    </Overlay>
  );
}

/**
 * `x` and `y` are the tile's way from the button to its place. The frames run it backwards, from
 * minus that offset towards zero, because the tile is already laid out at its end.
 */
interface ArrivingProps extends Point {
  place: number;
  children: ReactNode;
}

/** A tile's picture on its way. What is tapped awaits it at its place: a finger would miss it in flight. */
function Arriving({ place, x, y, children }: ArrivingProps) {
  const reduced = useReduceMotion();
  // Depends on plain numbers, so a redraw for an error or a busy state keeps the same frames
  // array; a Point from `offset` would be a new object each time.
  const frames = useMemo(() => tileFrames(place, { x, y }), [place, x, y]);
  return (
    <Keyframes running frames={frames} duration={reduced ? 1 : FAN_TIME}>
      {children}
    </Keyframes>
  );
}

const styles = StyleSheet.create({
  scrim: { flex: 1, backgroundColor: 'rgba(0,0,0,0.35)' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  pressed: { transform: [{ scale: 0.94 }] },
  tile: { position: 'absolute' },
  // Opaque, so that the create button's own cross does not show around this one.
  close: { position: 'absolute', width: 48, height: 48, borderRadius: 24 },
  error: { position: 'absolute', top: 80, left: 20, right: 20, padding: 12, borderRadius: 12 },
});
