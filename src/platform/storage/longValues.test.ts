/*
 * Runs the splitting of long values over a small store in memory that can lock or run out of
 * writes, and looks both at what is read back and at what is left lying.
 */
import { expect, test } from 'vitest';
import { withLongValues } from './longValues';

/** Holds UTF-8, as a device does, and refuses more than 2 kB. */
function smallStore() {
  const held = new Map<string, string>();
  const device = { writesLeft: Number.POSITIVE_INFINITY, isLocked: false };
  const store = withLongValues({
    async getItem(key) {
      if (device.isLocked) throw new Error('Locked');
      return held.get(key) ?? null;
    },
    async setItem(key, value) {
      const bytes = new TextEncoder().encode(value);
      if (bytes.length > 2048 || device.writesLeft-- <= 0) throw new Error('Refused');
      // An emoji cut in two would not survive this way there and back.
      held.set(key, new TextDecoder().decode(bytes));
    },
    deleteItem: async (key) => void held.delete(key),
  });
  return { held, device, ...store };
}

test.each([
  ['nothing', ''],
  ['a short text', 'yes'],
  ['a long one with emoji across its cuts', `x${'🐑\n'.repeat(3000)}`],
  ['one that looks like a list of parts', 'zemb-parts:a:2'],
])('%s comes back whole and leaves nothing behind', async (_name, value) => {
  const { held, getItem, setItem, deleteItem } = smallStore();
  // Neither write is awaited: the queue of the key must keep them in order.
  void setItem('notes', 'قديم'.repeat(4000));
  void setItem('notes', value);
  expect(await getItem('notes')).toBe(value);
  await deleteItem('notes');
  expect([...held.keys()]).toEqual([]);
});

test.each([
  ['', false],
  [' that could not be read', true],
])('a write that is cut short leaves the old value%s', async (_name, isLocked) => {
  const { device, getItem, setItem } = smallStore();
  await setItem('notes', 'a'.repeat(3000));
  // The 3000 letters make six parts, so two are stored, the rest are refused, and the key still
  // names the old ones.
  Object.assign(device, { writesLeft: 2, isLocked });
  await expect(setItem('notes', 'b'.repeat(3000))).rejects.toThrow();
  device.isLocked = false;
  expect(await getItem('notes')).toBe('a'.repeat(3000));
});
