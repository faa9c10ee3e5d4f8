/*
 * Checks the belt and shuttle rules on small boards written as digits. `game` lays such a board
 * over a started level 3, `tap` plays one move on it with a fixed seed, and `beltOf` and
 * `stacksOf` turn the result back into digits to compare. A greedy player at the end shows that
 * the levels can be won.
 */
import { describe, expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { DIFFICULTIES, type Difficulty } from '../../difficulty';
import { frozen } from '../../testing/matches';
import { LOOP_LEVELS, type LoopState, startLoop, tapShuttle, valve } from './rules';

/** Belt and shuttles as digits: "012" and ["00", "1"]; "-" for a shuttle that has left. */
function game(belt: string, shuttles: string[], change: Partial<LoopState> = {}): LoopState {
  // Level 3 supplies what the digits leave out, such as room for 4 blocks in a shuttle. `nextId`
  // 100 keeps the ids of thrown blocks apart from those on the belt, which count from 1.
  return frozen({
    ...startLoop('normal', seeded(1), 3),
    belt: [...belt].map((color, i) => ({ id: i + 1, color: Number(color) })),
    shuttles: shuttles.map((stack) =>
      stack === '-' ? { blocks: [], done: true } : { blocks: [...stack].map(Number), done: false },
    ),
    nextId: 100,
    ...change,
  });
}

const beltOf = ({ belt }: LoopState) => belt.map(({ color }) => color).join('');
const stacksOf = ({ shuttles }: LoopState) =>
  shuttles.map(({ blocks, done }) => (done ? '-' : blocks.join('')));
const tap = (state: LoopState, index: number, now = 100) =>
  frozen(tapShuttle(state, index, now, 'normal', seeded(1)));

describe('the fifteen levels', () => {
  // Difficulties lie 4 apart unless the belt sets the floor: level 14 has 18 loose blocks, so
  // normal and hard both get 18 + 6 = 24.
  test.each([
    ['easy', [32, 30, 30, 29, 30, 29, 29, 25, 31, 32, 30, 29, 32, 27, 30]],
    ['normal', [28, 26, 26, 25, 26, 25, 25, 21, 27, 28, 26, 25, 28, 24, 26]],
    ['hard', [24, 22, 22, 21, 22, 21, 21, 17, 23, 24, 22, 21, 24, 24, 22]],
  ] as const)('have their belts and limits on %s', (difficulty, limits) => {
    const starts = LOOP_LEVELS.map((_, i) => startLoop(difficulty, seeded(1), i + 1));
    expect(starts.map(({ limit }) => limit)).toEqual(limits);
    expect(starts.map(({ belt }) => belt.length)).toEqual([
      6, 9, 7, 7, 10, 9, 8, 10, 11, 12, 10, 10, 13, 18, 12,
    ]);
  });

  test('hold as many blocks of each colour as a shuttle takes', () => {
    for (const [i, { capacity, colors }] of LOOP_LEVELS.entries()) {
      const { belt, shuttles } = startLoop('easy', seeded(1), i + 1);
      const all = [...belt.map(({ color }) => color), ...shuttles.flatMap(({ blocks }) => blocks)];
      const counts = [...new Set(all)].map((color) => all.filter((other) => other === color).length);
      expect(counts).toEqual(Array(colors).fill(capacity));
      expect(shuttles).toHaveLength(colors);
    }
  });

  test('come again with other colours', () => {
    // The colours shift by 15, so 0 becomes 15 % 6 = 3, and the limit is 2 below the 32 of level
    // 1.
    expect(startLoop('easy', seeded(1), 16)).toMatchObject({
      limit: 30,
      shuttles: [{ blocks: [3, 3] }, {}, {}],
    });
  });
});

describe('a tap', () => {
  test.each([
    ['pulls what the shuttle holds, up to its room', '0120010', ['00', ''], 0, '12010', ['-', '']],
    ['fills an empty shuttle with the colour of the first block', '21212', ['', '0'], 0, '11', ['222', '0']],
    ['throws the top run of a mixed shuttle back', '2', ['011'], 0, '211', ['0']],
    ['throws everything back when the belt has none of its colour', '1', ['22', ''], 0, '122', ['', '']],
    ['does nothing to an empty shuttle beside an empty belt', '', ['', '1'], 0, '', ['', '1']],
    ['does nothing to a shuttle that has left', '1', ['-', '1'], 0, '1', ['-', '1']],
  ])('%s', (_, belt, shuttles, index, beltAfter, shuttlesAfter) => {
    const next = tap(game(belt, shuttles), index);
    expect([beltOf(next), stacksOf(next)]).toEqual([beltAfter, shuttlesAfter]);
  });

  test('brings nothing more once every block of the level has been paid for', () => {
    let state = game('00', ['', '1', '1', '1']);
    for (let taps = 0; taps < 50; taps += 1) state = tap(state, 0);
    // Pulls and throws are each paid for 4 * 4 = 16 blocks at most, which 50 taps of two blocks
    // far exceed.
    expect(state.score).toBe(16 * (35 + 10));
  });

  test('that overfills the belt ends the game', () => {
    // The 1 under the 2 makes the shuttle mixed, so it throws the 2 and the belt holds 5 of 4.
    const over = tap(game('0000', ['12'], { limit: 4 }), 0);
    expect(over).toMatchObject({ over: true, score: 10 });
    expect(tap(over, 0)).toBe(over);
    expect(valve(over, 1, 'normal')).toBe(over);
  });

  test('soon after a completed shuttle continues the chain', () => {
    const start = game('012', ['000', '111', '222', '3']);
    const first = tap(start, 0, 50);
    const second = tap(first, 1, 54);
    const third = tap(second, 2, 60);
    // Each tap pays 35 for its block and 340 for the shuttle. The second comes 4 seconds after the
    // first and doubles the 340; the third comes 6 seconds later, past the 5 allowed, so the chain
    // restarts. Shuttle "3" keeps the level from ending.
    expect([first, second, third].map(({ score }) => score)).toEqual([375, 375 + 715, 375 + 715 + 375]);
  });

  // Par is 4 shuttles + 2 = 6 throws; up to twice that still earns two stars.
  test.each([
    [6, 3],
    [7, 2],
    [13, 1],
  ])('that clears a level after %i throws earns %i stars', (ejects, stars) => {
    const next = tap(game('0', ['000', '-', '-', '-'], { ejects }), 0);
    expect(next).toMatchObject({ level: 4, cleared: { level: 3, stars }, score: 35 + 340 + 450, ejects: 0 });
  });
});

test('the valve taps where most is gained, or makes the belt longer', () => {
  // Shuttles 1 and 2 would both gain 2 blocks, and the first of equals is tapped.
  const gain = valve(game('01122', ['0', '11', '22']), 1, 'normal');
  expect([beltOf(gain), stacksOf(gain), gain.valves]).toEqual(['022', ['0', '-', '22'], 0]);
  const none = game('3', ['012', '1']);
  expect(valve(none, 1, 'normal')).toMatchObject({ limit: none.limit + 4, valves: 0, belt: none.belt });
});

/** Collects for shuttles of one colour, and otherwise throws back the smallest top run. */
function clears(level: number, difficulty: Difficulty, seed: number): boolean {
  const random = seeded(seed);
  let state = startLoop(difficulty, random, level);
  for (let taps = 0; taps < 200 && state.level === level && !state.over; taps += 1) {
    const { belt, shuttles } = state;
    const collecting = new Set(
      shuttles.filter(({ blocks }) => new Set(blocks).size === 1).map(({ blocks }) => blocks[0]),
    );
    const worth = shuttles.map(({ blocks }, index) => {
      // A trial move gets its own random source, so that it takes nothing from the seeded one that
      // the real move uses.
      const next = tapShuttle(state, index, taps, difficulty, () => 0);
      if (next === state || next.over) return -1000;
      if (next.level > level || next.shuttles[index].done) return 1000;
      const pulled = belt.length - next.belt.length;
      // Starting a second shuttle of a colour would split its blocks, so this ranks below throwing
      // a few back. `belt[0]` exists here, for an empty shuttle beside an empty belt has returned
      // above.
      const isSecond = blocks.length === 0 && collecting.has(belt[0].color);
      return isSecond ? -100 : pulled > 0 ? 100 : pulled;
    });
    state = tapShuttle(state, worth.indexOf(Math.max(...worth)), taps, difficulty, random);
  }
  return state.level > level;
}

test.each(DIFFICULTIES)('a simple player wins every level on %s', (difficulty) => {
  const games = LOOP_LEVELS.flatMap((_, i) => [1, 2, 3].map((seed) => ({ level: i + 1, seed })));
  // Comparing the lost games with an empty list makes a failure name its level and seed.
  expect(games.filter(({ level, seed }) => !clears(level, difficulty, seed))).toEqual([]);
});
