import { inEnglishLine } from '@/design/scripts';
import { type NameOf, type Seat, teamIndexOf } from '../seats';
import { type ArcadeRoom, seatAt } from '../table/room';
import { useArcadeCopy } from '../ui';

/** The name of who sits in a seat, ready to stand in a line of the reader's language. */
export function useSeatName(table: ArcadeRoom<unknown>): NameOf {
  const { ar } = useArcadeCopy();
  return (seat) => {
    const name = seatAt(table, seat)?.name ?? '';
    return ar ? name : inEnglishLine(name);
  };
}

/** A card table as its viewer sits at it. A spectator looks over the shoulder of seat 0. */
export function useSeating(table: ArcadeRoom<{ forfeitedSeats: Seat[] }>) {
  const { copy } = useArcadeCopy();
  const nameOf = useSeatName(table);
  const { mySeat, state, status } = table;
  const viewer = mySeat ?? 0;
  const seated = mySeat !== null && !state.forfeitedSeats.includes(mySeat);
  return {
    viewer,
    seated,
    playing: status === 'playing',
    myTeam: teamIndexOf(viewer),
    name: (seat: Seat) => (seated && seat === viewer ? copy('You', 'أنت') : nameOf(seat)),
  };
}
