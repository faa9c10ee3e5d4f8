/*
 * Checks the table's geometry against exact coordinates for small layouts, then plays seeded bot
 * matches to test the same rules on tables too varied to write out. Each `place` is given the
 * layout that an earlier one returned, because kept and inherited places are read from it.
 * Bounding and zooming the view come last and need no sets.
 */
import { expect, test } from 'vitest';
import { seeded } from '@/core/random';
import { stepTileRunTurn } from '../bots';
import { createInitialTileRunState } from '../rules';
import { allTiles } from '../sets';
import { packed, place, type SetLayout, setHeight, setWidth } from './setLayout';
import { boundView, HOME, WORLD, zoomed } from './world';

const TILE = 25;
const WIDTH = 586;
const EMPTY: SetLayout = { positions: {}, tiles: {} };
const set = (id: string, from: number, to = from + 3) => ({ id, tiles: allTiles().slice(from, to) });

test('organized rows break at the edge of the canvas', () => {
  const sets = [...'abcdef'].map((id, at) => set(id, 3 * at));
  const positions = Object.values(packed(sets, TILE, WIDTH));
  // Three tiles make a set 3 * 27 + 18 = 99 wide and the gap is 14, so starts lie 113 apart. The
  // sixth would end at 672, past 586, and wraps to y = 16 + 33.5 + 14.
  expect(positions.map(({ x }) => x)).toEqual([8, 121, 234, 347, 460, 8]);
  expect(positions[5].y).toBe(63.5);
});

test('a dropped set stays where it fell and pushes its neighbour on; a renamed set keeps its place', () => {
  const first = place(EMPTY, [set('a', 0), set('b', 3)], TILE, WIDTH);
  expect(first.positions).toEqual({ a: { x: 8, y: 16 }, b: { x: 122, y: 16 } });
  const drop = { tileId: allTiles()[9].id, point: { x: 130, y: 20 } };
  const second = place(first, [set('a', 0), set('b', 3), set('new', 9, 10)], TILE, WIDTH, drop);
  // The dropped set is placed first and spans 130 to 175, so `b` gives way to 175 + 14 + 1 = 190.
  // `a` ends at 107 and can stay.
  expect(second.positions).toEqual({ a: { x: 8, y: 16 }, b: { x: 190, y: 16 }, new: drop.point });
  const third = place(second, [set('a', 0), set('grown', 3, 7), set('far', 20)], TILE, WIDTH);
  expect(third.positions.grown).toEqual(second.positions.b);
});

test('through whole matches, with sets dragged anywhere, no two overlap and none leaves the world', () => {
  for (let seed = 1; seed <= 6; seed++) {
    const random = seeded(seed);
    let state = createInitialTileRunState([0, 1, 2, 3], 0, false, random);
    let layout = EMPTY;
    while (state.phase === 'play') {
      state = stepTileRunTurn(state, new Set(state.activeSeats), String, 0);
      const sets = state.tableSets;
      layout = place(layout, sets, TILE, WIDTH);
      const moved = sets[Math.floor(random() * sets.length)]?.id;
      if (!moved) continue;
      // Often aims outside the world, with x from -200 to 2200 and now and then a y of 2000, so
      // that clamping is tried as well.
      layout.positions[moved] = { x: random() * 2400 - 200, y: random() < 0.1 ? 2000 : random() * 150 };
      layout = place(layout, sets, TILE, WIDTH, null, moved);
      const boxes = sets.map(({ id, tiles }) => ({
        ...layout.positions[id],
        width: setWidth(tiles.length, TILE),
      }));
      // Looking only rightwards from each box is enough: of two that overlap, the one further left
      // finds the other.
      const astray = boxes.filter(
        (box) =>
          box.x < 0 ||
          box.x + box.width > WORLD.width ||
          box.y + setHeight(TILE) > WORLD.height ||
          boxes.some(
            (other) =>
              other !== box &&
              other.x >= box.x &&
              other.x < box.x + box.width &&
              Math.abs(other.y - box.y) < setHeight(TILE),
          ),
      );
      expect(astray).toEqual([]);
    }
  }
});

test('the view never leaves the world, and zooms around its middle', () => {
  const canvas = { width: 600, height: 270 };
  expect(boundView({ x: 50, y: -5000, scale: 1 }, canvas)).toEqual({ x: 0, y: -810, scale: 1 });
  // The smallest zoom is 270 / 1080 = 0.25. The world is then 480 wide, which leaves (600 - 480) /
  // 2 = 60 on either side.
  expect(zoomed(HOME, 0.01, canvas)).toEqual({ x: 60, y: 0, scale: 0.25 });
  expect(zoomed(HOME, 9, canvas)).toEqual({ x: -240, y: -108, scale: 1.8 });
});
