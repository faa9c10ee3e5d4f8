/*
 * Checks the rules of the game by playing them: laying out levels, covering, docking, scoring, the
 * tools, and at last whole levels won by a simple player. Most cases start from a hand-made pile,
 * run it through the helpers for picking and waiting, and compare the state that comes out. Random
 * numbers come from seeds, so each run repeats. Where a move must be refused, several cases expect
 * the very same state object and not just an equal one.
 */
import { describe, expect, test } from 'vitest';
import type { Difficulty } from '@/android/arcade/difficulty';
import { frozen } from '@/android/arcade/testing/matches';
import { seeded } from '@/core/random';
import {
  covered,
  freezeTrio,
  levelOf,
  magnetTrio,
  pickToken,
  secondTrio,
  shuffleTrio,
  startTrio,
  type TrioState,
  type TrioToken,
  undoTrio,
} from './rules';

/**
 * Height divided by width. It has to be the same for placing tokens and for asking whether they
 * are covered.
 */
const ASPECT = 1.2;

/** Tokens that lie apart, one for each kind in the list; ids count from 1. */
const loose = (...kinds: number[]): TrioToken[] =>
  kinds.map((kind, i) => ({ id: i + 1, kind, layer: 0, x: 0.15 + 0.15 * (i % 5), y: 0.15 + 0.15 * (i / 5) }));

/**
 * Thirty tokens of kind 0 are wanted by default, so a few matches do not clear the level and
 * replace the pile. `rest` comes last and can override anything, also the goals.
 */
const game = (pile: TrioToken[], rest: Partial<TrioState> = {}): TrioState =>
  frozen({ ...startTrio('normal', seeded(1)), pile, goals: { 0: 30 }, ...rest });

/**
 * Picks one after the other, each from the state the last one left. A refused pick changes nothing
 * and the next is still tried. The seed matters when a match clears the level, as the next one is
 * then laid out.
 */
const pick = (state: TrioState, ...ids: number[]) =>
  ids.reduce((now, id) => pickToken(now, id, ASPECT, 'normal', seeded(id)), state);

const wait = (state: TrioState, seconds: number) => {
  let now = state;
  for (let i = 0; i < seconds; i += 1) now = secondTrio(now);
  return now;
};

test('levels, their clocks, and the second pass through the table', () => {
  const facts = (difficulty: Difficulty, level: number) => {
    const { pile, timeLeft } = startTrio(difficulty, seeded(2), level);
    return [pile.length, timeLeft];
  };
  // Three times the sets of each row, goals and decoys together.
  const sizes = [24, 27, 33, 36, 39, 45, 48, 51, 54, 57, 60, 51, 69, 69, 78];
  expect(sizes.map((_, i) => facts('normal', i + 1)[0])).toEqual(sizes);
  expect([facts('normal', 1)[1], facts('easy', 1)[1], facts('hard', 1)[1]]).toEqual([95, 113, 81]);
  // The first row again: each of its three goals gains a set, 24 + 9 = 33 tokens, and the clock
  // loses 6 of its 95 seconds.
  expect(facts('normal', 16)).toEqual([33, 89]);
  expect(startTrio('normal', seeded(2), 16).goals).toEqual({ 4: 9, 7: 9, 8: 9 });
  // Round 20 of the twelfth row would give 66 - 14 - 120 seconds, far below zero, so the least
  // budget of 48 holds.
  expect(facts('hard', 15 * 20 + 12)[1]).toBe(48);
  expect(levelOf(30).title).toBe('Zemb Master');
});

test('a layout follows its seed, stays on the board, and lies in rising layers', () => {
  for (let level = 1; level <= 15; level += 1) {
    const { pile } = startTrio('normal', seeded(level), level);
    expect(startTrio('normal', seeded(level), level).pile).toEqual(pile);
    expect(pile.map(({ id }) => id)).toEqual(pile.map((_, i) => i + 1));
    expect(pile.every(({ x, y }) => x >= 0.11 && x <= 0.89 && y >= 0.12 && y <= 0.88)).toBe(true);
    expect(new Set(pile.map(({ layer }) => layer)).size).toBe(levelOf(level).layers);
    // Layers follow from the place in the pile, so its order runs from bottom to top.
    expect(pile.every(({ layer }, i) => i === 0 || layer >= pile[i - 1].layer)).toBe(true);
  }
});

