export interface TextStore {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  deleteItem(key: string): Promise<void>;
}

/** Up to 500 characters, which stay under 2,048 bytes in any script. */
const PART = /[\s\S]{1,500}/gu;
const HEAD = /^zemb-parts:(\w+):(\d+)$/;

const partKeys = (key: string, side: string, count: number) =>
  Array.from({ length: count }, (_, place) => `${key}.part-${side}${place}`);

/**
 * A store for values of any length on top of one that may refuse more than 2 kB. A long value lies in parts, and
 * its key names them. New parts go beside the old ones and the key changes last, so a cut write loses nothing.
 */
export function withLongValues(store: TextStore): TextStore {
  const queues = new Map<string, Promise<unknown>>();

  function inTurn<T>(key: string, work: () => Promise<T>): Promise<T> {
    const result = (queues.get(key) ?? Promise.resolve()).then(work, work);
    queues.set(key, result);
    return result;
  }

  function partsOf(key: string, head: string | null) {
    const [, side, count] = head?.match(HEAD) ?? [];
    return { side, keys: side ? partKeys(key, side, Number(count)) : [] };
  }

  async function read(key: string): Promise<string | null> {
    const head = await store.getItem(key);
    const { side, keys } = partsOf(key, head);
    if (!side) return head;
    const parts = await Promise.all(keys.map((part) => store.getItem(part)));
    return parts.includes(null) ? null : parts.join('');
  }

  async function replace(key: string, value: string | null): Promise<void> {
    const head = await store.getItem(key).catch(() => undefined);
    const old = partsOf(key, head ?? null);
    const parts = value?.match(PART) ?? [];
    if (value === null) await store.deleteItem(key);
    else if (parts.length < 2 && !HEAD.test(value)) await store.setItem(key, value);
    else {
      // What cannot be read just now may lie on either side.
      const side = head === undefined ? Date.now().toString(36) : old.side === 'a' ? 'b' : 'a';
      const keys = partKeys(key, side, parts.length);
      await Promise.all(keys.map((part, place) => store.setItem(part, parts[place])));
      await store.setItem(key, `zemb-parts:${side}:${parts.length}`);
    }
    await Promise.all(old.keys.map((part) => store.deleteItem(part).catch(() => {})));
  }

  return {
    getItem: (key) => inTurn(key, () => read(key)),
    setItem: (key, value) => inTurn(key, () => replace(key, value)),
    deleteItem: (key) => inTurn(key, () => replace(key, null)),
  };
}
