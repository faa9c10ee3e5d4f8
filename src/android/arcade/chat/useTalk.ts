import { useEffect, useRef, useState } from 'react';
import { request } from '@/core/api';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { storedPer } from '@/core/data/storedValue';
import { useLatest } from '@/core/latest';
import { useNews } from '@/core/news/useNews';
import { useSession } from '@/core/session';
import { useAfter } from '@/core/time/debounce';
import { useCalls } from '@/core/wanted';
import { boothGuest, unmarkedChannels, whisperPartner } from '../social/channels';
import { type ArcadeRoom, roomPath, type TableChatChannel, type TableChatMessage } from '../table/room';
import { offeredChannels } from './channels';

const SHOWN_FOR = 6000;

/** More than the channels of all tables that somebody sits at. */
const REMEMBERED = 40;

/** By account, the last messages of others that the reader has had before them in each chat, newest first. */
const metBy = storedPer<string[]>((userId) => `zemb.arcade.talk.v1.${userId}`, {
  fallback: [],
  parse(text) {
    const ids: unknown = JSON.parse(text);
    return Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : undefined;
  },
});

/** What others say at a table where the viewer does not see it. Without a table it rests. `shown`: by the open chat. */
export function useTalk(table: ArcadeRoom | null, shown: TableChatChannel | null) {
  const calls = useCalls();
  const met = metBy(useSession().userId ?? '');
  const [unread, setUnread] = useState<TableChatMessage[]>([]);
  const [latest, setLatest] = useState<TableChatMessage | null>(null);
  /** Since the first look: what was said earlier is marked, but not told any more. */
  const told = useRef<string[]>(undefined);
  useAfter(latest, latest && SHOWN_FOR, () => setLatest(null));

  async function lastOf(path: string, mySeat: ArcadeRoom['mySeat']) {
    const { messages } = await request<{ messages: TableChatMessage[] }>(path);
    return messages.findLast(({ senderSeat }) => senderSeat === null || senderSeat !== mySeat);
  }

  const look = useLatest(async (reading: TableChatChannel | null) => {
    if (!table) return;
    const wanted = calls.begin();
    const paths = offeredChannels(table).map(
      (channel) => `${roomPath(table.id)}/messages?channel=${channel}`,
    );
    const found = await Promise.all(paths.map((path) => lastOf(path, table.mySeat)));
    const last = found.filter((message) => message !== undefined);
    const ids = last.map(({ id }) => id);
    // Also when a word has started the next look meanwhile, or that would take it for an earlier one.
    told.current ??= ids;
    const known = await met.load();
    if (!wanted()) return;
    const unmet = last.filter(({ id }) => !known.includes(id));
    const read = unmet.find(({ channel }) => channel === reading);
    if (read) {
      // A long talk at this table must not push out what was read at the others.
      const passed = told.current.filter((id) => !ids.includes(id));
      void met.update((held) => [read.id, ...held.filter((id) => !passed.includes(id))].slice(0, REMEMBERED));
    }
    setUnread(unmet.filter((message) => message !== read));
    // Secrets are only marked: others may be looking at the phone.
    const fresh = unmet.find(({ id, channel }) => channel === 'town' && !told.current?.includes(id));
    setLatest((held) => (reading ? null : (fresh ?? held)));
    told.current = ids;
  });
  const hear = useLatest(() => look(shown).catch(() => {}));
  useNews('talk', hear);
  useRefreshWhenShown(hear);

  const id = table?.id;
  /** A whisper or a match may end over its last words, and a mark for them would lead to nothing. */
  const readable = table && `${offeredChannels(table)} ${whisperPartner(table)}`;
  const wasShown = useRef(shown);
  // biome-ignore lint/correctness/useExhaustiveDependencies: as other words can be read, others wait
  useEffect(() => {
    if (!id) return;
    // What came there until the chat closed was read.
    look(shown ?? wasShown.current).catch(() => {});
    wasShown.current = shown;
  }, [id, shown, readable, look]);

  // On the table's own tab a question to the Storyteller would pass for read, and their answer, like the first words of a
  // whisper, would go to the whole town. Other secrets do not open by themselves.
  const isAsked =
    table?.mySeat === -1 &&
    (boothGuest(table) !== null || unread.some(({ channel }) => channel === 'storyteller'));
  // Until somebody whispers with the viewer the chat shows the table.
  const firstTab: TableChatChannel = isAsked ? 'storyteller' : 'whisper';
  const unmarked = table ? unmarkedChannels(table) : [];
  return {
    isNew: unread.some(({ channel }) => !unmarked.some((tab) => tab === channel)),
    /** Only the open role card may tell of it. */
    secretTab: unmarked.find((tab) => unread.some(({ channel }) => channel === tab)),
    latest,
    firstTab,
  };
}
