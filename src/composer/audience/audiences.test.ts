/*
 * Tables of cases for the rules that offer, replace and join audiences, each row holding the
 * arguments and the expected answer.
 */
import { expect, it } from 'vitest';
import type { PostAudience } from '@/timeline/post';
import { narrowerOf, nearestOffered, offeredGenderAudiences, POST_AUDIENCES } from './audiences';

// A switch counts even when false: audience_girls_only: false takes girls_only from a female
// account, while girls_only_public, without a switch, still follows the gender.
it.each<[Parameters<typeof offeredGenderAudiences>, string[]]>([
  [
    [undefined, 'male', true],
    ['men_only', 'men_only_public'],
  ],
  [[undefined, 'male', false], ['men_only']],
  [[{}, undefined, true], []],
  [[{ audience_girls_only: false }, 'female', true], ['girls_only_public']],
  [
    [{ audience_men_only: true }, 'female', false],
    ['men_only', 'girls_only'],
  ],
  [[{ audience_men_only_public: true }, undefined, false], []],
])('offers for %j the audiences %j', (asked, offered) => {
  expect(offeredGenderAudiences(...asked)).toEqual(offered);
});

// men_only_public first falls back to men_only; that is not offered either, and girls_only is no
// substitute, so lock remains.
it.each<[PostAudience, PostAudience[], PostAudience]>([
  ['girls_only_public', ['girls_only', 'girls_only_public'], 'girls_only_public'],
  ['girls_only_public', ['girls_only'], 'girls_only'],
  ['men_only_public', ['girls_only'], 'lock'],
  ['primes', [], 'lock'],
  ['inner_circle', [], 'inner_circle'],
])('makes of %s, with %j offered beside what everybody has, %s', (chosen, special, nearest) => {
  expect(nearestOffered(chosen, [...POST_AUDIENCES, ...special])).toBe(nearest);
});

it.each<[PostAudience, PostAudience, PostAudience]>([
  ['everyone', 'inner_circle', 'inner_circle'],
  ['men_only', 'men_only', 'men_only'],
  ['men_only', 'inner_circle', 'lock'],
])('shows what joins %s and %s to %s', (one, other, both) => {
  // Asked both ways round, since the order of the two must not matter.
  expect([narrowerOf(one, other), narrowerOf(other, one)]).toEqual([both, both]);
});
