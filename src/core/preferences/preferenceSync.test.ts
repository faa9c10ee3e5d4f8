/*
 * Checks how choices travel between a device and the account's server record, first in the pure
 * merge, then in whole passes against a fake server, fake storage and a recording device. Each
 * pass compares three things: the device's values, the server's answer and the stored snapshot of
 * what both last agreed on. Most cases seed or inspect that snapshot, since it alone tells a
 * change made here from one made elsewhere.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer, noConnection } from '@/core/fakes';
import { mergePreferences, type SyncedPreferences } from './preferenceMerge';
import { type DevicePreferences, noteFound, syncAfter, syncPreferences } from './preferenceSync';

type Some = Partial<SyncedPreferences>;

// An empty agreed record means no change can be proved here, so in the first row the server's
// midnight beats glow. In the second, 18 differs from the agreed 15 and goes up, while the
// server's 15 is ignored. A value the server lacks goes up only when it differs from the default:
// coverWords false does, true does not.
test.each<[string, Some, Some, Some, Some, Some, Some]>([
  // device, server, agreed last; then merged, sent, taken
  [
    'a new phone takes the server over',
    { theme: 'glow' },
    { theme: 'midnight' },
    {},
    { theme: 'midnight' },
    {},
    { theme: 'midnight' },
  ],
  [
    'a change made here goes up',
    { textSize: 18 },
    { textSize: 15 },
    { textSize: 15 },
    { textSize: 18 },
    { textSize: 18 },
    {},
  ],
  [
    'a change made elsewhere comes down',
    { locale: 'en' },
    { locale: 'ar-SA' },
    { locale: 'en' },
    { locale: 'ar-SA' },
    {},
    { locale: 'ar-SA' },
  ],
  [
    'a choice new to the server goes up',
    { coverWords: false },
    {},
    {},
    { coverWords: false },
    { coverWords: false },
    {},
  ],
  ['a default new to the server stays', { coverWords: true }, {}, {}, { coverWords: true }, {}, {}],
  ['nothing chosen anywhere', {}, {}, { style: 'glass' }, { style: 'glass' }, {}, {}],
])('%s', (_name, device, server, last, merged, sent, taken) => {
  expect(mergePreferences(device, server, last)).toEqual({ merged, sent, taken });
});

/**
 * Where a pass for account ab1 keeps its snapshot. The holder's key is the same without the last
 * part.
 */
const snapshot = 'zemb.settings-sync.616231';
let browser: ReturnType<typeof fakeBrowser>;
beforeEach(() => {
  browser = fakeBrowser();
  changeAccount('ab1');
});
afterEach(() => {
  vi.unstubAllGlobals();
});

/**
 * Both apply functions push into one list, so order matters: a plain pass adds covers and sounds
 * first, then appearance. A pass that takes the device over from another account adds such a pair
 * beforehand. read hands out the same object each time, so a change to it also shows in what the
 * pass read earlier.
 */
function fakeDevice(mine: Some) {
  const applied: unknown[] = [];
  const device: DevicePreferences = {
    read: async () => mine,
    unchosenLook: 'original',
    applyCoverAndSounds: (taken) => void applied.push(taken),
    applyAppearance: async (patch) => void applied.push(patch),
  };
  return { device, applied };
}

test('a pass sends what changed here, applies the rest and remembers both, though an answer is lost', async () => {
  browser.held.set(snapshot, '{"textSize":15}');
  // The first POST fails and the repeated request gets the second answer, so the pass still
  // completes.
  const answers = [noConnection, { body: {} }];
  const settings = { textSize: 15, locale: 'ar-SA', theme: 'midnight', hideViewsFromNonFriends: true };
  const server = fakeServer({
    'GET /api/mobile/preferences': { body: { userId: 'ab1', settings } },
    'POST /api/mobile/preferences': () => answers.shift()!,
  });
  const { device, applied } = fakeDevice({ textSize: 18 });
  await syncPreferences('ab1', device);
  expect(server.calls.at(-1)!.body).toEqual({ settings: { textSize: 18 } });
  // textSize is missing here because it was sent, not taken. The server's hideViewsFromNonFriends
  // appears nowhere, as the merge walks only the keys of DEFAULTS.
  expect(applied[1]).toEqual({ look: 'midnight', locale: 'ar' });
  const agreed = { textSize: 18, locale: 'ar-SA', theme: 'midnight' };
  expect(JSON.parse(browser.held.get(snapshot)!)).toEqual(agreed);
});

test("one account's choices never reach another", async () => {
  const server = fakeServer({
    'GET /api/mobile/preferences': { body: { userId: 'ab1', settings: { theme: 'midnight' } } },
    'POST /api/mobile/preferences': () => {
      // The account changes while the POST is under way, so the step waiting for it throws. By
      // then covers and sounds were applied once, but neither the appearance nor the merged
      // snapshot had its turn.
      changeAccount('omar');
      return { body: {} };
    },
  });
  const { device, applied } = fakeDevice({ coverWords: false });
  await expect(syncPreferences('ab1', device)).rejects.toThrow();
  expect(applied).toHaveLength(1);
  expect(JSON.parse(browser.held.get(snapshot)!).theme).toBe('original');
  // The server still answers as ab1. The pass for zoe sees the foreign userId and returns before
  // applying or sending anything.
  changeAccount('zoe');
  await syncPreferences('zoe', device);
  expect(server.paths().filter((path) => path.startsWith('POST'))).toHaveLength(1);
  expect(applied).toHaveLength(1);
});

