/*
 * Keeps a map from each held pointer to its last place in the view, and passes all places to
 * `onChange` whenever one is pressed, moves or goes. A hovering mouse is not in the map, so its
 * moves are dropped.
 */
import { type PointerEvent, useState } from 'react';

export interface FingersProps {
  onChange(fingers: { x: number; y: number }[]): void;
}

/** A mouse with its button down is one more finger. */
export function Fingers({ onChange }: FingersProps) {
  const [fingers] = useState(() => new Map<number, { x: number; y: number }>());

  function follow({ pointerId, nativeEvent }: PointerEvent) {
    fingers.set(pointerId, { x: nativeEvent.offsetX, y: nativeEvent.offsetY });
    onChange([...fingers.values()]);
  }

  function lift({ pointerId }: PointerEvent) {
    if (fingers.delete(pointerId)) onChange([...fingers.values()]);
  }

  return (
    <div
      aria-hidden
      style={{ position: 'absolute', inset: 0, touchAction: 'none', userSelect: 'none', cursor: 'pointer' }}
      onPointerDown={(event) => {
        // With the pointer captured, its moves and its lift arrive here even outside the view, so
        // places may be negative.
        event.currentTarget.setPointerCapture(event.pointerId);
        follow(event);
      }}
      onPointerMove={(event) => fingers.has(event.pointerId) && follow(event)}
      onPointerUp={lift}
      onPointerCancel={lift}
      // A finger that is held asks for a menu.
      onContextMenu={(event) => event.preventDefault()}
    />
  );
}
