/*
 * Pins down the fan's geometry and the timing of its tiles with numbers worked out by hand.
 */
import { expect, it } from 'vitest';
import { fanLayout, tileFrames } from './fanLayout';

it('opens away from the nearer side, and never past the edges', () => {
  const room = { width: 499, top: 24 };
  const right = fanLayout({ ...room, centre: { x: 450, y: 900 } });
  expect(right).toMatchObject({ scale: 1, hit: 72, radius: 244 });
  expect(right.offset(0)).toMatchObject({ x: -244 });
  expect(right.offset(6).x).toBeCloseTo(0);
  expect(right.offset(6).y).toBeCloseTo(-244);
  expect(fanLayout({ ...room, centre: { x: 100, y: 900 } }).offset(0).x).toBe(244);
  // 60 - 24 - 42 leaves -6 above the button, which becomes a radius of 0.
  expect(fanLayout({ ...room, centre: { x: 450, y: 60 } }).radius).toBe(0);
  expect(fanLayout({ width: 320, top: 0, centre: { x: 290, y: 700 } }).hit).toBe(48);
});

it('moves each tile a little after the one before, the last one not quite to its place', () => {
  const place = { x: -100, y: 0 };
  const last = (tile: number) => tileFrames(tile, place).at(-1)!;
  expect(last(0)).toMatchObject({ opacity: 1, x: -0, rotate: -12 });
  // Tile 5 starts 125 late, and 585 - 125 is exactly its 460.
  expect(last(5).opacity).toBeCloseTo(1);
  expect(last(6).opacity).toBeCloseTo(435 / 460);
  // Frame 7 is half-time: tile 0 has come about 0.64 of its way, tile 3 about 0.47.
  const middle = (tile: number) => tileFrames(tile, place)[7].opacity;
  expect(middle(0)).toBeGreaterThan(middle(3));
  expect(tileFrames(3, place)[0]).toMatchObject({ opacity: 0, x: 100, rotate: 120 });
});
