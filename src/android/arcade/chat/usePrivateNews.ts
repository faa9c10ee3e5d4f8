import { createContext, useContext } from 'react';
import type { TableChatChannel } from '../table/room';
import { useArcadeCopy } from '../ui';
import { TABLE_CHAT_CHANNELS } from './channels';

/** The tab in which something waits that the chat's button may not tell of. */
export const PrivateNews = createContext<TableChatChannel | undefined>(undefined);

/** For the open role card, and for what shows only while that is open. */
export function usePrivateNews(): string | undefined {
  const { copy, pick } = useArcadeCopy();
  const tab = useContext(PrivateNews);
  return (
    tab && copy('New in the chat: {tab}', 'جديد في السوالف: {tab}', { tab: pick(TABLE_CHAT_CHANNELS[tab]) })
  );
}
