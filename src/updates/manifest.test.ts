/*
 * Pins down what the manifest module accepts, refuses and reports. One complete manifest serves as
 * the base, and each case overrides single fields, so that a failure points at one rule. The last
 * test goes through a fake server, whose answer is swapped between requests.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { noWayThrough } from '@/core/failure';
import { fakeServer, noConnection } from '@/core/fakes';
import { type AppUpdateInfo, fetchManifest, matchesReadyUpdate, parseUpdateManifest } from './manifest';

/**
 * Two characters 32 times make the 64 lowercase hex digits that a digest must have.
 */
const sha256 = 'ab'.repeat(32);
const good = {
  schemaVersion: 1,
  packageName: 'app.zemb.kdl',
  versionCode: 42,
  versionName: '1.4.0',
  sha256,
  bytes: 1000,
  apkUrl: 'https://localhost/downloads/zemb.apk',
};

afterEach(() => vi.unstubAllGlobals());

// The first case sits on both upper limits: 80 characters, and 100 * 1024 * 1024 = 104857600
// bytes. In the second, the URL parser drops 443 as the default port of https.
test.each([
  { versionName: 'v'.repeat(80), bytes: 104857600, notes: 'kept' },
  { apkUrl: 'https://localhost:443/downloads/zemb.apk' },
])('a manifest with %j passes unchanged', (change) => {
  const manifest = { ...good, ...change };
  // Identity, not equality: the parser returns the very object it was given, so the extra field
  // survives.
  expect(parseUpdateManifest(manifest)).toBe(manifest);
});

test('anything malformed is invalid', () => {
  // Values just past a limit, or of the wrong type. 2 ** 53 is the first integer beyond the safe
  // range, and 104857601 is one byte too many.
  const changes = [
    { schemaVersion: '1' },
    { packageName: 'app.other' },
    ...[0, 1.5, '42', 2 ** 53].map((versionCode) => ({ versionCode })),
    ...['  ', 'v'.repeat(81)].map((versionName) => ({ versionName })),
    ...[sha256.toUpperCase(), sha256.slice(1), `${sha256}\n`].map((digest) => ({ sha256: digest })),
    ...[0, 104857601].map((bytes) => ({ bytes })),
    { apkUrl: undefined },
  ];
  for (const value of [null, 7, [good], ...changes.map((change) => ({ ...good, ...change }))]) {
    expect(() => parseUpdateManifest(value), JSON.stringify(value)).toThrow(
      'The update information is invalid.',
    );
  }
});

// These are all strings, so they pass the check of shape and fail at the address. The parser
// resolves the ".." before the path is compared, which leaves /uploads/zemb.apk.
test.each([
  'http://localhost/downloads/zemb.apk',
  'https://localhost.evil.test/downloads/zemb.apk',
  'https://me@localhost/downloads/zemb.apk',
  'https://:secret@localhost/downloads/zemb.apk',
  'https://localhost:8443/downloads/zemb.apk',
  'https://localhost/uploads/zemb.apk',
  'https://localhost/downloads/../uploads/zemb.apk',
])('%s is not trusted', (apkUrl) => {
  expect(() => parseUpdateManifest({ ...good, apkUrl })).toThrow('The update address is not trusted.');
});

test.each([
  [{}, undefined, true],
  [{}, {}, true],
  [{ readyVersionCode: 0 }, undefined, false],
  [{ readyChannel: 'beta' }, undefined, false],
  [{ readySha256: '' }, undefined, false],
  [{}, { versionCode: 43 }, false],
  [{}, { sha256: 'cd'.repeat(32) }, false],
])('a ready package with %j, against a manifest with %j: %s', (ready, change, matches) => {
  const info = {
    readyVersionCode: 42,
    readyChannel: 'stable',
    readySha256: sha256,
    ...ready,
  } as AppUpdateInfo;
  // An undefined change passes no manifest at all, while an empty one passes the base manifest.
  expect(matchesReadyUpdate(info, 'stable', change && parseUpdateManifest({ ...good, ...change }))).toBe(
    matches,
  );
});

test('an error status or an unreadable body means that none is published; no connection is said', async () => {
  const address = 'GET /downloads/android-beta-release.json';
  const { answers } = fakeServer({});
  // The status 500 comes with a good body, which must be ignored. The two texts fail in
  // JSON.parse.
  for (const answer of [{ status: 500, body: good }, { text: '' }, { text: '<html>' }]) {
    answers[address] = answer;
    expect(await fetchManifest('beta')).toBeNull();
  }
  answers[address] = noConnection;
  await expect(fetchManifest('beta')).rejects.toThrow(noWayThrough().message);
});