test('a token under another cannot be picked', () => {
  const [below] = loose(0);
  // y is a fraction of the height. Dividing by the aspect makes `distance` count in board widths,
  // as the limit of 1.4 * 0.068 = 0.0952 does; 0.09 lies below it and 0.1 above.
  const above = (distance: number) => ({ ...below, id: 2, layer: 1, y: below.y + distance / ASPECT });
  expect(covered([below, above(0.09)], below, ASPECT)).toBe(true);
  expect(covered([below, above(0.1)], below, ASPECT)).toBe(false);
  expect(covered([below, { ...above(0.01), layer: 0 }], below, ASPECT)).toBe(false);
  const state = game([below, above(0.09)]);
  expect(pick(state, 1)).toBe(state);
  // Taking the upper token first uncovers the lower one.
  expect(pick(state, 2, 1).dock).toHaveLength(2);
});

test('the dock keeps kinds together; a seventh token ends the game unless it completes a three', () => {
  const kinds = [0, 1, 0, 2, 1, 3, 4, 1];
  const six = pick(game(loose(...kinds)), 1, 2, 3, 4, 5, 6);
  // A token goes in behind the last of its kind, so the third pick stands beside the first and the
  // fifth beside the second.
  expect(six.dock.map(({ kind }) => kind)).toEqual([0, 0, 1, 1, 2, 3]);
  const full = pick(six, 7);
  expect([full.over, pick(full, 8)]).toEqual([true, full]);
  // The eighth token is the third of kind 1. The three leaves before the dock's length is looked
  // at, so seven for a moment does not end the game.
  const saved = pick(six, 8);
  expect([saved.over, saved.dock.length]).toEqual([false, 4]);
});

describe('scoring', () => {
  const threes = loose(0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 1, 1);

  test('quick matches grow, the third starts a fever that doubles everything', () => {
    const scores: number[] = [];
    let state = game(threes);
    // `second` is a time of the game, not a wait. Only what the three picks add is noted.
    const match = (second: number, ids: number[]) => {
      const before = wait(state, second - state.time);
      state = pick(before, ...ids);
      scores.push(state.score - before.score);
    };
    match(10, [1, 2, 3]);
    match(13, [4, 5, 6]);
    match(17, [7, 8, 9]);
    expect(state).toMatchObject({ combo: 3, chain: 0, fever: 25 });
    match(22, [10, 11, 12]);
    // 150 + 40, then 150 + 80. The third match starts the fever before it is scored: (150 + 120) *
    // 2. The last comes 5 seconds later, so its combo is 1 again, and its kind is no goal: (60 +
    // 20) * 2, as the fever lasts until 25.
    expect(scores).toEqual([190, 230, 540, 160]);
    expect(wait(state, 5)).toMatchObject({ combo: 0, chain: 0 });
  });

  test.each([
    [50, 100, 3],
    [25, 100, 2],
    [24, 100, 1],
  ])('%s of %s seconds left give %s stars and the next level', (timeLeft, budget, stars) => {
    // One three clears the level. Undos rise by one, shuffles already stand at their limit of 2,
    // and the magnet is refilled by the new level.
    const ready = game(threes, { goals: { 0: 3 }, timeLeft, budget, undos: 1, shuffles: 2, magnets: 0 });
    const next = pick(ready, 1, 2, 3);
    expect(next.cleared).toEqual({ level: 1, stars });
    expect(next).toMatchObject({ level: 2, undos: 2, shuffles: 2, magnets: 1, timeLeft: 92, dock: [] });
    expect(next.score).toBe(190 + 400 + 12 * timeLeft);
  });
});

