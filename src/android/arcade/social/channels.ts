// With whom a player may talk apart from the town.
import type { Seat } from '../seats';
import type { ArcadeRoom, TableChatChannel } from '../table/room';
import type { MafiaView } from './mafiaView';
import type { WaterTowerView } from './waterTowerView';

export function whisperPartner({ game, state, mySeat }: ArcadeRoom): Seat | null {
  if (game !== 'watertower') return null;
  const me = (state as WaterTowerView).players.find(({ seatIndex }) => seatIndex === mySeat);
  return me?.activeWhisperWith ?? null;
}

export function privateChannels(room: ArcadeRoom): TableChatChannel[] {
  const { game, state } = room;
  if (game === 'mafia') return (state as MafiaView).myRole === 'mafia' ? ['evil'] : [];
  if (game !== 'watertower') return [];
  const channels: TableChatChannel[] = (state as WaterTowerView).evilInfo ? ['evil'] : [];
  if (whisperPartner(room) !== null) channels.push('whisper');
  return [...channels, 'storyteller'];
}
