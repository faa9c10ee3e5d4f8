import { playDmPing, playDmReceived } from '@/core/audio/sounds';
import { isOffline } from '@/core/connection';
import { PATIENCE_MS } from '@/core/data/keptRequest';
import { dropCache, readCache, saveCache } from '@/core/data/offlineCache';
import { failureKind, failureMessage, isRefusal } from '@/core/failure';
import { joined } from '@/core/joined';
import { createStore } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import { createQueue } from '@/platform/queue';
import { isAttended } from '@/platform/system/appState';
import { isQuiet } from '../engine/content';
import { threadPath } from '../engine/protocol';
import type { ChatThread } from '../state/records';
import { type ChatMessage, isPing, kindOf, type Thread } from './chatMessage';
import { createHistory } from './history';
import { createPageReader, isIncomplete, lacksFile, type NewestPage, type Page } from './pageReader';
import { besides, inOrder, updated } from './pages';

export interface ThreadState {
  thread?: Thread;
  /** Oldest first. */
  messages: readonly ChatMessage[];
  /** Until the first load has ended. */
  loading: boolean;
  /** Goes with the next load that succeeds. */
  loadError: string;
  /** Why something that the reader did failed. It outlasts polls, and goes when they do the next thing. */
  error: string;
  again?: () => unknown;
  /** When the last answer was taken in. Live locations are judged against it. */
  refreshedAt: number;
  voiceLimit: number;
  /** The history is being read, to its beginning or to a message. */
  reading: boolean;
}

/** The last newest page, as the next one is compared with it. */
interface Newest {
  /** All that it showed. */
  shown: string;
  /** The time of its last message. */
  upTo: string;
  changes?: number;
}

/** As many as a page of the server holds. */
const OPENED_AT_ONCE = 50;

/** Messages that were loaded under another key may no longer be shown. */
export const resetKey = (thread?: Thread) => thread && `${thread.blocked} ${thread.historyClearedAt}`;

function playArrival(message: ChatMessage) {
  const kind = kindOf(message);
  if (isPing(kind)) playDmPing(kind);
  else if (!isQuiet(kind) && kind !== 'live_location') playDmReceived(kind);
}

export type ThreadStore = ReturnType<typeof createThread>;

