/*
 * Checks which seals come out of a member's list and how a grade is worded, passing each shown
 * seal through sealLabel with an English or Arabic chooser.
 */
import { expect, test } from 'vitest';
import { type Pair, sentence } from '@/design/sentence';
import { sealLabel, shownSeals } from './seals';

const english = (...pair: Pair) => sentence(pair, false);
const arabic = (_: string, ar: string) => ar;

test('draws each known seal once and names the grade on the first that can bear one', () => {
  const labels = (...seals: string[]) => shownSeals(seals).map((seal) => sealLabel(seal, english));
  expect(labels('staff', 'moderator', 'grade-2')).toEqual(['Staff · Grade 2', 'Moderator']);
  expect(labels('team', 'team', 'constructor', 'grade-3')).toEqual(['Zemb Team']);
  // Grade 5 is clamped to index 2, the last officer rank.
  expect(labels('grade-5', 'moderator')).toEqual(['Moderator · Major']);
  expect(labels('moderator', 'grade-1')).toEqual(['Moderator · Lieutenant']);
  // The first grade entry decides: "x" becomes NaN, so no seal bears a grade and grade-2 is not
  // consulted.
  expect(labels('cs', 'grade-x', 'grade-2')).toEqual(['Customer Support']);
  expect(shownSeals(['dev', 'grade-2']).map((seal) => sealLabel(seal, arabic))).toEqual([
    'فريق التطوير · عريف',
  ]);
  expect(shownSeals()).toEqual([]);
});
