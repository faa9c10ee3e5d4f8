/*
 * Checks that the timeline's measures, and styles made of them, follow each published design, and
 * where a thought meets its author. Designs go through the store, and the measures are read
 * through the module namespace, whose live bindings show reassigned values. The tests share the
 * revision and the measures, so those that publish end on an empty pack.
 */
import { expect, test, vi } from 'vitest';
import { DEFAULT_REMOTE_CONFIG } from '@/design/publication/schema';
import { applyPublication, subscribeDesign } from '@/design/publication/store';
import * as geometry from './geometry';

vi.mock('@/platform/system/appVersion', () => ({ appVersion: '1.5.0' }));

let revision = DEFAULT_REMOTE_CONFIG.revision;

function publish(elements: Record<string, Record<string, number>>): void {
  revision += 1;
  const android = { ...DEFAULT_REMOTE_CONFIG.ios, timelinePack: { elements, layers: {} } };
  expect(applyPublication({ ...DEFAULT_REMOTE_CONFIG, revision, android })).toBe(true);
}

test('the layout follows the published measures while the app runs', () => {
  const positions = () => [geometry.RAIL_X, geometry.AVATAR_INSET, +geometry.CARD_START.toFixed(3)];
  expect(positions()).toEqual([37.5, 4.5, 51.478]);
  expect(geometry.THOUGHT_TEXT_INSET).toBeCloseTo(10.3225);
  expect(geometry.G.thoughtPillInset).toBe(6);

  // Whoever listens for designs later than the measures do already sees the new ones.
  const seen: number[][] = [];
  const stop = subscribeDesign(() => seen.push(positions()));
  publish({ rail: { offset: 10 } });
  // The pack is replaced whole, so the rail's offset is gone again. Six wider than the default 34,
  // the avatar starts 3 earlier at 1.5, and the card 3 later at 54.478.
  publish({ avatar: { size: 40 } });
  publish({});
  stop();
  expect(seen).toEqual([
    [47.5, 14.5, 61.478],
    [37.5, 1.5, 54.478],
    [37.5, 4.5, 51.478],
  ]);
});

test('styles of measures are made again only for another design or theme', () => {
  let made = 0;
  const styles = geometry.measured((theme: string) => ({
    theme,
    inset: geometry.AVATAR_INSET,
    count: ++made,
  }));
  expect(styles('light')).toBe(styles('light'));
  expect(styles('dark')).toMatchObject({ theme: 'dark', count: 2 });
  publish({ rail: { offset: 4 } });
  expect(styles('dark')).toMatchObject({ inset: 8.5, count: 3 });
  publish({});
});

// The first line's centre lies at 22, so the bound is 2 × 22 + 0.6 × 23.355 = 58.013: 58 is halved
// to 29, while 59 goes back to 22.
test.each([
  [44, 22],
  [50, 25],
  [58, 29],
  [59, 22],
  [80, 22],
])('a thought %i high meets its author at %i', (height, meet) => {
  expect(geometry.meetingPoint(height)).toBe(meet);
});
