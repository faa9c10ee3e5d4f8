import { useRef } from 'react';
import { View, type ViewProps } from 'react-native';
import type { Pair } from '@/design/sentence';
import type { Point } from '@/platform/geometryTypes';
import { ownSwipes } from '@/platform/touch/ownSwipes';
import { touchSurface } from '@/platform/touch/surface';
import { useArcadeCopy } from '../../ui';
import type { Direction } from '../directions';
import { swipeOf } from './touches';
import { ARROW_KEYS, ARROWS, useKeys } from './useKeys';
import { useStrokes } from './useStrokes';

export interface SwipeAreaProps extends Pick<ViewProps, 'style' | 'children'> {
  /** A line beside the board that asks for a swipe or a tap, and so takes them too, goes without. */
  label?: string;
  /** The game gives the arrow keys meanings of its own. */
  ownKeys?: boolean;
  /** `at` is where the finger came down inside the area; an arrow key has no such place. */
  onSwipe(direction: Direction, at?: Point): void;
  onTap?(at: Point): void;
}

const NO_KEYS: string[] = [];
const NAMES: Record<Direction, Pair> = {
  up: ['Up', 'فوق'],
  left: ['Left', 'يسار'],
  down: ['Down', 'تحت'],
  right: ['Right', 'يمين'],
};
const DIRECTIONS = Object.keys(NAMES) as Direction[];

/**
 * A board that reads one swipe or tap per finger, and the arrow keys. Who cannot swipe finds the directions among the
 * actions of their screen reader or switch. Its children get no touches.
 */
export function SwipeArea({ label, ownKeys, onSwipe, onTap, style, children }: SwipeAreaProps) {
  useKeys(label && !ownKeys ? ARROW_KEYS : NO_KEYS, (key, change) => {
    if (change === 'down') onSwipe(ARROWS[key]);
  });
  const { pick } = useArcadeCopy();
  const board = useRef<View>(null);
  const strokes = useStrokes((from, to) => {
    const direction = swipeOf(to.x - from.x, to.y - from.y);
    if (direction) onSwipe(direction, from);
    else onTap?.(from);
  });
  return (
    <View
      ref={board}
      {...(label && {
        accessible: true,
        role: 'img',
        'aria-label': label,
        accessibilityActions: DIRECTIONS.map((name) => ({ name, label: pick(NAMES[name]) })),
        onAccessibilityAction: ({ nativeEvent }) => onSwipe(nativeEvent.actionName as Direction),
      })}
      {...strokes}
      onTouchStart={(event) => {
        ownSwipes(board.current);
        strokes.onTouchStart?.(event);
      }}
      style={[touchSurface, style]}
    >
      {children}
    </View>
  );
}
