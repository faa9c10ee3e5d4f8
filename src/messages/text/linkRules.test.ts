/*
 * Fixes the link rules by tables of examples: how a text is cut at its links, where an app link
 * leads, which links are refused, and which web addresses have a screen here. The two tables of
 * refusals differ in the stage: the first fails on the form of the path, the second because no
 * open route matches it.
 */
import { expect, it } from 'vitest';
import { appDestination, linkPieces, screenAt } from './linkRules';

// Links stand at odd places, so a text that starts with one gets an empty first piece.
it.each([
  ['no link', ['no link']],
  ['See https://a.test/x.', ['See ', 'https://a.test/x', '.']],
  ['(zemb://post/abc) ok', ['(', 'zemb://post/abc', ') ok']],
  ['شفت https://a.test/b؟', ['شفت ', 'https://a.test/b', '؟']],
  ['شفت «https://a.test/b»؛', ['شفت «', 'https://a.test/b', '»؛']],
  ['(https://a.test/Tram_(film)).', ['(', 'https://a.test/Tram_(film)', ').']],
  ['http://a.test/a,b!c<b>', ['', 'http://a.test/a,b!c', '<b>']],
  ['HTTPS://a.test https://a', ['HTTPS://a.test https://a']],
])('links in %j', (text, pieces) => {
  expect(linkPieces(text)).toEqual(pieces);
});

// A comment is kept only for a post, and only as the whole query: `&x=1` loses it, while a second
// `?` merely cuts off the rest.
it.each([
  ['/', '/'],
  ['zemb://settings/language', '/settings/appearance'],
  ['/u/abc', '/profile/abc'],
  ['/posts/a_b-1', '/post/a_b-1'],
  ['/messages', '/messages'],
  ['/messages/abc', '/chat/abc'],
  ['/support/T1', '/support/T1'],
  ['/post/abc?comment=c1', '/post/abc?comment=c1'],
  ['/post/abc?comment=c1?more', '/post/abc?comment=c1'],
  ['/post/abc?comment=c1&x=1', '/post/abc'],
  ['/profile/abc?comment=c1', '/profile/abc'],
])('%s leads to %s', (link, destination) => {
  expect(appDestination(link)).toBe(destination);
});

it.each(['', 'zemb:///post/abc', '//host/path', '/post\\abc', 'javascript:alert(1)', 'http://a.test'])(
  '%j is no link',
  (link) => {
    expect(() => appDestination(link)).toThrow('This link is unavailable.');
  },
);

it.each(['/friends/', '/post/abc#top', '/settings/language/x', '/arcade', '/page/A', '/friends\n'])(
  '%j is closed to links',
  (link) => {
    expect(() => appDestination(link)).toThrow('This destination is not available in this version.');
  },
);

// A localhost address is first rewritten to the origin. The slash required after either host keeps
// out `zemb.test.example` and `localhost.example`.
it.each([
  ['https://zemb.test/movie/160', '/title/movie/160'],
  ['https://zemb.test/title/show/250', '/title/show/250'],
  ['https://zemb.test/arcade/room/abcd', '/arcade/room/abcd'],
  ['https://zemb.test/arcade/table/ABCD', '/arcade/table/ABCD'],
  ['https://zemb.test/post/abc?comment=c1', '/post/abc?comment=c1'],
  ['https://zemb.test/profile/noura?from=mail', '/profile/noura'],
  ['http://localhost:4600/movie/160', '/title/movie/160'],
  ['https://zemb.test/terms', undefined],
  ['https://zemb.test/api/auth/reset-password/x', undefined],
  ['https://zemb.test//a.test/post/abc', undefined],
  ['https://zemb.test.example/post/abc', undefined],
  ['http://localhost.example/post/abc', undefined],
])('the screen behind %s is %s', (link, screen) => {
  expect(screenAt(link, 'https://zemb.test')).toBe(screen);
});
