import { request } from '@/core/api';
import { isOffline, onConnection } from '@/core/connection';
import { beginRead } from '@/core/data/readOrder';
import { ApiError, failureKind, unreachable } from '@/core/failure';
import { onAudienceChanged, onPosted, onRemoved } from '@/core/posting/postEvents';
import { createStore } from '@/core/store';
import { HOUR, MINUTE } from '@/core/time/dates';
import { serverNow } from '@/core/time/serverNow';
import { createCalls } from '@/core/wanted';
import { inReadersLanguage } from '@/design/readersLanguage';
import { endingAll } from '@/platform/event';
import type { FeedRow } from '../feedRow';
import { hearOf, isReacting, reactInList } from '../marks/marks';
import type { FeedPage, FeedTab, ReactionKind } from '../post';
import { appended, heroOf, olderThan, type TimelineHero, unlessAlike } from './feedMerge';
import { aged, rowsOf } from './feedRows';
import { type HeldChanges, heldRows, MOST_HELD } from './heldRows';
import { feedKeeper, type KeptFeed, readKeptFeed } from './keptFeed';

export type { TimelineHero } from './feedMerge';

/** A new record is a new question, also with the same fields. */
export interface FeedQuery {
  text: string;
  tab: FeedTab;
  type: '' | 'girls_only';
}

/** What the timeline is doing: "opening" loads the newest page with nothing to show meanwhile. */
export type FeedPhase = 'opening' | 'refreshing' | 'loadingOlder' | 'resting';

export const isRefreshing = ({ phase }: FeedView) => phase === 'opening' || phase === 'refreshing';

export interface FeedView {
  query: FeedQuery;
  phase: FeedPhase;
  rows: readonly FeedRow[];
  hero: TimelineHero | null;
  /** Leads to the next older page. Null at the end; undefined until the server has answered, for a kept copy has none. */
  cursor: string | null | undefined;
  /** Why the newest page did not come, or the next older one. */
  error: string | null;
  olderError: string | null;
}

const PAGE_SIZE = 30;
/** The addresses of photos, videos and voice notes end some hours after they were given. */
const ADDRESSES_LAST = 3 * HOUR;
/** An app that is never closed would hold more each day, and have all of it come anew every few hours. */
const MOST_BELOW_TOP = 4 * PAGE_SIZE;

const EMPTY = { phase: 'opening', rows: [], hero: null, cursor: undefined } as const;
const shownCopy = ({ page, hero }: KeptFeed) =>
  ({ phase: 'refreshing', rows: rowsOf(page.posts, []), hero, cursor: undefined }) as const;
const NO_FAILURE = { error: null, olderError: null };

const isDefault = ({ text, tab, type }: FeedQuery) => text === '' && tab === 'friends' && type === '';

function feedPath({ text, tab, type }: FeedQuery, cursor?: string | null, of = ''): string {
  const part = encodeURIComponent;
  const path = `/api/mobile/feed${of}?tab=${tab}&limit=${PAGE_SIZE}&q=${part(text)}&type=${part(type)}`;
  return cursor ? `${path}&cursor=${part(cursor)}` : path;
}

/**
 * The timeline of one screen. Each load replaces the one under way, and an answer counts only while its load is the
 * latest and the account the same. It begins with the offline copy, where that has been read ahead. A reader `isAtTop`
 * who sees none of the rows behind the newest page.
 */
