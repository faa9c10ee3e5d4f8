import { useEffect } from 'react';
import { freed, isHeld } from '@/platform/storage/holds';
import { onFolderChangedElsewhere } from '@/platform/storage/otherTabs';
import { accountGeneration, accountScope } from '../account';
import { createStore, type Store } from '../store';
import type { createShelf, Kept } from './shelf';

/**
 * `waiting` for its writer to try again, `sending` in this tab or another one, or `refused`: as it stands, the server
 * will not take it.
 */
export interface OnItsWay<Draft = unknown> extends Kept<Draft> {
  state: 'waiting' | 'sending' | 'refused';
}

export const stateOf = ({ failure }: Kept) => (failure?.isFinal ? 'refused' : 'waiting');

const byAge = (one: Kept, other: Kept) => one.createdAt - other.createdAt;

function useFollowed<Value>(store: Store<Value>, follow: (userId: string) => void, userId: string | null) {
  useEffect(() => {
    if (userId && accountScope(userId)) follow(userId);
  }, [userId, follow]);
  return store.use();
}

interface Sends<Draft> {
  /** By this tab. */
  isSending(key: string): boolean;
  /** The name under which the tab that sends a record holds it. */
  lockOf(key: string): string;
  /** Whether a record that still lies on the device has nothing to wait for any more. */
  isOver(record: Kept<Draft>): Promise<boolean>;
}

/** The records of one kind as screens see them, for one account at a time. Other tabs may change them too. */
export function createEntries<Draft>(
  shelf: ReturnType<typeof createShelf<Draft>>,
  { isSending, lockOf, isOver }: Sends<Draft>,
) {
  type Entry = OnItsWay<Draft>;
  const store = createStore<readonly Entry[]>([]);
  /** The keys of records that the device had no room for. They live as long as this tab. */
  const unkept = new Set<string>();
  let owner: { userId: string; generation: number; stopListening(): void } | undefined;
  let changes = 0;
  /** The device is read again and again: the number of the last reading that has begun, and of the one that is shown. */
  const readings = { begun: 0, shown: 0 };

  /** Shows a record as it is now, or no more. */
  function put(key: string, entry?: Entry): void {
    changes += 1;
    const held = store.get();
    const all = held.flatMap((each) => (each.key === key ? (entry ?? []) : each));
    if (entry && !held.some((each) => each.key === key)) all.push(entry);
    store.set(all.sort(byAge));
  }

  async function entryOf(userId: string, record: Kept<Draft>): Promise<Entry[]> {
    const { key } = record;
    if (isSending(key)) return [{ ...record, state: 'sending' }];
    if (await isHeld(lockOf(key))) {
      // Another tab sends it. Should that one be closed meanwhile, nothing else would tell.
      freed(lockOf(key)).then(
        () => read(userId),
        () => {},
      );
      return [{ ...record, state: 'sending' }];
    }
    const before = changes;
    if (await isOver(record)) {
      // Other words may have gone out under the key meanwhile. Then all is read once more.
      if (before === changes) shelf.remove(userId, key);
      return [];
    }
    return [{ ...record, state: stateOf(record) }];
  }

  async function read(userId: string): Promise<void> {
    const before = changes;
    readings.begun += 1;
    const reading = readings.begun;
    const found = await shelf.read(userId);
    const entries = (await Promise.all(found.map((record) => entryOf(userId, record)))).flat();
    if (owner?.userId !== userId) return;
    if (before !== changes) return read(userId);
    // One that began later may have been faster, and has found more.
    if (reading < readings.shown) return;
    readings.shown = reading;
    const isHere = ({ key }: Entry) => unkept.has(key);
    // A send that has just begun may not have reached the disk.
    const hasBegun = ({ key }: Entry) => isSending(key) && !found.some((each) => each.key === key);
    const here = store.get().filter((entry) => isHere(entry) || hasBegun(entry));
    store.set([...entries.filter((entry) => !isHere(entry)), ...here].sort(byAge));
  }

  function follow(userId: string): void {
    if (owner?.userId === userId && owner.generation === accountGeneration()) return;
    owner?.stopListening();
    unkept.clear();
    const reread = () => void read(userId).catch(() => {});
    owner = {
      userId,
      generation: accountGeneration(),
      stopListening: onFolderChangedElsewhere(shelf.folderOf(userId), reread),
    };
    store.set([]);
    reread();
  }

  /** The last account's are still here until the next one is followed. */
  const ownOf = (userId: string | null, held: readonly Entry[]) => (owner?.userId === userId ? held : []);

  return {
    get: store.get,
    subscribe: store.subscribe,
    unkept,
    put,
    read,
    follow,
    use: (userId: string | null) => ownOf(userId, useFollowed(store, follow, userId)),
  };
}
