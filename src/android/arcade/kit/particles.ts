import type { KeyFrame } from '@/platform/motion/animatedTypes';

export const BURST_COLORS = ['#D9A520', '#F7D36A', '#2F9E6B', '#52A8FF', '#E95F7A', '#B58CFF'];

export interface Particle {
  size: number;
  color: string;
  radius: number;
  flight: KeyFrame[];
}

type Curve = readonly (readonly [at: number, value: number])[];

/** The value at `at` of the straight lines through a curve's points. */
function along(curve: Curve, at: number): number {
  const next = Math.max(
    1,
    curve.findIndex(([time]) => time >= at),
  );
  const [[start, from], [end, to]] = [curve[next - 1], curve[next]];
  return from + ((to - from) * (at - start)) / (end - start);
}

// biome-ignore format: a curve reads best on one line
const SCALE: Curve = [[0, 0.3], [0.2, 1.15], [1, 0.2]];
// biome-ignore format: a curve reads best on one line
const FADE: Curve = [[0, 1], [0.65, 0.9], [1, 0]];
/** Every moment at which one of the curves bends. */
const BENDS = [0, 0.2, 0.35, 0.65, 1];

function particle(index: number, count: number, spread: number): Particle {
  const angle = (2 * Math.PI * index) / count + (((index * 37) % 11) - 5) * 0.05;
  const distance = spread * (0.65 + ((index * 53) % 10) * 0.05);
  const drop = Math.sin(angle) * distance + 24;
  // biome-ignore format: a curve reads best on one line
  const arc: Curve = [[0, 0], [0.35, drop * 0.55 - 12], [1, drop]];
  const size = index % 3 === 0 ? 8 : 6;
  const even = index % 2 === 0;
  return {
    size,
    color: BURST_COLORS[index % BURST_COLORS.length],
    radius: even ? 2 : size / 2,
    flight: BENDS.map((at) => ({
      at,
      x: Math.cos(angle) * distance * at,
      y: along(arc, at),
      scale: along(SCALE, at),
      opacity: along(FADE, at),
      rotate: (even ? 180 : -180) * at,
    })),
  };
}

const bursts = new Map<string, Particle[]>();

/** The confetti of a burst: always the same list for the same count and spread. */
export function particlesOf(count: number, spread: number): Particle[] {
  const key = `${count} ${spread}`;
  const particles = bursts.get(key) ?? Array.from({ length: count }, (_, i) => particle(i, count, spread));
  bursts.set(key, particles);
  return particles;
}
