/*
 * Draws a speech bubble as an ordinary box with a small SVG pointer laid over its edge, so the
 * body can take any size without being measured. `TailedBubble` settles the outline, shadow and
 * press handling, then hands the same fill and line colour to `Pointer`. The pointer's paths come
 * from `bubbleOutline` and are kept in a map, since many bubbles share the same side and offset.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useAppearance } from '@/design/appearance';
import { timelinePack } from '@/design/publication/store';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { Path, Svg } from '@/platform/views/svg';
import { G, measured, TAIL_REACH } from '../geometry';
import type { BubbleStyle } from '../post';
import { type PointerPaths, pointerPaths } from './bubbleOutline';

export { TAIL_REACH } from '../geometry';
export { geometry, roundedPath } from './bubbleOutline';

/**
 * The ring around the body, the dotted glitter and the pointer's stroke all build on this width
 * and must agree for the line to run on unbroken.
 */
const OUTLINE = 2;
const GOLD = '#D4AF37';

export interface TailedBubbleProps {
  edge?: 'leading' | 'top';
  fill: string;
  /** Where the pointer's centre meets the edge: from the top, or from the leading side. */
  pointerOffset: number;
  /** Casts a soft shadow. */
  lifted?: boolean;
  /**
   * Replaces the soft shadow of the body; an empty `border` falls back to gold.
   */
  outline?: BubbleStyle;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Every bubble is at least twice as long as its pointer's offset, so the pointer can be drawn without measuring. */
const pointers = measured(() => {
  const shape = {
    d: TAIL_REACH,
    r: G.cardRadius,
    ang: timelinePack('bubble', 'pointerAngle'),
    tip: timelinePack('bubble', 'tipRounding'),
    base: timelinePack('bubble', 'baseRounding'),
  };
  // Keyed by side and offset, such as "true 22", so each pair is computed once for this set of
  // measures.
  const drawn = new Map<string, PointerPaths>();
  return (lead: boolean, off: number) => {
    const key = `${lead} ${off}`;
    let paths = drawn.get(key);
    if (!paths) {
      // An edge of twice the offset puts the pointer in its middle: an offset of 22 gives an edge
      // of 44, the same length as the drawing in `Pointer`.
      paths = pointerPaths({ ...shape, w: 2 * off, h: 2 * off, lead, off });
      drawn.set(key, paths);
    }
    return paths;
  };
});

type PointerProps = Required<Pick<TailedBubbleProps, 'edge' | 'fill' | 'pointerOffset' | 'lifted'>> & {
  line?: string;
};

function Pointer({ edge, fill, pointerOffset, lifted, line }: PointerProps) {
  const mirrored = useAppearance().locale === 'ar';
  const lead = edge === 'leading';
  const side = mirrored ? 'right' : 'left';
  // One more than the pointer sticks out, because its shape runs one unit into the body to hide
  // the seam.
  const reach = TAIL_REACH + 1;
  const [width, height] = lead ? [reach, 2 * pointerOffset] : [2 * pointerOffset, reach];
  const place = lead ? { top: 0, [side]: -TAIL_REACH } : { top: -TAIL_REACH, [side]: 0 };
  // Maps x to width - x, so the tip at 0 lands on the far right. A top pointer sits mid-drawing
  // and only swaps its sides.
  const transform = mirrored ? `matrix(-1 0 0 1 ${width} 0)` : undefined;
  const paths = pointers()(lead, pointerOffset);
  // The stroke is painted first and the fill covers its inner half. That is why the line is drawn
  // at double width: 4 units leave 2 visible, matching the ring of the box.
  return (
    <Svg width={width} height={height} style={{ position: 'absolute', pointerEvents: 'none', ...place }}>
      {(lifted || line) && (
        <Path
          d={paths.edge}
          transform={transform}
          fill="none"
          stroke={line ?? '#000000'}
          strokeOpacity={line ? 1 : 0.06}
          strokeWidth={line ? 2 * OUTLINE : 1.6}
        />
      )}
      <Path d={paths.shape} transform={transform} fill={fill} />
    </Svg>
  );
}

/**
 * A speech bubble whose body is a plain box: only the pointer is a drawing, no larger than itself. In Arabic the
 * pointer looks the other way; the layout stays.
 */
export function TailedBubble({
  edge = 'leading',
  fill,
  pointerOffset,
  lifted = true,
  outline,
  onPress,
  style,
  children,
}: TailedBubbleProps) {
  const line = outline && (outline.border || GOLD);
  const glow = outline?.glitter ? `, 0px 0px 8px ${line}` : '';
  // The caller's style comes last, so it can override the fill, radius or shadow set here.
  const body = [
    { backgroundColor: fill, borderRadius: G.cardRadius },
    line ? { boxShadow: `0px 0px 0px ${OUTLINE}px ${line}${glow}` } : lifted && styles.lifted,
    style,
  ];
  const content = (
    <>
      {outline?.glitter && <Box style={[styles.glitter, { borderRadius: G.cardRadius + OUTLINE }]} />}
      <Pointer edge={edge} fill={fill} pointerOffset={pointerOffset} lifted={lifted} line={line} />
      {children}
    </>
  );
  return onPress ? (
    <Tap onPress={onPress} style={body}>
      {content}
    </Tap>
  ) : (
    <Box style={body}>{content}</Box>
  );
}

/**
 * The negative inset lays the glitter exactly over the ring, which the box shadow draws outside
 * the body.
 */
const styles = StyleSheet.create({
  glitter: {
    position: 'absolute',
    inset: -OUTLINE,
    borderWidth: OUTLINE,
    borderStyle: 'dotted',
    borderColor: 'rgba(255, 255, 255, 0.75)',
    pointerEvents: 'none',
  },
  lifted: { boxShadow: '0px 0px 0px 0.8px rgba(0, 0, 0, 0.05), 0px 2px 6px rgba(0, 0, 0, 0.035)' },
});
