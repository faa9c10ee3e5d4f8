import { useEffect, useRef, useState } from 'react';
import { accountGeneration, request } from '@/core/api';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useLatest } from '@/core/latest';
import { useNews } from '@/core/news/useNews';
import { createRecent } from '@/core/recent';
import { useAfter } from '@/core/time/debounce';
import { useCalls } from '@/core/wanted';
import { type ArcadeRoom, roomPath, type TableChatMessage } from '../table/room';
import { offeredChannels } from './channels';

const SHOWN_FOR = 6000;

/** By table, the last messages of others that the reader has had before them in the chat. */
const met = createRecent<string[]>(20);

/** What others say at a table while its chat is closed. Without a table it rests. */
export function useTalk(table: ArcadeRoom | null, chatOpen: boolean) {
  const calls = useCalls();
  const [isNew, setNew] = useState(false);
  const [latest, setLatest] = useState<TableChatMessage | null>(null);
  /** Since the first look: what was said earlier is marked, but not told any more. */
  const told = useRef<string[]>(undefined);
  useAfter(latest, latest && SHOWN_FOR, () => setLatest(null));

  async function lastOf(path: string, mySeat: ArcadeRoom['mySeat']) {
    const { messages } = await request<{ messages: TableChatMessage[] }>(path);
    return messages.findLast(({ senderSeat }) => senderSeat === null || senderSeat !== mySeat);
  }

  const look = useLatest(async (reads: boolean) => {
    if (!table) return;
    const wanted = calls.begin();
    const key = `${accountGeneration()}:${table.id}`;
    const paths = offeredChannels(table).map(
      (channel) => `${roomPath(table.id)}/messages?channel=${channel}`,
    );
    const found = await Promise.all(paths.map((path) => lastOf(path, table.mySeat)));
    const last = found.filter((message) => message !== undefined);
    const ids = last.map(({ id }) => id);
    // Also when a word has started the next look meanwhile, or that would take it for an earlier one.
    told.current ??= ids;
    if (!wanted()) return;
    if (reads) met.set(key, ids);
    const known = met.get(key) ?? [];
    setNew(ids.some((id) => !known.includes(id)));
    // Secrets are only marked: others may be looking at the phone.
    const heard = [...told.current, ...known];
    const fresh = last.find(({ id, channel }) => channel === 'town' && !heard.includes(id));
    setLatest((held) => fresh ?? (reads ? null : held));
    told.current = ids;
  });
  const hear = useLatest(() => void look(chatOpen).catch(() => {}));
  useNews('talk', hear);
  useRefreshWhenShown(hear);

  const id = table?.id;
  const wasOpen = useRef(false);
  useEffect(() => {
    if (!id) return;
    // What came while the chat was open was read there.
    look(chatOpen || wasOpen.current).catch(() => {});
    wasOpen.current = chatOpen;
  }, [id, chatOpen, look]);

  return { isNew, latest };
}
