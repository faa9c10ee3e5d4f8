/*
 * Shows the cards of the current trick around the centre of the felt. The caller's sideOf maps a
 * seat to a side of the screen, and that side decides both where a card rests and from where it
 * flies in. Once there is a winner, its card is marked and the others may fade. The plays are also
 * given as sentences to be heard.
 */
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Keyframes } from '@/platform/motion/animated';
import type { NameOf, Seat } from '../seats';
import { Heard, useArcadeCopy, useMotion } from '../ui';
import { CARD_RATIO, cardInWords } from './faces';
import type { HandCard } from './HandRow';
import { OpenCard } from './PlayingCard';

export type Side = 'bottom' | 'right' | 'top' | 'left';

/**
 * Unit steps from the centre, with y growing downwards as on the screen.
 */
const TOWARDS: Record<Side, [x: number, y: number]> = {
  bottom: [0, 1],
  right: [1, 0],
  top: [0, -1],
  left: [-1, 0],
};

/**
 * The start is an offset from the card's resting place, where x and y return to 0. A sideways
 * throw tilts with its distance, 70 / 4 = 17.5 degrees, and a straight one by a fixed 8.
 */
const throwFrom = (x: number, y: number) => [
  { at: 0, x, y, rotate: x ? x / 4 : 8 },
  { at: 1, x: 0, y: 0, rotate: 0 },
];

const THROWS = {
  bottom: throwFrom(0, 120),
  right: throwFrom(70, 0),
  top: throwFrom(0, -40),
  left: throwFrom(-70, 0),
};
const LANDING = [0.2, 0.8, 0.3, 1] as const;

interface TrickProps {
  plays: { seat: Seat; card: HandCard }[];
  name: NameOf;
  sideOf(seat: Seat): Side;
  /** How far a card's centre lies from the middle of the felt. */
  reach: [x: number, y: number];
  cardWidth: number;
  /**
   * Null while no winner is to be shown; then no card is marked or faded.
   */
  winner: Seat | null;
  /** Of the cards that lost. */
  beatenOpacity?: number;
  /** The seat whose card is awaited: its place is outlined. */
  awaited: Seat | null;
  outline: string;
}

/** The cards in the middle of a felt, each thrown in from its player's side. */
export function Trick({
  plays,
  name,
  sideOf,
  reach,
  cardWidth,
  winner,
  beatenOpacity = 1,
  awaited,
  outline,
}: TrickProps) {
  const { deal } = useMotion();
  const { pick } = useArcadeCopy();
  const height = CARD_RATIO * cardWidth;
  // Keyed by card id, so a card already on the felt keeps its entry as others join it.
  const things = Object.fromEntries(
    plays.map(({ seat, card: { id, rank, suit } }) => [
      id,
      `${name(seat)}: ${pick(cardInWords(rank, suit))}`,
    ]),
  );

  function placeOf(seat: Seat): ViewStyle {
    const [x, y] = TOWARDS[sideOf(seat)];
    // Moves from the card's centre to its corner: with a reach of 60 and a width of 50, the
    // right-hand card starts at 60 - 25 = 35.
    const [left, top] = [x * reach[0] - cardWidth / 2, y * reach[1] - height / 2];
    // Where cards touch, the lower lies on top and leaves every corner readable.
    return {
      position: 'absolute',
      left,
      top,
      width: cardWidth,
      height,
      borderRadius: 0.14 * cardWidth,
      zIndex: y + 2,
    };
  }

  // The outline is left out once four cards lie there, even if a seat is still named. Keys by card
  // id keep a lying card mounted, so its throw does not start over with the next play.
  return (
    <>
      <Heard things={things} />
      <View testID="trick" style={styles.middle}>
        {awaited !== null && plays.length < 4 && (
          <View style={[placeOf(awaited), styles.awaited, { borderColor: outline }]} />
        )}
        {plays.map(({ seat, card }) => (
          <Keyframes
            key={card.id}
            running={!!deal}
            frames={THROWS[sideOf(seat)]}
            duration={260}
            ease={LANDING}
            style={placeOf(seat)}
          >
            <OpenCard
              label={`${name(seat)}: ${card.rank} ${card.suit}`}
              suit={card.suit}
              rank={card.rank}
              width={cardWidth}
              marked={seat === winner}
              style={winner !== null && seat !== winner && { opacity: beatenOpacity }}
            />
          </Keyframes>
        ))}
      </View>
    </>
  );
}

/**
 * The middle holds only absolutely placed children, so it shrinks to a point at the centre, from
 * which the places are measured. The outline's zIndex of 0 overrides that of its place and keeps
 * it beneath the cards.
 */
const styles = StyleSheet.create({
  middle: { position: 'absolute', left: '50%', top: '50%', pointerEvents: 'none' },
  awaited: { borderWidth: 1.5, borderStyle: 'dashed', zIndex: 0 },
});
