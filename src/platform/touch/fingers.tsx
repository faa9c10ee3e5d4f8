import { useRef } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';

export interface FingersProps {
  /** Is told where in the view all fingers are, whenever one comes, moves or goes. */
  onChange(fingers: { x: number; y: number }[]): void;
}

/** Lies over its parent and follows several fingers at once. */
export function Fingers({ onChange }: FingersProps) {
  const view = useRef<View>(null);
  const origin = useRef({ x: 0, y: 0 });
  const measure = () =>
    view.current?.measure((_left, _top, _width, _height, x, y) => {
      origin.current = { x, y };
    });
  const report = ({ nativeEvent }: GestureResponderEvent) =>
    onChange(
      nativeEvent.touches.map(({ pageX, pageY }) => ({
        x: pageX - origin.current.x,
        y: pageY - origin.current.y,
      })),
    );
  return (
    <View
      ref={view}
      style={StyleSheet.absoluteFill}
      onLayout={measure}
      onStartShouldSetResponder={() => true}
      // True keeps the phone's own scroller from taking the touches.
      onResponderGrant={() => true}
      onResponderTerminationRequest={() => false}
      onTouchStart={(event) => {
        measure();
        report(event);
      }}
      onTouchMove={report}
      onTouchEnd={report}
      onTouchCancel={() => onChange([])}
    />
  );
}
