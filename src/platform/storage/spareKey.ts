import type { TextStore } from './longValues';

const TRIAL = 'zemb.trial';
const IN_USE = 'zemb.in-use';
const LOOKS = 3;
const BETWEEN_LOOKS_MS = 1000;

const works = (store: TextStore) =>
  store.setItem(TRIAL, 'yes').then(
    () => true,
    () => false,
  );

/** Looks until the store answers again, for two seconds at most. It is lost where only the spare one does. */
async function isLost(store: TextStore, spare: TextStore): Promise<boolean> {
  let isOnlySpare = true;
  for (let looks = 1; ; looks++) {
    isOnlySpare = (await works(spare)) && isOnlySpare;
    if (await works(store)) return false;
    if (looks === LOOKS) return isOnlySpare;
    await new Promise<void>((resolve) => setTimeout(resolve, BETWEEN_LOOKS_MS));
  }
}

/**
 * A store that goes on under a second key once the phone's key store refuses the first one for good, as it does with a
 * damaged one. Nobody can read any more what lies under that, and every further read and write would fail as well.
 */
export function withSpareKey(first: TextStore, spare: TextStore): TextStore {
  let inUse: Promise<TextStore> | undefined;
  let looking: Promise<boolean> | undefined;

  function current(): Promise<TextStore> {
    inUse ??= spare.getItem(IN_USE).then(
      (mark) => (mark ? spare : first),
      // What cannot be read is there.
      () => spare,
    );
    return inUse;
  }

  async function attempt<Answer>(work: (store: TextStore) => Promise<Answer>): Promise<Answer> {
    const store = await current();
    try {
      return await work(store);
    } catch {
      looking ??= isLost(first, spare).finally(() => {
        looking = undefined;
      });
      if ((await looking) && store === first) {
        await spare.setItem(IN_USE, 'yes');
        inUse = Promise.resolve(spare);
      }
      // The key store may only have been busy.
      return work(await current());
    }
  }

  return {
    getItem: (key) => attempt((store) => store.getItem(key)),
    setItem: (key, value) => attempt((store) => store.setItem(key, value)),
    // Needs no key, and fails only for want of room.
    deleteItem: async (key) => (await current()).deleteItem(key),
  };
}
