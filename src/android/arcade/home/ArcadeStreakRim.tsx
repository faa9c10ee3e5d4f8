/*
 * Draws a thin rim in three layers: a rounded square that clips, a larger gradient square turning
 * inside it, and a mask in the fill colour that covers all but the edge. Without motion the
 * gradient stands still but keeps its colours.
 */
import { StyleSheet, View } from 'react-native';
import { Keyframes } from '@/platform/motion/animated';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { Gradient } from '@/platform/views/gradient';
import { useSettings } from '../ui';
import { NIGHT } from './colors';

/**
 * The mask is inset by this on all four sides, so it is the visible width of the rim.
 */
const BAND = 2.2;
const STOPS = [0, 0.28, 0.52, 0.76, 1];
/**
 * Both ends look the same, so the repeat shows no jump.
 */
const FULL_TURN = [
  { at: 0, rotate: 0 },
  { at: 1, rotate: 360 },
];

/**
 * Gives five colours to match the five STOPS.
 */
const sheen = (edge: string, faint: string, bright: string) => [edge, faint, bright, faint, edge];
const WHITE = sheen('#FFFFFF', 'rgba(255,255,255,0.12)', 'rgba(255,255,255,0.68)');
const GOLDEN = sheen(NIGHT.gold, 'rgba(245,196,81,0.12)', 'rgba(245,196,81,0.55)');

/** The turning rim behind the player's picture: white during a streak, golden otherwise. */
export function ArcadeStreakRim({ active, size = 50 }: { active: boolean; size?: number }) {
  const { reducedMotion } = useSettings();
  const turning = useReduceMotion() === false && !reducedMotion;
  // A size of 50 gives a radius of 14, a mask radius of 12 and a gradient 73 wide, just over the
  // square's diagonal of 70.7.
  const radius = Math.round(0.28 * size);
  // Wide enough to fill the corners at every angle.
  const sweep = Math.ceil(1.45 * size);
  return (
    <View style={[styles.rim, { width: size, height: size, borderRadius: radius }]}>
      <Keyframes frames={FULL_TURN} duration={5000} repeat running={turning}>
        <Gradient
          colors={active ? WHITE : GOLDEN}
          stops={STOPS}
          direction="diagonal"
          style={{ width: sweep, height: sweep }}
        />
      </Keyframes>
      <View style={[styles.mask, { borderRadius: Math.max(8, radius - 2) }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  rim: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  mask: { position: 'absolute', inset: BAND, backgroundColor: NIGHT.fill },
});
