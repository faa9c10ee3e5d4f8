/*
 * Feeds finger positions and list rests into one pull tracker, where only upward travel at the
 * list's end adds up.
 */
import { expect, test } from 'vitest';
import { createEndPull } from './endPull';

test('adds up a pull past the end, and starts anew after a pause or a turn', () => {
  const pull = createEndPull();
  pull.moved(500);
  expect(pull.moved(400)).toBe(0);

  pull.scrolled(2);
  expect([380, 300, 250].map(pull.moved)).toEqual([20, 100, 150]);
  // Standing still at 250 ends the sum, and so does turning back to 245.
  expect([250, 240, 245, 200].map(pull.moved)).toEqual([0, 10, 0, 45]);
  expect(pull.scrolled(0)).toBe(false);
  expect(pull.scrolled(3)).toBe(true);
  expect(pull.scrolled(40)).toBe(false);
  pull.scrolled(0);
  expect(pull.moved(100)).toBe(0);
});
