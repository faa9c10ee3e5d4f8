import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useAppearance } from '@/design/appearance';
import { timelinePack } from '@/design/publication/store';
import { Path, Svg } from '@/platform/svg';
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
  const known = new Map<string, string>();
  return (lead: boolean, off: number) => {
    const key = `${lead} ${off}`;
    let path = known.get(key);
    if (!path) {
      path = pointerPath({ ...shape, w: 2 * off, h: 2 * off, lead, off });
      known.set(key, path);
    }
    return path;
  };
});

/**
 * A speech bubble whose body is a plain box: only the pointer is a drawing, as large as itself. The layout is the
 * same in both languages; in Arabic the pointer looks the other way.
 */
export function TailedBubble({
  edge = 'leading',
  fill,
  pointerOffset,
  lifted = true,
  style,
  children,
}: TailedBubbleProps) {
  const mirrored = useAppearance().locale === 'ar';
  const lead = edge === 'leading';
  const across = 2 * pointerOffset;
  const [width, height] = lead ? [TAIL_REACH, across] : [across, TAIL_REACH];
  const place: ViewStyle = lead ? { top: 0 } : { top: -TAIL_REACH };
  place[mirrored ? 'right' : 'left'] = lead ? -TAIL_REACH : 0;
  if (mirrored) place.transform = [{ scaleX: -1 }];
  return (
    <View
      style={[
        { backgroundColor: fill, borderRadius: G.cardRadius },
        lifted && styles.lifted,
        style,
      ]}
    >
      <View style={[styles.pointer, place]}>
        <Svg width={width} height={height} viewBox={`0 0 ${width} ${height}`}>
          <Path
            d={pointers()(lead, pointerOffset)}
            fill={fill}
            stroke={lifted ? '#000000' : 'none'}
            strokeOpacity={0.07}
            strokeWidth={1.6}
          />
        </Svg>
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  lifted: { boxShadow: '0px 0px 0px 0.8px rgba(0, 0, 0, 0.05), 0px 2px 6px rgba(0, 0, 0, 0.035)' },
  pointer: { position: 'absolute', pointerEvents: 'none' },
});
