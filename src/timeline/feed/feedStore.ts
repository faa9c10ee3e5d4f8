import { sameAccount } from '@/core/account';
import { request } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { beginRead } from '@/core/data/readOrder';
import { ApiError, failureKind, failureMessage, unreachable } from '@/core/failure';
import { onAudienceChanged, onPosted, onRemoved } from '@/core/posting/postEvents';
import { createStore } from '@/core/store';
import { ageLabel } from '@/core/time/age';
import { MINUTE } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { createCalls } from '@/core/wanted';
import { inReadersLanguage } from '@/design/readersLanguage';
import { buildRow } from '../buildRow';
import type { FeedRow } from '../feedRow';
import { hearOf, isReacting, react, removedPosts } from '../marks/marks';
import type { FeedPage, FeedTab, Post, ReactionKind } from '../post';
import { appended, heroOf, olderThan, type TimelineHero, unchangedKept, unlessAlike } from './feedMerge';
import { type HeldChanges, heldRows, MOST_HELD } from './heldRows';
import { type KeptFeed, keepFeed, readKeptFeed } from './keptFeed';

export type { TimelineHero } from './feedMerge';

/** A new record is a new question, also with the same fields. */
export interface FeedQuery {
  text: string;
  tab: FeedTab;
  type: '' | 'girls_only';
}

export interface FeedView {
  rows: readonly FeedRow[];
  hero: TimelineHero | null;
  /** Nothing can be shown yet. */
  loading: boolean;
  refreshing: boolean;
  loadingMore: boolean;
  error: string | null;
  /** What failed to load: the timeline itself, or its next older page. */
  errorOf: 'timeline' | 'older';
  /** Why the last reaction was refused. */
  refusal: string | null;
  hasMore: boolean;
  query: FeedQuery;
}

interface Load {
  query: FeedQuery;
  older: boolean;
  controller: AbortController;
}

const PAGE_SIZE = 30;
const AGES_EVERY = 60_000;
const EMPTY = { rows: [], hero: null, loading: true, refreshing: false, loadingMore: false, hasMore: false };
const NO_FAILURE = { error: null, refusal: null };

const isDefault = ({ text, tab, type }: FeedQuery) => text === '' && tab === 'friends' && type === '';

function feedPath({ text, tab, type }: FeedQuery, cursor?: string | null, of = ''): string {
  const part = encodeURIComponent;
  const path = `/api/mobile/feed${of}?tab=${tab}&limit=${PAGE_SIZE}&q=${part(text)}&type=${part(type)}`;
  return cursor ? `${path}&cursor=${part(cursor)}` : path;
}

/** "In 30 minutes" is wrong once the prayer has come. */
const isOver = ({ kind, createdAt }: FeedRow, now: number) =>
  kind.startsWith('ramadan_') && now - (createdAt ?? now) >= 30 * MINUTE;

function relabelled(rows: readonly FeedRow[], now: number): readonly FeedRow[] {
  const standing = rows.filter((row) => !isOver(row, now));
  let changed = standing.length < rows.length;
  const next = standing.map((row) => {
    const age = row.createdAt === null ? '' : ageLabel(row.createdAt, now);
    if (age === row.age) return row;
    changed = true;
    return { ...row, age };
  });
  return changed ? next : rows;
}

/**
 * The timeline of one screen. Each load replaces the one in flight, and an answer counts only while its load is
 * still that one and the account is the same. It begins with the offline copy, where that has been read ahead.
 */
