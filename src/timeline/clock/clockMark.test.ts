/*
 * Checks the clock's arithmetic on ten posts, newest first, an hour apart and 200 high, under a
 * header of 300. The content of 2300 in a viewport of 800 leaves 1500 to scroll, so an offset of
 * 750 is exactly half way.
 */
import { expect, test } from 'vitest';
import { clockMark, nearestTurn, sameLabel } from './clockMark';

const HOUR = 3_600_000;
const NOW = Date.UTC(2026, 5, 1, 12);
const rows = Array.from({ length: 10 }, (_, i) => ({ id: `${i}`, createdAt: NOW - i * HOUR }));
const heights = new Map(rows.map(({ id }) => [id, 200]));
const mark = (offset: number, measured = heights, posts: Parameters<typeof clockMark>[0] = rows) =>
  clockMark(posts, measured, 300, 280, { offset, viewport: 800, content: 2300 }, 24, 20, NOW);

test('travels from the cover down the screen, beside the time of the post it is level with', () => {
  // The top stop is 280 - 24 / 2 = 268. The tab's middle, at 280, is still above the first post at
  // 300, so the time is the present.
  expect(mark(0)).toEqual({ y: 268, time: NOW, now: NOW });
  expect(mark(-80).y).toBe(268);
  const half = mark(750);
  expect(half.y).toBe(268 + (656 - 268) / 2);
  // Its middle lies 1224 down the list: the fifth post begins at 1100.
  expect(half.time).toBe(NOW - 4 * HOUR);
  // At the very end the last post's own top is as far as it goes.
  expect(mark(1500).y).toBe(608);
});

test('counts only posts that are measured from the top on', () => {
  expect(mark(750, new Map()).time).toBe(NOW);
  expect(mark(750, new Map()).y).toBe(mark(750).y);
  const gap = new Map(heights);
  // Without the third height the run ends at the second post, whose time is then the last one
  // found.
  gap.delete('2');
  expect(mark(750, gap).time).toBe(NOW - HOUR);
  const undated = rows.map((row) => (row.id === '4' ? { ...row, createdAt: null } : row));
  expect(mark(750, heights, undated).time).toBe(NOW);
});

test('is drawn again only when it reads differently', () => {
  const read = (time: number, now = NOW) => ({ y: 0, time, now });
  expect(sameLabel(read(NOW), read(NOW + 999))).toBe(true);
  // `NOW` is a whole second, so 999 ms stay within it and 1000 do not.
  expect(sameLabel(read(NOW), read(NOW + 1000))).toBe(false);
  expect(sameLabel(read(NOW, NOW), read(NOW, NOW + 24 * HOUR))).toBe(false);
  expect(sameLabel(read(NOW, NOW + 24 * HOUR), read(NOW, NOW + 71 * HOUR))).toBe(true);
  expect(sameLabel(read(NOW, NOW + 71 * HOUR), read(NOW, NOW + 72 * HOUR))).toBe(false);
});

test('hands take the shorter way round', () => {
  expect(nearestTurn(350, 10)).toBe(370);
  expect(nearestTurn(370, 350)).toBe(350);
  // Both ways are equally long here, and the tie goes backwards.
  expect(nearestTurn(0, 180)).toBe(-180);
  expect(nearestTurn(725, 5)).toBe(725);
});
