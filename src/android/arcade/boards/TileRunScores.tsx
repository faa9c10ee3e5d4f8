/*
 * Lists the players of a table with their scores, and shows zeros as long as the state has no
 * scores.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import type { ArcadeSeat, BoardProps } from '../table/room';
import type { TileRunView } from '../tileRun/view';
import { Caption, Card } from '../ui';

/** The final scores of a Tile Run table, the highest first. */
export function TileRunScores({ table }: BoardProps<TileRunView>) {
  // Scores are looked up by seat index, not by position in the list, so sorting cannot mix them
  // up.
  const scoreOf = ({ seatIndex }: ArcadeSeat) => table.state.scores?.[seatIndex] ?? 0;
  // Sorts a copy, since sort would reorder the table's own seats; equal scores keep their seat
  // order.
  const ranked = [...table.seats].sort((one, other) => scoreOf(other) - scoreOf(one));
  return (
    <Card>
      {ranked.map((seat) => (
        <View key={seat.seatIndex} style={styles.row}>
          <Caption text={seat.name} />
          <Text size={16} weight="bold" tone="fg">
            {String(scoreOf(seat))}
          </Text>
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
});
