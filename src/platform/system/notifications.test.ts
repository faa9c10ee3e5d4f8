/*
 * Plays two tabs as two copies of the module over one fake shade and one list of holds, and
 * follows a slot as it is shown, replaced and closed.
 */
import { expect, test, vi } from 'vitest';

const held = vi.hoisted(() => [] as string[]);
vi.mock('../storage/holds', () => ({
  async hold(name: string) {
    held.push(name);
    // Takes out one entry alone: during a replacement the name stands here twice.
    return () => void held.splice(held.indexOf(name), 1);
  },
  isHeld: async (name: string) => held.includes(name),
}));

test('all tabs have one shade: a newer one brings up to date what an older one has shown', async () => {
  const shade = new Map<string, Shown>();
  class Shown {
    onclose = () => {};
    readonly tag: string;
    readonly body: string;
    constructor(_title: string, { tag, body }: { tag: string; body: string }) {
      [this.tag, this.body] = [tag, body];
      shade.get(tag)?.close();
      shade.set(tag, this);
    }
    close() {
      if (shade.get(this.tag) === this) shade.delete(this.tag);
      this.onclose();
    }
  }
  vi.stubGlobal('Notification', Shown);
  const openTab = () => {
    // A fresh copy has its own map of notifications, while `held` stays common.
    vi.resetModules();
    return import('./notifications');
  };
  const [older, newer] = [await openTab(), await openTab()];
  const message = { id: '1', slot: '/post/a?1', title: 'Omar', subject: { owner: 'me', linkHref: null } };
  await older.showNotification({ ...message, body: 'Dinner at 8' });
  expect(await newer.isInShade(message.slot)).toBe(true);
  await newer.showNotification({ ...message, body: 'Dinner at 9', quiet: true });
  // Replacing closed the older tab's notification, so that tab has none left to dismiss.
  await older.dismissNotifications();
  expect([...shade.values()].map(({ body }) => body)).toEqual(['Dinner at 9']);
  expect(await older.isInShade(message.slot)).toBe(true);
  shade.get(message.slot)?.close();
  // The hold is released in a promise callback, after `close` has returned.
  await vi.waitFor(async () => expect(await older.isInShade(message.slot)).toBe(false));
  vi.unstubAllGlobals();
});
