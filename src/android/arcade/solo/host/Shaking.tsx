import { type ReactNode, useCallback, useState } from 'react';
import { Keyframes } from '@/platform/motion/animated';
import { buzz, sfx, useStill } from '../../ui';

const MS = 240;
const shake = () => [0, -5, 5, -3, 3, 0].map((x, index, all) => ({ at: index / (all.length - 1), x }));
/** Taken in turn, for only another list starts the animation anew. */
const SHAKES = [shake(), shake()];

/** Counts refused moves and lets each be heard and felt; the count makes the board shake. */
export function useRefusals(): [refusals: number, refuse: () => void] {
  const [refusals, setRefusals] = useState(0);
  const refuse = useCallback(() => {
    sfx('blocked');
    buzz();
    setRefusals((count) => count + 1);
  }, []);
  return [refusals, refuse];
}

export function Shaking({ refusals, children }: { refusals: number; children: ReactNode }) {
  const still = useStill();
  return (
    <Keyframes frames={SHAKES[refusals % 2]} duration={MS} running={refusals > 0 && !still}>
      {children}
    </Keyframes>
  );
}
