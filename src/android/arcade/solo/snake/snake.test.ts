/*
 * Plays the snake rules on a 16 by 22 board with a fixed clock and seeded randomness, so that
 * outcomes can be written down as exact numbers. A state comes from startSnake with a few fields
 * replaced, goes through steer or stepSnake, and is compared by the fields that the rule touches.
 * The wall tests draw layouts as text and then drive a new snake along its first steps.
 */
import { describe, expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { frozen } from '../../testing/matches';
import { type SnakeState, STAGES, startSnake, steer, stepMs, stepSnake, wallsFor } from './rules';

const NOW = 1_000_000;

/** An open arena with the snake's head at column 8, row 18, moving right. */
const game = (change: Partial<SnakeState> = {}): SnakeState =>
  frozen({ ...startSnake(16, 22, NOW, seeded(1)), food: 0, ...change });

/**
 * Cells count along the rows: column 8 of row 18 is 18 * 16 + 8 = 296.
 */
const at = (column: number, row: number) => row * 16 + column;
const step = (state: SnakeState, now = NOW) => frozen(stepSnake(state, now, seeded(1)));

describe('steering', () => {
  test('two quick turns are taken one after the other', () => {
    // Left is the opposite of the present direction, right, but it is checked against the queued
    // up and so is accepted.
    const turned = steer(steer(game(), 'up'), 'left');
    const first = step(turned);
    const second = step(first);
    expect([first.body[0], second.body[0]]).toEqual([at(8, 17), at(7, 17)]);
    expect(second.queued).toEqual([]);
  });

  test('a refused turn leaves the same state', () => {
    const one = steer(game(), 'up');
    const two = steer(one, 'left');
    expect(steer(game(), 'up')).not.toBe(game());
    // In order: the same direction, its opposite, the opposite of a queued turn, a third turn for
    // a full queue, and a finished game.
    for (const [state, turn] of [
      [game(), 'right'],
      [game(), 'left'],
      [one, 'down'],
      [two, 'up'],
      [game({ over: true }), 'up'],
    ] as const)
      expect(steer(state, turn)).toBe(state);
  });
});

describe('crashes', () => {
  const circle = [at(5, 5), at(5, 6), at(6, 6), at(6, 5)];

  // The circle's head steps right from (5, 5) to (6, 5), which its tail is just leaving. With a
  // fifth cell behind, (6, 5) is no longer the tail, and the same step crashes.
  test.each<[string, Partial<SnakeState>, boolean]>([
    ['the cell that the tail leaves is free', { body: circle }, false],
    ['the body is not', { body: [...circle, at(6, 4)] }, true],
    ['a wall is not', { walls: [at(9, 18)] }, true],
    ['the edge is no wall', { body: [at(15, 3), at(14, 3), at(13, 3)] }, false],
  ])('%s', (_, change, over) => {
    expect(step(game(change)).over).toBe(over);
  });

  test('a shield lets the snake through once', () => {
    const through = step(game({ walls: [at(9, 18), at(10, 18)], shield: true }));
    expect(through).toMatchObject({ over: false, shield: false });
    expect(through.body[0]).toBe(at(9, 18));
    // The shield went on the wall at column 9, where the head now stands, so the wall at column 10
    // ends the game.
    expect(step(through).over).toBe(true);
  });
});

describe('eating', () => {
  const ahead = at(9, 18);

  test('food grows the snake, and quick eating earns more', () => {
    const first = step(game({ food: ahead }));
    expect(first).toMatchObject({ score: 1, eaten: 1, combo: 1 });
    expect(first.body).toHaveLength(4);
    // A gap of exactly 4500 ms keeps the combo; the 4501 ms before the final step reset it.
    const second = step({ ...first, food: at(10, 18) }, NOW + 4500);
    const third = step({ ...second, food: at(11, 18) }, NOW + 9000);
    expect(third).toMatchObject({ score: 1 + 2 + 3, combo: 3 });
    expect(step(third, NOW + 13_501).combo).toBe(0);
  });

  test('a bonus fruit does not count for the stage, and comes and goes in time', () => {
    // A treat goes once the time reaches its end, so at NOW this one can still be eaten. It pays 3
    // + 1 - 1 = 3.
    const eaten = step(game({ bonus: { cell: ahead, until: NOW + 1 } }));
    expect(eaten).toMatchObject({ score: 3, eaten: 0, bonus: null, nextBonus: NOW + 10_000 });
    const shown = step(game(), NOW + 9000);
    expect(shown.bonus?.until).toBe(NOW + 17_000);
    expect(step(shown, NOW + 17_000)).toMatchObject({ bonus: null, nextBonus: NOW + 27_000 });
  });

  test('an orb gives a shield without growing', () => {
    const held = step(game({ shieldOrb: { cell: ahead, until: NOW + 1 } }));
    expect(held).toMatchObject({ shield: true, shieldOrb: null, nextShield: NOW + 20_000 });
    expect(held.body).toHaveLength(3);
  });

  test('the last food of a stage brings the next one', () => {
    // Stage one needs six foods and this is the sixth. It pays 1, and finishing level 1 adds 5 + 2
    // * 1 = 7.
    const next = step(game({ food: ahead, eaten: 5, shield: true }));
    expect(next).toMatchObject({ level: 2, eaten: 0, score: 1 + 7, shield: true, direction: 'right' });
    expect(next.body).toEqual([at(8, 18), at(7, 18), at(6, 18)]);
    expect(next.walls).toContain(at(4, 5));
  });
});

test('the pace grows with the score down to its floor', () => {
  const pace = (score: number) => stepMs(game({ score }), 'normal');
  // Two points give 175 - 5.5 * 2 = 164; 17 would give 81.5, which is under the floor of 84.
  expect([0, 2, 17, 90].map(pace)).toEqual([175, 164, 84, 84]);
});

describe('walls', () => {
  const picture = (level: number) => {
    const walls = wallsFor(level, 16, 22);
    return [...Array(22).keys()].map((row) =>
      [...Array(16).keys()].map((column) => (walls.has(at(column, row)) ? '#' : '.')).join(''),
    );
  };

  test('are those of the ten stages, over and over', () => {
    expect(picture(2)[5]).toBe('....#......#....');
    expect(picture(3).slice(2, 6)).toEqual(['.####......####.', ...Array(3).fill('.#............#.')]);
    expect(picture(4)[7]).toBe('.######...#####.');
    expect(picture(5)[11]).toBe('.....#######....');
    expect(picture(6).slice(8, 11)).toEqual(['.......#.#......', '......#...#.....', '.....#.....#....']);
    expect(picture(7)[11]).toBe('...############.');
    expect(picture(8)[11]).toBe('.#.####...###.#.');
    expect(picture(9)[17]).toBe('...#########.#..');
    expect(picture(10).slice(7, 12)).toEqual([
      '.....###.###....',
      ...Array(3).fill('.....#.....#....'),
      '........#.......',
    ]);
    expect(picture(12)).toEqual(picture(2));
  });

  test.each(STAGES.map(([name], i) => [name, i + 1] as const))(
    '%s starts with a free way ahead',
    (_, level) => {
      let state = startSnake(16, 22, NOW, seeded(level), level);
      // Stage eight has a wall in the middle column that blocks rows 18, 11 and 2, so the snake
      // starts in the last row tried, 20.
      expect(Math.floor(state.body[0] / 16)).toBe(level === 8 ? 20 : 18);
      // Four steps take the head from column 8 to 12, the end of the runway that loadStage keeps
      // clear.
      for (let i = 0; i < 4; i += 1) state = stepSnake(state, NOW, seeded(1));
      expect(state.over).toBe(false);
    },
  );
});
