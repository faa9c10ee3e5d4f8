/*
 * Draws the players of a match: avatar, name, number of tiles left and, for the seat on turn, the
 * seconds that remain. What it shows is worked out from `table` at each drawing, so it keeps no
 * state of its own. A press on another player's seat goes out through `onPlayer`.
 */
import { StyleSheet } from 'react-native';
import { mediaUrl } from '@/core/mediaUrls';
import { serverNow } from '@/core/time/serverNow';
import { useNow } from '@/core/time/whileShown';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import type { ArcadeSeat, FullScreenBoardProps } from '../../table/room';
import { useArcadeCopy } from '../../ui';
import type { TileRunView } from '../view';

/**
 * Picked by seat index, not by place in the row, so putting the viewer last changes nobody's
 * colour. A seat with index 4 would wrap round to the first one.
 */
const COLORS = ['#0589B8', '#CC8508', '#7A3DCC', '#0F9457'];

/** With so few tiles a player is about to win. */
const FEW = 3;

type SeatsProps = Pick<FullScreenBoardProps<TileRunView>, 'table' | 'offline' | 'onPlayer'>;

/** The players with the sizes of their racks, the viewer last. */
export function Seats({ table, offline, onPlayer }: SeatsProps) {
  const { copy } = useArcadeCopy();
  const { state, turnDeadlineAt } = table;
  // Without a seat `mySeat` is null, so no seat counts as own and the order of `table.seats`
  // stays.
  const isOwn = ({ seatIndex }: ArcadeSeat) => seatIndex === table.mySeat;
  // The tick only asks for a drawing: a turn that has just begun must not be counted from the tick before it.
  useNow(turnDeadlineAt ? 500 : null);
  // Rounded up: 4200 ms left reads 5s, and 0s appears once the deadline has come. After it the
  // count is held at 0 instead of going negative.
  const clock = turnDeadlineAt ? ` · ${Math.max(0, Math.ceil((turnDeadlineAt - serverNow()) / 1000))}s` : '';

  return [...table.seats.filter((seat) => !isOwn(seat)), ...table.seats.filter(isOwn)].map((seat) => {
    const { seatIndex } = seat;
    const onTurn = seatIndex === state.turnSeat;
    const tiles = state.rackCounts[seatIndex] ?? 0;
    // Undefined for the viewer, for a seat without a user id and when nobody listens. That one
    // value also removes the button role and disables the press.
    const open = onPlayer && seat.userId && !isOwn(seat) ? () => onPlayer(seat) : undefined;
    return (
      <Tap
        key={seatIndex}
        role={open && 'button'}
        disabled={!open}
        onPress={open}
        style={[styles.seat, state.forfeitedSeats.includes(seatIndex) && styles.gone]}
      >
        <ZuiAvatar
          silent
          name={seat.name}
          imageUri={mediaUrl(seat.avatarUrl)}
          ring={COLORS[seatIndex % COLORS.length]}
          metrics={{ size: 30, ringWidth: onTurn ? 3 : 1 }}
        />
        <Text numberOfLines={1} size={11} weight="bold" tone={onTurn ? 'fg' : 'quiet'} style={styles.name}>
          {isOwn(seat) && !offline ? copy('You', 'أنت') : seat.name}
        </Text>
        <Text numberOfLines={1} size={11} weight="semibold" tone={tiles <= FEW ? 'accent' : 'quiet'}>
          {`▮ ${tiles}${onTurn ? clock : ''}`}
        </Text>
      </Tap>
    );
  });
}

const styles = StyleSheet.create({
  seat: { width: 70, alignItems: 'center' },
  gone: { opacity: 0.5 },

  name: { maxWidth: 62, marginTop: 3 },
});