describe('tools', () => {
  test('undo gives back what is still in the dock', () => {
    const start = game(loose(0, 1, 1, 1));
    const state = pick(start, 1);
    expect(undoTrio(state)).toMatchObject({ dock: [], undos: 2, picked: [] });
    expect(undoTrio(state).pile.at(-1)).toEqual(start.pile[0]);
    // The last pick has left with its three, so undo refuses, although the first token still lies
    // in the dock.
    const matched = pick(state, 2, 3, 4);
    expect(undoTrio(matched)).toBe(matched);
  });

  test('the magnet prefers a goal, and keeps its charge when it can do nothing', () => {
    const magnet = (state: TrioState) => magnetTrio(state, ASPECT, 'normal', seeded(1));
    // Two of kind 1 are docked and the third lies free, the cheaper three. Kind 0 needs all three
    // from the pile but is a goal, and that counts first.
    const state = pick(game(loose(1, 1, 1, 0, 0, 0), { goals: { 0: 6 } }), 1, 2);
    expect(magnet(state)).toMatchObject({ goals: { 0: 3 }, magnets: 0 });
    expect(magnet(state).dock).toHaveLength(2);
    const poor = game(loose(0, 0, 1, 2));
    expect(magnet(poor)).toBe(poor);
  });

  test('shuffling keeps every token in its layer; a freeze holds the countdown for ten seconds', () => {
    const state = startTrio('hard', seeded(4), 6);
    const shuffled = shuffleTrio(state, seeded(5));
    const bare = ({ pile }: TrioState) => pile.map(({ id, kind, layer }) => [id, kind, layer]);
    expect(bare(shuffled)).toEqual(bare(state));
    expect(shuffled.pile).not.toEqual(state.pile);
    expect(shuffleTrio(shuffled, seeded(6))).toBe(shuffled);

    const cold = freezeTrio(state);
    expect(freezeTrio(cold)).toBe(cold);
    expect(wait(cold, 10).timeLeft).toBe(state.timeLeft);
    // The freeze runs until second 10 inclusive; the countdown moves again at 11.
    expect(wait(cold, 11).timeLeft).toBe(state.timeLeft - 1);
    const late = wait(state, state.timeLeft);
    expect(late.over).toBe(true);
    expect([secondTrio(late), freezeTrio(late), undoTrio(late)]).toEqual([late, late, late]);
  });
});

/** Takes what completes a three soonest, goals first, and reaches for the tools when the dock gets full. */
function playLevel(level: number, difficulty: Difficulty, picksPerSecond: number, seed: number): TrioState {
  const random = seeded(seed);
  let state = startTrio(difficulty, random, level);
  for (let turn = 0; !state.over && state.level === level; turn += 1) {
    if (turn % picksPerSecond === 0) state = secondTrio(state);
    const { pile, dock, goals } = state;
    // Nothing covers the highest layer, so while the pile has tokens there is one to choose.
    const free = pile.filter((token) => !covered(pile, token, ASPECT));
    const held = (kind: number) => dock.filter((token) => token.kind === kind).length;
    // Being able to finish a three outweighs the rest: 70 at least, against at most 10 + 15 + 10
    // for two held of a goal kind in layer 5. Among those, two held decoys (90) come before a goal
    // not yet begun (85) in the same layer.
    const worth = ({ kind, layer }: TrioToken) => {
      const reachable = held(kind) + free.filter((token) => token.kind === kind).length >= 3;
      return (reachable ? 70 + 10 * held(kind) : 5 * held(kind)) + (goals[kind] > 0 ? 15 : 0) + 2 * layer;
    };
    const [best] = free.sort((a, b) => worth(b) - worth(a));
    const rescues = [
      () => magnetTrio(state, ASPECT, difficulty, random),
      () => shuffleTrio(state, random),
      () => undoTrio(state),
    ];
    const isTight = dock.length >= 5 && held(best.kind) < 2;
    // All three tools are tried on the same state and the first that changed something is kept.
    // The others are dropped, but a shuffle has still drawn from `random`.
    const rescued = isTight && rescues.map((tool) => tool()).find((next) => next !== state);
    state = rescued || pickToken(state, best.id, ASPECT, difficulty, random);
  }
  return state;
}

test.each([
  ['easy', 1],
  ['normal', 1],
  ['hard', 2],
] as const)('every level can be won on %s with %s picks a second', (difficulty, picksPerSecond) => {
  for (let level = 1; level <= 15; level += 1) {
    // Level 3 plays seeds 300 to 307. Half of the eight games have to be won.
    const seeds = Array.from({ length: 8 }, (_, i) => 100 * level + i);
    const wins = seeds.filter((seed) => playLevel(level, difficulty, picksPerSecond, seed).cleared);
    expect(wins.length, `level ${level}`).toBeGreaterThanOrEqual(4);
  }
});
