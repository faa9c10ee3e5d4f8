import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { useLatest } from '@/core/latest';
import { FULL_HEIGHT, type Rect, type SceneLayout } from './flockScene';

const sameRect = (a: Rect | null, b: Rect | null) =>
  a === b || (!!a && !!b && a.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height);

const sameLayout = (a: SceneLayout, b: SceneLayout) =>
  a.width === b.width &&
  a.height === b.height &&
  (['moon', 'title', 'line', 'button'] as const).every((part) => sameRect(a[part], b[part]));

/**
 * Measures what the flock moves around. All parts are measured at once, whichever has changed: the browser tells
 * nobody that a part has only moved.
 */
export function useSceneLayout(big: boolean) {
  const [layout, setLayout] = useState<SceneLayout>();
  const measured = useRef(layout);
  const parts = {
    column: useRef<View>(null),
    moon: useRef<View>(null),
    title: useRef<View>(null),
    line: useRef<View>(null),
    button: useRef<View>(null),
  };

  const measure = useLatest(async () => {
    const { column, moon, title, line, button } = parts;
    if (!big) return;
    const rectOf = (part: View | null) =>
      new Promise<Rect | null>((found) => {
        if (!part || !column.current) return found(null);
        part.measureLayout(
          column.current,
          (x, y, width, height) => found({ x, y, width, height }),
          () => found(null),
        );
      });
    const [card, ...rects] = await Promise.all(
      [column, moon, title, line, button].map((part) => rectOf(part.current)),
    );
    const [moonRect, titleRect, lineRect, buttonRect] = rects;
    if (!card || !moonRect || !titleRect || !buttonRect || card.height < FULL_HEIGHT - 1) return;
    const next = {
      width: card.width,
      height: card.height,
      moon: moonRect,
      title: titleRect,
      line: lineRect,
      button: buttonRect,
    };
    // Not left to React: it keeps an update that changes nothing until the card is next drawn, which may be never.
    if (measured.current && sameLayout(measured.current, next)) return;
    measured.current = next;
    setLayout(next);
  });
  return { layout: big ? layout : undefined, parts, measure };
}
