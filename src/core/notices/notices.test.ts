/*
 * Covers two separate things: which bars a set of notices yields for a given build, and what an
 * error report contains and how often it is sent. Bars are compared by their keys, and time is a
 * plain variable handed to the reporter, so no timers are faked.
 */
import { expect, test, vi } from 'vitest';
import { createErrorReporter, sanitizedError } from './errorReport';
import { noticeBars, type PlatformNotices, type TargetedBanner } from './platformNotices';

/**
 * The build is fixed at 16, so 17 in a notice asks for a newer one and 16 is already met.
 */
const keys = (notices: PlatformNotices, dismissed: string[] = []) =>
  noticeBars(notices, 16, dismissed).map((bar) => bar.key);
const banner: TargetedBanner = {
  id: 'b',
  enabled: true,
  platform: 'all',
  maxBuild: null,
  tone: 'x',
  title: 'Hi',
};

test('a required update hides the offered one; an offered one can be put away', () => {
  expect(keys({ android: { minBuild: 17, softMinBuild: 20 } })).toEqual(['required-update']);
  expect(keys({ android: { minBuild: 0, softMinBuild: 17 } })).toEqual(['soft-update']);
  expect(keys({ android: { softMinBuild: 17 } }, ['soft-update'])).toEqual([]);
  expect(keys({ android: { softMinBuild: 16 } })).toEqual([]);
});

// The limit includes its own build. Null means no limit, whereas a missing value hides the banner.
test.each<[Partial<TargetedBanner>, boolean]>([
  [{}, true],
  [{ maxBuild: 16 }, true],
  [{ maxBuild: 15 }, false],
  [{ maxBuild: undefined }, false],
  [{ platform: 'ios' }, false],
  [{ enabled: false }, false],
])('a banner with %o shows: %s', (change, shows) => {
  expect(keys({ targetedBanners: [{ ...banner, ...change } as TargetedBanner] })).toEqual(shows ? ['b'] : []);
});

test('a report holds frames of our bundle and no words of the error', () => {
  const error = new TypeError('secret');
  // The first line, which repeats the message, is skipped; the bundle frame loses its host and
  // function name, and the frame of other.js is dropped.
  error.stack = 'TypeError: secret\n  at pay (http://host/index.android.bundle:12:34)\n  at other.js:1:2';
  expect(sanitizedError(error, true)).toEqual({
    name: 'TypeError',
    level: 'fatal',
    message: 'Unhandled Android error',
    stack: 'index.android.bundle:12:34',
  });
  expect(sanitizedError('thrown text', false)).toMatchObject({
    name: 'Error',
    level: 'unhandled',
    stack: '',
  });
});

test('the same report goes out once a minute', () => {
  let now = 0;
  const send = vi.fn();
  const report = createErrorReporter(send, () => now);
  report('x', false);
  report('x', false);
  // Exactly a minute after the first report, the difference is no longer below the limit, so this
  // one is sent.
  now = 60_000;
  report('x', false);
  expect(send).toHaveBeenCalledTimes(2);
});
