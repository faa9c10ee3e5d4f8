/*
 * Checks how a strip's width is shared between avatars and the chip.
 */
import { expect, test } from 'vitest';
import type { FeedRow } from '../feedRow';
import { reactorRoom } from './reactorRoom';

const strip = (people: number, reactionCount: number, reacted = true) =>
  ({
    reactors: Array.from({ length: people }, () => ({
      name: 'Ann',
      reaction: reacted ? 'heart' : undefined,
    })),
    reactionCount,
  }) as unknown as FeedRow;

// Four avatars of 26 with gaps of 8 need 128. At 127 the chip's 30 comes off first, and (97 + 8) /
// 34 leaves room for three.
test.each([
  ['not measured yet', strip(4, 4), 0, { shown: 0, overflow: 4 }],
  ['all fit', strip(4, 4), 128, { shown: 4, overflow: 0 }],
  ['one point too narrow: the count takes its room', strip(4, 4), 127, { shown: 3, overflow: 1 }],
  ['more reactions than people shown', strip(4, 9), 200, { shown: 4, overflow: 5 }],
  ['people without a reaction stand for none', strip(3, 3, false), 200, { shown: 3, overflow: 3 }],
])('%s', (_, row, width, expected) => {
  expect(reactorRoom(row, width, 26)).toEqual(expected);
});
