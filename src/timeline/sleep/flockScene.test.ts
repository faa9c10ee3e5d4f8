/*
 * Tests the flock without a screen: which role each figure gets, its colour, the limits it keeps
 * while moving, its poses over time, and when a running scene is kept. The tests share one
 * measured layout, and those that build a scene directly use a seeded random source, so places and
 * paths repeat from run to run.
 */
import { expect, test } from 'vitest';
import { buildScene, type SceneLayout } from './flockScene';
import { keepScene } from './keptScene';
import { grazePose, sceneFigures } from './sceneFigures';

const layout: SceneLayout = {
  width: 358,
  height: 470,
  moon: { x: 16, y: 6, width: 326, height: 146 },
  title: { x: 130, y: 168, width: 98, height: 23 },
  line: { x: 40, y: 195, width: 278, height: 20 },
  button: { x: 79, y: 305, width: 200, height: 38 },
};

/**
 * A multiplicative generator: each state is the last one times 48271, modulo a prime. The seed
 * must not be 0, which would stay 0 for good. The products stay well below 2 to the power of 53,
 * so they are exact.
 */
function seeded(seed: number) {
  let state = seed;
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}
const grown = (count: number, colours: boolean[] = []) => {
  const scene = buildScene(layout, colours, seeded(7));
  scene.grow(count);
  return scene;
};

test('figures take their roles in order', () => {
  const roles = (count: number) => {
    const now = grown(count).snapshot();
    return [
      now.floaters.length,
      Boolean(now.orbiter),
      Boolean(now.hopper),
      now.grazers.length,
      Boolean(now.swing),
      Boolean(now.rope),
      now.extras.length,
    ];
  };
  expect(roles(14)).toEqual([1, false, false, 0, false, false, 0]);
  expect(roles(20)).toEqual([2, true, true, 1, true, true, 0]);
  // Of the 33, 13 form the ring and 7 take the first roles. Among roles 7 to 19, numbers 10, 14
  // and 18 graze, which makes 4 grazers and leaves 10 extras.
  expect(roles(33)).toEqual([2, true, true, 4, true, true, 10]);
});

test('every sixth figure is black unless the flock has colours of its own', () => {
  const blacks = (colours: boolean[]) =>
    sceneFigures(grown(33, colours), layout, colours)
      .filter(({ art }) => art === 'black')
      .map(({ key }) => key);
  // These are places 5, 11, 29, 17 and 23 in the flock, listed by kind of figure. Place 17 is role
  // 4, the first grazer.
  expect(blacks([])).toEqual(['ring5', 'ring11', 'extra7', 'grazer0', 'grazer1']);
  // A list of its own replaces the rule entirely: places beyond its end are not black.
  expect(blacks([false, true])).toEqual(['ring1']);
});

test('the flock stays in its world and out of the texts while it plays', () => {
  const scene = grown(33);
  const { extras, floaters } = scene.snapshot();
  const { title, button } = layout;
  // Thirty seconds of play at sixty steps a second.
  for (let i = 0; i < 60 * 30; i++) {
    scene.step(1 / 60);
    for (const { body } of [...extras, ...floaters]) {
      expect(body.x).toBeGreaterThanOrEqual(body.r);
      expect(body.x).toBeLessThanOrEqual(layout.width - body.r);
      // The lowest 50 points are meadow, so a body's centre stays above 420 less its radius.
      expect(body.y).toBeLessThanOrEqual(layout.height - 50 - body.r);
      for (const text of [title, button]) {
        const inside =
          body.x > text.x && body.x < text.x + text.width && body.y > text.y && body.y < text.y + text.height;
        expect(inside).toBe(false);
      }
    }
  }
  for (const figure of sceneFigures(scene, layout, [])) {
    // Very small numbers print with an exponent, such as 1e-7, which must not get into a
    // transform.
    expect(figure.pose().transform, figure.key).not.toMatch(/NaN|e-/);
  }
});

test('new figures pop in, and grazers look up between their bites', () => {
  const scene = grown(14);
  const floater = () =>
    sceneFigures(scene, layout, [])
      .find(({ key }) => key === 'floater0')
      ?.pose().opacity;
  expect(floater()).toBe(0);
  for (let i = 0; i < 10; i++) scene.step(0.033);
  // Ten steps make 0.33 seconds and an opacity of 0.66, so a figure is fully there after half a
  // second.
  expect(floater()).toBeCloseTo(0.66);
  for (let i = 0; i < 10; i++) scene.step(0.033);
  expect(floater()).toBe(1);

  const cycle = { delay: 0, period: 1 };
  expect(grazePose(0, cycle)).toEqual({ dy: 0, sx: 1, sy: 1 });
  expect(grazePose(0.26, cycle)).toEqual({ dy: 8, sx: 1.1, sy: 0.86 });
  expect(grazePose(0.9, cycle).dy).toBe(0);
});

test('the flock plays on while it only grows', () => {
  const white = (count: number) => Array<boolean>(count).fill(false);
  const first = keepScene(undefined, 20, layout, white(20));
  const { scene } = first;
  expect(keepScene(first, 20, layout, white(20)).figures).toBe(first.figures);
  // One was sent here; the server's list of colours follows later.
  expect(keepScene(first, 21, layout, white(20)).scene).toBe(scene);
  // Place 21 had not been filled yet, so its black can still be honoured without starting again.
  expect(keepScene(first, 22, layout, [...white(21), true]).scene).toBe(scene);
  expect(scene.snapshot().extras.map(({ art }) => art)).toEqual(['flying', 'black']);

  // The kept scene has grown to 22 by now, so 21 would mean taking a figure away.
  expect(keepScene(first, 21, layout, white(21)).scene).not.toBe(scene);
  // Place 21 already stands there in black, and this list calls it white.
  expect(keepScene(first, 22, layout, white(22)).scene).not.toBe(scene);
  // A copy with equal numbers counts as a new layout, because it is another object.
  expect(keepScene(first, 22, { ...layout }, [...white(21), true]).scene).not.toBe(scene);
});
