/*
 * Loads a summary of what the reader has watched and shows it as a deck of gradient cards, one at
 * a time. The outer component does the loading, the deck keeps the reader's place and runs the
 * sharing, and the card lays out a single entry. Buttons and sideways swipes go through the same
 * turning function. The ref around the visible card is what the sharing receives, so the picture
 * is of the card that is on the screen.
 */
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useAction } from '@/core/action';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { useAppearance } from '@/design/appearance';
import { Capturable } from '@/design/capture';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useCopy } from '@/design/copy';
import { useMeasures } from '@/design/publication/store';
import { Loaded } from '@/design/states/Loaded';
import { Text } from '@/design/Text';
import { shareCard } from '@/media/share';
import { OWN_SIDE_SWIPES } from '@/platform/touch/touches';
import { Gradient } from '@/platform/views/gradient';
import { useSideSwipe } from '../useSideSwipe';
import { type WrappedCard, type WrappedSummary, wrappedDeck } from './wrappedDeck';

const SIDE = 20;
/** The width of a bold letter, as a share of its size, with a little to spare. */
const LETTER = 0.54;

const useMeasure = () => useMeasures('leaderboard', 'wrappedCard');

/** All that the reader has watched, as a deck of cards to share. */
export function Wrapped() {
  const remote = useRemote<WrappedSummary>('/api/mobile/wrapped');
  useRefreshWhenShown(remote.refresh);
  return (
    <Page title="Wrapped">
      <Loaded remote={remote}>{(summary) => <Deck summary={summary} />}</Loaded>
    </Page>
  );
}

function Deck({ summary }: { summary: WrappedSummary }) {
  const card = useRef<View>(null);
  const { busy, error, run } = useAction();
  // The place that was asked for, which may lie behind the end: a refreshed summary without genres
  // makes the deck one card shorter. That is why index is clamped anew on each render.
  const [wanted, setWanted] = useState(0);
  const cards = wrappedDeck(summary);
  const last = cards.length - 1;
  const index = Math.min(wanted, last);
  // It counts from the clamped index and not from wanted. If wanted is still 5 when the deck has
  // shrunk to five cards, index is 4 and a step back gives 3; counted from wanted it would give 4,
  // and the first press would seem to do nothing.
  const turn = (step: number) => setWanted(Math.max(0, Math.min(last, index + step)));
  const swipe = useSideSwipe(20, 35, turn);

  const share = () =>
    run(() => shareCard(card, 'zemb-wrapped.png'), {
      fallback: 'Could not share the card.',
    });

  // The buttons for turning are disabled while busy, because the sharing works on the card that is
  // shown. The count starts at 1 for the reader, while index starts at 0. Whether the card can be
  // shared at all is decided by the summary.
  return (
    <ScrollView contentContainerStyle={styles.column}>
      <Capturable {...swipe.panHandlers} ref={card} style={OWN_SIDE_SWIPES}>
        <Card {...cards[index]} />
      </Capturable>
      <View style={styles.paging}>
        <Action quiet label="Previous" disabled={index === 0 || busy} onPress={() => turn(-1)} />
        <Text size={13} tone="quiet">{`${index + 1} / ${cards.length}`}</Text>
        <Action quiet label="Next" disabled={index === last || busy} onPress={() => turn(1)} />
      </View>
      {summary.exportUnlocked && (
        <Action label={busy ? 'Preparing…' : 'Share card'} disabled={busy} onPress={share} />
      )}
      {!!error && <Notice message={error} />}
    </ScrollView>
  );
}

function Card({ title, value, caption, colors }: WrappedCard) {
  const measure = useMeasure();
  const padding = measure('padding');
  // A browser does not shrink a text to its line, so the size is reckoned beforehand.
  const room = (useWindowDimensions().width - 2 * (SIDE + padding)) / useAppearance().textScale;
  // The size is the largest at which the value fits on one line, but at most 42. Take a window of
  // 390, a padding of 24 and a text scale of 1: the room is 390 - 2 × 44 = 302. A value of 8
  // characters could have about 69 and gets 42, while one of 18 characters gets 302 / 9.72, about
  // 31. The lower bound of 1 keeps an empty value from dividing by zero.
  const size = Math.min(42, room / (LETTER * Math.max(1, value.length)));
  // A name or number may run the other way than the words around it.
  const side = { textAlign: useCopy().ar ? 'right' : 'left' } as const;
  // Title and caption are marked for translation, the value is not. The empty view between them
  // takes up the height that is left in the fixed frame, so the title stays at the top and the
  // other two sit at the bottom.
  return (
    <Gradient
      colors={colors}
      direction="diagonal"
      style={[
        styles.card,
        {
          height: measure('frameHeight'),
          borderRadius: measure('cornerRadius'),
          padding,
          gap: measure('spacing'),
        },
      ]}
    >
      <Text translate size={13} weight="bold" style={[styles.ink, side]}>
        {title}
      </Text>
      <View style={styles.space} />
      <Text size={size} weight="bold" numberOfLines={1} adjustsFontSizeToFit style={[styles.ink, side]}>
        {value}
      </Text>
      <Text translate size={17} style={[styles.caption, side]}>
        {caption}
      </Text>
    </Gradient>
  );
}

/**
 * With "box-only" the card itself receives the touches and the texts in it do not. The inks are
 * fixed dark colours and no theme tokens, because the gradient beneath them comes with the card
 * and does not follow the theme.
 */
const styles = StyleSheet.create({
  column: { padding: SIDE, gap: 16 },
  paging: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  card: { overflow: 'hidden', pointerEvents: 'box-only' },
  space: { flex: 1 },
  ink: { color: '#111' },
  caption: { color: '#222' },
});
