/*
 * Draws the rim around the cover's avatar, either as a still outline or as a comet of short
 * strokes whose head moves with the clock. The comet is mounted only while a refresh runs and
 * motion is allowed, so its ticking ends with it.
 */
import { playUiSound } from '@/core/audio/sounds';
import { useNow } from '@/core/time/whileShown';
import { zuiMetricsWith } from '@/design/controls/metrics';
import { squirclePath } from '@/design/controls/squircle';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { Path, Svg } from '@/platform/views/svg';
import { COMET, headAt, rimPoints } from './rimComet';

export interface RefreshRimProps {
  /** The side of the avatar under it. */
  size: number;
  refreshing: boolean;
}

const TICK = 33;
/**
 * Leaves room for strokes that straddle the outline. The view box starts at -4, so the outline
 * keeps the avatar's own coordinates: a size of 80 gives a box of 88.
 */
const MARGIN = 4;
const around = { position: 'absolute', left: -MARGIN, top: -MARGIN, pointerEvents: 'none' } as const;
const { curve } = zuiMetricsWith('avatar');

export const playRefreshSound = (): void => playUiSound('refresh', 'refresh');

/** The white rim of the cover's avatar; while the timeline refreshes, a comet runs along it. */
export function RefreshRim({ size, refreshing }: RefreshRimProps) {
  // Anything but a definite false keeps the rim still.
  const running = useReduceMotion() === false && refreshing;
  const box = size + 2 * MARGIN;
  return (
    <Svg width={box} height={box} viewBox={`${-MARGIN} ${-MARGIN} ${box} ${box}`} style={around}>
      {running ? (
        <Comet size={size} />
      ) : (
        <Path
          d={squirclePath(size, size, curve)}
          fill="none"
          stroke="#FFFFFF"
          strokeOpacity={0.82}
          strokeWidth={2}
        />
      )}
    </Svg>
  );
}

function Comet({ size }: { size: number }) {
  const head = headAt(useNow(TICK));
  const points = rimPoints(size, curve);
  // Wraps round the closed outline: of 100 points, -3 is the 97th index and 100 is index 0. It
  // adds the length once, so an index may not lie below minus the length.
  const point = (index: number) => points[(index + points.length) % points.length];
  return COMET.map(({ behind, opacity, width }) => (
    <Path
      key={behind}
      d={`M${point(head - behind)}L${point(head - behind + 1)}`}
      stroke="#FFFFFF"
      strokeLinecap="round"
      strokeOpacity={opacity}
      strokeWidth={width}
    />
  ));
}