export function createFeed(kept?: KeptFeed | null) {
  const store = createStore<FeedView>({
    ...EMPTY,
    ...NO_FAILURE,
    errorOf: 'timeline',
    query: { text: '', tab: 'friends', type: '' },
  });
  const { get, patch: set } = store;

  let userId: string | null = null;
  /** Of the next older page; null at the end, and undefined until the server has answered: a kept copy tells nothing. */
  let cursor: string | null | undefined;
  let inFlight: Load | undefined;
  /** The reader waits at the end of the list, which asks only once: a failure or another load came in between. */
  let wantsOlder = false;
  /** Friends or blocks changed: what is held may show posts that the viewer must not see any more. */
  let stale = false;
  let postedMeanwhile = false;
  let keptHero: TimelineHero | undefined;

  const checks = createCalls();

  function rowsOf(posts: readonly Post[]): FeedRow[] {
    const now = serverNow();
    const rows = posts
      .filter(({ id, kind }) => kind !== 'premium_activated' && !removedPosts().has(id))
      .map((post) => buildRow(post, now))
      .filter((row) => !isOver(row, now));
    return unchangedKept(get().rows, rows);
  }

  async function paintOfflineCopy(user: string, wanted: () => boolean): Promise<void> {
    const copy = await readKeptFeed(user);
    if (!copy || !wanted() || stale || get().rows.length) return;
    set({ rows: rowsOf(copy.page.posts), hero: copy.hero, loading: false });
  }

  function take(page: FeedPage, older: boolean): void {
    const rows = rowsOf(page.posts);
    const held = get().rows;
    const next = page.nextCursor ?? null;
    const behind = older || stale || cursor === undefined ? [] : olderThan(held, rows, rows.at(-1));
    if (older) wantsOlder = false;
    else stale = false;
    // Paging goes on behind the kept rows, not behind the page.
    if (!behind.length || next === null) cursor = next;
    set({
      rows: older ? appended(held, rows) : next === null ? rows : [...rows, ...behind],
      hero: unlessAlike(get().hero, heroOf(page)),
      hasMore: Boolean(cursor),
    });
    if (!older) void checkHeld(next === null ? [] : behind);
  }

  /** A refresh brings no news of the rows that it keeps: they may be deleted, narrowed or corrected meanwhile. */
  async function checkHeld(held: readonly FeedRow[]): Promise<void> {
    const wanted = checks.begin();
    const path = feedPath(get().query, null, '/held');
    for (let from = 0; from < held.length; from += MOST_HELD) {
      const read = beginRead();
      const body = heldRows(held.slice(from, from + MOST_HELD));
      const answer = await request<HeldChanges>(path, { method: 'POST', body }).catch(() => undefined);
      if (!answer || !wanted()) return;
      hearOf(answer.changed, read);
      const gone = new Set(answer.gone);
      const changed = new Map(rowsOf(answer.changed).map((row) => [row.id, row]));
      if (!gone.size && !changed.size) continue;
      set({ rows: get().rows.flatMap((row) => (gone.has(row.id) ? [] : (changed.get(row.id) ?? row))) });
    }
  }

  function keep(user: string, page: FeedPage): void {
    const hero = heroOf(page);
    keepFeed(user, { page, hero }, keptHero);
    keptHero = hero;
  }

  /** Asks for the newest page, unless the same question is on its way. A quiet one says nothing of a lost connection. */
  function refresh(quiet = false): void {
    if (inFlight && !inFlight.older && inFlight.query === get().query && !stale) return;
    postedMeanwhile = false;
    void load(false, quiet);
  }

  function loadMore(): void {
    const { refreshing, loadingMore } = get();
    wantsOlder = Boolean(cursor);
    if (wantsOlder && !refreshing && !loadingMore) void load(true);
  }

  async function load(older: boolean, quiet = false): Promise<void> {
    const { query, rows } = get();
    inFlight?.controller.abort();
    const mine: Load = { query, older, controller: new AbortController() };
    inFlight = mine;
    const isSameAccount = sameAccount();
    const read = beginRead();
    const wanted = () => inFlight === mine && isSameAccount();
    set({ refreshing: !older, loadingMore: older, ...(!quiet && NO_FAILURE) });

    /** Whose offline copy this page becomes. */
    const copyOf = !older && isDefault(query) ? userId : null;
    const painted =
      copyOf !== null && !stale && !rows.length
        ? paintOfflineCopy(copyOf, wanted).catch(() => {})
        : undefined;
    try {
      const { signal } = mine.controller;
      const page = await request<FeedPage>(feedPath(query, older ? cursor : undefined), { signal });
      if (!wanted()) return;
      hearOf(page.posts, read);
      take(page, older);
      set(NO_FAILURE);
      if (copyOf !== null) keep(copyOf, page);
    } catch (failure) {
      const fromServer = failure instanceof ApiError;
      if (failureKind(failure) === 'noConnection') await painted;
      if (wanted() && !(quiet && rows.length && unreachable(failure))) {
        set({
          error: inReadersLanguage(fromServer ? failure.message : 'Something went wrong. Please try again.'),
          errorOf: older ? 'older' : 'timeline',
        });
      }
    } finally {
      const current = wanted();
      if (inFlight === mine) inFlight = undefined;
      if (current) {
        set({ loading: false, refreshing: false, loadingMore: false });
        if (postedMeanwhile) refresh();
        else if (wantsOlder && !older && get().error === null) loadMore();
      }
    }
  }

  function endView(): void {
    inFlight?.controller.abort();
    inFlight = undefined;
    checks.drop();
  }

  function startView(query: FeedQuery): void {
    endView();
    cursor = undefined;
    wantsOlder = false;
    set({ ...EMPTY, query });
    refresh();
  }

  /** A second tap does nothing while the first is on its way. */
  async function reactTo(postId: string, kind: ReactionKind): Promise<void> {
    const row = get().rows.find(({ id }) => id === postId);
    if (!row || isReacting(postId)) return;
    const isSameAccount = sameAccount();
    set({ refusal: null });
    try {
      await react(row, kind);
    } catch (failure) {
      if (isSameAccount()) {
        set({ refusal: failureMessage(failure, 'Could not save your reaction.') });
      }
    }
  }

  if (kept) {
    set({ rows: rowsOf(kept.page.posts), hero: kept.hero, loading: false, refreshing: true });
  }

  return {
    store,
    /** Shows the timeline to this user, until the returned function ends it. */
    open(user: string | null): () => void {
      const showsKept = userId === null && kept?.page.user.id === user;
      userId = user;
      const releases = [
        onRemoved((postId) => set({ rows: get().rows.filter((row) => row.id !== postId) })),
        onAudienceChanged(() => {
          stale = true;
        }),
        onPosted(() => {
          // The answer under way may have been made before the post.
          if (get().refreshing) postedMeanwhile = true;
          else refresh();
        }),
        onConnection(() => {
          if (!isOffline()) refresh();
        }),
      ];
      const ages = setInterval(() => set({ rows: relabelled(get().rows, serverNow()) }), AGES_EVERY);
      if (showsKept) refresh();
      else startView(get().query);
      return () => {
        for (const release of releases) release();
        clearInterval(ages);
        endView();
      };
    },
    operations: {
      setQuery(next: FeedQuery | ((held: FeedQuery) => FeedQuery)): void {
        const held = get().query;
        const query = typeof next === 'function' ? next(held) : next;
        if (query !== held) startView(query);
      },
      refresh: (): void => refresh(),
      /** For a reader who comes back, perhaps before the phone's connection: what is shown then stays as it is. */
      refreshQuietly: (): void => refresh(true),
      loadMore,
      react: reactTo,
    },
  };
}

export type Feed = ReturnType<typeof createFeed>;
