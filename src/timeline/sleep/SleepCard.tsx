import { type ReactNode, useCallback, useRef, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { playUiSound } from '@/core/sounds';
import { FLOCK_ART, type FlockArt } from '@/design/art/flocks';
import { MoonRing } from '@/design/art/MoonRing';
import { BOX, isBlackSheep, SLOTS } from '@/design/art/moon';
import { useCopy } from '@/design/copy';
import { font } from '@/design/fonts';
import { Glyph } from '@/design/icons/Glyph';
import { useDesignRevision } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/tap';
import { directionProps } from '@/platform/textDirection';
import { AuthorNode } from '../atoms/AuthorNode';
import { ReactionPill } from '../atoms/ReactionPill';
import type { FeedRow, RowActions } from '../feedRow';
import { AVATAR_INSET, G } from '../geometry';
import { cityTime } from './cityZones';
import { BUTTON_GAP, FULL_HEIGHT, MAX_ANIMATED_SHEEP, type Rect, type SceneLayout } from './flockScene';
import { NapMark } from './NapMark';
import { SheepScene } from './SheepScene';
import { headlineOf, isResting, sleepDuration, tallyOf } from './sleepWords';

const skies = {
  asleep: require('../../../assets/sleep/asleep.jpg'),
  awake: require('../../../assets/sleep/awake.jpg'),
};

export interface SleepCardProps {
  row: FeedRow;
  actions: RowActions;
}

/** Keeps an English name, time or count whole within an Arabic sentence. */
const whole = (text: string) => `\u2068${text}\u2069`;

/** Somebody has gone to sleep or woken up: the moon with the flock that friends have sent. */
export function SleepCard({ row, actions }: SleepCardProps) {
  useDesignRevision();
  const { ar } = useCopy();
  const resting = isResting(row);
  const tally = tallyOf(row);
  const art = row.chickens ? FLOCK_ART.chickens : FLOCK_ART.sheep;
  const big = resting && tally > SLOTS;
  const { layout, parts, measure } = useSceneLayout(big);
  const pillHeight = Math.max(38, 18 + 2 * G.bubbleInset);
  return (
    <Tap onPress={() => actions.openPost(row.id)} style={[styles.card, { borderRadius: G.cardRadius }]}>
      <Image
        accessible={false}
        blurRadius={2}
        source={resting && !row.isNap ? skies.asleep : skies.awake}
        style={styles.sky}
      />
      <View style={styles.shade} />
      <View
        ref={parts.column}
        onLayout={measure}
        style={[styles.column, { paddingVertical: G.bubbleInset }, big && styles.full]}
      >
        <View ref={parts.moon} collapsable={false} style={styles.top}>
          {row.isNap ? (
            <NapMark resting={resting} />
          ) : resting ? (
            <MoonRing count={big ? 0 : tally} at={row.createdAt ?? 0} colours={row.sheepBlack} art={art} />
          ) : (
            <View style={styles.sun}>
              <Glyph name="sun" size={26} color="#FFFFFF" />
            </View>
          )}
        </View>
        <View ref={parts.title} collapsable={false} onLayout={measure} style={styles.title}>
          <Text style={styles.headline}>{headlineOf(row, ar)}</Text>
        </View>
        {row.location && (
          <View ref={parts.line} collapsable={false} onLayout={measure} style={styles.line}>
            <PlaceLine row={row} location={row.location} arabic={ar} />
          </View>
        )}
        <DurationLine row={row} arabic={ar} />
        <View
          ref={parts.button}
          collapsable={false}
          onLayout={measure}
          style={{ height: pillHeight, marginTop: big ? BUTTON_GAP : 16 }}
        >
          <FlockPill row={row} actions={actions} tally={tally} art={art} />
        </View>
        {row.viewerReaction === 'sheep' && row.viewerSheepBlack && (
          <Text translate style={styles.black}>
            {row.chickens ? 'Yours was the brown hen!' : 'Yours was the black sheep!'}
          </Text>
        )}
        {tally > MAX_ANIMATED_SHEEP && big && (
          <RestOfFlock tally={tally} colours={row.sheepBlack} art={art} />
        )}
      </View>
      {layout && <SheepScene count={tally} layout={layout} colours={row.sheepBlack} art={art} />}
      <View style={{ position: 'absolute', top: AVATAR_INSET, left: AVATAR_INSET }}>
        <AuthorNode row={row} actions={actions} badge={false} />
      </View>
      {!resting && (
        <View
          style={{
            position: 'absolute',
            top: AVATAR_INSET + (G.node - G.pillHeight) / 2,
            right: G.thoughtPillInset,
          }}
        >
          <ReactionPill row={row} actions={actions} />
        </View>
      )}
    </Tap>
  );
}

const sameRect = (a: Rect | null, b: Rect | null) =>
  a === b || (!!a && !!b && a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height);

const sameLayout = (a: SceneLayout, b: SceneLayout) =>
  a.width === b.width &&
  a.height === b.height &&
  (['moon', 'title', 'line', 'button'] as const).every((part) => sameRect(a[part], b[part]));

/**
 * Measures what the flock moves around. All parts are measured at once, whichever has changed: the browser tells
 * nobody that a part has only moved.
 */
function useSceneLayout(big: boolean) {
  const [layout, setLayout] = useState<SceneLayout>();
  const parts = {
    column: useRef<View>(null),
    moon: useRef<View>(null),
    title: useRef<View>(null),
    line: useRef<View>(null),
    button: useRef<View>(null),
  };
  const wanted = useRef(big);
  wanted.current = big;

  const { column, moon, title, line, button } = parts;
  const measure = useCallback(async () => {
    if (!wanted.current) return;
    const rectOf = (part: View | null) =>
      new Promise<Rect | null>((found) => {
        if (!part || !column.current) return found(null);
        part.measureLayout(
          column.current,
          (x, y, width, height) => found({ x, y, width, height }),
          () => found(null),
        );
      });
    const [card, ...rects] = await Promise.all(
      [column, moon, title, line, button].map((part) => rectOf(part.current)),
    );
    const [moonRect, titleRect, lineRect, buttonRect] = rects;
    if (!card || !moonRect || !titleRect || !buttonRect || card.height < FULL_HEIGHT - 1) return;
    const next = {
      width: card.width,
      height: card.height,
      moon: moonRect,
      title: titleRect,
      line: lineRect,
      button: buttonRect,
    };
    setLayout((held) => (held && sameLayout(held, next) ? held : next));
  }, [column, moon, title, line, button]);
  return { layout: big ? layout : undefined, parts, measure };
}

interface LineProps {
  row: FeedRow;
  arabic: boolean;
}

function PlaceLine({ row, location, arabic }: LineProps & { location: string }) {
  const resting = isResting(row);
  const time = cityTime(location, row.createdAt);
  const inArabic = row.isNap && arabic;
  const start = inArabic
    ? resting
      ? 'غفوة في '
      : 'صحى في '
    : row.isNap
      ? resting
        ? 'Napping in '
        : 'Up in '
      : resting
        ? 'Sleeping in '
        : 'Awake in ';
  const deed = !resting ? 'Woke up' : row.isNap ? 'Lay down' : 'Went down';
  return (
    <Text {...directionProps(inArabic)} style={[styles.place, inArabic && styles.arabic]}>
      {start}
      <Text style={styles.city}>{location}</Text>
      {time && (inArabic ? ` · الوقت هناك ${whole(time)}` : `. ${deed} at ${time} there`)}
    </Text>
  );
}

function DurationLine({ row, arabic }: LineProps) {
  const duration = isResting(row) ? null : sleepDuration(row.body);
  return (
    <View style={styles.duration}>
      {duration && (
        <Text numberOfLines={1} style={styles.durationText}>
          {row.isNap && arabic
            ? `(مدة الغفوة ${whole(duration)})`
            : `(${row.isNap ? 'napped' : 'slept'} for ${duration})`}
        </Text>
      )}
    </View>
  );
}

interface FlockPillProps extends SleepCardProps {
  tally: number;
  art: FlockArt;
}

/** What the flock counts, or the button with which a friend adds to it. */
function FlockPill({ row, actions, tally, art }: FlockPillProps) {
  const sent = row.viewerReaction === 'sheep';
  const count = tally > 0 ? ` · ${tally}` : '';
  if (!isResting(row) || row.isNap || actions.viewerId === row.authorId) {
    if (tally === 0) return null;
    const noun = !row.chickens ? 'sheep' : tally === 1 ? 'chicken' : 'chickens';
    return (
      <Pill>
        <Image resizeMode="contain" source={art.tally} style={styles.tally} />
        <Text style={styles.pillText}>
          {'Got '}
          <Text style={styles.gold}>{`${tally}`}</Text>
          {` ${noun}`}
        </Text>
      </Pill>
    );
  }
  if (row.sheepClosed) {
    return (
      <Pill label="Come later tonight!">
        <Image resizeMode="contain" source={sent ? art.sent : art.send} style={[styles.send, styles.faint]} />
        <Text translate style={[styles.pillText, styles.closed]}>
          {count ? `Come later tonight!${count}` : 'Come later tonight!'}
        </Text>
      </Pill>
    );
  }
  const noun = row.chickens ? 'chicken' : 'sheep';
  return (
    <Tap
      role="button"
      label={sent ? `Take back your ${noun}` : `Send over a ${noun}`}
      onPress={() => {
        if (!sent) playUiSound(art.sound, 'alerts');
        actions.react(row.id, 'sheep');
      }}
      style={[styles.pill, styles.button]}
      pressedStyle={styles.pressed}
    >
      <Image resizeMode="contain" source={sent ? art.sent : art.send} style={styles.send} />
      <Text style={styles.pillText}>{sent ? `Sent · ${tally}` : `Send over a ${noun}!${count}`}</Text>
    </Tap>
  );
}

const Pill = ({ label, children }: { label?: string; children: ReactNode }) => (
  <View aria-label={label} style={[styles.pill, styles.quiet]}>
    {children}
  </View>
);

interface RestOfFlockProps {
  tally: number;
  colours: readonly boolean[];
  art: FlockArt;
}

/** Those for whom the scene has no part stand in a field of their own. */
function RestOfFlock({ tally, colours, art }: RestOfFlockProps) {
  return (
    <View style={styles.field}>
      {Array.from({ length: tally - MAX_ANIMATED_SHEEP }, (_, i) => (
        <Image
          key={i}
          source={isBlackSheep(i + MAX_ANIMATED_SHEEP, colours) ? art.black : art.white}
          style={styles.grazing}
        />
      ))}
    </View>
  );
}

const white = (opacity: number) => `rgba(255,255,255,${opacity})`;

const styles = StyleSheet.create({
  card: { overflow: 'hidden' },
  sky: { ...StyleSheet.absoluteFill, width: '100%', height: '100%', transform: [{ scale: 1.1 }] },
  shade: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.25)' },
  column: { alignItems: 'center', paddingHorizontal: 16 },
  full: { minHeight: FULL_HEIGHT },
  top: { width: '100%', height: BOX, alignItems: 'center', justifyContent: 'center' },
  sun: {
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#f0a92e',
  },
  title: { minHeight: 22.275, marginTop: 16 },
  headline: { ...font(16.2, 'bold'), lineHeight: 22.275, textAlign: 'center', color: '#FFFFFF' },
  line: { minHeight: 19.5, marginTop: 4 },
  place: { ...font(13), lineHeight: 19.5, textAlign: 'center', color: white(0.7) },
  arabic: { writingDirection: 'rtl' },
  city: { ...font(13, 'semibold'), color: '#FFFFFF' },
  duration: { height: 22, marginTop: 2, justifyContent: 'center' },
  durationText: { ...font(12), textAlign: 'center', color: white(0.6) },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: '100%',
    paddingHorizontal: 16,
    borderRadius: 99,
  },
  quiet: { backgroundColor: 'rgba(0,0,0,0.25)' },
  button: { backgroundColor: 'rgba(75,46,131,0.7)' },
  pressed: { opacity: 0.76 },
  pillText: { ...font(14, 'semibold'), color: '#FFFFFF' },
  closed: { color: white(0.8) },
  gold: { ...font(14, 'bold'), color: '#ffd27a' },
  tally: { width: 20, height: 20 },
  send: { width: 18, height: 23 },
  faint: { opacity: 0.75 },
  black: { ...font(12), marginTop: 8, textAlign: 'center', color: white(0.8) },
  field: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: 4,
    maxWidth: 288,
    marginTop: 90,
    marginBottom: 70,
  },
  grazing: { width: 27, height: 27 },
});
