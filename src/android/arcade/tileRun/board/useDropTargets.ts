import { useState } from 'react';
import type { View } from 'react-native';
import type { Point } from '@/platform/geometryTypes';

/** Called with a view, or with null when that goes. */
export type Register = (
  name: 'board' | 'floor' | `set:${string}` | `slot:${number}`,
) => (view: View | null) => void;

/** Where in the view the point lies; nothing when it is outside. */
const pointIn = (view: View, { x, y }: Point) =>
  new Promise<Point | undefined>((answer) =>
    view.measureInWindow((left, top, width, height) => {
      const inside = x >= left && x <= left + width && y >= top && y <= top + height;
      answer(inside ? { x: x - left, y: y - top } : undefined);
    }),
  );

export type DropTarget = { set: string } | { slot: number } | { floor: Point };

export function dropTargets() {
  const views = new Map<string, View>();

  const register: Register = (name) => (view) => void (view ? views.set(name, view) : views.delete(name));

  /**
   * What lies under a finger now. That is told from the board's corner, and views from the window's: on a phone that lies on
   * its side the board may begin beside the system's buttons.
   */
  async function under({ x, y }: Point): Promise<DropTarget | null> {
    const corner = await new Promise<Point>((answer) =>
      views.get('board')?.measureInWindow((left, top) => answer({ x: left, y: top })),
    );
    const point = { x: x + corner.x, y: y + corner.y };
    const measured = await Promise.all(
      [...views].map(async ([name, view]) => ({ name, at: await pointIn(view, point) })),
    );
    const hit = (kind: string) => measured.find(({ name, at }) => at && name.startsWith(kind));
    const [floor, set, slot] = [hit('floor')?.at, hit('set:')?.name, hit('slot:')?.name];
    // A set that is panned out of sight may lie under the rack, so sets count only on the floor.
    if (floor) return set ? { set: set.slice('set:'.length) } : { floor };
    return slot ? { slot: Number(slot.slice('slot:'.length)) } : null;
  }

  return { register, under };
}

export const useDropTargets = () => useState(dropTargets)[0];
