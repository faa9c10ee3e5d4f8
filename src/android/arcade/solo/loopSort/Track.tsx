import { useState } from 'react';
import { BLOCK_COLORS } from '@/android/arcade/kit/colors';
import { useFrames } from '@/core/time/whileShown';
import { useZuiTheme } from '@/design/theme';
import { Rect, Svg } from '@/platform/views/svg';
import { beltPoint, type Spacing, spaced, TRACK_HEIGHT } from './belt';
import type { BeltBlock } from './rules';

const BLOCK = 16;

export interface TrackProps {
  belt: readonly BeltBlock[];
  width: number;
  /** Laps per second, below zero for a belt that runs backwards. */
  speed: number;
  running: boolean;
}

/** The belt. Its motion is kept here, so that a frame draws nothing else anew. */
export function Track({ belt, width, speed, running }: TrackProps) {
  const { token } = useZuiTheme();
  const [{ phase, spacing }, setMotion] = useState({ phase: 0, spacing: new Map() as Spacing });
  useFrames(
    (seconds) =>
      setMotion((was) => ({
        phase: was.phase + speed * seconds,
        spacing: spaced(belt, was.spacing, seconds),
      })),
    running,
  );
  return (
    <Svg width={width} height={TRACK_HEIGHT} aria-hidden>
      <Rect
        x={20}
        y={20}
        width={width - 40}
        height={TRACK_HEIGHT - 40}
        rx={18}
        fill="none"
        stroke={token('border')}
        strokeWidth={BLOCK}
      />
      {belt.map(({ id, color }, i) => {
        const { x, y } = beltPoint(phase + ((running ? spacing.get(id) : null) ?? i / belt.length), width);
        return (
          <Rect
            key={id}
            x={x - BLOCK / 2}
            y={y - BLOCK / 2}
            width={BLOCK}
            height={BLOCK}
            rx={4}
            fill={BLOCK_COLORS[color]}
          />
        );
      })}
    </Svg>
  );
}
