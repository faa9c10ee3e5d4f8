import { useEffect } from 'react';
import { onItemChangedElsewhere } from '@/platform/storage/otherTabs';
import { getItem, setItem } from '@/platform/storage/secureStore';
import { joined } from '../joined';
import { createStore, type Store } from '../store';

export interface StoredFormat<T> {
  /** Shown until the store is read, and when it holds nothing that makes sense. */
  fallback: T;
  /** May throw or give undefined for a text that makes no sense. */
  parse(text: string): T | undefined;
  /** Without it a text is stored as it is, and everything else as JSON. */
  format?(value: T): string;
}

export interface StoredValue<T> {
  get(): T;
  subscribe(listener: () => void): () => void;
  /** The value; reads the store when first used, and whenever another tab has changed it. */
  use(): T;
  /** Whether the first read has ended, well or not. */
  useLoaded(): boolean;
  /** Reads the store unless it was read before. Never rejects: after a failure the next call tries again. */
  load(): Promise<T>;
  /** A choice that replaces whatever is stored. Shows at once; answers whether it was written. */
  set(value: T): Promise<boolean>;
  /**
   * A change to a list or record. Shows at once, but is written only on top of what was really read, so `change`
   * may run a second time. Answers whether it was written.
   */
  update(change: (held: T) => T): Promise<boolean>;
}

const asText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));

function useAfterLoad<T>(store: Store<T>, key: string, load: () => void): T {
  useEffect(() => {
    load();
    return onItemChangedElsewhere(key, load);
  }, [key, load]);
  return store.use();
}

/** A value in the device's secure store, shared by all who use it. Make it once, in a module. */
export function storedValue<T>(
  key: string,
  { fallback, parse, format = asText }: StoredFormat<T>,
): StoredValue<T> {
  const store = createStore(fallback);
  const loaded = createStore(false);
  /** The changes that wait for a read; null once the stored value is known. */
  let waiting: ((held: T) => T)[] | null = [];
  let newest = fallback;
  // A phone takes a tenth of a second for it, and a score may rise several times meanwhile: only its last value follows.
  const write = joined(() => setItem(key, format(newest)));
  let written = Promise.resolve(true);
  // Another tab's change is read before the next one here, which would else undo it.
  onItemChangedElsewhere(key, () => {
    waiting ??= [];
  });

  function parsed(text: string | null): T {
    try {
      const value = text === null ? undefined : parse(text);
      return value === undefined ? fallback : value;
    } catch {
      return fallback;
    }
  }

  function set(value: T): Promise<boolean> {
    waiting = null;
    newest = value;
    written = write.afresh().then(
      () => true,
      () => false,
    );
    store.set(value);
    loaded.set(true);
    return written;
  }

  function take(text: string | null) {
    const changes = waiting;
    // A choice made meanwhile is newer.
    if (!changes) return;
    waiting = null;
    const value = changes.reduce((held, change) => change(held), parsed(text));
    if (changes.length) void set(value);
    else store.set(value);
  }

  const read = joined(async () => {
    await getItem(key).then(take, () => {});
    loaded.set(true);
  });

  async function load(): Promise<T> {
    if (waiting) await read();
    return store.get();
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    use: () => useAfterLoad(store, key, load),
    useLoaded: () => useAfterLoad(loaded, key, load),
    load,
    set,
    async update(change) {
      if (!waiting) return set(change(store.get()));
      // Shown first: a change that throws must not be kept.
      store.set(change);
      waiting?.push(change);
      await load();
      return waiting ? false : written;
    },
  };
}

/** One stored value for each account, or game, or table: the answer is called with its id. */
export function storedPer<T>(
  keyOf: (id: string) => string,
  format: StoredFormat<T>,
): (id: string) => StoredValue<T> {
  const values = new Map<string, StoredValue<T>>();
  return (id) => {
    // The store refuses keys with other signs.
    const key = keyOf(id).replace(/[^\w.-]/g, '_');
    if (!values.has(key)) values.set(key, storedValue(key, format));
    return values.get(key)!;
  };
}

/** The format of a switch. */
export const storedFlag = (fallback: boolean): StoredFormat<boolean> => ({
  fallback,
  parse: (text) => (text === 'true' ? true : text === 'false' ? false : undefined),
});
