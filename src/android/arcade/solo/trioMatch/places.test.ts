/*
 * Checks the geometry between the rules and the screen: how high the board is, where tokens are
 * drawn and in what order, and which one a touch picks. The states are mostly small hand-made
 * piles whose pixel positions can be worked out.
 */
import { expect, test } from 'vitest';
import { boardHeight, placesOf, tokenPicked } from './places';
import { startTrio, TRIO_LEVELS } from './rules';

test('the board takes the height that is left, but is never too flat for its tokens', () => {
  // 700 leaves 484, cut to 1.2 * 358, about 430. 490 leaves 490 - 216 = 274, which lies between
  // both limits.
  expect([700, 490].map((height) => boardHeight(358, height))).toEqual([430, 274]);
  // Only 84 would be left here, so the least aspect decides: 0.57 * 288 gives 164. A token's
  // radius is then 19.58, and the layouts' highest place is 0.12 * 164 = 19.68, so it just fits.
  const height = boardHeight(288, 300);
  for (let level = 1; level <= TRIO_LEVELS.length; level += 1) {
    const places = placesOf(startTrio('normal', Math.random, level), 288, height);
    expect(places.filter(({ y, size }) => y < size / 2 || y > height - size / 2)).toEqual([]);
  }
});

test('higher layers lie over lower ones, also over a token that was put back last', () => {
  // The higher token stands first in the pile, as it can after an undo, which appends. Sorting by
  // layer must still draw it last of the two.
  const token = (id: number, layer: number) => ({ id, kind: 0, layer, x: 0.5, y: 0.5 });
  const places = placesOf({ pile: [token(1, 1), token(2, 0)], dock: [token(3, 0)] }, 360, 300);
  expect(places).toMatchObject([
    { id: 1, order: 1, lies: 'free', x: 180, y: 150 },
    { id: 2, order: 0, lies: 'covered' },
    { id: 3, order: 2, lies: 'docked', x: 24, y: 334 },
  ]);
});

test('a finger picks the top token there, and none through a covered one', () => {
  // Tokens are 48.96 wide, with middles at 180 and 201.6. At 160 the finger meets just the covered
  // one; at 200 it meets both and the upper one wins.
  const token = (id: number, layer: number, x: number) => ({ id, kind: 0, layer, x, y: 0.5 });
  const places = placesOf({ pile: [token(1, 0, 0.5), token(2, 1, 0.56)], dock: [] }, 360, 300);
  const pickedAt = (x: number, slid = 0) => tokenPicked({ x, y: 150 }, { x: x + slid, y: 150 }, places)?.id;
  // A slide must stay under half a token, 24.48: 8 still picks although it ends beyond the edge,
  // 40 does not.
  expect([150, 160, 200, 222, 240].map((x) => pickedAt(x))).toEqual([undefined, undefined, 2, 2, undefined]);
  // Over its edge, and across the board.
  expect([8, 40].map((slid) => pickedAt(222, slid))).toEqual([2, undefined]);
});