/** The messages of one open chat, and their loading. Its newest page is kept as it comes, sealed, for want of a connection. */
export function createThread(id: string, userId: string) {
  const path = threadPath(id);
  const store = createStore<ThreadState>({
    messages: [],
    loading: true,
    loadError: '',
    error: '',
    refreshedAt: 0,
    voiceLimit: 30,
    reading: false,
  });
  const { get, patch: set } = store;
  const find = (messageId: string) => get().messages.find(({ id }) => id === messageId);

  let newest: Newest | undefined;
  /** Counts the changes made here to what a page shows. */
  let corrections = 0;
  /** Counts how often the screen has lost the focus. */
  let epoch = 0;
  /** Another screen lies over this one, or the PIN is awaited: what comes meanwhile is loaded, and has not been read. */
  let covered = false;
  /** The reader has scrolled up, so that what arrives is out of sight. */
  let away = false;

  const pages = createPageReader(id, userId, {
    messages: () => get().messages,
    changes: () => newest?.changes,
    isCovered: () => covered || away || !isAttended(),
  });

  /** Gives the question whether the screen has kept the focus since. */
  function sameFocus(): () => boolean {
    const begun = epoch;
    return () => epoch === begun;
  }

  const show = (page: Page) => set({ ...page, refreshedAt: serverNow(), loading: false, loadError: '' });

  async function showEarlierVisit(focused: () => boolean) {
    if (get().thread) return;
    const kept = await readCache<ChatThread>(userId, path);
    const page = kept && (await pages.opened(kept));
    if (page && focused()) show(page);
  }

  function takeNewest({ changed, answer, ...page }: NewestPage) {
    const { thread, messages } = page;
    const held = get();
    const before = newest;
    const last = messages.at(-1);
    newest = {
      shown: JSON.stringify([thread, messages]),
      upTo: last?.createdAt ?? '',
      changes: thread.changes,
    };
    const isNews = newest.shown !== before?.shown;
    if (isNews) void saveCache(userId, path, answer);
    // A live location ends with time alone, so its page is always drawn anew.
    else if (!messages.some((message) => kindOf(message) === 'live_location')) {
      if (held.loadError) set({ loadError: '', refreshedAt: serverNow() });
      return;
    }
    if (last && before && last.createdAt > before.upTo && last.senderId !== thread.viewerId)
      playArrival(last);

    const isReset = held.thread !== undefined && resetKey(held.thread) !== resetKey(thread);
    if (isReset) {
      pages.forget();
      // What a block refused needs no second try: the chat says so itself, or it is lifted.
      set({ error: '', again: undefined });
    }
    // More than a page may have come since the last one, or since the earlier visit whose page is shown. Joining this one
    // to what is held would hide the messages between.
    const hasGap = before
      ? thread.hasMoreMessages && messages[0]?.createdAt > before.upTo
      : held.thread !== undefined;
    // The page may have left the server before what was just sent from here arrived, which is drawn as it was written.
    const isAhead = ({ encryption, createdAt }: ChatMessage) =>
      !encryption && createdAt > (last?.createdAt ?? '');
    const joining = hasGap ? held.messages.filter(isAhead) : held.messages;
    const kept = isReset ? [] : changed ? updated(joining, changed) : joining;

    const all = inOrder([...besides(kept, messages), ...messages]);
    const reachesFurther = all[0] !== messages[0];
    const { hasMoreMessages } = (reachesFurther && held.thread) || thread;
    show({ ...page, thread: { ...thread, hasMoreMessages }, messages: all });
  }

  /** Answers whether there is more to load behind it. */
  function takeOlder(page: Page): boolean {
    const { messages } = get();
    const all = [...page.messages, ...besides(messages, page.messages)];
    show({ ...page, messages: all });
    return all[0]?.id !== messages[0]?.id && page.thread.hasMoreMessages;
  }

  /** The device shows nothing that the server no longer does. */
  function forget(focused: () => boolean) {
    dropCache(userId, path);
    if (!focused()) return;
    pages.forget();
    newest = undefined;
    set({ thread: undefined, messages: [] });
  }

  async function readNewest(focused: () => boolean): Promise<void> {
    if (isOffline()) await showEarlierVisit(focused);
    const before = corrections;
    let isAwaited = true;
    const silence = setTimeout(showEarlierVisit, PATIENCE_MS, () => isAwaited && focused());
    const answer = pages.newest().finally(() => {
      isAwaited = false;
      clearTimeout(silence);
    });
    const page = await answer.catch((failure) => {
      if (isRefusal(failure)) forget(focused);
      throw failure;
    });
    if (!focused()) return;
    // The page may have left the server before what was changed here meanwhile, and would undo that.
    if (before === corrections) takeNewest(page);
    else await readNewest(focused);
  }

  async function readOlder(focused: () => boolean): Promise<boolean> {
    const { thread, messages } = get();
    if (!thread?.hasMoreMessages) return false;
    // A search would else wait for years of photos, and pay for them.
    const page = await pages.before(messages[0], !get().reading);
    if (!focused()) return false;
    if (resetKey(get().thread) === resetKey(page.thread)) return takeOlder(page);
    await readNewest(focused);
    return false;
  }

  const inTurn = createQueue();

  /** One load at a time. None rejects, and none changes anything once the screen has lost the focus. */
  function loading<Answer>(read: (focused: () => boolean) => Promise<Answer>): Promise<Answer | undefined> {
    const focused = sameFocus();
    return inTurn(async () => {
      try {
        return await read(focused);
      } catch (failure) {
        if (failureKind(failure) === 'noConnection') await showEarlierVisit(focused);
        if (focused())
          set({ loading: false, loadError: failureMessage(failure, 'Could not load messages.') });
      }
    });
  }

  /** The messages that are drawn without their file. */
  const awaited = new Set<string>();

  /** For when more can be opened than before. The newest page comes by again and again, but an older one only once. */
  async function openAgain(isLeft = isIncomplete) {
    const focused = sameFocus();
    const left = get().messages.filter(
      (message) => isLeft(message) && (!lacksFile(message) || awaited.has(message.id)),
    );
    while (left.length > 0 && focused()) {
      const opened = await pages.openAgain(left.splice(-OPENED_AT_ONCE));
      // One that was edited or unsent meanwhile has another body.
      const byBody = new Map(opened.map((message) => [message.body, message]));
      if (focused()) set({ messages: get().messages.map((message) => byBody.get(message.body) ?? message) });
    }
  }

  /** The newest page. Asked for during a load of it, one more follows. */
  const load = joined(() => loading(readNewest)).afresh;
  const loadOlder = async () => (await loading(readOlder)) === true;

  return {
    id,
    userId,
    path,
    store,
    load,
    loadOlder,
    sameFocus,
    ...createHistory(store, { sameFocus, loadOlder }),

    focus(isReadable = true) {
      covered = !isReadable;
    },

    /** Loads that are under way change nothing after this. */
    blur() {
      covered = true;
      epoch += 1;
    },

    /** Whether the end is in sight. What came meanwhile is read as it comes back. */
    showEnd(isShown: boolean) {
      const returns = away && isShown;
      away = !isShown;
      if (returns) void load();
    },

    /** After a change made here: the answer is taken in even if it is the same as the last. */
    reload() {
      if (newest) newest.shown = '';
      return load();
    },

    openAgain,

    /** For as long as a message is drawn without its file; the answer ends it. */
    awaitFile(messageId: string): () => void {
      awaited.add(messageId);
      void openAgain(({ id }) => id === messageId);
      return () => void awaited.delete(messageId);
    },

    /** `again` is what the notice's "Try again" then does. */
    setError(error: string, again?: () => unknown) {
      if (error !== get().error || again !== get().again) set({ error, again });
    },

    setPinned(pinnedMessage: ChatMessage | null) {
      const { thread } = get();
      corrections += 1;
      set({ thread: thread && { ...thread, pinnedMessage } });
    },

    find,
    /** A message that was chosen a while ago, as it stands now. */
    current: (message: ChatMessage) => find(message.id) ?? message,

    /** Adds a message that the server has already. */
    add: (message: ChatMessage) => set({ messages: [...get().messages, message] }),

    /** Puts another message in the place of one. */
    replace(messageId: string, by: ChatMessage) {
      corrections += 1;
      set({ messages: get().messages.map((message) => (message.id === messageId ? by : message)) });
    },
  };
}
