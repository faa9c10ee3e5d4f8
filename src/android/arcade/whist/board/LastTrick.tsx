/*
 * Shows the finished trick in a dialog: the plays stand in the order the trick holds them, each
 * over its player's name, with the winning card marked and the winner named in the title.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { rankLabel } from '../../cards/faces';
import { OpenCard } from '../../cards/PlayingCard';
import type { NameOf } from '../../seats';
import { Dialog, useArcadeCopy } from '../../ui';
import type { WhistView } from '../view';

interface LastTrickProps {
  /**
   * Null is ruled out by the type, so the caller has to check that a last trick exists before
   * rendering this.
   */
  trick: NonNullable<WhistView['lastTrick']>;
  name: NameOf;
  close(): void;
}

export function LastTrick({ trick: { plays, winnerSeat }, name, close }: LastTrickProps) {
  const { copy } = useArcadeCopy();
  const winner = name(winnerSeat);
  return (
    <Dialog title={copy('Last trick · {winner}', 'آخر أكلة · {winner}', { winner })} close={close}>
      <View style={styles.row}>
        {plays.map(({ seat, card }) => (
          <View key={card.id} style={styles.play}>
            <OpenCard suit={card.suit} rank={rankLabel(card.rank)} width={42} marked={seat === winnerSeat} />
            <Text numberOfLines={1} size={11} tone="quiet" style={styles.name}>
              {name(seat)}
            </Text>
          </View>
        ))}
      </View>
    </Dialog>
  );
}

/**
 * Each play is 56 wide around a card of 42, and a longer name is cut to one line instead of
 * widening the column.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', gap: 8 },
  play: { width: 56, alignItems: 'center', gap: 4 },
  name: { maxWidth: '100%' },
});
