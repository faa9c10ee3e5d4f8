/*
 * Checks the painter without a canvas, by collecting the rectangles it sends to its sink and
 * comparing lists, counts or single entries. Two states look alike exactly when their lists are
 * equal, order included.
 */
import { expect, test } from 'vitest';
import { frozen } from '@/android/arcade/testing/matches';
import { paintJumpRun } from './painter';
import { worldColors } from './palette';
import type { Sink } from './sink';
import { JUMP_RUN_STAGES } from './stages';
import { type JumpRunState, startJumpRun } from './state';

type Rectangle = [x: number, y: number, w: number, h: number, rgb: number, alpha: number];

function painted(state: JumpRunState, time = 0, skin: 'classic' | 'zemb' = 'classic'): Rectangle[] {
  const rectangles: Rectangle[] = [];
  const sink: Sink = (x, y, w, h, rgb, alpha = 1) => rectangles.push([x, y, w, h, rgb, alpha]);
  paintJumpRun(sink, frozen(state), skin, false, time);
  return rectangles;
}

const start = startJumpRun('normal');

test('the score bar shows no more than it has room for', () => {
  const same = (one: Partial<JumpRunState>, other: Partial<JumpRunState>) =>
    expect(painted({ ...start, ...one })).toEqual(painted({ ...start, ...other }));
  same({ score: 1_234_567 }, { score: 999_999 });
  same({ coins: 100 }, { coins: 0 });
  same({ lives: 7 }, { lives: 5 });
  // Both times round up to 060. At 60 the digits are the same, so the next check can only differ
  // by the warning colour for less than a minute.
  same({ timeLeft: 59.2 }, { timeLeft: 59.9 });
  expect(painted({ ...start, timeLeft: 59.9 })).not.toEqual(painted({ ...start, timeLeft: 60 }));
});

test('the lives look alike in both skins', () => {
  const lives = (skin: 'classic' | 'zemb') => painted(start, 0, skin).filter(([x, y]) => x >= 221 && y < 18);
  expect(lives('zemb')).toEqual(lives('classic'));
});

test('every view of every stage is whole, in both skins, and costs a bounded number of rectangles', () => {
  for (const { level, cols } of JUMP_RUN_STAGES)
    for (const skin of ['classic', 'zemb'] as const)
      for (let cameraX = 0; cameraX <= cols - 16; cameraX += 4) {
        // The camera position doubles as the time, so different moments of the animations are
        // covered as well.
        const rectangles = painted({ ...startJumpRun('normal', level), cameraX }, cameraX, skin);
        expect(rectangles.flat().every(Number.isFinite)).toBe(true);
        expect(rectangles.length).toBeLessThan(1500);
      }
});

test('a bumped block is lifted by five pixels and falls back', () => {
  const brick = worldColors('plains', 'classic').brick;
  // Column 7 and row 9 lie at x = 112 and y = 144. The lift is nothing at the start of the 0.18 s,
  // five pixels (139) halfway, and nearly nothing at the end.
  const tops = (timer: number) =>
    painted({ ...start, bumps: [{ col: 7, row: 9, timer }] })
      .filter(([x, , w, h, rgb]) => x === 112 && w === 16 && h === 16 && rgb === brick)
      .map(([, y]) => y);
  expect([tops(0.18), tops(0.09), tops(0.001)].map(([top]) => Math.round(top))).toEqual([144, 139, 144]);
});

test('a hurt hero blinks, eight times a second', () => {
  const hurt = { ...start, player: { ...start.player, hurtTimer: 1 } };
  // Samples lie a sixteenth of a second apart, so a blink covers two of them: one with a different
  // number of rectangles, one with the full picture.
  const seen = Array.from(
    { length: 8 },
    (_, i) => painted(hurt, i / 16).length === painted(start, i / 16).length,
  );
  expect(seen).toEqual([false, true, false, true, false, true, false, true]);
});
