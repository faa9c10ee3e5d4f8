import { useEffect, useMemo } from 'react';
import { failureMessage } from '../failure';
import { useLatest } from '../latest';
import { createStore } from '../store';
import { createCalls } from '../wanted';

export interface ListPage<Item, Cursor> {
  items: readonly Item[];
  /** What asks for the page after this one: a cursor or a page number. Null on the last page. */
  next: Cursor | null;
}

interface LaterPages<Item, Cursor> {
  /** All pages behind the first, as one, and the first page as it was when they began. */
  later: (ListPage<Item, Cursor> & { after: ListPage<Item, Cursor> }) | null;
  loading: boolean;
  error: string | null;
}

const NO_PAGES = { later: null, loading: false, error: null };

/** The pages behind a list's first one, loaded one at a time. */
export function createPages<Item, Cursor>(
  load: (cursor: Cursor) => Promise<ListPage<Item, Cursor>>,
  fallback?: string,
) {
  const store = createStore<LaterPages<Item, Cursor>>(NO_PAGES);
  const calls = createCalls();
  return {
    store,
    async loadAfter(first: ListPage<Item, Cursor> | null): Promise<void> {
      const { later, loading } = store.get();
      const cursor = (later ?? first)?.next ?? null;
      if (loading || !first || cursor === null) return;
      const wanted = calls.begin();
      store.set({ later, loading: true, error: null });
      try {
        const { items, next } = await load(cursor);
        const all = { items: [...(later?.items ?? []), ...items], next, after: later?.after ?? first };
        if (wanted()) store.set({ ...NO_PAGES, later: all });
      } catch (failure) {
        if (wanted()) store.set({ later, loading: false, error: failureMessage(failure, fallback) });
      }
    },
    /** Reads the later pages anew behind a refreshed first one, as far as they reach. If that fails they stay. */
    async renewAfter(first: ListPage<Item, Cursor>): Promise<void> {
      const { later, loading } = store.get();
      if (!later || loading) return;
      const wanted = calls.begin();
      const items: Item[] = [];
      let { next } = first;
      while (next !== null && items.length < later.items.length) {
        const page = await load(next).catch(() => null);
        if (!page || !wanted()) return;
        items.push(...page.items);
        next = page.next;
      }
      store.patch({ later: { items, next, after: first } });
    },
    forgetError: () => store.patch({ error: null }),
    reset(): void {
      calls.drop();
      store.set(NO_PAGES);
    },
  };
}

/** Each item once, where it stands first: pages overlap when something was added in front meanwhile. */
export function withoutRepeats<Item>(items: readonly Item[], keyOf: (item: Item) => unknown): Item[] {
  const seen = new Set<unknown>();
  return items.filter((item) => !seen.has(keyOf(item)) && seen.add(keyOf(item)));
}

/**
 * The items behind a refreshed first page: those that newer ones have pushed off it, then the later pages. Null when
 * so much is new that the page no longer reaches them, and the rest has to be loaded again.
 */
export function behind<Item, Cursor>(
  first: ListPage<Item, Cursor>,
  { items, after }: NonNullable<LaterPages<Item, Cursor>['later']>,
  keyOf: (item: Item) => unknown,
): readonly Item[] | null {
  const last = first.items.at(-1);
  const isLast = (item: Item) => last !== undefined && keyOf(item) === keyOf(last);
  const end = after.items.findIndex(isLast);
  if (end >= 0) return [...after.items.slice(end + 1), ...items];
  return first.next === after.next || items.some(isLast) ? items : null;
}

export interface PagesOptions<Item, Cursor> {
  /** Names the list, as the first page's path does: another one drops the later pages. */
  subject: string;
  /** The first page, usually from `useRemote`; null before it is there. */
  first: ListPage<Item, Cursor> | null;
  load(cursor: Cursor): Promise<ListPage<Item, Cursor>>;
  keyOf(item: Item): unknown;
  /** Has the later pages read anew with each refresh of the first: what stands there may be changed or deleted. */
  renews?: boolean;
  /** Said when the failure of a later page has no words of its own. */
  fallback?: string;
}

/** A list that grows page by page. A refreshed first page keeps the later ones; `reset` drops them. */
export function usePages<Item, Cursor>({
  subject,
  first,
  load,
  keyOf,
  renews = false,
  fallback,
}: PagesOptions<Item, Cursor>) {
  const newestLoad = useLatest(load);
  const newestKey = useLatest(keyOf);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each subject has pages of its own
  const pages = useMemo(() => createPages(newestLoad, fallback), [subject, newestLoad]);
  useEffect(() => pages.reset, [pages]);
  const { later, loading, error } = pages.store.use();
  const firstItems = first?.items;
  const firstNext = first?.next ?? null;
  const rest = useMemo(
    () => (firstItems && later ? behind({ items: firstItems, next: firstNext }, later, newestKey) : []),
    [firstItems, firstNext, later, newestKey],
  );
  const items = useMemo(
    () => withoutRepeats([...(firstItems ?? []), ...(rest ?? [])], newestKey),
    [firstItems, rest, newestKey],
  );
  useEffect(() => (rest ? undefined : pages.reset()), [rest, pages]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a first page that came through is reason to try again
  useEffect(() => {
    pages.forgetError();
    if (renews && first) void pages.renewAfter(first);
  }, [firstItems, pages]);
  const retry = useLatest(() => pages.loadAfter(first));
  /** For a list's end, which calls again and again: after a failure only `retry` asks anew. */
  const more = useLatest(() => (pages.store.get().error ? undefined : retry()));
  return {
    items,
    loading,
    error,
    complete: (later ?? first)?.next === null,
    more,
    retry,
    reset: pages.reset,
  };
}
