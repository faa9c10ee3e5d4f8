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
  /** The device had no room for it: it lives as long as this tab. */
  isUnkept?: true;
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
  let owner: { userId: string; generation: number; stopListening(): void } | undefined;
  let changes = 0;
  /** The device is read again and again: the number of the last reading that has begun, and of the one that is shown. */
  const readings = { begun: 0, shown: 0 };
  /** The locks for whose release this tab waits. Half a message is held for hours. */
  const awaited = new Set<string>();

  /** Shows a record as it is now, or no more. */
  function put(key: string, entry?: Entry): void {
    changes += 1;
    const others = store.get().filter((each) => each.key !== key);
    store.set((entry ? [...others, entry] : others).sort(byAge));
  }

  /** Nothing for what is over. */
  async function stateNow(userId: string, record: Kept<Draft>): Promise<Entry['state'] | undefined> {
    const lock = lockOf(record.key);
    if (!(await isHeld(lock))) return (await isOver(record)) ? undefined : stateOf(record);
    // Another tab sends it. Should that one be closed meanwhile, nothing else would tell.
    if (!awaited.has(lock)) {
      awaited.add(lock);
      freed(lock).then(
        () => {
          awaited.delete(lock);
          return read(userId);
        },
        () => {},
      );
    }
    return 'sending';
  }

  async function read(userId: string): Promise<void> {
    const before = changes;
    readings.begun += 1;
    const reading = readings.begun;
    const found = (await shelf.read(userId)).filter(({ key }) => !isSending(key));
    const states = await Promise.all(found.map((record) => stateNow(userId, record)));
    if (owner?.userId !== userId) return;
    // Other words may have gone out under a key meanwhile.
    if (before !== changes) return read(userId);
    // One that began later may have been faster, and has found more.
    if (reading < readings.shown) return;
    readings.shown = reading;
    const here = store.get().filter(({ key, isUnkept }) => isUnkept || isSending(key));
    const others = found.flatMap((record, place): Entry[] => {
      const state = states[place];
      if (!state) shelf.remove(userId, record.key);
      return state && !here.some(({ key }) => key === record.key) ? [{ ...record, state }] : [];
    });
    store.set([...others, ...here].sort(byAge));
  }

  function follow(userId: string): void {
    if (owner?.userId === userId && owner.generation === accountGeneration()) return;
    owner?.stopListening();
    const reread = () => void read(userId).catch(() => {});
    owner = {
      userId,
      generation: accountGeneration(),
      stopListening: onFolderChangedElsewhere(shelf.folderOf(userId), reread),
    };
    store.set([]);
    reread();
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    put,
    read,
    follow,
    use: (userId: string | null): readonly Entry[] => {
      const held = useFollowed(store, follow, userId);
      // The last account's are still here until the next one is followed.
      return owner?.userId === userId ? held : [];
    },
  };
}
