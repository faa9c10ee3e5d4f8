/*
 * Checks rules of the host that need no rendering: what clearing a level does to a campaign, which
 * texts are refused as one, and which way a finger's move counts.
 */
import { expect, test } from 'vitest';
import { clearLevel, NEW_CAMPAIGN, parseCampaign } from './campaign';
import { swipeOf } from './touches';

test('a cleared level unlocks the next, up to the last, and takes nothing back', () => {
  expect(clearLevel(NEW_CAMPAIGN, 'blockblast', 1)).toEqual({ unlocked: 2, selected: 2, stars: {} });
  expect(clearLevel(NEW_CAMPAIGN, 'blockblast', 10).unlocked).toBe(10);
  expect(clearLevel(NEW_CAMPAIGN, 'sudoku', 1).unlocked).toBe(1);
  const far = { unlocked: 5, selected: 2, stars: { 3: 3 } };
  // Level 3 would unlock 4, but 5 is held, and one star does not replace three.
  expect(clearLevel(far, 'flow', 3, 1)).toEqual({ unlocked: 5, selected: 5, stars: { 3: 3 } });
  expect(clearLevel(far, 'flow', 2, 2).stars).toEqual({ 2: 2, 3: 3 });
  expect(far.stars).toEqual({ 3: 3 });
});

test.each(['{}', '7', '{"unlocked":2,"selected":0}', '{"unlocked":"2","selected":1}'])(
  '%s is no campaign',
  (text) => {
    expect(parseCampaign(text)).toBeUndefined();
  },
);

// Moves of 17 are too short, 18 is enough, and equal distances count as vertical.
test.each([
  [17, -17, null],
  [18, 0, 'right'],
  [-30, 29, 'left'],
  [20, 20, 'down'],
  [20, -20, 'up'],
])('a move by %i, %i is %s', (dx, dy, direction) => {
  expect(swipeOf(dx, dy)).toBe(direction);
});
