import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import type { Seat } from '../seats';
import { type BoardProps, seatAt } from '../table/room';

interface SeatAreaProps extends Pick<BoardProps<unknown>, 'table' | 'onPlayer'> {
  seat: Seat;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** What a board shows of one seat. It is a button where another person sits. */
export function SeatArea({ table, seat, onPlayer, ...area }: SeatAreaProps) {
  const player = seatAt(table, seat);
  return onPlayer && player?.userId && seat !== table.mySeat ? (
    <Tap role="button" onPress={() => onPlayer(player)} {...area} />
  ) : (
    <View {...area} />
  );
}
