/*
 * Checks how failures are sorted into kinds and what they say to people. The table pairs each
 * failure with its kind and with the answers of `worthRetrying` and `unreachable`; the other tests
 * follow `failureMessage`. The language is shared state in `reader.locale`, so the last test loads
 * the Arabic catalogue before switching to it, and ends in English.
 */
import { expect, it } from 'vitest';
import { loadArabic } from '@/design/catalog/arabic';
import { reader } from '@/design/readersLanguage';
import { english } from '@/design/sentence';
import {
  ApiError,
  failureKind,
  failureMessage,
  PAGE,
  unexplained,
  unreachable,
  worthRetrying,
} from './failure';

/**
 * Gives no code, so the status alone decides: 404 is refused here, but passing in the row that
 * adds `PAGE`.
 */
const answered = (status: number, message = 'No.') => new ApiError(message, status);

// Each row holds a name, the failure, its kind, whether to try again and whether it may wait for a
// connection.
it.each([
  ['no answer', answered(0), 'noConnection', true, true],
  ['a call that the browser could not send', new TypeError('Load failed'), 'noConnection', true, true],
  ['a fault of the device', new Error('The disk is full.'), 'passing', true, false],
  ['a call that came too late', answered(408), 'passing', true, false],
  ['a server that was started without its address', answered(421), 'passing', true, false],
  ['one call too many', answered(429), 'passing', true, false],
  ['a server in trouble', answered(500), 'passing', true, false],
  ['a session that has ended', answered(401), 'signedOut', true, false],
  ['an account that may not', answered(403), 'signedOut', true, false],
  ['a body that is wrong', answered(422), 'refused', false, false],
  ['something that is gone', answered(404), 'refused', false, false],
  ['a page of a gateway', new ApiError('No.', 404, PAGE), 'passing', true, false],
  ["a café's sign-in page", new ApiError('No.', 200, PAGE), 'noConnection', true, true],
])('%s', (_what, failure, kind, again, waits) => {
  expect(failureKind(failure)).toBe(kind);
  expect([worthRetrying(failure), unreachable(failure)]).toEqual([again, waits]);
});

// Each misses a different condition of `isForPeople`: the first two have another `name` than
// `Error`, and the third is a plain `Error` that carries a `code`.
it.each([
  new DOMException("Setting the value of 'zemb.appearance.6e6f' exceeded the quota.", 'QuotaExceededError'),
  new TypeError("Cannot read properties of undefined (reading 'id')"),
  Object.assign(new Error('Call to function has been rejected'), { code: 'ERR_UNEXPECTED' }),
])('keeps what the platform says to developers from people: %s', (failure) => {
  expect(failureMessage(failure, 'Could not save.')).toBe('Could not save.');
});

it('says every failure in words for people, in their language', async () => {
  await loadArabic();
  // `neverSent` catches this before `isForPeople` is asked, which would turn down a `TypeError`
  // and leave only the fallback.
  const lost = new TypeError('Failed to fetch');
  const unworded = answered(502, unexplained(502));
  expect(failureMessage(lost)).toBe("Couldn't reach Zemb. Check your connection and try again.");
  expect(failureMessage(unworded)).toBe('The request failed (502). Please try again.');
  reader.locale = 'ar';
  expect(failureMessage(lost)).toMatch(/^ما قدرنا نوصل لزمب/);
  expect(failureMessage(unworded)).toMatch(/^ما ضبط الطلب \(502\)/);
  // The name is filled in here, yet the sentence still follows the locale when it is shown. In the
  // English line the Arabic name stands between U+2068 and U+2069, which keep its direction from
  // reordering the words around it.
  const costly = answered(409, english('{name} does not have enough coins.', { name: 'نورة' }));
  expect(failureMessage(costly)).toBe('رصيد نورة ما يكفي.');
  reader.locale = 'en';
  expect(failureMessage(costly)).toBe('\u2068نورة\u2069 does not have enough coins.');
});
