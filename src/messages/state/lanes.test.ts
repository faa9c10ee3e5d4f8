/*
 * Checks the order in which waiting works get a lane, and that a failed work gives its lane back.
 */
import { expect, test } from 'vitest';
import { createLanes } from './lanes';

test('the photos at the end of a chat come before those further up, though one cannot be had', async () => {
  const inLane = createLanes(2);
  const begun: number[] = [];
  const photos = [1, 2, 3, 4, 5].map((photo) =>
    inLane(async () => {
      begun.push(photo);
      if (photo === 2) throw new Error('gone');
    }),
  );
  await Promise.allSettled(photos);
  await inLane(async () => begun.push(6));
  // 1 and 2 take both lanes, then 5, 4 and 3 leave the pile from its top.
  expect(begun).toEqual([1, 2, 5, 4, 3, 6]);
});
