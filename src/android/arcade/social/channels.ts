// With whom a player may talk apart from the town.
import { isOnlineOnly } from '../catalogue';
import type { Seat } from '../seats';
import { type ArcadeRoom, isNight, type TableChatChannel } from '../table/room';
import type { MafiaView } from './mafiaView';
import type { WaterTowerView } from './waterTowerView';

export function whisperPartner({ game, state, mySeat }: ArcadeRoom): Seat | null {
  if (game !== 'watertower') return null;
  const me = (state as WaterTowerView).players.find(({ seatIndex }) => seatIndex === mySeat);
  return me?.activeWhisperWith ?? null;
}

/** Who hears the Storyteller's answers: all players' questions stand in one list. Only the Storyteller is told. */
export const boothGuest = ({ game, state }: ArcadeRoom): Seat | null =>
  game === 'watertower' ? ((state as WaterTowerView).stBoothSeat ?? null) : null;

/** From so many players on, the evil ones of a Water Tower know each other. */
export const EVIL_KNOWS_FROM = 7;

/** In a smaller one nobody would read what they write to each other. */
export const evilMayTalk = ({ game, state }: ArcadeRoom): boolean =>
  game === 'mafia' || (state as WaterTowerView).players.length >= EVIL_KNOWS_FROM;

/** Whether the evil side's talk is for the viewer. */
export const isEvilHere = (room: ArcadeRoom): boolean =>
  room.game === 'mafia'
    ? (room.state as MafiaView).myRole === 'mafia'
    : evilMayTalk(room) && (room.state as WaterTowerView).evilInfo !== null;

/** A phone that is marked alone tells whose it is: one of the Mafia's, or by night that of somebody with a role. */
export const unmarkedChannels = ({ game, state, mySeat }: ArcadeRoom): TableChatChannel[] => {
  if (mySeat === -1) return [];
  return isNight(game, state.phase) ? ['evil', 'storyteller'] : ['evil'];
};

/** Every player has the evil side's tab, or an open chat would tell a neighbour who belongs to it. */
export function privateChannels(room: ArcadeRoom): TableChatChannel[] {
  const { game, state } = room;
  if (!isOnlineOnly(game)) return [];
  const channels: TableChatChannel[] = (state as MafiaView | WaterTowerView).myRole ? ['evil'] : [];
  if (game === 'mafia') return channels;
  if (whisperPartner(room) !== null) channels.push('whisper');
  // Elsewhere the rules tell the story, and nobody would answer.
  if ((state as WaterTowerView).storytellerMode === 'human') channels.push('storyteller');
  return channels;
}
