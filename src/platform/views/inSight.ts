import type { View } from 'react-native';
import { watchSight } from './sight';

/** Runs `start` whenever the view comes into the window, and what it answered once the view has left it. */
export function whileInSight(view: View, start: () => () => void): () => void {
  let stop: (() => void) | undefined;
  const turn = (seen: boolean) => {
    if (seen) stop ??= start();
    else stop = void stop?.();
  };
  const unwatch = watchSight(view, turn);
  return () => {
    unwatch();
    turn(false);
  };
}