test('who takes turns on a device finds the own choices there, and hands on none', async () => {
  const settings: Record<string, Some> = { mona: { textSize: 18 }, new: {} };
  let userId = 'mona';
  const server = fakeServer({
    'GET /api/mobile/preferences': () => ({ body: { userId, settings: settings[userId] } }),
    'POST /api/mobile/preferences': { body: {} },
  });
  // One object stands for the device all accounts share, so what one leaves behind is what the
  // next finds.
  const held: Some = { textSize: 18, coverMark: 'map' };
  const device: DevicePreferences = {
    read: async () => ({ ...held }),
    unchosenLook: 'original',
    applyCoverAndSounds: (taken) => void Object.assign(held, taken),
    applyAppearance: async ({ textSize }) => void Object.assign(held, textSize && { textSize }),
  };
  const signIn = async (id: string) => {
    userId = id;
    changeAccount(id);
    await syncPreferences(id, device);
    // Emptying the call list leaves each sign-in with only its own POSTs.
    return server.calls.splice(0).filter(({ method }) => method === 'POST');
  };
  expect(await signIn('mona')).toMatchObject([{ body: { settings: { coverMark: 'map' } } }]);
  settings.mona.coverMark = 'map';
  // The account has no stored choices, so the shared ones fall back to defaults instead of keeping
  // mona's 18 and map. Defaults unknown to the server are not sent.
  expect(await signIn('new')).toEqual([]);
  expect(held).toMatchObject({ textSize: 15, coverMark: 'off', appSounds: true });
  held.textSize = 13;
  expect(await signIn('new')).toMatchObject([{ body: { settings: { textSize: 13 } } }]);
  // The 13 left on the device is recorded as found, not chosen, so mona's 18 comes down and
  // nothing goes up.
  expect(await signIn('mona')).toEqual([]);
  expect(held).toMatchObject({ textSize: 18, coverMark: 'map' });
});

test('no older word of the server takes back what was chosen here', async () => {
  const theirs = { locale: 'ar-SA', theme: 'midnight' };
  const mine: Some = { locale: 'en', theme: 'glow', textSize: 18 };
  // The agreed 15 against 18 forces a POST. Only after a POST does the pass read the device again,
  // which this case depends on.
  browser.held.set(snapshot, JSON.stringify({ ...mine, textSize: 15 }));
  fakeServer({
    'GET /api/mobile/preferences': () => ({ body: { userId: 'ab1', settings: { ...theirs } } }),
    'POST /api/mobile/preferences': () => {
      mine.theme = 'twilight';
      return { body: {} };
    },
  });
  const { device, applied } = fakeDevice(mine);
  // Fresh copies let the pass see glow before the POST and twilight after it. With one shared
  // object both reads would look alike, and midnight would be applied.
  const copied = { ...device, read: async () => ({ ...mine }) };
  // The settings page is still telling the server of the language.
  syncAfter(
    Promise.resolve().then(() => {
      theirs.locale = 'en';
    }),
  );
  await syncPreferences('ab1', copied);
  expect(applied[1]).toEqual({});
});

test('what somebody chooses before the first pass stays', async () => {
  const server = fakeServer({
    'GET /api/mobile/preferences': { body: { userId: 'ab1', settings: { locale: 'en', theme: 'midnight' } } },
    'POST /api/mobile/preferences': { body: {} },
  });
  const mine: Some = { locale: 'en' };
  const { device, applied } = fakeDevice(mine);
  // The note records en as found. Without it, the first pass would take ar-SA for the starting
  // value and let the server's en win.
  noteFound('ab1', { ...device, read: async () => ({ ...mine }) });
  // They take longer than the note needs.
  await vi.waitFor(() => expect(browser.held.has(snapshot)).toBe(true));
  mine.locale = 'ar-SA';
  await syncPreferences('ab1', device);
  expect(server.calls.at(-1)!.body).toEqual({ settings: { locale: 'ar-SA' } });
  expect(applied.at(-1)).toEqual({ look: 'midnight' });
});

test('what is chosen after a first pass that failed stays, and only that', async () => {
  const settings = { theme: 'midnight', locale: 'ar-SA', textSize: 18 };
  const server = fakeServer({
    'GET /api/mobile/preferences': noConnection,
    'POST /api/mobile/preferences': { body: {} },
  });
  // Somebody else has used the device before.
  browser.held.set('zemb.settings-sync', 'mona');
  // The failed pass still writes these down as found and marks the account as arriving, so the
  // next pass compares with them rather than reading a new starting point.
  const mine: Some = { coverMark: 'map', textSize: 13 };
  const { device, applied } = fakeDevice(mine);
  await expect(syncPreferences('ab1', device)).rejects.toThrow();
  // Choosing a look also writes down the language that was in force.
  Object.assign(mine, { theme: 'glow', locale: 'en', textSize: 20 });
  server.answers['GET /api/mobile/preferences'] = { body: { userId: 'ab1', settings } };
  await syncPreferences('ab1', device);
  // theme moved from original to glow and textSize from 13 to 20, so both go up. locale equals the
  // en noted before, so it counts as unchanged and the server's ar-SA comes down.
  expect(server.calls.at(-1)!.body).toEqual({ settings: { theme: 'glow', textSize: 20 } });
  // The map was there before this account came, and the server has no mark for it, so the default
  // replaces it.
  expect(applied[0]).toMatchObject({ coverMark: 'off' });
  expect(applied.at(-1)).toEqual({ locale: 'ar' });
});
