/*
 * Checks the rules of the game without a screen, from the mosaics and the cutting of shooters to
 * single laps, scoring and the end. Small hand-made grids make each shot traceable, and seeded or
 * constant random sources make the dealt levels repeatable. A simple player then goes through all
 * mosaics on each difficulty, which guards against levels that the rules allow but that cannot be
 * won by sensible play.
 */
import { describe, expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { DIFFICULTIES, type Difficulty } from '../../difficulty';
import { frozen } from '../../testing/matches';
import { FLOW_LEVELS } from './levels';
import {
  exposed,
  type FlowState,
  launch,
  MOST_RUNNING,
  READY,
  runFlow,
  runSpeed,
  type Shooter,
  startFlow,
  TRACK,
} from './rules';
import { trackPoint } from './track';

/** The cells of each colour that the mosaics are made of. */
const CELLS = [
  [26, 36, 2, 6, 4, 0],
  [22, 33, 1, 2, 0, 0],
  [2, 38, 6, 0, 0, 0],
  [2, 2, 44, 14, 0, 0],
  [24, 16, 10, 4, 0, 0],
  [12, 20, 12, 0, 16, 0],
  [2, 34, 2, 4, 28, 0],
  [68, 6, 2, 2, 0, 0],
  [8, 61, 2, 5, 0, 0],
  [1, 6, 46, 5, 0, 3],
  [23, 12, 5, 16, 6, 0],
  [3, 12, 28, 0, 0, 0],
  [16, 0, 4, 27, 7, 3],
  [0, 1, 36, 1, 1, 1],
  [43, 14, 6, 4, 2, 2],
];

test('the mosaics are ten by ten and hold their colours', () => {
  for (const [i, { art, title }] of FLOW_LEVELS.entries()) {
    expect(
      art.map((row) => row.length),
      title,
    ).toEqual(Array(10).fill(10));
    // Splitting the joined rows at a digit gives one piece more than there are cells of it.
    const counts = [...'123456'].map((digit) => art.join('').split(digit).length - 1);
    expect(counts, title).toEqual(CELLS[i]);
  }
});

test.each(DIFFICULTIES)('the shooters on %s carry one shot for every cell', (difficulty) => {
  // Levels 1 to 31 take in two full rounds of the fifteen mosaics and the start of a third, where
  // colours are shifted by two.
  for (const level of [...Array(31).keys()]) {
    const { grid, queue } = startFlow(difficulty, seeded(level), level + 1);
    for (const color of [0, 1, 2, 3, 4, 5]) {
      const shots = queue
        .filter((shooter) => shooter.color === color)
        .reduce((sum, { ammo }) => sum + ammo, 0);
      expect(shots).toBe(grid.filter((cell) => cell === color).length);
    }
    // The front of the queue comes from colours in sight, so the first launch has something to
    // hit.
    expect(exposed(grid)).toContain(queue[0].color);
  }
});

test('large colours are cut by difficulty, and colours move on after the fifteenth level', () => {
  const red = (difficulty: Difficulty) =>
    startFlow(difficulty, () => 0)
      .queue.filter(({ color }) => color === 1)
      .map(({ ammo }) => ammo)
      .sort((a, b) => b - a);
  // Level 1 has 36 cells of colour 1. Half of what is left, 18 and then 12, is held to the largest
  // size of 12, and the last 12 fit as they are.
  expect(red('hard')).toEqual([12, 12, 12]);
  // With 14 as the largest, half of 36 is cut to 14. Half of the remaining 22 gives 11, and 11 are
  // left.
  expect(red('normal')).toEqual([14, 11, 11]);
  // The grid comes from the level alone; the random source only cuts and orders the shooters.
  const [first, again] = [1, 16].map((level) => startFlow('easy', seeded(1), level).grid);
  expect(again).toEqual(first.map((color) => (color === null ? null : (color + 1) % 6)));
});

/** A level with only the given cells, so that what a shot does is plain. */
function game(cells: Record<number, number>, change: Partial<FlowState> = {}): FlowState {
  // Replaces the grid after the level is built, so the dealt queue no longer fits the cells. Each
  // test therefore brings its own queue.
  const grid = [...Array(100).keys()].map((cell) => cells[cell] ?? null);
  return frozen({ ...startFlow('normal', seeded(1)), grid, ...change });
}

const shooter = (id: number, color: number, ammo: number): Shooter => ({ id, color, ammo });
/**
 * One call with an advance of 40 fires from places 1 to 39 and brings the shooter home, so a test
 * needs no loop.
 */
const lap = (state: FlowState, id: number) => runFlow(launch(state, id), TRACK, 'normal', seeded(1));

describe('a lap', () => {
  test('begins to fire at the second place, and hits only the first cell in sight', () => {
    const state = game({ 0: 1, 1: 0, 2: 1, 12: 1, 55: 2 }, { queue: [shooter(90, 1, 9)] });
    // Passes places 1 and 2. Column 1 is blocked by colour 0, and in column 2 the shot takes cell
    // 2 and leaves cell 12 behind it. Cell 0 stays because place 0 is where the shooter starts,
    // not where it fires.
    const early = runFlow(launch(state, 90), 2.5, 'normal');
    expect([early.grid[0], early.grid[1], early.grid[2], early.grid[12]]).toEqual([1, 0, null, 1]);
    expect(early.running).toEqual([{ ...shooter(90, 1, 8), progress: 2.5, fired: 2 }]);
  });

  test('ends in the dock with the shots that are left', () => {
    const state = game({ 44: 1, 99: 3 }, { queue: [shooter(90, 1, 2)] });
    // Place 4 looks down column 4 to cell 44 and scores 25. The second shot finds nothing, so one
    // is left for the dock.
    const next = lap(state, 90);
    expect(next).toMatchObject({ dock: [shooter(90, 1, 1)], running: [], score: 25, peak: 1 });
  });

  test('runs the other way on a reversed level', () => {
    const corner = { 0: 1, 9: 1, 90: 1, 55: 0 };
    const state = game(corner, { level: 7, queue: [shooter(90, 1, 1)] });
    // Place 9 becomes position 30, which looks along the bottom row from the left and meets cell
    // 90.
    const next = runFlow(launch(state, 90), 12, 'normal');
    expect([next.grid[0], next.grid[9], next.grid[90]]).toEqual([1, 1, null]);
    // Reversed, the start is position 40. It has to count as the end of the left side, as there is
    // no fifth side.
    expect(trackPoint(0, true, 340)).toEqual({ x: 14, y: 28 });
    expect(trackPoint(0, false, 340)).toEqual({ x: 28, y: 14 });
    expect(trackPoint(15, false, 340)).toEqual({ x: 326, y: 170 });
  });
});

test('the twelfth hit charges a shot that takes three cells through gaps', () => {
  const line = { 1: 1, 31: 1, 41: 1, 51: 1, 8: 0 };
  const charging = game({ ...line, 3: 1 }, { charge: 10, queue: [shooter(90, 1, 4)] });
  // Cell 1 brings the charge to 11 and cell 3 to 12, which turns it into an overcharged shot and
  // sets the count back to 0.
  const charged = runFlow(launch(charging, 90), 3, 'normal');
  expect(charged).toMatchObject({ charge: 0, charged: true, score: 50 });
  const state = game(line, { charged: true, queue: [shooter(90, 1, 1)] });
  const next = runFlow(launch(state, 90), 3, 'normal');
  // Three cells cost one shot, across the gaps at 11 and 21. Cell 51 would be the fourth and
  // stays.
  expect([1, 31, 41, 51].map((cell) => next.grid[cell])).toEqual([null, null, null, 1]);
  expect(next).toMatchObject({ charge: 0, charged: false, score: 75 + 120 + 60, running: [] });
});

describe('the end', () => {
  const dock = [1, 2, 3, 4, 5].map((id) => shooter(id, 2, 1));

  test('comes at once for a shooter that finds the dock full', () => {
    const state = game({ 55: 0 }, { dock, queue: [shooter(90, 1, 1)] });
    expect(lap(state, 90).over).toBe(true);
  });

  test('comes when nothing within reach can hit', () => {
    const queue = [shooter(90, 3, 1), ...[91, 92, 93, 94].map((id) => shooter(id, 1, 1)), shooter(95, 0, 1)];
    const state = game({ 55: 0, 56: 3 }, { dock, queue });
    // Shooter 90 takes cell 56 and is gone. Colour 0 is still in sight, but its shooter is fifth
    // in the queue, out of reach.
    expect(lap(state, 90).over).toBe(true);
    expect(lap({ ...state, queue: queue.with(4, shooter(94, 0, 1)) }, 90).over).toBe(false);
  });

  test.each([
    [1, 3],
    [3, 2],
    [4, 1],
  ])('a cleared level with up to %i in the dock earns %i stars', (peak, stars) => {
    // The last cell gives 25, the spent shooter 60, and the level 500 + 80 × 1. Charge goes along
    // into level 2 while peak starts again.
    const state = game({ 55: 1 }, { peak, score: 100, charge: 4, queue: [shooter(90, 1, 1)] });
    expect(lap(state, 90)).toMatchObject({
      level: 2,
      score: 100 + 25 + 60 + 580,
      charge: 5,
      cleared: { level: 1, stars },
      peak: 0,
    });
  });
});

test('only five run at once, and only the front of the queue can be launched', () => {
  let state = startFlow('normal', seeded(1), 1);
  // Index 4 is the fifth shooter. A refused launch returns the very same object, hence toBe.
  expect(launch(state, state.queue[READY].id)).toBe(state);
  for (let i = 0; i < MOST_RUNNING; i += 1) state = launch(state, state.queue[0].id);
  expect(state.running).toHaveLength(MOST_RUNNING);
  expect(launch(state, state.queue[0].id)).toBe(state);
});

/** Sends out the shooter whose lap alone does most good, frame by frame as the screen does. */
function clears(level: number, difficulty: Difficulty, seed: number): boolean {
  const random = seeded(seed);
  let state = startFlow(difficulty, random, level);
  for (let laps = 0; laps < 100 && state.level === level && !state.over; laps += 1) {
    const ready = [...state.dock, ...state.queue.slice(0, READY)];
    const worth = ready.map(({ id, ammo }) => {
      // Tries a lap with a constant source, so that trials draw nothing from the seeded one.
      const next = runFlow(launch(state, id), TRACK, difficulty, () => 0);
      if (next.over) return -1000;
      if (next.level > level) return 1000;
      const left = next.dock.find((waiting) => waiting.id === id)?.ammo ?? 0;
      // A docked shooter that comes home with all its shots would be sent round for ever, so it
      // ranks below other moves that do not lose.
      const isIdle = left === ammo && state.dock.some((waiting) => waiting.id === id);
      // Ten shots with four left and a new place taken in the dock are worth 10 - 4 - 20 = -14.
      return isIdle ? -100 : ammo - left - 20 * (next.dock.length - state.dock.length);
    });
    state = launch(state, ready[worth.indexOf(Math.max(...worth))].id);
    while (state.running.length > 0 && !state.over && state.level === level)
      state = runFlow(state, runSpeed(difficulty) * 0.05, difficulty, random);
  }
  return state.level > level;
}

test.each(DIFFICULTIES)('a simple player wins every level on %s', (difficulty) => {
  // Failures are kept as level and seed, so a broken run names the games to look at.
  const games = FLOW_LEVELS.flatMap((_, i) => [1, 2, 3].map((seed) => ({ level: i + 1, seed })));
  expect(games.filter(({ level, seed }) => !clears(level, difficulty, seed))).toEqual([]);
});
