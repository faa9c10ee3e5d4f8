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
  /** All pages behind the first, as one. */
  later: ListPage<Item, Cursor> | null;
  loading: boolean;
  error: string | null;
}

const NO_PAGES = { later: null, loading: false, error: null };

/** The pages behind a list's first one, loaded one at a time. */
export function createPages<Item, Cursor>(load: (cursor: Cursor) => Promise<ListPage<Item, Cursor>>) {
  const store = createStore<LaterPages<Item, Cursor>>(NO_PAGES);
  const calls = createCalls();
  return {
    store,
    async loadAfter(first: ListPage<Item, Cursor> | null): Promise<void> {
      const { later, loading } = store.get();
      const cursor = (later ?? first)?.next ?? null;
      if (loading || cursor === null) return;
      const wanted = calls.begin();
      store.set({ later, loading: true, error: null });
      try {
        const { items, next } = await load(cursor);
        if (wanted()) store.set({ ...NO_PAGES, later: { items: [...(later?.items ?? []), ...items], next } });
      } catch (failure) {
        if (wanted()) store.set({ later, loading: false, error: failureMessage(failure) });
      }
    },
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

export interface PagesOptions<Item, Cursor> {
  /** What is listed, such as the first page's path: another one drops the later pages. */
  subject: string;
  /** The first page, usually from `useRemote`; null before it is there. */
  first: ListPage<Item, Cursor> | null;
  load(cursor: Cursor): Promise<ListPage<Item, Cursor>>;
  keyOf(item: Item): unknown;
}

/** A list that grows page by page. A refreshed first page keeps the later ones; `reset` drops them. */
export function usePages<Item, Cursor>({ subject, first, load, keyOf }: PagesOptions<Item, Cursor>) {
  const newestLoad = useLatest(load);
  const newestKey = useLatest(keyOf);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each subject has pages of its own
  const pages = useMemo(() => createPages(newestLoad), [subject, newestLoad]);
  useEffect(() => pages.reset, [pages]);
  const { later, loading, error } = pages.store.use();
  const firstItems = first?.items;
  const items = useMemo(
    () => withoutRepeats([...(firstItems ?? []), ...(later?.items ?? [])], newestKey),
    [firstItems, later, newestKey],
  );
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
