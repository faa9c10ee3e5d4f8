import type { Pair } from '@/design/sentence';
import { privateChannels } from '../social/channels';
import type { ArcadeRoom, TableChatChannel } from '../table/room';

export const TABLE_CHAT_CHANNELS: Record<TableChatChannel, Pair> = {
  town: ['Table', 'الكل'],
  evil: ['Mafia', 'الأشرار'],
  whisper: ['Whisper', 'همس'],
  storyteller: ['Storyteller', 'الراوي'],
};

export const QUICK_REACTIONS = ['🔥', '👀', 'GG', 'HAHA', 'NICE!'];

/** The tabs that the room shows to be the viewer's. Who may read and write is for the server to say. */
export const offeredChannels = (room: ArcadeRoom): TableChatChannel[] => [
  'town',
  ...(room.status === 'playing' ? privateChannels(room) : []),
];

/** What a chat shows whose reader has chosen this tab. */
export const channelShown = (room: ArcadeRoom, tab: TableChatChannel): TableChatChannel =>
  offeredChannels(room).includes(tab) ? tab : 'town';
