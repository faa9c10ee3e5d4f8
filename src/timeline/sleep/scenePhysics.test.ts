/*
 * Checks the little physics world by hand-worked numbers: first collide and bounce on single
 * pairs, then whole steps with springs, speed limit and edges. The helper makes bodies of radius
 * 10, so two of them touch when their centres are less than 20 apart.
 */
import { expect, test } from 'vitest';
import { type BodyDef, bounce, collide, makeWorld } from './scenePhysics';

const at = (x: number, y: number, more: Partial<BodyDef> = {}): BodyDef => ({
  r: 10,
  im: 1,
  k: 9,
  c: 2,
  // Home is where the body starts, so its spring is at rest until something moves it.
  home: () => ({ x, y }),
  ...more,
});

test('pushes bodies apart by their masses, and kicks those that were closing in', () => {
  const world = makeWorld(400, 400);
  const light = world.add(at(100, 100));
  // The overlap is 1 and the inverse masses are 1 and 0.25, so the light body gives way by 0.8 and
  // the heavy one by 0.2.
  const heavy = world.add(at(119, 100, { im: 0.25 }));
  light.vx = 10;
  collide(light, heavy);
  expect(light.x).toBeCloseTo(100 - 0.8);
  expect(heavy.x).toBeCloseTo(119 + 0.2);
  const impulse = (1.7 * 10 + 14) / 1.25;
  expect(light.vx).toBeCloseTo(10 - impulse);
  expect(heavy.vx).toBeCloseTo(impulse / 4);
  expect([light.w, heavy.w]).toEqual([-40, 10]);
});

test('the ring keeps its order: its figures pass each other by, but not others', () => {
  const world = makeWorld(400, 400);
  // They overlap by 15, yet a pair within the ring is left alone.
  const ring = [world.add(at(100, 100, { ring: true })), world.add(at(105, 100, { ring: true }))];
  collide(ring[0], ring[1]);
  expect(ring.map(({ x }) => x)).toEqual([100, 105]);
  const other = world.add(at(118, 100));
  other.vx = -5;
  collide(ring[1], other);
  expect(ring[1].x).toBeLessThan(105);
  expect(ring[1].w).toBe(0);
  expect(other.w).not.toBe(0);
});

test('bounces off discs and boxes, and leaves a box by the nearer side', () => {
  const world = makeWorld(400, 400);
  const body = world.add(at(100, 85));
  body.vy = 20;
  bounce(body, { x: 100, y: 100, r: 10 });
  // The overlap is 5, but one bounce moves a body by 2.5 at most.
  expect(body.y).toBeCloseTo(82.5);
  expect(body.vy).toBeCloseTo(20 - 1.6 * 20);

  const box = { x: 100, y: 100, hw: 50, hh: 20 };
  // With the centre inside the box there is no direction to push in, so the side is chosen by
  // height: 95 is above the middle at 100.
  const inside = world.add(at(90, 95));
  bounce(inside, box);
  expect([inside.x, inside.y]).toEqual([90, 92.5]);
  const below = world.add(at(90, 105));
  bounce(below, box);
  expect(below.y).toBe(107.5);
});

test('a step pulls bodies home no faster than allowed and keeps them in the world', () => {
  const world = makeWorld(300, 300);
  const far = world.add(at(20, 150));
  far.home = () => ({ x: 5000, y: 150 });
  const ring = world.add(at(-30, 20, { ring: true }));
  // Far starts within reach of this disc, which would push it if it were not off.
  world.solids.push({ x: 40, y: 150, r: 30, off: true });
  for (let i = 0; i < 20; i++) world.step(1 / 60);
  expect(far.vx).toBe(150);
  for (let i = 0; i < 200; i++) world.step(1 / 60);
  expect(far.x).toBe(290);
  // Ring bodies are not held within the edges, so this one stays outside.
  expect(ring.x).toBe(-30);
  world.remove(far);
  expect(world.bodies).toEqual([ring]);
});
