import { useEffect, useMemo } from 'react';
import { failureMessage } from '../failure';
import { joined } from '../joined';
import { useLatest } from '../latest';
import { createStore } from '../store';
import { createCalls } from '../wanted';

export interface ListPage<Item, Cursor> {
  items: readonly Item[];
  /** What asks for the page after this one: a cursor or a page number. Null on the last page. */
  next: Cursor | null;
}

interface PagesRead<Item, Cursor> {
  /** From the first on, each read behind the one before; none while the reader has not asked for a second. */
  read: readonly ListPage<Item, Cursor>[];
  /** A further page was asked for. */
  loading: boolean;
  error: string | null;
}

const NOTHING_READ = { read: [], loading: false, error: null };

/**
 * A list that grows page by page. Behind a new first page the others are read anew, as many as there were: what stands
 * there may have been changed or deleted too. Until they have come, the new page stands before what was read earlier.
 */
export function createPages<Item, Cursor>(
  load: (cursor: Cursor) => Promise<ListPage<Item, Cursor>>,
  fallback?: string,
) {
  const store = createStore<PagesRead<Item, Cursor>>(NOTHING_READ);
  const calls = createCalls();
  let first: ListPage<Item, Cursor> | null = null;

  /** Reads what stands behind the first page: as many pages as there were, and one more where that was asked for. */
  async function readBehind(): Promise<void> {
    const start = first;
    const { read: before, loading } = store.get();
    if (!start || !(before.length || loading)) return;
    const wanted = calls.begin();
    const read = before[0] === start ? [...before] : [start];
    const enough = Math.max(before.length, 1) + Number(loading);
    try {
      for (let { next } = read[read.length - 1]; next !== null && read.length < enough; ) {
        const page = await load(next);
        if (!wanted()) return;
        read.push(page);
        next = page.next;
      }
      // Another page may have been asked for while these were only read anew.
      store.patch({ read, loading: store.get().loading && !loading });
    } catch (failure) {
      // What was only read anew stays as it was. Behind a newer first page all is tried once more.
      if (wanted() && loading && first === start)
        store.patch({ loading: false, error: failureMessage(failure, fallback) });
    }
  }
  /** One reading at a time. What came or was asked for meanwhile has another one follow. */
  const catchUp = joined(readBehind).afresh;

  return {
    store,
    /** Takes a new first page, which is also reason to try again what failed. */
    follow(page: ListPage<Item, Cursor>): void {
      first = page;
      store.patch({ error: null });
      void catchUp();
    },
    async more(): Promise<void> {
      const { read, loading } = store.get();
      const last = read.at(-1) ?? first;
      if (loading || !last || last.next === null) return;
      store.patch({ loading: true, error: null });
      await catchUp();
    },
    reset(): void {
      calls.drop();
      store.set(NOTHING_READ);
    },
  };
}

/** The newest first page, and what was read earlier behind its last item. Each item stands where it is met first. */
export function listed<Item, Cursor>(
  first: ListPage<Item, Cursor>,
  read: readonly ListPage<Item, Cursor>[],
  keyOf: (item: Item) => unknown,
): Item[] {
  const keys = first.items.map(keyOf);
  const earlier = read.flatMap(({ items }) => items);
  const end = earlier.findIndex((item) => keyOf(item) === keys.at(-1));
  const met = new Set(keys);
  const behind = earlier.slice(end + 1).filter((item) => !met.has(keyOf(item)) && met.add(keyOf(item)));
  return [...first.items, ...behind];
}

export interface PagesOptions<Item, Cursor> {
  /** Names the list, as the first page's path does: another one drops the further pages. */
  subject: string;
  /** The first page, usually from `useRemote`; null before it is there. */
  first: ListPage<Item, Cursor> | null;
  load(cursor: Cursor): Promise<ListPage<Item, Cursor>>;
  keyOf(item: Item): unknown;
  /** Said when the failure of a further page has no words of its own. */
  fallback?: string;
}

/** A list that grows page by page. `reset` leaves only its first page. */
export function usePages<Item, Cursor>({
  subject,
  first,
  load,
  keyOf,
  fallback,
}: PagesOptions<Item, Cursor>) {
  const newestLoad = useLatest(load);
  const newestKey = useLatest(keyOf);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each subject has pages of its own
  const pages = useMemo(() => createPages(newestLoad, fallback), [subject, newestLoad]);
  useEffect(() => pages.reset, [pages]);
  const { read, loading, error } = pages.store.use();
  const firstItems = first?.items;
  const firstNext = first?.next ?? null;
  const page = useMemo(
    () => (firstItems ? { items: firstItems, next: firstNext } : null),
    [firstItems, firstNext],
  );
  useEffect(() => (page ? pages.follow(page) : pages.reset()), [page, pages]);
  const items = useMemo(() => (page ? listed(page, read, newestKey) : []), [page, read, newestKey]);
  /** For a list's end, which calls again and again: after a failure only `retry` asks anew. */
  const more = useLatest(() => (pages.store.get().error ? undefined : pages.more()));
  return {
    items,
    loading,
    error,
    complete: (read.at(-1) ?? page)?.next === null,
    more,
    retry: pages.more,
    reset: pages.reset,
  };
}
