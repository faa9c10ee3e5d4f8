/*
 * Feeds `dropTargets` fake views with fixed window rectangles and checks which target a point on
 * the board hits.
 */
import type { View } from 'react-native';
import { expect, test } from 'vitest';
import { dropTargets } from './useDropTargets';

const at = (...place: [x: number, y: number, width: number, height: number]) =>
  ({ measureInWindow: (tell: (...place: number[]) => void) => tell(...place) }) as unknown as View;

test.each([0, 48])(
  'a tile lands under the finger where the board begins %i points into the window',
  async (x) => {
    const { register, under } = dropTargets();
    register('board')(at(x, 0, 700, 360));
    register('floor')(at(x + 70, 0, 560, 250));
    register('set:a')(at(x + 100, 20, 90, 40));
    register('slot:0')(at(x + 80, 260, 35, 45));
    register('slot:2')(at(x + 115, 260, 35, 45));
    expect(await under({ x: 110, y: 30 })).toEqual({ set: 'a' });
    // The finger is at x + 200 in the window, past the set's right edge at x + 190, and 130 into
    // the floor, which begins at x + 70.
    expect(await under({ x: 200, y: 30 })).toEqual({ floor: { x: 130, y: 30 } });
    expect(await under({ x: 120, y: 280 })).toEqual({ slot: 2 });
    expect(await under({ x: 10, y: 280 })).toBeNull();
  },
);
