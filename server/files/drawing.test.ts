/*
 * Lets pictures end one by one by hand, so that the order in which they finish shows the order in
 * which they got their turn.
 */
import { expect, test } from 'vitest';
import { drawInTurn } from './drawing';

test('two pictures are drawn at a time, and one person’s many hold up nobody else’s', async () => {
  const finished: string[] = [];
  const [ends, most] = [[] as (() => void)[], { running: 0, seen: 0 }];
  const draw = (who: string, fails = false) =>
    drawInTurn(who, async () => {
      most.seen = Math.max(most.seen, ++most.running);
      await new Promise<void>((end) => ends.push(end));
      most.running--;
      finished.push(who);
      if (fails) throw new Error('no picture');
    }).catch(() => {});
  const all = [...Array(6).fill('many'), 'other', 'third'].map((who, index) => draw(who, index % 2 === 0));
  while (finished.length < all.length) {
    ends.shift()?.();
    await new Promise(setImmediate);
  }
  expect(most.seen).toBe(2);
  // Two of "many" start at once; then the turn passes to "many", "other" and "third". Failing ones
  // free their place too.
  expect(finished.slice(0, 5)).toEqual(['many', 'many', 'many', 'other', 'third']);
});
