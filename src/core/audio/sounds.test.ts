/*
 * Checks how sound and vibration switches are read, applied and stored, with storage, haptics and
 * sound loading replaced by in-memory doubles. Each test starts a new copy of the module through
 * `start`, then reads `played` for what was heard or felt and `stored` for what was written.
 * Between tests both are emptied and the read delay is lifted.
 */
import { beforeEach, expect, test, vi } from 'vitest';

const stored = new Map<string, string>();
const played: string[] = [];
let readDelay = Promise.resolve();

vi.mock('@/platform/storage/secureStore', () => ({
  getItem: async (key: string) => {
    // The text is taken before the wait, so a write made meanwhile does not show up in a read
    // already under way.
    const text = stored.get(key) ?? null;
    await readDelay;
    return text;
  },
  setItem: async (key: string, text: string) => void stored.set(key, text),
}));
vi.mock('@/platform/touch/haptics', () => ({ vibrate: (ms: number) => played.push(`${ms} ms`) }));
vi.mock('@/platform/audio/sounds', () => ({
  loadSound: (name: string) => {
    // `tooltip` is missing from the mocked table, so its file is undefined and loading throws; the
    // sound board swallows that and `played` gets no entry.
    if (!name) throw new Error('No such sound');
    return () => played.push(name);
  },
}));
vi.mock('./soundFiles', () => ({
  SOUND_FILES: Object.fromEntries(
    ['friend_added', 'ping_yes', 'ping_nudge', 'message_audio_sent', 'message_received'].map((name) => [
      name,
      name,
    ]),
  ),
}));

const KEY = 'zemb.sound-haptic-prefs.v1';
/** The app as it starts with this record in the secure store. */
async function start(record?: object | string) {
  // The module keeps its switches in memory and begins loading at import. So the old copy must go
  // and the record must be in place before the import.
  vi.resetModules();
  if (record) stored.set(KEY, typeof record === 'string' ? record : JSON.stringify(record));
  return import('./sounds');
}

beforeEach(() => {
  stored.clear();
  played.length = 0;
  readDelay = Promise.resolve();
});

test('everything is on until somebody chooses, and damaged records count as no choice', async () => {
  const fresh = await start();
  await fresh.hydrateSoundHapticPrefs();
  expect(await fresh.chosenAppSwitches()).toBeUndefined();
  fresh.playDmPing('checkmark');
  // A name that every plain object inherits must still count as an unknown ping and give the
  // nudge.
  fresh.playDmPing('constructor');
  fresh.playDmSent('voice');
  fresh.playDmReceived('photo');
  fresh.playUiSound('tooltip');
  expect(played).toEqual(['ping_yes', 'ping_nudge', 'message_audio_sent', 'message_received']);
  const damaged = await start('{');
  await damaged.hydrateSoundHapticPrefs();
  expect(damaged.isSoundCategoryEnabled('alerts')).toBe(true);
  expect(await damaged.chosenAppSwitches()).toBeUndefined();
});

test('a stored switch silences its category alone', async () => {
  const app = await start({ sounds: { dmPings: false }, haptics: { reactions: false } });
  await app.hydrateSoundHapticPrefs();
  app.playDmPing('yes');
  app.playUiSound('friend_added');
  app.vibrateFor('reactions', 10);
  app.vibrateFor('refresh', 12);
  expect(played).toEqual(['friend_added', '12 ms']);
});

test('the app-wide switches leave the arcade alone and are stored', async () => {
  const app = await start({ haptics: { arcade: true } });
  app.setAllAppHaptics(false);
  app.setAllAppSounds(false);
  expect(await app.chosenAppSwitches()).toEqual({ sounds: false, haptics: false });
  expect(JSON.parse(stored.get(KEY)!).haptics).toMatchObject({ arcade: true, navigation: false });
});

test('a switch moved while the stored record is being read wins over it, and the rest is kept', async () => {
  let answer = () => {};
  readDelay = new Promise((resolve) => {
    answer = resolve;
  });
  // The import resolves although the read is still held back, because the module does not await
  // its own load.
  const app = await start({ sounds: { alerts: true, dmPings: false } });
  app.setSoundCategoryEnabled('alerts', false);
  answer();
  await app.chosenAppSwitches();
  // `refresh` was not in the record; its `true` comes from the defaults.
  expect(JSON.parse(stored.get(KEY)!).sounds).toMatchObject({ alerts: false, dmPings: false, refresh: true });
});
