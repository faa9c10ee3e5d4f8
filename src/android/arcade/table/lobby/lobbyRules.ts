import { isDuel, isOnlineOnly } from '../../catalogue';
import { type ArcadeRoom, seatAt } from '../room';

/** How many people a match takes without any bot. */
export function fewestPeople({ game, teamMode }: ArcadeRoom): number {
  if (teamMode) return 4;
  return isOnlineOnly(game) ? 5 : 2;
}

export const readyToStart = (room: ArcadeRoom): boolean =>
  room.seats.filter(({ isBot }) => !isBot).length >= fewestPeople(room);

export const takesBots = (game: string): boolean => !isDuel(game) && game !== 'watertower';

export const managesBots = (room: ArcadeRoom): boolean =>
  takesBots(room.game) && seatAt(room, room.mySeat)?.isHost === true;
