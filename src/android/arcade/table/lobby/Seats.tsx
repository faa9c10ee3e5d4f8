/*
 * Draws one row for each place at the table and offers the seat actions that the viewer may take
 * there. A tap hands the action and the place to the source, and nothing is altered locally: the
 * row changes when a new table comes in. The viewer's own seat decides both rights, moving and
 * managing bots.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { teamIndexOf } from '../../seats';
import { Card, seatColor, useArcadeCopy } from '../../ui';
import { type ArcadeRoom, type SeatAction, seatAt, type TableSource } from '../room';
import { managesBots } from './lobbyRules';

/** Every place at the table, and what the viewer may do with it. */
export function Seats({ source, table }: { source: TableSource; table: ArcadeRoom }) {
  const { copy, line } = useArcadeCopy();
  const theme = useZuiTheme();
  // Open places are known only from activeSeats. With [0, 2] and only seat 0 taken, two rows
  // appear, the second open; without that list, only the taken seats are drawn.
  const places = table.activeSeats?.length ? table.activeSeats : table.seats.map((seat) => seat.seatIndex);
  const teams = [copy('Team A', 'الفريق أ'), copy('Team B', 'الفريق ب')];
  // The Storyteller is seated without a place of his own, and cannot take one.
  const mayMove = seatAt(table, table.mySeat) !== undefined;
  const manager = managesBots(table);

  return (
    <Card style={styles.card}>
      {places.map((place) => {
        // Undefined for an open place, which is what the name, the tone and the pills below go by.
        const seat = seatAt(table, place);
        const name = seat?.name ?? copy('Open seat', 'مقعد فاضي');
        // Built inside the loop so that it keeps its row's place. The busy flag belongs to the
        // whole table, so one running action disables the pills of all rows.
        const pill = (action: SeatAction, label: string) => (
          <Tap
            role="button"
            disabled={source.busy}
            onPress={() => source.seat(action, place)}
            margin={4}
            style={[
              styles.pill,
              { backgroundColor: theme.alpha('accent', 0.1) },
              source.busy && styles.dimmed,
            ]}
            pressedStyle={styles.dimmed}
          >
            <Text size={12} weight="bold" tone="accent">
              {label}
            </Text>
          </Tap>
        );
        // Keyed by place and not by player, so a row keeps its identity when its occupant changes.
        // A host who may manage bots sees two pills on an open place.
        return (
          <View key={place} style={styles.row}>
            <View style={[styles.dot, { backgroundColor: seatColor(place) }]} />
            <Text numberOfLines={2} size={14} weight="bold" tone={seat ? 'fg' : 'quiet'} style={styles.name}>
              {table.teamMode ? line('{name} · {team}', { name, team: teams[teamIndexOf(place)] }) : name}
            </Text>
            {!seat && mayMove && pill('move', copy('Sit here', 'اجلس هنا'))}
            {!seat && manager && pill('add_bot', copy('Add bot', 'أضف روبوت'))}
            {seat?.isBot && manager && pill('remove_bot', copy('Remove', 'شيله'))}
          </View>
        );
      })}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: 6, paddingVertical: 10 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 32 },
  dot: { width: 10, height: 10, borderRadius: 5 },
  name: { flex: 1, textAlign: 'left' },
  pill: { minHeight: 30, justifyContent: 'center', borderRadius: 15, paddingHorizontal: 11 },
  dimmed: { opacity: 0.5 },
});
