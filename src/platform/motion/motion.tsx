import { useMemo } from 'react';
import { Keyframes } from './animated';
import type { KeyframesProps } from './animatedTypes';

type Moving = Pick<KeyframesProps, 'duration' | 'style' | 'children'>;

/** While active, fades from full to the `low` opacity and back; `duration` is one way. */
export function Pulse({ active, low, duration, ...view }: Moving & { active: boolean; low: number }) {
  const frames = useMemo(
    () => [
      { at: 0, opacity: 1 },
      { at: 0.5, opacity: low },
      { at: 1, opacity: 1 },
    ],
    [low],
  );
  return (
    <Keyframes {...view} frames={frames} duration={2 * duration} ease="ease-in-out" repeat running={active} />
  );
}
