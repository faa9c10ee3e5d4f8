import { type Seat, teamIndexOf } from '../seats';
import { type ArcadeRoom, seatName } from '../table/room';
import { useArcadeCopy } from '../ui';

/** A card table as its viewer sits at it. A spectator looks over the shoulder of seat 0. */
export function useSeating(table: ArcadeRoom<{ forfeitedSeats: Seat[] }>) {
  const { copy } = useArcadeCopy();
  const { mySeat, state, status } = table;
  const viewer = mySeat ?? 0;
  const seated = mySeat !== null && !state.forfeitedSeats.includes(mySeat);
  return {
    viewer,
    seated,
    playing: status === 'playing',
    myTeam: teamIndexOf(viewer),
    name: (seat: Seat) => (seated && seat === viewer ? copy('You', 'أنت') : seatName(table, seat)),
  };
}
