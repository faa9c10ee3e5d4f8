/*
 * Tests the rules of a publication by changing the built-in one at a single path and comparing the
 * outcome. One table lists refusals with their exact messages, another lists values at the edge of
 * what is allowed. The remaining tests cover the order of the checks, the fallback, the running
 * time of a campaign and the comparison of versions.
 */
import { describe, expect, it } from 'vitest';
import { isCatalogKey, keyFor } from '@/design/catalog';
import {
  compareVersions,
  currentRemoteCampaign,
  DEFAULT_REMOTE_CONFIG,
  isForVersion,
  normalizeRemoteConfig,
  type RemotePublication,
  validateRemoteConfig,
} from './schema';

/** The built-in publication with an android surface, as plain data to be spoilt at one path. */
function publicationWith(path: string, value: unknown): unknown {
  // The inner clone is needed because structuredClone preserves shared references. Without it ios
  // and android would be one object in the copy, and a change to either would appear in both.
  const copy = structuredClone({
    ...DEFAULT_REMOTE_CONFIG,
    android: structuredClone(DEFAULT_REMOTE_CONFIG.ios),
  });
  // For "ios/screenSections/inbox" the last step is "inbox", and the walk below stops at the
  // screenSections of ios, where the value is then set.
  const steps = path.split('/');
  const last = steps.pop()!;
  let place = copy as unknown as Record<string, unknown>;
  for (const step of steps) place = place[step] as Record<string, unknown>;
  // Undefined removes the key, so such a row tests a field that is absent rather than one that is
  // present without a value.
  if (value === undefined) delete place[last];
  else place[last] = value;
  return copy;
}

/**
 * Passes the real catalogue check, which the refusal of "app.t.no-1" depends on.
 */
const failure = (value: unknown) => {
  const result = validateRemoteConfig(value, isCatalogKey);
  return result.ok ? null : result.error;
};

const look = (tokens: unknown) => [{ slug: 'sea', label: '', description: null, tokens }];
/**
 * The look and icon are valid here, so a refused campaign can only be due to its dates.
 */
const campaign = (startsAt: string, endsAt: string) => ({
  lookSlug: 'eid-night',
  iconKey: 'seasonal',
  startsAt,
  endsAt,
});
const announcement = { id: 'hello', title: 'Hello', body: 'Something new' };
const page = { slug: 'about', title: 'About', blocks: [{ type: 'divider' }] };

describe('a publication is refused with the message of its first failure', () => {
  // The campaign that ends at 03:00+03:00 ends at midnight UTC, the very instant it starts, so the
  // dates must be compared as instants and an empty span is refused. The toString row makes sure
  // that names inherited by plain objects do not pass as screens. Rows for android pages and packs
  // expect "ios" in the message because their validators use that name for either surface.
  it.each<[string, unknown, string]>([
    ['schemaVersion', '1', 'Unsupported remote configuration schema.'],
    ['revision', 2.5, 'Revision must be a non-negative integer.'],
    ['revision', -1, 'Revision must be a non-negative integer.'],
    ['publishedAt', undefined, 'publishedAt is malformed.'],
    ['minimumClientVersion', undefined, 'minimumClientVersion is malformed.'],
    ['maximumClientVersion', 3, 'maximumClientVersion is malformed.'],
    ['appearance', null, 'appearance is missing.'],
    ['appearance/defaultLookSlug', undefined, 'defaultLookSlug is malformed.'],
    ['appearance/iconKey', 'gold', 'iconKey is unsupported.'],
    ['appearance/looks', {}, 'appearance.looks is malformed.'],
    ['appearance/looks', [{ slug: 'sea' }], 'appearance.looks contains a malformed look.'],
    ['appearance/looks', look({ colorScheme: 'Dark' }), 'appearance.looks contains an invalid token.'],
    ['appearance/looks', look({ bg: 'url(x)' }), 'appearance.looks contains an invalid token.'],
    ['appearance/forcedCampaign', undefined, 'forcedCampaign is malformed.'],
    [
      'appearance/forcedCampaign',
      campaign('2026-01-01T00:00:00Z', '2026-01-01T03:00:00+03:00'),
      'forcedCampaign dates are invalid.',
    ],
    ['appearance/forcedCampaign', campaign('January 1', '2027-01-01'), 'forcedCampaign dates are invalid.'],
    ['android', null, 'android configuration is malformed.'],
    ['web/screenSections', [], 'web.screenSections is missing.'],
    ['ios/screenSections/inbox', [], 'ios contains an unsupported screen: inbox.'],
    ['ios/screenSections/toString', [], 'ios contains an unsupported screen: toString.'],
    ['ios/screenSections/timeline', 'feed', 'ios.timeline sections are malformed.'],
    ['ios/screenSections/timeline', ['tabs'], 'ios.timeline contains an unsupported section: tabs.'],
    ['ios/screenSections/timeline', ['feed', 'feed'], 'ios.timeline contains a duplicate section: feed.'],
    ['ios/copy', { timeline: 'x' }, 'ios.copy is malformed.'],
    ['android/copy', { 'app.title': 'x'.repeat(1001) }, 'android.copy is malformed.'],
    ['android/copy', { 'app.t.no-1': '' }, 'android.copy has a key the app does not use: app.t.no-1.'],
    ['ios/assets', { 'app.logo': { url: 'http://a.test/' } }, 'ios.assets contains an unsafe asset.'],
    [
      'ios/assets',
      { 'app.logo': { url: 'https://a.test/', alt: 'x'.repeat(241) } },
      'ios.assets.app.logo.alt is malformed.',
    ],
    ['android/pages', null, 'ios.pages must be a list.'],
    ['android/supportLink', 'http://a.test', 'android.supportLink must be an https URL or null.'],
    ['ios/announcement', { ...announcement, titleAr: ' ' }, 'ios.announcement is malformed.'],
    ['ios/announcement', { ...announcement, actionLink: '//a.test' }, 'ios.announcement is malformed.'],
    ['android/timelinePack', null, 'ios.timelinePack is malformed.'],
    ['android/elementPack', {}, 'ios.elementPack is malformed.'],
    ['android/screenPacks', null, 'ios.screenPacks is malformed.'],
    ['android/screenLayouts', null, 'ios.screenLayouts is malformed.'],
  ])('%s = %j', (path, value, message) => {
    expect(failure(publicationWith(path, value))).toBe(message);
  });

  it('whose order is fixed: all surfaces before the pages of any', () => {
    // Two places are spoilt at once. Had the pages of ios been checked straight after its common
    // part, the message would concern ios.pages instead of web.
    const value = publicationWith('ios/pages', null) as RemotePublication;
    (value as { web: unknown }).web = null;
    expect(failure(value)).toBe('web configuration is malformed.');
  });
});

