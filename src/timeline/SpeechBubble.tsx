import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useAppearance } from '@/design/appearance';
import { timelinePack } from '@/design/publication/store';
import { Path, Svg } from '@/platform/svg';
import { Tap } from '@/platform/tap';
import { pointerPath } from './bubbleOutline';
import { G, measured, TAIL_REACH } from './geometry';

export { geometry, roundedPath } from './bubbleOutline';
export { TAIL_REACH } from './geometry';

export interface TailedBubbleProps {
  edge?: 'leading' | 'top';
  fill: string;
  /** Where the pointer's centre meets the edge: from the top, or from the leading side. */
  pointerOffset: number;
  /** Casts a soft shadow. */
  lifted?: boolean;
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
  const drawn = new Map<string, string>();
  return (lead: boolean, off: number) => {
    const key = `${lead} ${off}`;
    let path = drawn.get(key);
    if (!path) {
      path = pointerPath({ ...shape, w: 2 * off, h: 2 * off, lead, off });
      drawn.set(key, path);
    }
    return path;
  };
});

/** The pointer laps over the body by this much, or a seam would shine through. */
const LAP = 0.5;

interface PointerProps
  extends Required<Pick<TailedBubbleProps, 'edge' | 'fill' | 'pointerOffset' | 'lifted'>> {}

function Pointer({ edge, fill, pointerOffset, lifted }: PointerProps) {
  const mirrored = useAppearance().locale === 'ar';
  const lead = edge === 'leading';
  const [width, height] = lead ? [TAIL_REACH, 2 * pointerOffset] : [2 * pointerOffset, TAIL_REACH];
  const out = LAP - TAIL_REACH;
  const place = lead
    ? { top: 0, [mirrored ? 'right' : 'left']: out }
    : { top: out, [mirrored ? 'right' : 'left']: 0 };
  return (
    <Svg width={width} height={height} style={{ position: 'absolute', pointerEvents: 'none', ...place }}>
      <Path
        d={pointers()(lead, pointerOffset)}
        transform={mirrored ? `matrix(-1 0 0 1 ${width} 0)` : undefined}
        fill={fill}
        stroke={lifted ? '#000000' : 'none'}
        strokeOpacity={0.07}
        strokeWidth={1.6}
      />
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
  onPress,
  style,
  children,
}: TailedBubbleProps) {
  const body = [{ backgroundColor: fill, borderRadius: G.cardRadius }, lifted && styles.lifted, style];
  const content = (
    <>
      <Pointer edge={edge} fill={fill} pointerOffset={pointerOffset} lifted={lifted} />
      {children}
    </>
  );
  return onPress ? (
    <Tap onPress={onPress} style={body}>
      {content}
    </Tap>
  ) : (
    <View style={body}>{content}</View>
  );
}

const styles = StyleSheet.create({
  lifted: { boxShadow: '0px 0px 0px 0.8px rgba(0, 0, 0, 0.05), 0px 2px 6px rgba(0, 0, 0, 0.035)' },
});
