import { StyleSheet, View } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { Lively, useArcadeCopy, useMotion } from '../ui';
import { ClosingHand } from './ClosingHand';
import { CARD_RATIO, cardInWords, fanOf, type SuitCode } from './faces';
import { PlayingCard } from './PlayingCard';

export interface HandCard {
  id: string;
  suit: SuitCode;
  /** As it is printed. */
  rank: string;
}

export interface HandRowProps {
  /** Drawn in this order. */
  cards: readonly HandCard[];
  width: number;
  legal: ReadonlySet<string>;
  /** The table waits for this hand: what cannot be played turns grey. */
  waiting: boolean;
  onPlay(cardId: string): void;
  /** Without it, a card that cannot be played takes no tap. */
  onBlocked?(cardId: string): void;
  cardWidth?: number;
}

/** The viewer's hand as one fan, with the playable cards raised. */
export function HandRow({ cards, width, legal, waiting, onPlay, onBlocked, cardWidth = 50 }: HandRowProps) {
  const { slide } = useMotion();
  const { pick } = useArcadeCopy();
  const lefts = fanOf(cards.length, width, cardWidth);
  return (
    <View style={[styles.row, { width, height: CARD_RATIO * cardWidth + 16 }]}>
      <ClosingHand ids={cards.map(({ id }) => id)}>
        {cards.map(({ id, suit, rank }, index) => {
          const playable = legal.has(id);
          const answer = playable ? onPlay : onBlocked;
          return (
            <Lively
              key={id}
              layout={slide}
              style={[styles.place, { left: lefts[index], top: playable ? 0 : 14 }]}
            >
              <Tap
                role="button"
                label={`${rank} ${suit}`}
                hint={pick(cardInWords(rank, suit))}
                disabled={!answer}
                unavailable={!playable}
                onPress={() => answer?.(id)}
              >
                <PlayingCard
                  suit={suit}
                  rank={rank}
                  width={cardWidth}
                  marked={playable}
                  dimmed={waiting && !playable}
                />
              </Tap>
            </Lively>
          );
        })}
      </ClosingHand>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignSelf: 'center' },
  place: { position: 'absolute' },
});
