import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { useSettings } from './settingsStore';

const PRESETS = {
  pop: { kind: 'zoom', duration: 170 },
  deal: { kind: 'drop', duration: 200 },
  burst: { duration: 200 },
  slide: { duration: 120 },
  /** For a control that grows and shrinks. */
  unfold: { duration: 220, ease: 'ease-in-out' },
} as const;

const STILL: Partial<typeof PRESETS> = {};

/** Whether the arcade's settings or the device ask for less motion. */
export function useStill(): boolean {
  const { reducedMotion } = useSettings();
  return useReduceMotion() === true || reducedMotion;
}

/**
 * How pieces come, move and go: `<Lively entering={pop} layout={slide} exiting={burst}>` (`platform/motion/lively`).
 * With reduced motion all of them are absent.
 */
export const useMotion = (): Partial<typeof PRESETS> => (useStill() ? STILL : PRESETS);
