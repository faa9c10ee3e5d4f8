/*
 * Shows what lies on the photo and lets fingers move, scale, select and throw it away. A drag is
 * followed inside the draggable frame; its finger positions go to the dragging state here, which
 * drives guides and bin, and only the drop is written to the overlays. Scaling runs apart from
 * that, on handlers for the whole canvas, and applies to whatever is selected. The result of the
 * dragging hook has to be shared between the layers and whoever shows the bin, or the two would
 * not agree.
 */
import { useContext, useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { vibrateFor } from '@/core/audio/sounds';
import { mediaUrl } from '@/core/mediaUrls';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { TextSettingsContext } from '@/design/textSettings';
import { zuiStatus } from '@/design/theme';
import type { Point } from '@/platform/geometryTypes';
import { Picture } from '@/platform/pictures/picture';
import { pinchedByWheel } from '@/platform/touch/surface';
import { spreadOf } from '@/platform/touch/touches';
import { DraggableOverlay } from './DraggableOverlay';
import { Strokes } from './Drawing';
import {
  BIN_SIZE,
  type ChangeOverlays,
  isInBin,
  type Overlays,
  PLACE,
  type Placement,
  type PoofText,
  pinchedScale,
  placed,
  placementOf,
} from './overlays';
import { lookFont, TEXT_BACKDROP, TEXT_LOOKS } from './textLooks';

/**
 * Visible during a drag, armed while the finger is over the bin, so that letting go there throws
 * the thing away.
 */
type BinState = 'hidden' | 'visible' | 'armed';

/**
 * The hit test and the painted bin both take their height from here; if they differed, the bin
 * would arm beside its picture. An inset of 34 gives 49, none gives 28.
 */
const useBinBottom = () => Math.max(28, useSafeAreaInsets().bottom + 15);

/** What a drag shows beside the dragged thing: the centre guides and the bin. */
export function useDragging(height: number, onBinned: (id: string) => void) {
  // Width and height together are the area in which the bin is looked for. The height comes from
  // the caller, as the canvas need not be as high as the window.
  const { width } = useWindowDimensions();
  const bottom = useBinBottom();
  const [bin, setBin] = useState<BinState>('hidden');
  const [guides, setGuides] = useState({ x: false, y: false });
  /** How high the editor's controls reach from the bottom. */
  const footer = useRef(0);
  // Several moves may come between two drawings, and a guide vibrates once.
  const newest = useRef(guides);

  function showGuide(x: boolean, y: boolean) {
    const was = newest.current;
    // Every move of a drag reports its guides, so most calls end here without a redraw.
    if (x === was.x && y === was.y) return;
    // Only a guide that appears vibrates, not one that goes. From x alone to x and y vibrates once
    // more, for y.
    if ((x && !was.x) || (y && !was.y)) vibrateFor('composer', 8);
    newest.current = { x, y };
    setGuides(newest.current);
  }

  function dragPoint(id: string, finger: Point, final: boolean) {
    const armed = isInBin(finger, { width, height }, bottom);
    setBin(final ? 'hidden' : armed ? 'armed' : 'visible');
    // The frame reports its new place before this last point, so the thing is still there to be
    // moved when the drop is written, and is thrown away after that.
    if (final && armed) onBinned(id);
  }

  /** Where a dropped thing comes to lie: under the footer nobody could take it up again. */
  const inReach = ({ x, y }: Point): Point => ({ x, y: Math.min(y, height / 2 - footer.current) });

  // A cancelled drag hides the bin without asking where the finger was, so nothing is thrown away.
  return { bin, guides, footer, showGuide, dragPoint, inReach, cancel: () => setBin('hidden') };
}

/** Handlers for the canvas: two fingers anywhere on it, or the wheel, scale the selected thing. */
export function usePinch(overlays: Overlays, change: ChangeOverlays) {
  // Spread and scale at the beginning of the pinch. It is a ref because nothing on the screen
  // depends on it.
  const start = useRef<{ id: string; spread: number; scale: number } | null>(null);
  const forget = () => {
    start.current = null;
  };

  function updatePinch(event: GestureResponderEvent) {
    const spread = spreadOf(event);
    const id = overlays.selected;
    const placement = placementOf(overlays, id);
    // With one finger, or nothing selected, the beginning is dropped, so the next pinch starts
    // from the scale reached by then and does not jump.
    if (!spread || !id || !placement) return forget();
    // The first move with two fingers only notes where they are. Another selection during the
    // pinch begins anew as well, or it would inherit the scale of the thing before.
    if (start.current?.id !== id) {
      start.current = { id, spread, scale: placement.scale };
      return;
    }
    // Measured from the beginning and not from the last move, so the limits leave no drift:
    // fingers that go too far and return find the scale they had. From spread 100 at scale 1, a
    // spread of 150 gives 1.5.
    const scale = pinchedScale(start.current, spread);
    change((held) => placed(held, id, { scale }));
  }

  // The wheel has no beginning to remember, so each turn is a factor on the present scale: 1.2
  // with a spread of 1.1 becomes about 1.32.
  const wheel = pinchedByWheel((spread) =>
    change((held) => {
      // Read from the held overlays, as several turns may come before the next drawing and each
      // has to build on the one before.
      const { selected } = held;
      const placement = placementOf(held, selected);
      if (!selected || !placement) return held;
      const scale = pinchedScale({ spread: 1, scale: placement.scale }, spread);
      return placed(held, selected, { scale });
    }),
  );

  // Plain touch events also reach the canvas while a frame inside it holds the gesture. That frame
  // stops dragging at the second finger, so the two do not work against each other.
  return { onTouchMove: updatePinch, onTouchEnd: forget, onTouchCancel: forget, ...wheel };
}

interface OverlayLayersProps {
  overlays: Overlays;
  change: ChangeOverlays;
  dragging: ReturnType<typeof useDragging>;
  /** False leaves out the selection's frame and the guides, which are no part of the picture. */
  framed: boolean;
  /** The text that is in its editor. */
  hidden?: string;
  onText(text: PoofText): void;
  onPlace(): void;
}

/** Everything that has been put on the photo, from the bottom up. */
export function OverlayLayers({
  overlays,
  change,
  dragging,
  framed,
  hidden,
  onText,
  onPlace,
}: OverlayLayersProps) {
  // The selected id may belong to a sticker, a text or the place, so one field serves all three.
  const { strokes, stickers, texts, place, pill, selected } = overlays;
  const draggable = (id: string, { x, y, scale }: Placement) => ({
    x,
    y,
    scale,
    selected: framed && id === selected,
    // Runs as soon as the finger is down, so a second finger can scale this thing in the same
    // touch.
    onSelect: () => change((held) => ({ ...held, selected: id })),
    // The reach is limited only at the drop. During the drag the thing may go lower, as it must to
    // get to the bin.
    onMove: (to: Point) => change((held) => placed(held, id, dragging.inReach(to))),
    onGuide: dragging.showGuide,
    onDragPoint: (finger: Point, final: boolean) => dragging.dragPoint(id, finger, final),
    onDragCancel: dragging.cancel,
  });
  return (
    <>
      <Strokes strokes={strokes} />
      {stickers.map(({ id, sticker, ...placement }) => (
        <DraggableOverlay key={id} {...draggable(id, placement)}>
          <Picture uri={mediaUrl(sticker.url) ?? sticker.url} fit="contain" style={styles.sticker} />
        </DraggableOverlay>
      ))}
      {texts
        .filter(({ id }) => id !== hidden)
        .map((text) => (
          <DraggableOverlay key={text.id} {...draggable(text.id, text)} onTap={() => onText(text)}>
            <OverlayText text={text} />
          </DraggableOverlay>
        ))}
      {place.name !== '' && (
        <DraggableOverlay {...draggable(PLACE, pill)} onTap={onPlace}>
          <View style={styles.pill}>
            <Icon name="location" size={15} color="#171717" />
            <Text numberOfLines={1} size={14} weight="bold" style={styles.placeName}>
              {place.name}
            </Text>
          </View>
        </DraggableOverlay>
      )}
      {framed && dragging.guides.x && <View style={[styles.guide, styles.upright]} />}
      {framed && dragging.guides.y && <View style={[styles.guide, styles.level]} />}
    </>
  );
}

/**
 * A bar goes across the whole window and has a backdrop in any case. Other texts wrap at 88
 * percent, which is 352 in a window of 400.
 */
function OverlayText({ text: { text, color, hasPill, size, look, align } }: { text: PoofText }) {
  const { width } = useWindowDimensions();
  const { appFont } = useContext(TextSettingsContext);
  const { isBar } = TEXT_LOOKS[look];
  return (
    <View
      style={[
        (hasPill || isBar) && styles.backdrop,
        isBar ? { width } : { maxWidth: width * 0.88, borderRadius: 10 },
      ]}
    >
      <Text preserveFont preserveWeight style={[lookFont(look, size, appFont), { color, textAlign: align }]}>
        {text}
      </Text>
    </View>
  );
}

/**
 * Only paints the state. It takes no touches, and the finger's position is tested in the dragging
 * hook.
 */
export function Bin({ state }: { state: BinState }) {
  const bottom = useBinBottom();
  if (state === 'hidden') return null;
  const armed = state === 'armed';
  return (
    <View style={[styles.bin, { bottom, backgroundColor: armed ? zuiStatus.danger.fill : '#000000A6' }]}>
      <Icon name={armed ? 'trash' : 'trash-outline'} size={22} color="#FFFFFF" />
    </View>
  );
}

const styles = StyleSheet.create({
  sticker: { width: 92, height: 92 },
  backdrop: { paddingHorizontal: 12, paddingVertical: 6, backgroundColor: TEXT_BACKDROP },
  pill: {
    maxWidth: 250,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 12,
    paddingVertical: 7,
    borderRadius: 20,
    backgroundColor: '#FFFFFF',
  },
  placeName: { flexShrink: 1, color: '#171717' },
  guide: { position: 'absolute', backgroundColor: '#FFFFFF', pointerEvents: 'none' },
  upright: { top: 0, bottom: 0, left: '50%', width: 1 },
  level: { left: 0, right: 0, top: '50%', height: 1 },
  bin: {
    position: 'absolute',
    alignSelf: 'center',
    width: BIN_SIZE,
    height: BIN_SIZE,
    borderRadius: BIN_SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
});
