/*
 * Checks the words shown with sleep posts: duration, tally, headline and the time in a city. The
 * tally is also followed through buildRow and withReaction, because a reaction of one's own must
 * show at once.
 */
import { expect, test } from 'vitest';
import { buildRow } from '../buildRow';
import { withReaction } from '../marks/overrides';
import { CITY_ZONES, cityTime } from './cityZones';
import { headlineOf, sleepDuration, tallyOf } from './sleepWords';

/**
 * The fixed id matters: it hashes to 96354, which picks entry 2 from a pool of four and entry 0
 * from a pool of three.
 */
const post = {
  id: 'abc',
  kind: 'sleep_start' as const,
  isNap: false,
  isNapOverrun: false,
  body: '',
  chickens: false,
  flockCount: 5,
};

test('reads how long somebody slept from the text about waking up', () => {
  // A text with " after " but no readable time gives 0 minutes; only a text without " after "
  // gives null.
  const texts: [string, string | null][] = [
    ['Woke up after 7h 30m — got 12 sheep', '7 hours and 30 minutes'],
    ['Woke up after 1h — good morning', '1 hour'],
    ['Woke up after 45m', '45 minutes'],
    ['Woke up after 2h1m', '2 hours and 1 minute'],
    ['Woke up after a while', '0 minutes'],
    ['Good morning', null],
  ];
  for (const [text, duration] of texts) expect(sleepDuration(text), text).toBe(duration);
});

test('counts the flock from the reactions, or after waking from the text', () => {
  expect(tallyOf(post)).toBe(5);
  expect(tallyOf({ ...post, isNap: true })).toBe(0);
  const woke = { ...post, kind: 'sleep_end' as const };
  // "got up" comes first here, but the count needs digits right after "got".
  expect(tallyOf({ ...woke, body: 'I got up after 7h — got 12 sheep' })).toBe(12);
  expect(tallyOf(woke)).toBe(0);
});

test('only sheep are sheep, also before the server has heard of one', () => {
  const reactions = [
    { count: 2, emoji: 'heart' as const },
    { count: 3, emoji: 'sheep' as const },
  ];
  // The row's tally comes from the 3 sheep reactions, not from the 5 spread in with the post.
  const row = buildRow({ ...post, createdAt: '2026-05-20T23:00:00Z', reactions }, 0);
  expect(tallyOf(row)).toBe(3);
  const hearted = withReaction(row, 'heart');
  // The heart raises the total from 5 to 6 and leaves the sheep at 3.
  expect([tallyOf(hearted), hearted.reactionCount]).toEqual([3, 6]);
  expect(tallyOf(withReaction(hearted, 'sheep'))).toBe(4);
});

test('the same post always has the same headline', () => {
  expect(headlineOf(post, false)).toBe('Counting sheep now.');
  expect(headlineOf({ ...post, chickens: true }, true)).toBe('Counting chickens now.');
  expect(headlineOf({ ...post, isNap: true }, false)).toBe('Quick nap.');
  expect(headlineOf({ ...post, isNap: true }, true)).toBe('غفوة سريعة.');
  // For an overrun nap the post's own text wins over the nap headlines, in Arabic too.
  expect(headlineOf({ ...post, isNapOverrun: true, body: 'A nap that became a night' }, true)).toBe(
    'A nap that became a night',
  );
  const woke = { ...post, kind: 'sleep_end' as const };
  expect(headlineOf(woke, false)).toBe('Rise and shine!');
  expect(headlineOf({ ...woke, body: 'got 3 sheep' }, false)).toBe("That's a lot of sheep.");
});

test('tells the time in known cities', () => {
  const noon = Date.UTC(2026, 0, 15, 12, 5);
  // The formatter may put a special space before AM or PM; any kind is turned into a plain one
  // before comparing.
  const time = (city: string) => cityTime(city, noon)?.replace(/\s/u, ' ');
  expect(time('  Riyadh ')).toBe('3:05 PM');
  expect(time('São Paulo')).toBe('9:05 AM');
  expect(time('Hanoi')).toBe('7:05 PM');
  expect(time('Atlantis')).toBeUndefined();
  // Plain objects inherit a property of this name, so a bare lookup would find something that is
  // no city.
  expect(time('constructor')).toBeUndefined();
  // A missing time gives null, an unknown city undefined.
  expect(cityTime('Riyadh', null)).toBeNull();
  expect(Object.keys(CITY_ZONES)).toHaveLength(136);
});
