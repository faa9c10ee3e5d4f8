import { useRef } from 'react';
import { type GestureResponderEvent, type NativeTouchEvent, StyleSheet, View } from 'react-native';
import { eachFinger } from './eachFinger';
import { ownSwipes } from './ownSwipes';
import { HELD_AT_THE_EDGE } from './touches';

export interface FingersProps {
  /** Is told where in the view all fingers are, whenever one comes, moves or goes. */
  onChange(fingers: { x: number; y: number }[]): void;
}

/** Lies over its parent and follows several fingers at once. */
export function Fingers({ onChange }: FingersProps) {
  const view = useRef<View>(null);
  const origin = useRef({ x: 0, y: 0 });
  const size = useRef({ width: 0, height: 0 });
  // Whoever gets the first finger is told of all later ones as well, wherever they come down.
  const own = useRef(new Set<string>()).current;
  const measure = () =>
    view.current?.measure((_left, _top, _width, _height, x, y) => {
      origin.current = { x, y };
    });
  const placeOf = ({ pageX, pageY }: NativeTouchEvent) => ({
    x: pageX - origin.current.x,
    y: pageY - origin.current.y,
  });
  const report = ({ nativeEvent }: GestureResponderEvent) =>
    onChange(nativeEvent.touches.filter(({ identifier }) => own.has(identifier)).map(placeOf));

  function come(event: GestureResponderEvent) {
    ownSwipes(view.current);
    measure();
    const { width, height } = size.current;
    for (const touch of event.nativeEvent.changedTouches) {
      const { x, y } = placeOf(touch);
      if (x >= 0 && x <= width && y >= 0 && y <= height) own.add(touch.identifier);
      else own.delete(touch.identifier);
    }
    report(event);
  }

  return (
    <View
      ref={view}
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => {
        size.current = nativeEvent.layout;
        measure();
      }}
      {...eachFinger({ down: come, move: report, up: report, cancel: () => onChange([]) })}
      {...HELD_AT_THE_EDGE}
    />
  );
}
