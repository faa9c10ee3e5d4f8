import { playDmPing, playDmReceived } from '@/core/audio/sounds';
import { isOffline } from '@/core/connection';
import { dropCache, readCache, saveCache } from '@/core/data/offlineCache';
import { failureKind, failureMessage, isRefusal } from '@/core/failure';
import { createStore } from '@/core/store';
import { serverNow } from '@/core/time/serverNow';
import { isQuiet } from '../engine/content';
import { threadPath } from '../engine/protocol';
import type { ChatThread } from '../state/records';
import { type ChatMessage, isPing, kindOf, type Thread } from './chatMessage';
import { createHistory } from './history';
import { createPageReader, isIncomplete, type NewestPage, type Page } from './pageReader';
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
  /** When the last answer was taken in. Live locations are judged against it. */
  refreshedAt: number;
  voiceLimit: number;
  /** The whole history is being read. */
  reading: boolean;
}

/** As many as a page of the server holds. */
const OPENED_AT_ONCE = 50;

/** What was loaded under another key may no longer be shown. */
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
  const set = store.patch;

  /** The oldest message loaded, before which the next older page lies. */
  let cursor: ChatMessage | undefined;
  /** Of the last newest page: all that it showed, and the time of its last message. */
  let signature = '';
  let newestTime: string | undefined;
  let changes: number | undefined;
  /** Rises whenever the screen loses the focus. */
  let epoch = 0;
  /** Another screen lies over this one, or the PIN is awaited: what comes meanwhile is loaded, and has not been read. */
  let covered = false;
  let running: Promise<boolean> | undefined;
  let again = false;
  /** Rises with every change made here to what a page shows. */
  let corrections = 0;
  /** What is shown is the page of an earlier visit. */
  let fromEarlier = false;

  const pages = createPageReader(id, userId, {
    messages: () => store.get().messages,
    changes: () => changes,
    isCovered: () => covered,
  });

  const show = (page: Page) => set({ ...page, refreshedAt: serverNow(), loading: false, loadError: '' });

  async function showEarlier(focused: () => boolean) {
    if (store.get().thread) return;
    const kept = await readCache<ChatThread>(userId, path);
    const page = kept && (await pages.opened(kept));
    if (!page || !focused()) return;
    fromEarlier = true;
    cursor = page.messages[0];
    show(page);
  }

  function takeNewest({ changed, answer, ...page }: NewestPage) {
    const { thread, messages } = page;
    changes = thread.changes;
    const held = store.get();
    const shown = JSON.stringify([thread, messages]);
    // A live location ends with time alone, so its page is always news.
    if (shown === signature && !messages.some((message) => kindOf(message) === 'live_location')) {
      if (held.loadError) set({ loadError: '' });
      return;
    }
    signature = shown;
    void saveCache(userId, path, answer);

    const last = messages.at(-1);
    const heardUpTo = newestTime;
    newestTime = last?.createdAt ?? '';
    if (last && heardUpTo !== undefined && newestTime > heardUpTo && last.senderId !== thread.viewerId)
      playArrival(last);

    const reset = held.thread !== undefined && resetKey(held.thread) !== resetKey(thread);
    if (reset) pages.forget();
    // More than a page may have come while nobody looked. Joining it to what is held would hide the messages between.
    const gap =
      fromEarlier ||
      (thread.hasMoreMessages && heardUpTo !== undefined && messages[0]?.createdAt > heardUpTo);
    fromEarlier = false;
    if (reset || gap) cursor = undefined;
    const kept = reset || gap ? [] : updated(held.messages, changed);

    cursor ??= messages[0];
    const reachesFurther = cursor && !messages.some((message) => message.id === cursor?.id);
    const { hasMoreMessages } = (reachesFurther && held.thread) || thread;
    show({
      ...page,
      thread: { ...thread, hasMoreMessages },
      messages: inOrder([...besides(kept, messages), ...messages]),
    });
  }

  /** Answers whether there is more to load behind it. */
  function takeOlder(page: Page): boolean {
    const held = store.get();
    if (resetKey(held.thread) !== resetKey(page.thread)) {
      again = true;
      return false;
    }
    const [oldest = cursor] = page.messages;
    const advanced = oldest?.id !== cursor?.id;
    cursor = oldest;
    show({ ...page, messages: [...page.messages, ...besides(held.messages, page.messages)] });
    return advanced && page.thread.hasMoreMessages;
  }

  async function loadOnce(older: boolean): Promise<boolean> {
    const focused = sameFocus();
    try {
      if (older) {
        const page = await pages.before(cursor);
        return focused() && takeOlder(page);
      }
      if (isOffline()) await showEarlier(focused);
      const before = corrections;
      const page = await pages.newest();
      if (!focused()) return false;
      // It may have left the server before what was changed here meanwhile, and would undo it.
      if (before === corrections) takeNewest(page);
      else again = true;
    } catch (failure) {
      if (failureKind(failure) === 'noConnection') await showEarlier(focused);
      // What the server no longer shows, the device does not show either.
      else if (isRefusal(failure)) dropCache(userId, path);
      if (focused()) set({ loading: false, loadError: failureMessage(failure, 'Could not load messages.') });
    }
    return false;
  }

  async function loadInTurn(older: boolean): Promise<boolean> {
    const more = await loadOnce(older);
    while (again) {
      again = false;
      await loadOnce(false);
    }
    running = undefined;
    return more;
  }

  /** One load at a time: the newest page, asked for meanwhile, follows once. Never rejects. */
  function load(older = false): Promise<boolean> {
    if (running && !older) again = true;
    running ??= loadInTurn(older);
    return running;
  }

  /** Gives the question whether the screen has kept the focus since. */
  function sameFocus(): () => boolean {
    const begun = epoch;
    return () => epoch === begun;
  }

  const history = createHistory(store, {
    sameFocus,
    settled: async () => running,
    loadOlder: () => load(true),
  });

  return {
    id,
    userId,
    path,
    store,
    load,
    sameFocus,
    ...history,

    focus(isReadable = true) {
      covered = !isReadable;
    },

    /** Loads that are under way change nothing after this. */
    blur() {
      covered = true;
      epoch += 1;
    },

    /** After a change made here: the answer is taken in even if it is the same as the last. */
    reload() {
      signature = '';
      return load();
    },

    /** For when more can be opened than before. The newest page comes by again and again, but an older one only once. */
    async openAgain() {
      const focused = sameFocus();
      const left = store.get().messages.filter(isIncomplete);
      while (left.length > 0 && focused()) {
        const opened = await pages.openAgain(left.splice(-OPENED_AT_ONCE));
        // One that was edited or unsent meanwhile has another body.
        const byBody = new Map(opened.map((message) => [message.body, message]));
        if (focused())
          set({ messages: store.get().messages.map((message) => byBody.get(message.body) ?? message) });
      }
    },

    setError(error: string) {
      if (error !== store.get().error) set({ error });
    },

    setPinned(pinnedMessage: ChatMessage | null) {
      const { thread } = store.get();
      corrections += 1;
      set({ thread: thread && { ...thread, pinnedMessage } });
    },

    find: (messageId: string) => store.get().messages.find((message) => message.id === messageId),

    /** Adds a message that the server has already. */
    add: (message: ChatMessage) => set({ messages: [...store.get().messages, message] }),

    /** Puts another message in the place of one. */
    replace(messageId: string, by: ChatMessage) {
      corrections += 1;
      set({ messages: store.get().messages.map((message) => (message.id === messageId ? by : message)) });
    },
  };
}
