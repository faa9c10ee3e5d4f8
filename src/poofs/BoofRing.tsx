/*
 * Draws the outline round an avatar from two counts. With nothing unseen and nothing in total it
 * draws nothing; with nothing unseen it draws one thin plain line; otherwise it stacks a glow, a
 * gradient stroke cut into dashes and two small dots. All layers share one squircle path and one
 * inset, so they lie exactly over each other. The fixed frame lists at the top supply the motion,
 * and the component decides whether they run.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import { squirclePath } from '@/design/controls/squircle';
import { useElementValues } from '@/design/publication/store';
import { useZuiTheme } from '@/design/theme';
import { Keyframes } from '@/platform/motion/animated';
import type { KeyFrame, Pose } from '@/platform/motion/animatedTypes';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { Defs, G, LinearGradient, Path, Stop, Svg } from '@/platform/views/svg';
import { ringDashes } from './ring';

// The glow reaches past the box.
const drawing = { position: 'absolute', overflow: 'visible' } as const;

/**
 * Ends on the pose it began with, so a repeating run has no jump between rounds.
 */
const thereAndBack = (from: Pose, to: Pose): KeyFrame[] => [
  { at: 0, ...from },
  { at: 0.5, ...to },
  { at: 1, ...from },
];
const SWELL = thereAndBack({ scale: 0.99 }, { scale: 1.04 });
const GLOW = thereAndBack({ opacity: 0.35 }, { opacity: 0.72 });
const GOLD = thereAndBack({ opacity: 0.35 }, { opacity: 0.95 });
/**
 * Runs against GOLD: halfway through a round gold is at 0.95 while pink is down to 0.3.
 */
const PINK = thereAndBack({ opacity: 0.95 }, { opacity: 0.3 });

export interface BoofRingProps {
  unseenCount: number;
  totalCount: number;
  /** The size of the avatar under it. */
  size: number;
  strokeWidth?: number;
}

/** Lively while there is something new, quiet once everything has been seen. */
export function BoofRing({ unseenCount, totalCount, size, strokeWidth = 2.6 }: BoofRingProps) {
  const { token } = useZuiTheme();
  // Each ring needs its own id, since on a web page a url(#id) is looked up in the whole document.
  const gradient = `${useId()}ring`;
  // Compared with false, so a setting that is not yet known keeps the ring still.
  const moves = useReduceMotion() === false && unseenCount > 0;
  const { curve } = useElementValues('avatar');
  // This has to stay below the hooks, which must run in the same order on every render.
  if (unseenCount <= 0 && totalCount <= 0) return null;

  // The box has room for half the stroke on either side of the outline. For size 56 and stroke
  // 2.6, side is 58 and box 60.6; left and top are -2.3, which centres the box on the avatar.
  const box = size + strokeWidth + 2;
  const side = size + 2;
  const outline = squirclePath(side, side, curve);
  // Without dashes the stroke stays whole. With them, the offset of minus half a gap moves the
  // first dash forward, so the path's start falls in the middle of a gap.
  const dashes = ringDashes(unseenCount, side, curve);
  const place = { left: (size - box) / 2, top: (size - box) / 2, width: box, height: box };
  const ring = (path: React.ReactNode) => (
    <Svg width={box} height={box} style={drawing}>
      {path}
    </Svg>
  );
  const inset = `translate(${strokeWidth / 2} ${strokeWidth / 2})`;
  if (unseenCount <= 0) {
    return (
      <View style={[styles.ring, place]}>
        {ring(<Path d={outline} transform={inset} fill="none" stroke={token('border2')} strokeWidth={1.5} />)}
      </View>
    );
  }
  const pulse = { running: moves, repeat: true, ease: 'ease-in-out', duration: 3600 } as const;
  // Started together, the dots and the swell meet again only after 46.8 seconds: 18 rounds of 2600
  // ms against 13 of 3600 ms.
  const sparkle = { ...pulse, duration: 2600 };
  return (
    <Keyframes {...pulse} frames={SWELL} style={[styles.ring, place]}>
      <Keyframes {...pulse} frames={GLOW} style={styles.glow}>
        {ring(
          <Path
            d={outline}
            transform={inset}
            fill="none"
            stroke={token('accent')}
            strokeWidth={strokeWidth + 1.5}
          />,
        )}
      </Keyframes>
      {ring(
        <G transform={inset}>
          <Defs>
            <LinearGradient id={gradient} x1="0" y1="0" x2="1" y2="1">
              <Stop offset="0" stopColor="#FF7AF5" />
              <Stop offset="0.5" stopColor={token('accent')} />
              <Stop offset="1" stopColor="#FBBF24" />
            </LinearGradient>
          </Defs>
          <Path
            d={outline}
            fill="none"
            stroke={`url(#${gradient})`}
            strokeWidth={strokeWidth}
            strokeLinecap="round"
            strokeDasharray={dashes ? `${dashes.dash} ${dashes.gap}` : undefined}
            strokeDashoffset={dashes ? -dashes.gap / 2 : undefined}
          />
        </G>,
      )}
      <Keyframes {...sparkle} frames={GOLD} style={[styles.dot, styles.gold]} />
      <Keyframes {...sparkle} frames={PINK} style={[styles.dot, styles.pink]} />
    </Keyframes>
  );
}

const styles = StyleSheet.create({
  ring: { position: 'absolute', pointerEvents: 'none' },
  glow: { ...StyleSheet.absoluteFill, opacity: 0.35 },
  dot: { position: 'absolute', opacity: 0.85 },
  gold: { top: 0, right: 2, width: 6, height: 6, borderRadius: 3, backgroundColor: '#FDE68A' },
  pink: { bottom: 2, left: 1, width: 5, height: 5, borderRadius: 2.5, backgroundColor: '#FF7AF5' },
});
