import { isDuel, isOnlineOnly } from '../../catalogue';
import { type ArcadeRoom, seatAt } from '../room';

/** Whether the people at the table are enough without any bot. */
export function readyToStart({ game, teamMode, seats }: ArcadeRoom): boolean {
  const humans = seats.filter(({ isBot }) => !isBot).length;
  if (isDuel(game)) return humans === 2;
  if (teamMode) return humans === 4;
  return humans >= (isOnlineOnly(game) ? 5 : 2);
}

export const takesBots = (game: string): boolean => !isDuel(game) && game !== 'watertower';

export const managesBots = (room: ArcadeRoom): boolean =>
  takesBots(room.game) && seatAt(room, room.mySeat)?.isHost === true;
