/*
 * Lays out the viewer's own cards and reports a tap on a playable one. Cards are built once, with
 * a position that depends on whether they fit a fan, and are then handed to one of two containers.
 * The order of the cards is the caller's, and so is the choice of what can be played.
 */
import { StyleSheet, View } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { ClosingHand } from '../../cards/ClosingHand';
import { HandStrip } from '../../cards/HandStrip';
import { Lively, useArcadeCopy, useMotion } from '../../ui';
import { cardNamed, type ZembOneCard } from '../cards';
import { fanPlace } from './looks';
import { OneCard } from './OneCard';

const LARGEST_FAN = 8;
/**
 * Playable cards stand this much higher. In the fan the highest resting top is 22, so a raised
 * card still begins at 5, inside the hand.
 */
const RAISE = 17;

interface HandProps {
  cards: ZembOneCard[];
  width: number;
  playableIds: string[];
  /** The table waits for this hand: what cannot be played is dimmed. */
  waiting: boolean;
  onPick(card: ZembOneCard): void;
}

/** The viewer's cards: a fan, or a strip once they are too many for one. */
export function Hand({ cards, width, playableIds, waiting, onPick }: HandProps) {
  const { deal, slide } = useMotion();
  const { ar, plain } = useArcadeCopy();
  const fanned = cards.length <= LARGEST_FAN;
  const held = cards.map((card, index) => {
    const playable = playableIds.includes(card.id);
    const raised = playable ? RAISE : 0;
    // With 5 cards and a width of 360 the spread is 184, so the cards start at 58, 104, 150, 196
    // and 242 and turn from -13 to 13 degrees.
    const { left, top, turn } = fanPlace(index, cards.length, width);
    const place = fanned
      ? { position: 'absolute' as const, left, top: top - raised }
      : { marginLeft: index ? -16 : 0, marginTop: 26 - raised };
    // Keyed by card id, so sorting moves the cards already mounted instead of dealing them again.
    return (
      <Lively key={card.id} entering={deal} layout={slide} style={[styles.place, place]}>
        <Tap
          role="button"
          label={ar ? plain(...cardNamed(card)) : `${card.color} ${card.value}`}
          disabled={!playable}
          onPress={() => onPick(card)}
          style={[styles.card, fanned && { transform: [{ rotate: `${turn}deg` }] }]}
        >
          <OneCard card={card} playable={playable} dimmed={waiting && !playable} />
        </Tap>
      </Lively>
    );
  });
  const ids = cards.map(({ id }) => id);
  if (fanned)
    return (
      <View style={styles.hand}>
        <ClosingHand ids={ids}>{held}</ClosingHand>
      </View>
    );
  return (
    <HandStrip ids={ids} playable={playableIds} style={styles.hand}>
      {held}
    </HandStrip>
  );
}

const styles = StyleSheet.create({
  hand: { height: 128, alignItems: 'flex-start' },
  // Only the turned card takes taps, not the upright box around it.
  place: { pointerEvents: 'box-none' },
  card: { borderRadius: 11, boxShadow: '-1px 2px 5px rgba(0,0,0,0.25)' },
});
