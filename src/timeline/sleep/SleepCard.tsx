/*
 * Lays out the post for somebody who sleeps, naps or has woken. The row decides the picture at the
 * top, the headline, the place and duration lines and the pill. While a sleeper's flock fits the
 * moon's ring, MoonRing draws it; beyond that the card grows to its full height, its parts are
 * measured through useSceneLayout, and SheepScene takes over once a layout exists. What exceeds
 * the animated limit stands in RestOfFlock below. The texts come from small line components that
 * choose between English and Arabic.
 */
import { Image, StyleSheet, View } from 'react-native';
import { FLOCK_ART } from '@/design/art/flocks';
import { MoonRing } from '@/design/art/MoonRing';
import { BOX, SLOTS } from '@/design/art/moon';
import { useCopy } from '@/design/copy';
import { font } from '@/design/fonts';
import { Glyph } from '@/design/icons/Glyph';
import { ON_PICTURE } from '@/design/onPicture';
import { useDesignRevision } from '@/design/publication/store';
import { setApart } from '@/design/sentence';
import { Text } from '@/design/Text';
import { directionProps } from '@/platform/text/textDirection';
import { Tap } from '@/platform/touch/tap';
import { AuthorNode } from '../atoms/AuthorNode';
import { ReactionPill } from '../atoms/ReactionPill';
import type { FeedRow, RowActions } from '../feedRow';
import { AVATAR_INSET, G } from '../geometry';
import { cityTime } from './cityZones';
import { FlockPill, RestOfFlock } from './FlockPill';
import { BUTTON_GAP, FULL_HEIGHT, MAX_ANIMATED_SHEEP } from './flockScene';
import { NapMark } from './NapMark';
import { SheepScene } from './SheepScene';
import { useSceneLayout } from './sceneLayout';
import { headlineOf, isResting, sleepDuration, tallyOf } from './sleepWords';

/**
 * The dark sky is for nights at rest; a nap keeps the other one even while it lasts.
 */
const skies = {
  asleep: require('../../../assets/sleep/asleep.jpg'),
  awake: require('../../../assets/sleep/awake.jpg'),
};

export interface SleepCardProps {
  row: FeedRow;
  actions: RowActions;
}

/** Somebody has gone to sleep or woken up: the moon with the flock that friends have sent. */
export function SleepCard({ row, actions }: SleepCardProps) {
  useDesignRevision();
  const { ar } = useCopy();
  const resting = isResting(row);
  const tally = tallyOf(row);
  const art = row.chickens ? FLOCK_ART.chickens : FLOCK_ART.sheep;
  // The ring holds SLOTS figures, and one more opens the scene. With 13 slots, a tally of 13 stays
  // on the ring and 14 is big. Once the person wakes the card is small again, whatever the tally.
  const big = resting && tally > SLOTS;
  // The scene needs to know where the moon, the texts and the button lie, so each of those views
  // has a ref in parts. The column, title, line and button also report their layout, as a longer
  // text in one of them can move the others. The views are marked as not collapsable because
  // Android may otherwise drop a plain wrapper, leaving nothing to measure.
  const { layout, parts, measure } = useSceneLayout(big);
  // Never lower than 38; an inset of 12 gives 18 + 24 = 42.
  const pillHeight = Math.max(38, 18 + 2 * G.bubbleInset);
  // Order matters here, as later children lie on top. The scene comes after the column, so the
  // flock plays in front of the texts, and the avatar and the reaction pill come after the scene,
  // so the flock never hides them. When the flock is big, MoonRing gets a count of 0, since the
  // scene draws the ring's figures itself and they would otherwise appear twice.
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
        {row.location ? (
          <View ref={parts.line} collapsable={false} onLayout={measure} style={styles.line}>
            <PlaceLine row={row} location={row.location} arabic={ar} />
          </View>
        ) : null}
        <DurationLine row={row} arabic={ar} />
        <View
          ref={parts.button}
          collapsable={false}
          onLayout={measure}
          style={[{ height: pillHeight }, big ? styles.stage : styles.button]}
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

/**
 * Shared by both lines below. The flag says that the reader uses Arabic, not that the line will be
 * Arabic: nights stay English.
 */
interface LineProps {
  row: FeedRow;
  arabic: boolean;
}

/** Naps are told in both languages, nights in English. */
const PLACE_STARTS = {
  night: { resting: 'Sleeping in ', awake: 'Awake in ' },
  nap: { resting: 'Napping in ', awake: 'Up in ' },
  arabicNap: { resting: 'غفوة في ', awake: 'صحى في ' },
};

function PlaceLine({ row, location, arabic }: LineProps & { location: string }) {
  const resting = isResting(row);
  // This one value must steer the opening words, the direction, the style and the setting apart of
  // place and time, or the line would mix two reading orders.
  const inArabic = row.isNap && arabic;
  const starts = PLACE_STARTS[inArabic ? 'arabicNap' : row.isNap ? 'nap' : 'night'];
  // May come out empty, in which case the line ends after the place.
  const time = cityTime(location, row.createdAt);
  // Used by the English form alone. A nap at rest in Cairo reads "Napping in Cairo. Lay down at",
  // then the time and "there".
  const deed = !resting ? 'Woke up' : row.isNap ? 'Lay down' : 'Went down';
  return (
    <Text {...directionProps(inArabic)} style={[styles.place, inArabic && styles.arabic]}>
      {resting ? starts.resting : starts.awake}
      <Text style={styles.city}>{setApart(location, inArabic)}</Text>
      {time && (inArabic ? ` · الوقت هناك ${setApart(time, true)}` : `. ${deed} at ${time} there`)}
    </Text>
  );
}

function DurationLine({ row, arabic }: LineProps) {
  // While somebody rests there is no length to tell, so the body is not read. The outer box is
  // drawn regardless and keeps its 22 points, so the button below stays where it is with or
  // without a duration.
  const duration = isResting(row) ? null : sleepDuration(row.body);
  return (
    <View style={styles.duration}>
      {duration && (
        <Text numberOfLines={1} style={styles.durationText}>
          {row.isNap && arabic
            ? `(مدة الغفوة ${setApart(duration, true)})`
            : `(${row.isNap ? 'napped' : 'slept'} for ${duration})`}
        </Text>
      )}
    </View>
  );
}

/**
 * The sky is enlarged by a tenth and clipped by the card, which pushes the blurred picture's soft
 * borders out of sight. The top has a fixed height of BOX, so the title starts at the same place
 * under the moon, the dog and the sun.
 */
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
  place: { ...ON_PICTURE, ...font(13), lineHeight: 19.5, textAlign: 'center' },
  arabic: { writingDirection: 'rtl' },
  city: { ...font(13, 'semibold'), color: '#FFFFFF' },
  button: { marginTop: 16 },
  // The stage is as wide as its longest text, so that the flock plays on when the text changes.
  stage: { marginTop: BUTTON_GAP, minWidth: 212 },
  duration: { height: 22, marginTop: 2, justifyContent: 'center' },
  durationText: { ...ON_PICTURE, ...font(12), textAlign: 'center' },
  black: { ...ON_PICTURE, ...font(12), marginTop: 8, textAlign: 'center' },
});
