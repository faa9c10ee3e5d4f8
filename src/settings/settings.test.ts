/*
 * Two tables run against two validators: one for the message a username earns, one for whether an
 * app link may be shown.
 */
import { expect, it } from 'vitest';
import { usernameProblem } from './account/username';
import { isUsableAppLinkUrl } from './home/appLinks';

// Null means no complaint, and an empty name gets none; 25 letters miss the limit of 24 by one.
it.each([
  ['', null],
  ['Noura_k', null],
  ['no.ura', 'Use only English letters, numbers and _ (no dots or spaces).'],
  ['no', 'At least 4 characters.'],
  ['n'.repeat(25), '24 characters at most.'],
  ['noura_', 'Start and end with a letter or number.'],
  ['1234', "Can't be only numbers."],
])('the username %j', (name, problem) => expect(usernameProblem(name)).toBe(problem));

it.each(['/', ' /a/b_c-1 ', 'MAILTO:a@b.example?subject=Hi', 'HTTPS://a.example:8443/x?y#z'])(
  'shows a link to %j',
  (url) => expect(isUsableAppLinkUrl(url)).toBe(true),
);

// The number 7 shows that the check takes values that aren't strings.
it.each([
  ...[7, '', '//a', '/a?b', '/a b', `/${'a'.repeat(200)}`, 'mailto:', 'mailto:a@b', 'mailto:a@b.c,d@e.f'],
  ...['http://a.example', 'https://a', 'https://.a.b', 'https://a@b.example', 'https://a.example:123456'],
])('drops a link to %j', (url) => expect(isUsableAppLinkUrl(url)).toBe(false));
