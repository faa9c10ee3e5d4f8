import { useMemo } from 'react';
import type { ViewStyle } from 'react-native';
import Animated, { css, cubicBezier } from 'react-native-reanimated';
import { useIsFocused } from '../window/isFocused';
import type { Ease, GlideProps, KeyframesProps, Pose } from './animatedTypes';

/** In plain decimals: the library throws at an angle like "2e-14deg". */
const degrees = (angle: number) => `${angle.toFixed(3)}deg`;

const styleOf = ({ opacity, x, y, scale, rotate }: Pose): Pick<ViewStyle, 'opacity' | 'transform'> => {
  const transform = [
    ...(x === undefined ? [] : [{ translateX: x }]),
    ...(y === undefined ? [] : [{ translateY: y }]),
    ...(rotate === undefined ? [] : [{ rotate: degrees(rotate) }]),
    ...(scale === undefined ? [] : [{ scale }]),
  ];
  return { ...(opacity !== undefined && { opacity }), ...(transform.length > 0 && { transform }) };
};

const easing = (ease: Ease) => (typeof ease === 'string' ? ease : cubicBezier(...ease));

/** Plays key frames on the animation thread, without work for the script. The last frame stays. */
export function Keyframes({
  frames,
  duration,
  ease = 'linear',
  repeat,
  skip = 0,
  running,
  style,
  children,
}: KeyframesProps) {
  // Each frame would cost the screen in front a commit of its own.
  const resting = !useIsFocused() && repeat;
  const animation = useMemo(
    () => ({
      // Plain objects would be told apart by what they say: a list of equal frames would start nothing anew.
      animationName: css.keyframes(
        Object.fromEntries(frames.map((frame) => [`${frame.at * 100}%`, styleOf(frame)])),
      ),
      animationDuration: duration,
      animationDelay: -skip,
      animationTimingFunction: easing(ease),
      animationIterationCount: repeat ? ('infinite' as const) : 1,
      animationFillMode: 'both' as const,
    }),
    [frames, duration, ease, repeat, skip],
  );
  const playing = { ...animation, animationPlayState: resting ? 'paused' : 'running' };
  return <Animated.View style={[style, running && (playing as object)]}>{children}</Animated.View>;
}

/** A view that glides to each new pose on the animation thread; it appears in its first one. */
export function Glide({ to, duration, ease = 'ease', style, children }: GlideProps) {
  const glide = {
    transitionProperty: ['opacity' as const, 'transform' as const],
    transitionDuration: duration,
    transitionTimingFunction: easing(ease),
  };
  return <Animated.View style={[style, styleOf(to), glide]}>{children}</Animated.View>;
}
