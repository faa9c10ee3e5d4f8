// The chats that lie on the device for want of a connection, brought up to what was hidden or taken back elsewhere.

import { accountScope } from '@/core/account';
import { request } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { dropCache, keptUnder, readCache, saveCache } from '@/core/data/offlineCache';
import { recallAnswer } from '@/core/data/remoteSource';
import { onNews } from '@/core/news/news';
import { askAfterPause } from '@/core/time/debounce';
import { whileActive } from '@/core/time/poller';
import { steadyNow } from '@/core/time/steadyNow';
import { endingAll } from '@/platform/event';
import { threadPath } from '../engine/protocol';
import { updated } from '../thread/pages';
import { dropKeptChat, KEPT_LIST } from './deleteConversation';
import type { ChangedMessages, ChatThread, ConversationList, ThreadSummary } from './records';

const LIST = '/api/mobile/messages';
/** A busy group is told of many times a minute. */
const PAUSE_MS = 1500;
/** Between two readings of a list that is long where somebody has many chats. */
const REST_MS = 60_000;

function updatedPage({ thread, ...page }: ChatThread, changed: ChangedMessages, changes = 0): ChatThread {
  const [pinned = null] = updated(thread.pinnedMessage ? [thread.pinnedMessage] : [], changed);
  return {
    ...page,
    thread: {
      ...thread,
      changes: Math.max(changes, thread.changes ?? 0),
      messages: updated(thread.messages, changed),
      pinnedMessage: pinned?.isUnsent ? null : pinned,
    },
  };
}

/** Brings one page up to the list's word of its conversation, which is missing when that is in the list no more. */
async function freshen(userId: string, path: string, signal: AbortSignal, now?: ThreadSummary) {
  const kept = await readCache<ChatThread>(userId, path);
  // Keys lie here as well.
  if (!kept?.thread || signal.aborted) return;
  // A new one is in no list before its first message. It goes on without asking for its keys again.
  if (!now && kept.thread.messages.length === 0) return;
  if (!now) return dropKeptChat(userId, path);
  if ((now.historyClearedAt ?? null) !== kept.thread.historyClearedAt) return dropCache(userId, path);
  const { changes = 0 } = kept.thread;
  if ((now.changes ?? 0) <= changes) return;
  const answer = await request<ChangedMessages>(`${path}/changes?since=${changes}`, { signal });
  // An open chat may have kept a newer page meanwhile.
  const newest = (await readCache<ChatThread>(userId, path)) ?? kept;
  if (!signal.aborted) await saveCache(userId, path, updatedPage(newest, answer, now.changes));
}

/** Makes the reader of the list of conversations that brings all pages of one account up to date. */
export function createFreshening(userId: string) {
  /** What the list last said of each page. Reading them all each time would take long. */
  const known = new Map<string, string>();

  return async (signal: AbortSignal): Promise<void> => {
    const names = keptUnder(userId, threadPath(''));
    if (names.length + keptUnder(userId, KEPT_LIST).length === 0) return;
    const list = await request<ConversationList>(LIST, { signal });
    if (signal.aborted || !accountScope(userId)) return;
    await saveCache(userId, KEPT_LIST, list);
    const listed = new Map(list.threads.map((thread) => [threadPath(thread.id), thread]));
    for (const name of names) {
      const path = threadPath(name.slice(threadPath('').length));
      const now = listed.get(path);
      const state = `${now?.changes} ${now?.historyClearedAt}`;
      if (known.get(path) === state) continue;
      await freshen(userId, path, signal, now);
      if (signal.aborted) return;
      known.set(path, state);
    }
  };
}

/**
 * Has the kept list of chats at hand, and freshens all that is kept whenever the app meets the server again, and after
 * news. The answer ends it.
 */
export function followKeptChats(userId: string): () => void {
  const freshen = createFreshening(userId);
  let freshAt = Number.NEGATIVE_INFINITY;
  let stopAsking = () => {};
  function ask(pause = PAUSE_MS) {
    stopAsking();
    if (isOffline()) return;
    stopAsking = askAfterPause(pause, freshen, () => {
      freshAt = steadyNow();
    });
  }
  void recallAnswer(LIST, { userId, name: KEPT_LIST });
  return endingAll(
    whileActive(() => void ask()),
    onNews('inbox', () => ask(Math.max(PAUSE_MS, freshAt + REST_MS - steadyNow()))),
    onConnection(() => ask()),
    () => stopAsking(),
  );
}
