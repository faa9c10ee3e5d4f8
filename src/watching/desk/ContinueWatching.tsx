/*
 * Shows the followed shows as a row of cards in two segments, one for next episodes and one for
 * shows that are caught up. The desk and the segment come from the parent, and so does the saving
 * of a mark. The list itself keeps only an order of ids: a mark first freezes the order on screen,
 * then tells the parent, and the desk that comes back is sorted into that order. Each card then
 * announces its own new subtitle.
 */
import { useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useWhenLeft } from '@/core/time/whileShown';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { ZuiSegmented } from '@/design/controls/Segmented';
import { useMeasures } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { announce } from '@/platform/system/announce';
import { Rows, TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Poster } from '../Poster';
import { type TitleId, titleRoute } from '../title/titleDocument';
import { type ContinueCard, caughtUpCard, type UpNextEntry, upNextCard, type WatchDesk } from './watchDesk';

export type ContinueSegment = 'next' | 'caughtup';

interface Marking {
  /**
   * The episode being saved, or null. While it is set, every card's button is disabled, but only
   * the card of its show says so in its label.
   */
  saving: UpNextEntry | null;
  onMark(episode: UpNextEntry): void;
}

export interface ContinueWatchingProps extends Marking {
  desk: WatchDesk | null;
  loading: boolean;
  segment: ContinueSegment;
  onSegment(segment: ContinueSegment): void;
}

/** The shows that the reader follows, each with its next episode or as caught up. */
export function ContinueWatching({
  desk,
  loading,
  segment,
  onSegment,
  saving,
  onMark,
}: ContinueWatchingProps) {
  const measure = useMeasures('watch-desk', 'side');
  const isNext = segment === 'next';
  /** The latest show comes first, and one without a next episode goes, but not from under a finger that is marking. */
  const [held, hold] = useState<TitleId[]>([]);
  // Dropping the held ids brings back the desk's own order and lets finished shows leave the Next
  // segment.
  useWhenLeft(() => hold([]));
  // A held show keeps its index, and the others share the place after the last. With nothing held,
  // every place is 0, and the stable sort leaves the desk's order as it is.
  const place = ({ id }: ContinueCard) => (held.includes(id) ? held.indexOf(id) : held.length);
  const caughtUp = desk?.caughtUp?.map(caughtUpCard) ?? [];
  // Say A, B and C are held and B's last episode is marked. The desk now has A and C as next and B
  // as caught up; joined they are A, C, B, with places 0, 2, 1, and sorting gives A, B, C again.
  const upNext = [
    ...(desk?.upNext?.map(upNextCard) ?? []),
    ...caughtUp.filter(({ id }) => held.includes(id)),
  ].sort((one, other) => place(one) - place(other));
  const cards = isNext ? upNext : caughtUp;
  const mark = (episode: UpNextEntry) => {
    // Must record the order before the parent is told, since the marking changes the desk that the
    // order is read from.
    hold(cards.map(({ id }) => id));
    onMark(episode);
  };
  return (
    <View style={{ gap: measure('spacing') }}>
      <View style={styles.header}>
        <Text translate role="heading" size={15} weight="bold" tone="fg" style={styles.heading}>
          Continue watching
        </Text>
        <View style={styles.segments}>
          <ZuiSegmented
            capsule
            compact
            options={['Next', 'Up to date']}
            selected={isNext ? 0 : 1}
            onChange={(index) => onSegment(index ? 'caughtup' : 'next')}
          />
        </View>
      </View>
      <ScrollView
        key={segment}
        horizontal
        showsHorizontalScrollIndicator={false}
        style={styles.edgeToEdge}
        contentContainerStyle={[styles.cards, { gap: measure('spacing2') }]}
      >
        <Rows>
          {cards.map((card) => (
            <Card key={card.id} card={card} saving={saving} onMark={mark} />
          ))}
        </Rows>
      </ScrollView>
      {desk && cards.length === 0 && !loading && (
        <Notice message={isNext ? 'Nothing in progress.' : 'No completed shows yet.'} />
      )}
    </View>
  );
}

/**
 * The link opens the show, and the button, present only with an episode, marks that episode. The
 * button lies outside the link, so each has its own press.
 */
function Card({
  card: { id, title, poster, subtitle, episode },
  saving,
  onMark,
}: Marking & { card: ContinueCard }) {
  const router = useRouter();
  const measure = useMeasures('watch-desk', 'deskContinueCard');
  // The measured frame comes last in the poster's style and overrides its default size; the 220
  // there only chooses which picture is fetched.
  const width = measure('frameWidth');
  const height = measure('frameHeight');
  // The button keeps its name, and then marks the next episode.
  const isMarked = useRef(false);
  // Runs on mount as well, where the flag is still false and nothing is said. A subtitle that
  // changes without a press on this card stays silent too.
  useEffect(() => {
    if (isMarked.current) announce(subtitle);
    isMarked.current = false;
  }, [subtitle]);
  return (
    <View role="group" aria-label={title} style={[styles.card, { width }]}>
      <Tap role="link" onPress={() => router.push(titleRoute('show', id))}>
        <Poster path={poster} width={220} style={[styles.poster, { width, height }]}>
          <View style={styles.foot}>
            <Text size={17} weight="bold" numberOfLines={1} style={styles.white}>
              {title}
            </Text>
            <Text size={12} numberOfLines={1} style={[styles.white, styles.leftToRight]}>
              {subtitle}
            </Text>
          </View>
        </Poster>
      </Tap>
      {episode && (
        <TapSubject quick value={`${id} ${episode.episodeId}`}>
          <Action
            quiet
            label={markLabel(saving?.showId === id)}
            disabled={saving !== null}
            onPress={() => {
              isMarked.current = true;
              onMark(episode);
            }}
          />
        </TapSubject>
      )}
    </View>
  );
}

const markLabel = (isSaving: boolean) => (isSaving ? 'Saving…' : 'Mark watched');

/**
 * The row's margin of -20 and its content's padding of 20 cancel out: the first card lines up with
 * the heading, yet cards scroll on to the edges.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  heading: { flexShrink: 1 },
  segments: { width: 170 },
  edgeToEdge: { flexGrow: 0, marginHorizontal: -20 },
  cards: { paddingHorizontal: 20 },
  card: { gap: 8 },
  poster: { borderRadius: 16, justifyContent: 'flex-end' },
  foot: { paddingHorizontal: 12, paddingVertical: 8, backgroundColor: 'rgba(0,0,0,0.65)' },
  white: { color: '#FFFFFF', textAlign: 'left' },
  leftToRight: { writingDirection: 'ltr' },
});
