/*
 * Feeds made-up taps to `isStray` and checks which ones it refuses. `isStray` remembers the last
 * tap between calls, so the tests share that memory and one clock, `time`, and the order of taps
 * within a case decides the outcome. Each test first moves the clock on by 10,000 ms, past the
 * 5,000 ms for which an earlier tap still matters.
 */
import { expect, test } from 'vitest';
import { isStray } from './secondTap';

interface Tap {
  /**
   * Milliseconds since the tap before it in the same case, not since the start.
   */
  after: number;
  on: string;
  x?: number;
  /** How long the button has stood there. */
  stood?: number;
}

/** Taps in the same place unless `x` says otherwise; each case begins long after the one before. */
const CASES: [name: string, taps: Tap[], stray: boolean[]][] = [
  [
    'a digit twice',
    [
      { after: 0, on: '7' },
      { after: 90, on: '7' },
    ],
    [false, false],
  ],
  [
    'two digits in turn',
    [
      { after: 0, on: '7' },
      { after: 90, on: '8', x: 60 },
    ],
    [false, false],
  ],
  [
    'a pile from which somebody else has just drawn',
    [
      { after: 0, on: 'Draw, 9 left' },
      { after: 900, on: 'Draw, 8 left' },
    ],
    [false, false],
  ],
  [
    'what has come under the finger',
    [
      { after: 0, on: 'Share' },
      { after: 300, on: 'Create' },
    ],
    [false, true],
  ],
  [
    'the next card of the hand, which has moved up',
    [
      { after: 0, on: '7 hearts' },
      { after: 300, on: '8 hearts' },
    ],
    [false, true],
  ],
  [
    'the same, once it could be read',
    [
      { after: 0, on: 'Share' },
      { after: 450, on: 'Create' },
    ],
    [false, false],
  ],
  [
    'what a slow phone has only just put there, for a finger that waited',
    [
      { after: 0, on: 'Share' },
      { after: 900, on: 'Create', stood: 100 },
      { after: 450, on: 'Create', stood: 550 },
    ],
    [false, true, false],
  ],
  [
    'what has come at once, for a finger that tries again',
    [
      { after: 0, on: 'View photo' },
      { after: 300, on: 'Close', stood: 250 },
      { after: 300, on: 'Close', stood: 550 },
    ],
    [false, true, false],
  ],
  [
    'what has only just come elsewhere',
    [
      { after: 0, on: 'Share' },
      { after: 900, on: 'Create', stood: 100, x: 60 },
    ],
    [false, false],
  ],
  [
    'a finger that goes on tapping',
    [
      { after: 0, on: 'Share' },
      { after: 250, on: 'Create' },
      { after: 250, on: 'Create' },
      { after: 250, on: 'Create' },
    ],
    [false, true, true, false],
  ],
];

/**
 * With a change at `-Infinity` the subject itself never makes a tap stray.
 */
const CALM = { changedAt: -Infinity };
let time = 0;

test.each(CASES)('%s', (_, taps, stray) => {
  time += 10_000;
  // Without `stood` the button came at `-Infinity`, so the wait runs from the remembered tap.
  const found = taps.map(({ after, on, x = 0, stood = Infinity }) => {
    time += after;
    return isStray({ x, y: 0, time }, on, CALM, time - stood);
  });
  expect(found).toEqual(stray);
});

// A negative time is a tap made before the change but heard of after it. The row rests from 5,000
// ms before its change until 400 ms after.
test.each([
  [-700, true],
  [300, true],
  [450, false],
])('a tap %i ms after the row has become another one', (after, stray) => {
  time += 10_000;
  expect(isStray({ x: 0, y: 0, time: time + after }, 'Accept', { value: 'sami', changedAt: time })).toBe(
    stray,
  );
});

test('where every tap counts, the ones before and after them must still be meant', () => {
  time += 10_000;
  // One object for all three taps, as `isStray` compares it by identity.
  const counting = { ...CALM, everyTapCounts: true };
  const tap = (on: string, after: number, subject = CALM) =>
    isStray({ x: 0, y: 0, time: time + after }, on, subject);
  // Times run from the start here. At 200 the finger still comes from "More"; at 1000 it stays
  // within `counting`, so 200 ms suffice; at 1200 it has left.
  expect([
    tap('More', 0),
    tap('3 s', 200, counting),
    tap('3 s', 800, counting),
    tap('5 s', 1000, counting),
    tap('Delete', 1200),
  ]).toEqual([false, true, false, false, true]);
});
