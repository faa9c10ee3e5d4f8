/*
 * Paints the pen strokes and takes the fingers that make them. Touches become whole points, which
 * go into the overlays through the change function and come back as stroke paths to be painted.
 * The newest stroke is painted in two pieces, so that a growing line costs little however long it
 * gets. Painting also works without the drawing mode, which adds only the touch surface, undo and
 * the colours.
 */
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

/**
 * Painting and the box around the end both use this width; a wider pen with a box for the old one
 * would be clipped at its edge.
 */
const WIDTH = 6;
/** In points of its path. */
const LONGEST_END = 32;

/**
 * Both props are strings, so memo compares them by value, and a finished stroke is not rendered
 * again while another one grows.
 */
const Stroke = memo(function Stroke({ color, path }: PoofStroke) {
  return (
    <Path
      d={path}
      fill="none"
      stroke={color}
      strokeWidth={WIDTH}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  );
});

/** The path up to its end, and that end, as paths. */
function cut(path: string): [settled: string, end: string] {
  // With 70 points the last index is 69, and 69 % 32 = 5, so the cut is at 64: points 0 to 64 are
  // settled, and the end runs from 64 to 69. Point 64 is in both pieces, or a gap would show. Up
  // to 32 points the cut is at 0 and the end is the whole path.
  const points = path.split(' L ');
  const place = points.length - 1 - ((points.length - 1) % LONGEST_END);
  const end = place ? [`M ${points[place]}`, ...points.slice(place + 1)] : points;
  return [points.slice(0, place + 1).join(' L '), end.join(' L ')];
}

/** Stands around what is drawn, on whole pixels of any screen. */
function boxOf(path: string) {
  // Only the absolute M and L points count; the small relative l step that makes a dot is passed
  // over. The path needs at least one such point, as the minimum of nothing is Infinity.
  const points = [...path.matchAll(/[ML] (\S+) (\S+)/g)];
  const along = (axis: 1 | 2) => {
    const places = points.map((point) => Number(point[axis]));
    // Points from 100 to 110 reach from 94 to 116 with the pen's width added, which gives a box
    // from 80 to 128. The steps of 16 also keep the box the same over many small moves.
    const from = Math.floor((Math.min(...places) - WIDTH) / 16) * 16;
    return [from, Math.ceil((Math.max(...places) + WIDTH) / 16) * 16 - from];
  };
  const [[left, width], [top, height]] = [along(1), along(2)];
  return { left, top, width, height };
}

/** The end of the last stroke, where the finger is, is a drawing of its own: a phone paints each anew as a whole. */
export const Strokes = memo(function Strokes({ strokes }: { strokes: readonly PoofStroke[] }) {
  const last = strokes.at(-1);
  if (!last) return null;
  const [settled, end] = cut(last.path);
  // The viewBox repeats the box's own numbers, so the end keeps its canvas coordinates and meets
  // the settled piece exactly.
  const box = boxOf(end);
  return (
    <View style={styles.strokes}>
      <Svg width="100%" height="100%">
        {[...strokes.slice(0, -1), { ...last, path: settled }].map((stroke, index) => (
          <Stroke key={index} {...stroke} />
        ))}
      </Svg>
      <View style={[styles.end, box]}>
        <Svg width="100%" height="100%" viewBox={`${box.left} ${box.top} ${box.width} ${box.height}`}>
          <Stroke color={last.color} path={end} />
        </Svg>
      </View>
    </View>
  );
});

/**
 * Page coordinates are used as canvas coordinates, which is right only while both start at the
 * same corner.
 */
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
  // A bottom inset of 34 gives 50; without an inset it is 32.
  const bottom = Math.max(32, useSafeAreaInsets().bottom + 16);
  const last = useRef<Point>({ x: 0, y: 0 });
  const finger = useRef<string>(undefined);

  /** The ball of the thumb may lie on the photo from one stroke to the next. */
  function begin(event: GestureResponderEvent) {
    const { identifier, touches } = event.nativeEvent;
    // A further finger starts nothing while others are down, unless it carries the identifier of
    // the one that drew last.
    if (touches.length > 1 && identifier !== finger.current) return;
    const point = wholePoint(event.nativeEvent);
    last.current = point;
    finger.current = identifier;
    change((held) => withStroke(held, color, point));
  }

  function move(event: GestureResponderEvent) {
    // Only the finger that began the stroke extends it, so a resting hand adds no points.
    const own = fingerOf(event, finger.current);
    if (!own) return;
    const point = wholePoint(own);
    // The last point is left as it was, so slow movement adds up: of two steps of 1, the second is
    // drawn.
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
  end: { position: 'absolute' },
  colors: {
    position: 'absolute',
    alignSelf: 'center',
    paddingHorizontal: 10,
    borderRadius: 30,
    backgroundColor: '#000000A6',
  },
});
