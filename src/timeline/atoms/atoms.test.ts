/*
 * Checks the wording and lookup helpers behind the small parts of a row: names of tagged people,
 * kind badges, ring colours and feeling words. They are plain functions, so nothing is rendered.
 */
import { expect, test } from 'vitest';
import type { FeedRow } from '../feedRow';
import { feelingWord, taggedNames } from './captionWords';
import { kindBadge, ringColor } from './kindBadge';

/**
 * Id and name are the same here, so passing 'me' as the viewer's id picks out the person named
 * 'me'.
 */
const people = (...names: string[]): FeedRow['tagged'] => names.map((name) => ({ id: name, name }));

// The viewer comes first wherever they stand in the list, as 'Ann', 'me', 'Ben' shows.
test.each([
  [people('me'), 'you'],
  [people('me', 'Ann'), 'you and Ann'],
  [people('Ann', 'me', 'Ben'), 'you, Ann and Ben'],
  [people('me', 'Ann', 'Ben', 'Cy', 'Di'), 'you and 4 others'],
  [people('Ann'), 'Ann'],
  [people('Ann', 'Ben'), 'Ann and Ben'],
  [people('Ann', 'Ben', 'Cy', 'Di', 'Ed'), 'Ann, Ben and 3 more'],
])('tagged people are named from the viewer’s side', (tagged, words) => {
  expect(taggedNames(tagged, 'me')).toBe(words);
});

// The rows with `isCheckin` fix the order: an episode keeps its film badge, while a book gives way
// to the place.
test.each<[Partial<FeedRow>, string | undefined]>([
  [{ kind: 'video' }, 'badgePhoto'],
  [{ kind: 'post', targetType: 'episode', isCheckin: true }, 'badgeFilm'],
  [{ kind: 'post', targetType: 'track' }, 'badgeMusic'],
  [{ kind: 'post', targetType: 'book', isCheckin: true }, 'badgePlace'],
  [{ kind: 'post', targetType: 'book' }, 'badgeText'],
  [{ kind: 'text' }, undefined],
])('the badge of %o is %s', (row, glyph) => {
  expect(kindBadge(row as FeedRow)?.glyph).toBe(glyph);
});

// 'heart' has no entry of its own and so tests the fallback word.
test('rings and feelings outside the known ones', () => {
  expect([ringColor('partner'), ringColor(undefined)]).toEqual(['#006C35', undefined]);
  expect([feelingWord('laugh'), feelingWord('heart')]).toEqual(['happy', 'loved']);
});
