/*
 * Tests the store through its public functions: which publications it accepts, when listeners are
 * told, and how texts, measurements and sections fall back to built-in values. Each test applies
 * publications to a freshly loaded store and reads the results back.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { keyFor } from '@/design/catalog';
import { DEFAULT_REMOTE_CONFIG, type RemotePublication, type RemoteSurface } from './schema';

// Fixes the client's version, so that a minimum of 1.5.1 and a maximum of 1.4 both shut it out.
vi.mock('@/platform/system/appVersion', () => ({ appVersion: '1.5.0' }));

let store: typeof import('./store');

// The store keeps its state in module variables, so it is loaded anew for each test and its
// revision starts at 0. The Arabic texts are imported after the reset too, to land in the same
// module instance that the new store reads.
beforeEach(async () => {
  vi.resetModules();
  store = await import('./store');
  await (await import('@/design/catalog/arabic')).loadArabic();
});

/**
 * `android` is spread last, so a surface passed in `changes` under that name would be replaced.
 */
const published = (
  android: Partial<RemoteSurface>,
  changes: Partial<RemotePublication> = {},
): RemotePublication => ({
  ...DEFAULT_REMOTE_CONFIG,
  ...changes,
  android: { ...DEFAULT_REMOTE_CONFIG.ios, ...android },
});

describe('a publication', () => {
  it('replaces the current one, and listeners hear of it once', () => {
    // Returns the revision at the moment of the call, which shows that the new state is already in
    // place when listeners run.
    const listener = vi.fn(() => store.designRevision());
    const stop = store.subscribeDesign(listener);
    const first = published({}, { revision: 4 });
    expect(store.applyPublication(first)).toBe(true);
    // The clone has the same content but another identity: it is accepted, yet the first object
    // stays current and the listener is not called again.
    expect(store.applyPublication(structuredClone(first))).toBe(true);
    expect(store.publication()).toBe(first);
    expect(listener.mock.results.map(({ value }) => value)).toEqual([1]);

    // The same publication revision with other content still counts as new, since only a lower one
    // is refused. The design revision counts changes and so moves to 2, whatever number is
    // published.
    expect(store.applyPublication(published({ copy: { 'app.title': 'New' } }, { revision: 4 }))).toBe(true);
    expect(store.designRevision()).toBe(2);
    stop();
    store.applyPublication(published({}, { revision: 5 }));
    expect(listener).toHaveBeenCalledTimes(2);
  });

  it.each<[string, unknown]>([
    ['older than the current one', published({}, { revision: 3 })],
    ['malformed', { revision: 9 }],
    ['for newer apps', published({}, { revision: 9, minimumClientVersion: '1.5.1' })],
    ['for older apps', published({}, { revision: 9, maximumClientVersion: '1.4' })],
  ])('is refused when it is %s', (_, value) => {
    store.applyPublication(published({}, { revision: 4 }));
    expect(store.applyPublication(value)).toBe(false);
    expect(store.publication().revision).toBe(4);
    expect(store.designRevision()).toBe(1);
  });
});

it('texts come from the publication when it holds any', () => {
  const key = keyFor('Retry');
  expect(store.translated('Retry', 'ar')).toBe('إعادة المحاولة');
  store.applyPublication(published({ copy: { [key]: 'Again', [`${key}.ar`]: '' } }));
  expect(store.translated('Retry', 'en')).toBe('Again');
  // The published Arabic text is empty, so the built-in one shows.
  expect(store.translated('Retry', 'ar-SA')).toBe('إعادة المحاولة');
  expect(store.translated('Retry ', 'ar')).toBe('Retry ');
  expect(store.resolveCopy('Retry', 'أعد', false)).toBe('Again');
  expect(store.resolveCopy('Retry', 'أعد', true)).toBe('أعد');
});

it('measurements come from the publication when they lie within their bound', () => {
  const { timelinePack, screenPack, elementValues } = store;
  expect(timelinePack('avatar', 'size')).toBe(34);
  expect(screenPack('shared', 'dock', 'spacing')).toBe(12);
  // This read also fills the store's cache for `fab`; the 60 expected later appears only if
  // applying a publication clears it.
  expect(elementValues('fab').size).toBe(80);
  store.applyPublication(
    published({
      timelinePack: { elements: { avatar: { size: 56 } }, layers: { rail: false } },
      screenPacks: { shared: { elements: { dock: { spacing: 4 } } } },
      elementPack: { elements: { fab: { size: 60 } } },
    }),
  );
  expect(timelinePack('avatar', 'size')).toBe(56);
  expect(timelinePack('avatar', 'badge')).toBe(16);
  // 4 is the lowest value that the bound of `dock.spacing` allows, so the edge itself is accepted.
  expect(screenPack('shared', 'dock', 'spacing')).toBe(4);
  expect(elementValues('fab')).toMatchObject({ size: 60, glyphSize: 29 });
  expect(store.railShown()).toBe(false);
  expect(() => timelinePack('avatar', 'height' as 'size')).toThrow(
    'Unknown design measurement avatar.height',
  );
});

it('the android surface stands alone: nothing is taken from the other', () => {
  const ios = { ...DEFAULT_REMOTE_CONFIG.ios, copy: { [keyFor('Retry')]: 'Once more' } };
  store.applyPublication({ ...DEFAULT_REMOTE_CONFIG, ios });
  expect(store.translated('Retry', 'en')).toBe('Once more');
  // This publication has an android surface without texts, so the built-in text returns although
  // the ios surface still replaces it.
  store.applyPublication({ ...published({}), ios });
  expect(store.translated('Retry', 'en')).toBe('Retry');
});

it('sections show unless the screen lists others', () => {
  store.applyPublication(published({ screenSections: { timeline: [], profile: ['cover'] } }));
  const { sectionEnabled } = store;
  // An empty list hides every section, whereas a screen absent from the record, like `settings`
  // below, shows them all.
  expect(sectionEnabled('timeline', 'feed')).toBe(false);
  expect(sectionEnabled('profile', 'cover')).toBe(true);
  expect(sectionEnabled('settings', 'account')).toBe(true);
});
