/*
 * Answers two questions from the room alone: can people start it, and may the viewer manage its
 * bots.
 */
import { fewestPlayers, takesBots } from '../../catalogue';
import { type ArcadeRoom, seatAt } from '../room';

/**
 * Two people and two bots do not meet a minimum of three.
 */
export const readyToStart = (room: ArcadeRoom): boolean =>
  room.seats.filter(({ isBot }) => !isBot).length >= fewestPlayers(room);

export const managesBots = (room: ArcadeRoom): boolean =>
  takesBots(room.game) && seatAt(room, room.mySeat)?.isHost === true;
