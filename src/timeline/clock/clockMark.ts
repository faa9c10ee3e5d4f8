import { DAY } from '@/core/time/dates';
import type { FeedRow } from '../feedRow';

export interface ClockMark {
  /** The tab's top, below the host's top edge. */
  y: number;
  /** The moment shown, in epoch milliseconds. */
  time: number;
  /** When the mark was made. */
  now: number;
}

export interface ScrollPlace {
  offset: number;
  viewport: number;
  content: number;
}

/** How much a mark tells beside the time: nothing, the weekday, or the date. */
export function ageBand({ time, now }: Pick<ClockMark, 'time' | 'now'>): 0 | 1 | 2 {
  const age = now - time;
  return age < DAY ? 0 : age < 3 * DAY ? 1 : 2;
}

/** Whether two marks read the same. */
export const sameLabel = (a: ClockMark, b: ClockMark): boolean =>
  Math.floor(a.time / 1000) === Math.floor(b.time / 1000) && ageBand(a) === ageBand(b);

/**
 * Where the clock's tab stands, and the time of the row level with its middle. Only the unbroken run of measured
 * rows from the top counts. It runs on every scroll event and allocates nothing but its answer.
 */
export function clockMark(
  rows: readonly Pick<FeedRow, 'id' | 'createdAt'>[],
  heights: ReadonlyMap<string, number>,
  headerHeight: number,
  hero: number | undefined,
  { offset, viewport, content }: ScrollPlace,
  tabHeight: number,
  rowAnchor: number,
  now: number,
): ClockMark {
  const scrolled = Math.max(0, offset);
  const range = Math.max(1, content - viewport);
  const firstTop = headerHeight - scrolled;

  let next = firstTop;
  let lastTop: number | undefined;
  for (const { id } of rows) {
    const height = heights.get(id);
    if (height === undefined) break;
    lastTop = next;
    next += height;
  }

  const lowest = Math.max(64, viewport - Math.max(86, 0.15 * viewport) - tabHeight);
  const highest = Math.min(lowest, Math.max(58, (hero ?? headerHeight) - tabHeight / 2));
  const end = lastTop === undefined ? lowest : lastTop + rowAnchor - tabHeight / 2;
  const track = Math.max(highest, Math.min(lowest, end)) - highest;
  const y = highest + track * Math.min(1, scrolled / range);

  let time = now;
  let top = firstTop;
  for (const { id, createdAt } of rows) {
    const height = heights.get(id);
    if (height === undefined || top > y + tabHeight / 2) break;
    time = createdAt ?? now;
    top += height;
  }
  return { y, time, now };
}

/** The angle nearest to `running` at which a hand points to `angle`, so that it never turns the long way. */
export const nearestTurn = (running: number, angle: number): number =>
  running + ((((angle - running) % 360) + 540) % 360) - 180;
