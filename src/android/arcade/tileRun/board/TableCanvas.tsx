/*
 * Lays the sets of the table out on a surface that can be panned and zoomed, and lets the viewer
 * drag a set by its handle. Positions live in `layout` and are worked out anew during drawing when
 * the tiles, the tile size or the width change. The parent announces through `dropAt` where the
 * next new set belongs, and that point waits in state until the sets change. A set being dragged
 * keeps its point to itself and reports it through `put` when the finger lifts.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import type { Point } from '@/platform/geometryTypes';
import { eachFinger } from '@/platform/touch/eachFinger';
import { touchSurface } from '@/platform/touch/surface';
import { fingerOf } from '@/platform/touch/touches';
import { useArcadeCopy } from '../../ui';
import type { TileRunSet } from '../rules';
import { idsOf } from './draft';
import { type PendingDrop, packed, place, setHeight } from './setLayout';
import { Viewport } from './Viewport';
import { HOME, WORLD } from './world';

export interface Canvas {
  /** The set that this tile is about to begin goes to this point of the canvas. */
  dropAt(tileId: string, at: Point): void;
}

interface TableCanvasProps {
  ref: Ref<Canvas>;
  sets: TileRunSet[];
  /** A tile's width. */
  tile: number;
  /** In rows, instead of wherever each set was put. */
  organized: boolean;
  /** For an empty table. */
  hint: string;
  floorRef: Ref<View>;
  /**
   * Draws the tiles alone: the position and the handle come from `PlacedSet`.
   */
  render(set: TileRunSet): ReactNode;
}

export function TableCanvas({ ref, sets, tile, organized, hint, floorRef, render }: TableCanvasProps) {
  const { copy } = useArcadeCopy();

  // Viewport writes its current view here. Being a ref, it can be read at the moment of a touch,
  // and a pan does not draw this component again.
  const view = useRef(HOME);
  const [size, setSize] = useState({ width: 0, height: 0 });
  const [drop, setDrop] = useState<PendingDrop | null>(null);
  const [layout, setLayout] = useState({
    signature: '',
    ...place({ positions: {}, tiles: {} }, [], tile, 0),
  });
  // Stays 14 points short of the measured width. Both ways of laying out get this same limit.
  const room = size.width - 14;

  // Names everything that calls for a new layout, such as `30:600:s1=a,b` for tile width 30,
  // canvas width 600 and one set of two tiles. The height is left out, so a change of height alone
  // moves nothing.
  const signature = [tile, size.width, sets.map(({ id, tiles }) => `${id}=${idsOf(tiles)}`).join(';')].join(
    ':',
  );
  // Setting state while drawing makes React start this component over before its children are
  // drawn, so no frame shows the new sets at old positions. The signature has to be stored with
  // the layout: it makes the condition false on the next pass, and without it the drawing would
  // loop.
  if (size.width > 0 && signature !== layout.signature) {
    setLayout({ signature, ...place(layout, sets, tile, room, drop) });
    // A drop serves one layout. Left standing, it would be handed to the next change of the table
    // too.
    setDrop(null);
  }
  // The rows are computed for this drawing and not stored, so the free positions are still there
  // when the viewer switches back.
  const positions = organized ? packed(sets, tile, room) : layout.positions;

  // Undoes the pan and then the zoom, and shifts by half a tile to the left and one tile width up.
  // With the view at x 100, scale 2 and a tile of 40, a drop at 300 lands at (300 - 100) / 2 - 20
  // = 80.
  useImperativeHandle(ref, () => ({
    dropAt(tileId, at) {
      const { x, y, scale } = view.current;
      setDrop({ tileId, point: { x: (at.x - x) / scale - tile / 2, y: (at.y - y) / scale - tile } });
    },
  }));

  // Stores the current signature along with the moved set, so the next drawing keeps this layout
  // instead of making another.
  function put(id: string, to: Point) {
    const wished = { ...layout, positions: { ...layout.positions, [id]: to } };
    setLayout({ signature, ...place(wished, sets, tile, room, null, id) });
  }

  return (
    <View
      ref={floorRef}
      testID="floor"
      onLayout={({ nativeEvent }) => setSize(nativeEvent.layout)}
      style={styles.canvas}
    >
      {size.width > 0 && (
        <Viewport ref={view} size={size}>
          {sets.map(
            (set) =>
              positions[set.id] && (
                <PlacedSet
                  key={set.id}
                  at={positions[set.id]}
                  height={setHeight(tile)}
                  zoom={() => view.current.scale}
                  put={organized ? undefined : (to) => put(set.id, to)}
                >
                  {render(set)}
                </PlacedSet>
              ),
          )}
        </Viewport>
      )}
      {sets.length === 0 && (
        <View style={styles.hint}>
          <Text size={15} weight="bold" style={styles.chalk}>
            {hint}
          </Text>
          <Text size={12} style={styles.chalk}>
            {copy('Drag the table to pan · pinch to zoom', 'اسحب الطاولة تتحرك · قرّب بإصبعين')}
          </Text>
        </View>
      )}
    </View>
  );
}

