import type { Pair } from '@/design/sentence';
import type { Seat } from '../seats';
import type { MafiaView } from '../social/mafiaView';
import type { WaterTowerView } from '../social/waterTowerView';
import type { ArcadeRoom, TableChatChannel } from '../table/room';

export const TABLE_CHAT_CHANNELS: Record<TableChatChannel, Pair> = {
  town: ['Table', 'الكل'],
  evil: ['Mafia', 'الأشرار'],
  whisper: ['Whisper', 'همس'],
  storyteller: ['Storyteller', 'الراوي'],
};

export const QUICK_REACTIONS = ['🔥', '👀', 'GG', 'HAHA', 'NICE!'];

export function whisperPartner({ game, state, mySeat }: ArcadeRoom): Seat | null {
  if (game !== 'watertower') return null;
  const me = (state as WaterTowerView).players.find(({ seatIndex }) => seatIndex === mySeat);
  return me?.activeWhisperWith ?? null;
}

/** The tabs that the room shows to be the viewer's. Who may read and write is for the server to say. */
export function offeredChannels(room: ArcadeRoom): TableChatChannel[] {
  const { game, status, state } = room;
  const channels: TableChatChannel[] = ['town'];
  if (status !== 'playing') return channels;
  if (game === 'mafia' && (state as MafiaView).myRole === 'mafia') channels.push('evil');
  if (game === 'watertower') {
    if ((state as WaterTowerView).evilInfo) channels.push('evil');
    if (whisperPartner(room) !== null) channels.push('whisper');
    channels.push('storyteller');
  }
  return channels;
}
