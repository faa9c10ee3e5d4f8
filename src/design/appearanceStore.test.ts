/*
 * Runs the appearance store on an in-memory storage that can be slow or fail, and compares what
 * ends up under the keys with what the state shows. An account is opened before anything is
 * changed, since a change belongs to the account that is current when it is made. The last two
 * tests need no store: they feed stored texts to the parsers and moments in time to
 * `effectiveLook`.
 */
import { expect, test, vi } from 'vitest';
import { accountKey, createAppearanceStore, parseRecord, parseTextSize } from './appearanceStore';
import { DEFAULT_REMOTE_CONFIG } from './publication/schema';
import { effectiveLook } from './publishedLook';

/** Storage whose writes take their time, the first ones longest. */
function slowStorage(stored: Record<string, string> = {}) {
  // `setItem` lowers this before it waits, so the first write takes 10 ms and later ones 0.
  // Started side by side, the first would land last and undo the others.
  let delay = 20;
  return {
    stored,
    failing: false,
    async getItem(key: string) {
      if (this.failing) throw new Error('locked');
      return stored[key] ?? null;
    },
    async setItem(key: string, value: string) {
      delay = Math.max(0, delay - 10);
      await new Promise((resolve) => setTimeout(resolve, delay));
      // Looked at after the wait, so setting `failing` also breaks a write that is already under
      // way.
      if (this.failing) throw new Error('full');
      stored[key] = value;
    },
  };
}

const record = (look: string, style: string, locale: string) =>
  JSON.stringify({ version: 1, look, style, locale });

test('changes made together all last', async () => {
  const storage = slowStorage();
  const store = createAppearanceStore(storage, () => null);
  await store.openAccount('ab1');
  // `applySynced` waits for its text size before it queues its style, so that style is written
  // last and replaces "glass".
  await Promise.all([
    store.save('midnight', 'glass'),
    store.setLocale('ar'),
    store.applySynced({ textSize: 18, style: 'clean' }),
  ]);
  // The key ends in the hex codes of "ab1": 61, 62, 31.
  expect(JSON.parse(storage.stored['zemb.appearance.616231'])).toEqual({
    version: 1,
    look: 'midnight',
    style: 'clean',
    locale: 'ar',
  });
  expect(storage.stored['zemb.textSize']).toBe('18');
  expect(store.state.get().account).toMatchObject({ look: 'midnight', style: 'clean', locale: 'ar' });
});

test('each account keeps its own look, also when a write ends after the switch', async () => {
  const storage = slowStorage({ [accountKey('b')]: record('twilight', 'solid', 'en') });
  const store = createAppearanceStore(storage, () => null);
  await store.openAccount('a');
  // Not awaited: the write has taken "a" as its owner, and must still store under that key once
  // "b" is current, without touching the state.
  const late = store.save('ramadan', 'glass');
  await store.openAccount('b');
  await late;
  expect(store.state.get()).toMatchObject({ owner: 'b', account: { look: 'twilight', style: 'solid' } });
  await store.openAccount('a');
  expect(store.state.get()).toMatchObject({ owner: 'a', account: { look: 'ramadan', style: 'glass' } });
});

test('an unreadable record leaves nothing of the account before it', async () => {
  const storage = slowStorage({ [accountKey('a')]: record('twilight', 'glass', 'ar') });
  const store = createAppearanceStore(storage, () => null);
  await store.openAccount('a');
  storage.failing = true;
  await store.openAccount('b');
  expect(store.state.get()).toMatchObject({
    owner: 'b',
    account: { look: null, style: 'solid', locale: 'en', choice: {} },
  });
  // Opening turns a failed read into the defaults, but a write passes the failure on, so nothing
  // is stored or shown.
  await expect(store.save('light', 'solid')).rejects.toThrow();
  expect(store.state.get().account.look).toBeNull();
});

test('a record that could not be read at first is not written over unseen', async () => {
  const storage = slowStorage({ [accountKey('a')]: record('twilight', 'glass', 'ar') });
  const store = createAppearanceStore(storage, () => null);
  storage.failing = true;
  await store.openAccount('a');
  storage.failing = false;
  // Fails one read only; the `choose` below reads the real record again and changes just its
  // style.
  vi.spyOn(storage, 'getItem').mockRejectedValueOnce(new Error('busy'));
  await expect(store.setLocale('en')).rejects.toThrow('busy');
  await store.choose({ style: 'clean' });
  expect(JSON.parse(storage.stored[accountKey('a')])).toMatchObject({ look: 'twilight', locale: 'ar' });
});

test('changing the language pins the published default look', async () => {
  const storage = slowStorage();
  let published = 'ramadan';
  const store = createAppearanceStore(storage, () => published);
  await store.openAccount('a');
  // The write stores the look in force, "ramadan", in place of null, so a later published default
  // no longer matters.
  await store.setLocale('ar');
  published = 'midnight';
  expect(store.lookInForce(store.state.get().account)).toBe('ramadan');
});

test('stored records and sizes of every age are read', () => {
  // Of another version only the language is kept; the style falls to "solid" but still counts as
  // chosen.
  expect(parseRecord('{"version":2,"look":"midnight","style":"glass","locale":"ar"}')).toEqual({
    look: null,
    style: 'solid',
    locale: 'ar',
    choice: { style: 'solid', locale: 'ar' },
  });
  expect(parseRecord('{broken').choice).toEqual({});
  // A word maps to its points, 30 is clamped to 22, a non-number gives the default 15, and 16.4 is
  // rounded.
  expect(['extraLarge', '30', 'abc', '16.4'].map(parseTextSize)).toEqual([21, 22, 15, 16]);
});

test('a campaign wins while it runs, and unknown looks fall back on the original', () => {
  const sea = { slug: 'sea', label: 'Sea', description: null, tokens: {} };
  const campaign = {
    lookSlug: 'sea',
    iconKey: 'primary' as const,
    startsAt: '2026-01-01T00:00:00Z',
    endsAt: '2026-01-02T00:00:00Z',
  };
  const at = (time: string, look = 'midnight', looks = [sea]) => {
    const appearance = { ...DEFAULT_REMOTE_CONFIG.appearance, looks, forcedCampaign: campaign };
    return effectiveLook(look, { ...DEFAULT_REMOTE_CONFIG, appearance }, Date.parse(time));
  };
  // The start belongs to the campaign and the end does not.
  expect(at('2026-01-01T00:00:00Z')).toEqual({ palette: 'original', published: sea });
  expect(at('2026-01-02T00:00:00Z')).toEqual({ palette: 'midnight', published: undefined });
  // The campaign runs but its look is not among the published ones, so neither it nor "midnight"
  // is used.
  expect(at('2026-01-01T12:00:00Z', 'midnight', []).palette).toBe('original');
  expect(at('2026-02-01T00:00:00Z', 'gone').palette).toBe('original');
});
