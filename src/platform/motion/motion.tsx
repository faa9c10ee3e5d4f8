import { useMemo, useState } from 'react';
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

const SETTLING = [0.2, 0.8, 0.2, 1] as const;

/** Rises into its place from `distance` below when it appears; 0 stands there at once. */
export function Rise({ distance, ...view }: Moving & { distance: number }) {
  // A window that changes its height, as under a keyboard, must not start the rise anew.
  const [frames] = useState([
    { at: 0, y: distance },
    { at: 1, y: 0 },
  ]);
  return <Keyframes {...view} frames={frames} ease={SETTLING} running={distance !== 0} />;
}
