/*
 * Draws the seats of a table in a row, each with its avatar, name and colour. A seat can be
 * pressed only where the caller gives a handler and somebody else's account sits there.
 */
import { StyleSheet, View } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { seatColor } from '../../ui';
import type { ArcadeRoom, ArcadeSeat } from '../room';

const AVATAR = { size: 40, ringWidth: 3 };

/** Who sits at the table; the seat on turn wears its colour. */
export function Players({ table, onPlayer }: { table: ArcadeRoom; onPlayer?(seat: ArcadeSeat): void }) {
  return (
    <View style={styles.row}>
      {table.seats.map((seat) => {
        const { seatIndex, name, userId } = seat;
        // The turn counts only while the match is played, so no seat stays marked in the lobby or
        // after the end.
        const onTurn = table.status === 'playing' && seatIndex === table.turnSeat;
        // The dot shows this colour at all times, the ring round the avatar only on the seat's
        // turn.
        const color = seatColor(seatIndex);
        const entry = (
          <>
            <ZuiAvatar
              silent
              name={name}
              imageUri={mediaUrl(seat.avatarUrl)}
              ring={onTurn ? color : undefined}
              metrics={AVATAR}
            />
            <View style={styles.caption}>
              <View style={[styles.dot, { backgroundColor: color }]} />
              <Text
                numberOfLines={1}
                size={12}
                weight={onTurn ? 'bold' : 'regular'}
                tone={onTurn ? 'fg' : 'quiet'}
                style={styles.name}
              >
                {name}
              </Text>
            </View>
          </>
        );
        // A seat without a user id, one's own seat, or a row without a handler becomes a plain
        // view, so it is not announced as a button that does nothing.
        return onPlayer && userId && seatIndex !== table.mySeat ? (
          <Tap key={seatIndex} role="button" label={name} onPress={() => onPlayer(seat)} style={styles.seat}>
            {entry}
          </Tap>
        ) : (
          <View key={seatIndex} style={styles.seat}>
            {entry}
          </View>
        );
      })}
    </View>
  );
}

/**
 * Seats share the width equally up to 120 points each. The name may shrink, so a long one is cut
 * off and its dot stays in sight.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', gap: 14 },
  seat: { flex: 1, maxWidth: 120, alignItems: 'center', gap: 4 },
  caption: { flexDirection: 'row', alignItems: 'center', gap: 4, maxWidth: '100%' },
  dot: { width: 7, height: 7, borderRadius: 4 },
  name: { flexShrink: 1 },
});
