/*
 * Checks where tiles and open-end badges are placed, and how the board is scaled to its space.
 * Small chains are built through `laid` and compared as short strings of pips and centre
 * coordinates. Whole matches played by bots then look for overlaps in chains that nobody wrote
 * down by hand.
 */
import { expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { stepDominoBotsIfNeeded } from '../bots';
import { type DominoChain, type DominoEnd, type DominoMode, withTileLaid } from '../chain';
import { applyDominoNextRound, createInitialDominoesState } from '../rules';
import { boardScale, type ChainLayout, type ChainNode, layoutDominoes } from './layout';

/**
 * `withTileLaid` does not check for a match, so the plays must be legal as written. Ends are laid
 * in the order of the keys: `center` comes first, since the other ends have no value without a
 * spinner, and `top` comes after both sides.
 */
function laid(mode: DominoMode, plays: Partial<Record<DominoEnd, string>>): ChainLayout {
  let chain: DominoChain = { mode, spinner: null, arms: { left: [], right: [], top: [], bottom: [] } };
  for (const [end, tiles] of Object.entries(plays)) {
    for (const id of tiles.split(' ')) {
      const [a, b] = id.split('-').map(Number);
      chain = withTileLaid(chain, { id, a, b }, end as DominoEnd, 0);
    }
  }
  return layoutDominoes(chain);
}

/**
 * A slash marks an upright tile and a bar a lying one, so "2/4 103,35" has 2 above 4.
 */
const tiles = ({ nodes }: ChainLayout) =>
  nodes.map(({ first, second, vertical, x, y }) => `${first}${vertical ? '/' : '|'}${second} ${x},${y}`);
const ends = ({ badges }: ChainLayout) => badges.map(({ value, x, y }) => `${value} ${x},${y}`);

// The line ends at x = 114 after 6-2. Another tile would reach 160, past the limit of 154, so 2-4
// goes down from there. Two upright tiles make a leg of 92, over the 68.2 allowed, and 0-1 heads
// back left.
test('an arm turns down at its reach and then comes back', () => {
  const layout = laid('classic', { center: '3-5', right: '5-6 2-6 2-4 1-4 0-1' });
  expect(tiles(layout)).toEqual(['3|5 0,0', '5|6 46,0', '6|2 92,0', '2/4 103,35', '4/1 103,81', '0|1 68,92']);
  expect(ends(layout)).toEqual(['3 -40,0', '0 28,92']);
  // Both reaches are at their least, 150, so the height decides: 340 / 300 = 1.133, rounded down
  // to 14 steps of 0.08.
  expect(boardScale(layout, 396, 340)).toBeCloseTo(1.12);
});

test('doubles stand across the line', () => {
  const layout = laid('classic', { center: '4-4', right: '4-6 6-6 2-6 2-3 0-3' });
  expect(tiles(layout)).toEqual(['4/4 0,0', '4|6 35,0', '6/6 70,0', '6|2 105,0', '2/3 116,35', '3/0 116,81']);
  expect(ends(layout)).toContain('0 116,121');
});

// With only 6-6 laid, top and bottom have no value yet and so get no badge.
test('an American spinner opens its top and bottom once both sides are covered', () => {
  expect(ends(laid('all_fives', { center: '6-6' }))).toEqual(['6 -29,0', '6 29,0']);
  const layout = laid('all_fives', { center: '5-5', left: '1-5', right: '3-5', top: '2-5' });
  expect(tiles(layout)).toContain('2/5 0,-46');
  expect(ends(layout).slice(2)).toEqual(['2 0,-86', '5 0,40']);
});

// In turn: 1.0 rounds down to the step 0.96, 1.28 is capped at 1.2, and 0.24 is raised to 0.3.
test.each([
  [300, 0.96],
  [400, 1.2],
  [90, 0.3],
])('an empty board of %d points has the scale %d', (side, scale) => {
  expect(boardScale(laid('classic', {}), side, side)).toBeCloseTo(scale);
});

type Box = Pick<ChainNode, 'x' | 'y' | 'w' | 'h'>;
/**
 * The comparisons are strict, so boxes that merely touch do not count as overlapping.
 */
const overlap = (a: Box, b: Box) =>
  Math.abs(a.x - b.x) < (a.w + b.w) / 2 && Math.abs(a.y - b.y) < (a.h + b.h) / 2;

test.each(['classic', 'all_fives'] as const)('in 150 %s matches nothing ever lies on a tile', (mode) => {
  const faults: string[] = [];
  let longest = 0;
  for (let seed = 1; seed <= 150; seed++) {
    const random = seeded(seed);
    const seats = [0, 1, 2, 3].slice(0, 2 + (seed % 3));
    let state = createInitialDominoesState(seats, { mode, nowMs: 0, random });
    while (state.phase !== 'finished') {
      state =
        state.phase === 'round_end'
          ? applyDominoNextRound(state, 0, 0, random).state
          : stepDominoBotsIfNeeded(state, new Set([state.turnSeat]), String, 0, random);
      const { nodes, badges } = layoutDominoes(state);
      const boxes = [...nodes, ...badges.map((badge) => ({ ...badge, w: 20, h: 20 }))];
      // Badges are tested against tiles but not against each other.
      const covers = boxes.some((box) => nodes.some((node) => node !== box && overlap(node, box)));
      if (covers) faults.push(`seed ${seed}, turn ${state.turnCount}`);
      longest = Math.max(longest, nodes.length);
    }
  }
  expect(faults).toEqual([]);
  // Guards the test itself: without long chains, the turns would hardly be tried.
  expect(longest).toBeGreaterThan(24);
});