// These rows mark the outer edge of the rules: a campaign of one millisecond, a colour in capitals
// with blanks around it, a screen with an empty list of sections, and an unknown field that is
// kept. Null pages pass on web because the rules for app surfaces are not applied to it.
it.each<[string, unknown]>([
  ['revision', Number.MAX_SAFE_INTEGER],
  ['android', undefined],
  ['appearance/looks', look({ bg: ' #ABCDEF ', line: 'COLOR-MIX(in srgb, #fff 12.5%, transparent)' })],
  ['appearance/forcedCampaign', campaign('2026-01-01T00:00:00Z', '2026-01-01T00:00:00.001Z')],
  ['ios/screenSections', { timeline: [] }],
  ['ios/copy', { [keyFor('Retry')]: '', [`${keyFor('Retry')}.ar`]: 'مرة ثانية', 'profile.title': 'You' }],
  ['web/copy', { 'app.t.no-1': 'x' }],
  ['web/pages', null],
  ['ios/supportLink', null],
  ['ios/announcement', { ...announcement, actionLink: '/tour', endsAt: '2026-01-01T00:00Z' }],
  ['ios/pages', [page]],
  ['ios/unheardOf', { kept: true }],
])('a publication may hold %s = %j', (path, value) => {
  const record = publicationWith(path, value);
  // No catalogue check is passed, so the default accepts any key. The comparison with the input
  // shows that validation neither drops nor alters a field.
  expect(validateRemoteConfig(record)).toEqual({ ok: true, value: record });
});

it('an invalid publication gives way to the built-in one, which is valid', () => {
  expect(failure(DEFAULT_REMOTE_CONFIG)).toBeNull();
  // toBe demands the same object, so the fallback is the shared constant and not a copy of it.
  expect(normalizeRemoteConfig({ revision: 3 })).toBe(DEFAULT_REMOTE_CONFIG);
});

it('a campaign runs from its start until just before its end', () => {
  const forced = campaign('2026-03-01T00:00:00Z', '2026-03-02T00:00:00Z');
  const value = publicationWith('appearance/forcedCampaign', forced) as RemotePublication;
  // The time is passed in explicitly, which keeps the server clock out of the test.
  const at = (time: string) => currentRemoteCampaign(value, Date.parse(time));
  expect(at('2026-03-01T00:00:00Z')).toEqual(forced);
  expect(at('2026-03-02T00:00:00Z')).toBeNull();
  expect(at('2026-02-28T23:59:59Z')).toBeNull();
});

// Parts are compared as numbers, so 10 is above 9 although it sorts lower as text. "3-beta" is not
// made of digits and counts as 0, which makes "1.2.3-beta" equal to "1.2.0". A fourth part is
// ignored, and an empty version reads as 0.0.0.
it.each([
  ['1.10.0', '1.9.9', 1],
  ['2.0', '2.0.0', 0],
  ['1.2.3-beta', '1.2.0', 0],
  ['1.2.3.4', '1.2.3', 0],
  ['', '0.0.1', -1],
])('version %j against %j', (first, second, order) => {
  // compareVersions returns the difference of the deciding part, so only its sign is fixed: "5.0"
  // against "2.0" gives 3.
  expect(Math.sign(compareVersions(first, second))).toBe(order);
});

it('both bounds of the version window are inclusive, and an empty one is none', () => {
  const within = (minimumClientVersion: string | null, maximumClientVersion: string | null) =>
    isForVersion({ ...DEFAULT_REMOTE_CONFIG, minimumClientVersion, maximumClientVersion }, '1.5.0');
  expect(within('1.5', '1.5.0')).toBe(true);
  // Were the empty bound read as a version it would be 0.0.0, and as a maximum it would shut out
  // 1.5.0.
  expect(within(null, '')).toBe(true);
  expect(within('1.5.1', null)).toBe(false);
  expect(within(null, '1.4.9')).toBe(false);
});