export function createFeed(kept?: KeptFeed | null, isAtTop = () => false) {
  const store = createStore<FeedView>({
    ...(kept ? shownCopy(kept) : EMPTY),
    ...NO_FAILURE,
    query: { text: '', tab: 'friends', type: '' },
  });
  const { get, patch: set } = store;

  let userId: string | null = null;
  /** What to load after the load under way. A reader at the end of the list asks for the older page only once. */
  const next = { newest: false, older: false };
  /** Friends or blocks changed: the held rows may show posts that the viewer must not see any more. */
  let stale = false;
  /** The reader's ties as the held rows began. The older posts that a later one has opened are missing among them. */
  let ties: FeedPage['ties'];

  const loads = createCalls();
  let underWay: AbortController | undefined;
  const checks = createCalls();
  /** Since when each held row has had its addresses at the most. */
  let addressedAt = 0;
  const keep = feedKeeper();

  async function paintOfflineCopy(user: string, wanted: () => boolean): Promise<void> {
    const copy = await readKeptFeed(user);
    // A server that was faster may have answered that there is nothing.
    if (!copy || !wanted() || stale || get().rows.length || get().phase === 'resting') return;
    set(shownCopy(copy));
  }

  function takeNewest(page: FeedPage): void {
    const { rows: held, cursor } = get();
    const rows = rowsOf(page.posts, held);
    const isWhole = !page.nextCursor;
    const mayForget = isAtTop() && (held.length > MOST_BELOW_TOP || page.ties !== ties);
    const forgets = isWhole || stale || cursor === undefined || mayForget;
    const behind = forgets ? [] : olderThan(held, rows, rows.at(-1));
    if (!behind.length) ties = page.ties;
    stale = false;
    // Paging goes on behind the kept rows, not behind the page.
    set({ rows: [...rows, ...behind], cursor: behind.length ? cursor : (page.nextCursor ?? null) });
    void checkHeld(behind, rows);
  }

  function takeOlder(page: FeedPage): void {
    const { rows: held } = get();
    next.older = false;
    set({ rows: appended(held, rowsOf(page.posts, held)), cursor: page.nextCursor ?? null });
  }

  /** A refresh brings no news of the rows behind its page: they may be deleted, narrowed or corrected meanwhile. */
  async function checkHeld(held: readonly FeedRow[], newest: readonly FeedRow[]): Promise<void> {
    const wanted = checks.begin();
    const path = feedPath(get().query, null, '/held');
    const now = serverNow();
    const renews = held.length > 0 && now - addressedAt > ADDRESSES_LAST;
    for (let from = 0; from < held.length; from += MOST_HELD) {
      const read = beginRead();
      const body = heldRows(held.slice(from, from + MOST_HELD), newest, renews);
      const answer = await request<HeldChanges>(path, { method: 'POST', body }).catch(() => undefined);
      if (!answer || !wanted()) return;
      hearOf(answer.changed, read);
      const { rows } = get();
      const gone = new Set(answer.gone);
      const isHeld = new Set(rows.map((row) => row.id));
      const placeOf = ({ id }: FeedRow) => (isHeld.has(id) ? id : answer.heirs?.[id]);
      const changed = new Map(rowsOf(answer.changed, rows).map((row) => [placeOf(row), row]));
      if (!gone.size && !changed.size) continue;
      set({ rows: rows.flatMap((row) => changed.get(row.id) ?? (gone.has(row.id) ? [] : row)) });
    }
    if (renews || held.length === 0) addressedAt = now;
  }

  /** A quiet load says nothing of a lost connection. */
  async function load(page: 'newest' | 'older', quiet = false): Promise<void> {
    const { query, rows, hero, cursor } = get();
    const isOlder = page === 'older';
    underWay?.abort();
    underWay = new AbortController();
    const { signal } = underWay;
    const wanted = loads.begin();
    const read = beginRead();
    if (!isOlder) next.newest = false;
    set({ phase: isOlder ? 'loadingOlder' : hero ? 'refreshing' : 'opening', ...(!quiet && NO_FAILURE) });

    /** Whose offline copy this page becomes. */
    const copyOf = !isOlder && isDefault(query) ? userId : null;
    const painted =
      copyOf !== null && !stale && !rows.length
        ? paintOfflineCopy(copyOf, wanted).catch(() => {})
        : undefined;
    try {
      const answer = await request<FeedPage>(feedPath(query, isOlder ? cursor : undefined), { signal });
      if (!wanted()) return;
      hearOf(answer.posts, read);
      if (isOlder) takeOlder(answer);
      else takeNewest(answer);
      set({ hero: unlessAlike(get().hero, heroOf(answer)), ...NO_FAILURE });
      if (copyOf !== null) keep(copyOf, answer);
    } catch (failure) {
      if (failureKind(failure) === 'noConnection') await painted;
      if (!wanted() || (quiet && rows.length && unreachable(failure))) return;
      const words = failure instanceof ApiError ? failure.message : 'Something went wrong. Please try again.';
      set({ [isOlder ? 'olderError' : 'error']: inReadersLanguage(words) });
    } finally {
      if (wanted()) {
        set({ phase: 'resting' });
        loadNext();
      }
    }
  }

  function loadNext(): void {
    const { error, olderError } = get();
    if (next.newest) void load('newest');
    else if (next.older && error === null && olderError === null) loadMore();
  }

  /** Asks for the newest page, unless the same question is on its way. */
  function refresh(quiet = false): void {
    if (!isRefreshing(get()) || stale) void load('newest', quiet);
  }

  const renewAges = () => set({ rows: aged(get().rows) });

  function loadMore(): void {
    const { cursor, phase } = get();
    next.older = Boolean(cursor);
    if (next.older && phase === 'resting') void load('older');
  }

  function endView(): void {
    underWay?.abort();
    loads.drop();
    checks.drop();
  }

  function startView(query: FeedQuery): void {
    endView();
    next.older = false;
    set({ ...EMPTY, query });
    void load('newest');
  }

  return {
    store,
    /** Shows the timeline to this user, until the returned function ends it. */
    open(user: string | null): () => void {
      userId = user;
      const ages = setInterval(renewAges, MINUTE);
      if (get().hero?.viewerId === user) void load('newest');
      else startView(get().query);
      return endingAll(
        // A thread may go on without its first part. That keeps its place, unseen, until the server tells.
        onRemoved((postId) =>
          set({ rows: get().rows.filter((row) => row.id !== postId || row.chainCount > 0) }),
        ),
        onAudienceChanged(() => {
          stale = true;
        }),
        onPosted(() => {
          // The answer under way may have been made before the post.
          if (isRefreshing(get())) next.newest = true;
          else refresh();
        }),
        onConnection(() => {
          if (!isOffline()) refresh();
        }),
        () => clearInterval(ages),
        endView,
      );
    },
    operations: {
      setQuery(change: FeedQuery | ((held: FeedQuery) => FeedQuery)): void {
        const held = get().query;
        const query = typeof change === 'function' ? change(held) : change;
        if (query !== held) startView(query);
      },
      refresh: () => refresh(),
      /** For a reader who comes back, perhaps before the phone's connection: what is shown then stays, but for its ages. */
      refreshQuietly(): void {
        renewAges();
        refresh(true);
      },
      loadMore,
      /** A second tap does nothing while the first is on its way. */
      react(postId: string, kind: ReactionKind): void {
        const row = get().rows.find(({ id }) => id === postId);
        if (row && !isReacting(postId)) void reactInList(row, kind);
      },
    },
  };
}

export type Feed = ReturnType<typeof createFeed>;
