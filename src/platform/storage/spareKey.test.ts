/*
 * Puts two stores in memory, each behind a key that refuses a set number of uses, to check when
 * the wrapper goes over to the spare one and when it stays with the first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { withSpareKey } from './spareKey';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** What lies under one key, which the system may refuse so many times. */
function under() {
  const held = new Map<string, string>();
  const key = { refusals: 0 };
  const unlock = () => {
    if (key.refusals-- > 0) throw new Error('Refused');
  };
  return {
    key,
    async getItem(name: string) {
      // A missing name is answered without the key, so looking for a mark that is not there uses
      // up no refusal.
      if (held.has(name)) unlock();
      return held.get(name) ?? null;
    },
    async setItem(name: string, value: string) {
      unlock();
      held.set(name, value);
    },
    deleteItem: async (name: string) => void held.delete(name),
  };
}

async function settled<Answer>(work: Promise<Answer>) {
  // Taken up before the clock runs, so a rejection during the looks does not go unhandled.
  const outcome = Promise.allSettled([work]);
  await vi.runAllTimersAsync();
  return (await outcome)[0];
}

test('under a key that is refused for good nothing is left, and what is kept from then on lasts', async () => {
  const [first, spare] = [under(), under()];
  const store = withSpareKey(first, spare);
  await store.setItem('keyring', 'old');
  first.key.refusals = Number.POSITIVE_INFINITY;
  expect(await settled(store.getItem('keyring'))).toMatchObject({ value: null });
  await store.setItem('keyring', 'new');
  await store.setItem('later', 'newer');
  // The new start's read of the mark meets this refusal, and takes the mark as there.
  spare.key.refusals = 1;
  const nextStart = withSpareKey(first, spare);
  // Busy for a moment, it must not look empty.
  expect(await settled(nextStart.getItem('later'))).toMatchObject({ value: 'newer' });
  expect(await nextStart.getItem('keyring')).toBe('new');
  await nextStart.deleteItem('keyring');
  expect(await store.getItem('keyring')).toBeNull();
});

// Refusals of the first key, then of the spare. With 2, the read uses one and the first look the
// other, so the second look finds the first store working. With 9, both fail all three looks, and
// the spare is not taken up.
test.each([
  ['that is busy for a moment', 2, 2, { value: 'old' }],
  ['that refuses one key for a moment', 2, 0, { value: 'old' }],
  ['that answers to no key at all', 9, 9, { status: 'rejected' }],
])('a key store %s takes nothing away', async (_name, refusals, ofSpare, outcome) => {
  const [first, spare] = [under(), under()];
  const store = withSpareKey(first, spare);
  await store.setItem('keyring', 'old');
  [first.key.refusals, spare.key.refusals] = [refusals, ofSpare];
  expect(await settled(store.getItem('keyring'))).toMatchObject(outcome);
  first.key.refusals = 0;
  expect(await store.getItem('keyring')).toBe('old');
});
