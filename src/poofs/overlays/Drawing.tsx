import { memo, useRef } from 'react';
import { type GestureResponderEvent, type NativeTouchEvent, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useCopy } from '@/design/copy';
import type { Point } from '@/platform/geometryTypes';
import { eachFinger } from '@/platform/touch/eachFinger';
import { distance, fingerOf, OWN_GESTURES } from '@/platform/touch/touches';
import { Path, Svg } from '@/platform/views/svg';
import { PoofDone, PoofRoundButton, TopRow } from '../chrome/controls';
import {
  type ChangeOverlays,
  extendStroke,
  type PoofStroke,
  withoutLastStroke,
  withStroke,
} from './overlays';
import { PoofSwatches } from './PoofSwatches';

export const Strokes = memo(function Strokes({ strokes }: { strokes: readonly PoofStroke[] }) {
  return (
    <View style={styles.strokes}>
      <Svg width="100%" height="100%">
        {strokes.map(({ color, path }, index) => (
          <Path
            key={index}
            d={path}
            fill="none"
            stroke={color}
            strokeWidth={6}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        ))}
      </Svg>
    </View>
  );
});

const wholePoint = ({ pageX, pageY }: NativeTouchEvent): Point => ({
  x: Math.round(pageX),
  y: Math.round(pageY),
});

interface DrawingModeProps {
  color: string;
  canUndo: boolean;
  change: ChangeOverlays;
  onColor(color: string): void;
  onDone(): void;
}

/** Lies over the canvas, from the same corner, while fingers draw on it. */
export function DrawingMode({ color, canUndo, change, onColor, onDone }: DrawingModeProps) {
  const { copy } = useCopy();
  const bottom = Math.max(32, useSafeAreaInsets().bottom + 16);
  const last = useRef<Point>({ x: 0, y: 0 });
  const finger = useRef<string>(undefined);

  /** The ball of the thumb may lie on the photo from one stroke to the next. */
  function begin(event: GestureResponderEvent) {
    const { identifier, touches } = event.nativeEvent;
    if (touches.length > 1 && identifier !== finger.current) return;
    const point = wholePoint(event.nativeEvent);
    last.current = point;
    finger.current = identifier;
    change((held) => withStroke(held, color, point));
  }

  function move(event: GestureResponderEvent) {
    const own = fingerOf(event, finger.current);
    if (!own) return;
    const point = wholePoint(own);
    if (distance(last.current, point) < 2) return;
    last.current = point;
    change((held) => extendStroke(held, point));
  }

  return (
    <>
      <View {...eachFinger({ down: begin, move })} style={[StyleSheet.absoluteFill, OWN_GESTURES]} />
      <TopRow>
        <PoofRoundButton
          icon="arrow-undo"
          label={copy('Undo', 'تراجع')}
          disabled={!canUndo}
          onPress={() => change(withoutLastStroke)}
        />
        <PoofDone onPress={onDone} />
      </TopRow>
      <View style={[styles.colors, { bottom }]}>
        <PoofSwatches color={color} onChange={onColor} />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  strokes: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  colors: {
    position: 'absolute',
    alignSelf: 'center',
    paddingHorizontal: 10,
    borderRadius: 30,
    backgroundColor: '#000000A6',
  },
});
