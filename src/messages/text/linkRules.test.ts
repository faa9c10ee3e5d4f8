import { expect, it } from 'vitest';
import { appDestination, linkPieces, screenAt } from './linkRules';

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

it.each([
  ['/movie/160', '/title/movie/160'],
  ['/title/show/250', '/title/show/250'],
  ['/arcade/room/abcd', '/arcade/room/abcd'],
  ['/arcade/table/ABCD', '/arcade/table/ABCD'],
  ['/post/abc?comment=c1', '/post/abc?comment=c1'],
  ['/profile/noura?from=mail', '/profile/noura'],
  ['/terms', undefined],
  ['/api/auth/reset-password/x', undefined],
  ['//a.test/post/abc', undefined],
])('the screen at our own %s is %s', (address, screen) => {
  expect(screenAt(address)).toBe(screen);
});
