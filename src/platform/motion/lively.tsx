import { useMemo } from 'react';
import Animated, { Easing, FadeInUp, LinearTransition, ZoomIn, ZoomOut } from 'react-native-reanimated';
import type { LivelyProps } from './livelyTypes';

/**
 * A view that comes, moves and goes with an animation on the animation thread; without any it is a plain view.
 * The animations take over its transform: turn or shift a child instead.
 */
export function Lively({ entering, exiting, layout, ...view }: LivelyProps) {
  const animations = useMemo(
    () => ({
      entering: entering && (entering.kind === 'zoom' ? ZoomIn : FadeInUp).duration(entering.duration),
      exiting: exiting && ZoomOut.duration(exiting.duration),
      layout:
        layout &&
        LinearTransition.duration(layout.duration).easing(
          layout.ease === 'ease-in-out' ? Easing.inOut(Easing.ease) : Easing.linear,
        ),
    }),
    [entering, exiting, layout],
  );
  return <Animated.View {...view} {...animations} />;
}
