import { useSettings } from './settingsStore';

const PRESETS = {
  pop: { kind: 'zoom', duration: 170 },
  deal: { kind: 'drop', duration: 200 },
  burst: { duration: 200 },
  slide: { duration: 120 },
} as const;

const STILL: Partial<typeof PRESETS> = {};

/**
 * How pieces come, move and go: `<Lively entering={pop} layout={slide} exiting={burst}>` (`platform/motion/lively`).
 * With reduced motion all four are absent.
 */
export const useMotion = (): Partial<typeof PRESETS> => (useSettings().reducedMotion ? STILL : PRESETS);