interface PlacedSetProps {
  at: Point;
  height: number;
  /**
   * A function, because the scale can change without this set being drawn again.
   */
  zoom(): number;
  /** Without it the set has no handle. */
  put?(to: Point): void;
  children: ReactNode;
}

function PlacedSet({ at, height, zoom, put, children }: PlacedSetProps) {
  const { copy } = useArcadeCopy();

  // `x` and `y` are where the finger went down, and `to` is the last point reached. `finger` is
  // undefined until a touch begins and again after it is let go.
  const grip = useRef({ finger: undefined as string | undefined, x: 0, y: 0, to: at });
  const [carried, carry] = useState<Point | null>(null);

  // `to` starts at the present place, so a touch that does not move puts the set back where it
  // was.
  function take({ nativeEvent: { identifier, pageX, pageY } }: GestureResponderEvent) {
    grip.current = { finger: identifier, x: pageX, y: pageY, to: at };
  }

  // Measures from the start of the touch, not from the last step, so rounding does not add up. The
  // way is divided by the zoom: 30 points of the finger at scale 1.5 move the set by 20.
  function follow(event: GestureResponderEvent) {
    const { finger, x, y } = grip.current;
    const own = fingerOf(event, finger);
    if (!own) return;
    grip.current.to = { x: at.x + (own.pageX - x) / zoom(), y: at.y + (own.pageY - y) / zoom() };
    carry(grip.current.to);
  }

  // Another finger that lifts does not end the dragging. The new place is reported before
  // `carried` is cleared; React draws both changes together, so the set does not jump back in
  // between.
  function letGo({ nativeEvent }: GestureResponderEvent) {
    if (nativeEvent.identifier !== grip.current.finger) return;
    grip.current.finger = undefined;
    put?.(grip.current.to);
    carry(null);
  }

  // A set at x 40 gets a zIndex 60 above one at x 100, and a carried set gets the full
  // `WORLD.width`.
  const { x, y } = carried ?? at;
  // The place for one more tile reaches over the handle of the set to its right.
  const zIndex = carried ? WORLD.width : Math.round(WORLD.width - x);
  return (
    <View style={[styles.set, { left: x, top: y, height, zIndex }]}>
      {put && (
        <View
          {...eachFinger({ first: take, move: follow, up: letGo, cancel: () => carry(null) })}
          accessible
          // A browser moves a touch to the nearest control, which would be the first tile.
          role="button"
          aria-label={copy('Move this set', 'حرّك هذي المجموعة')}
          style={[touchSurface, styles.handle, { height: height + 2 * REACH }]}
        >
          <View style={[styles.grip, !carried && styles.resting]} />
        </View>
      )}
      {children}
    </View>
  );
}

/** How far a handle's touch area sticks out. */
const REACH = 8;

/**
 * The handle is 26 wide to the touch, but its margins of -8 on both sides leave it 10 in the row.
 */
const styles = StyleSheet.create({
  canvas: { flex: 1, borderRadius: 14, overflow: 'hidden', backgroundColor: '#16493D' },
  chalk: { color: 'rgba(255,255,255,0.78)' },
  hint: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  set: { position: 'absolute', flexDirection: 'row', alignItems: 'center' },
  handle: { width: 10 + 2 * REACH, marginHorizontal: -REACH, alignItems: 'center', justifyContent: 'center' },
  grip: { width: 3, height: 16, borderRadius: 2, backgroundColor: '#FFFFFF' },
  resting: { opacity: 0.35 },
});
