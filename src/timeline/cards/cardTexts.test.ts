/*
 * Checks the wording of title details and check-in places, and the heights and path of a voice
 * note's bars.
 */
import { expect, test } from 'vitest';
import { checkinPlace, titleDetails } from './activityTexts';
import { voiceBars, voiceBarsPath } from './voiceBars';

test.each([
  [{ season: 2, episode: 5, releaseYear: '2021', rating: 8 }, 'S2E5 · 2021 · ★ 8/10'],
  [{ season: 3 }, 'Season 3'],
  [{ season: 0, episode: 0 }, 'S0E0'],
  [{ releaseYear: '1999' }, '1999'],
  [{}, ''],
])('details of a title: %o', (row, words) => {
  expect(titleDetails(row)).toBe(words);
});

test('places of a check-in', () => {
  expect([checkinPlace('Gym'), checkinPlace('Jeddah'), checkinPlace(undefined)]).toEqual([
    'Muscle factory',
    'Jeddah',
    '',
  ]);
});

test('a voice note keeps its own bars', () => {
  const bars = voiceBars('abc');
  expect(bars.slice(0, 3).map((height) => +height.toFixed(4))).toEqual([14.7068, 14.2256, 13.7444]);
  expect(bars).toHaveLength(36);
  // The remainder is never below 0, so 16 * 0.25 = 4 is the lowest bar.
  expect(Math.min(...bars)).toBeGreaterThanOrEqual(4);
  expect(voiceBarsPath('')).not.toContain('NaN');
});
