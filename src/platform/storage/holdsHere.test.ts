/*
 * Gives a name back right after a wait for it began; the listener is already registered by then.
 */
import { expect, test } from 'vitest';
import { freed, hold, isHeld } from './holdsHere';

test('whoever waits for a name hears of it also when it is given back at that moment', async () => {
  const release = await hold('a message');
  const waiting = freed('a message');
  release?.();
  await waiting;
  expect(await isHeld('a message')).toBe(false);
});
