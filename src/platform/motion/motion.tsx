import { useEffect, useRef } from 'react';
import { Animated, Easing } from 'react-native';
import type { PulseProps, RiseProps } from './motionTypes';

/** A view that breathes on the animation thread, without work for the script. */
export function Pulse({ active, low, duration, style, children }: PulseProps) {
  const opacity = useRef(new Animated.Value(1)).current;
  useEffect(() => {
    if (!active) return;
    const fade = (toValue: number) => Animated.timing(opacity, { toValue, duration, useNativeDriver: true });
    const loop = Animated.loop(Animated.sequence([fade(low), fade(1)]));
    loop.start();
    return () => {
      loop.stop();
      opacity.setValue(1);
    };
  }, [active, low, duration, opacity]);
  return <Animated.View style={[style, { opacity }]}>{children}</Animated.View>;
}

/** A view that rises into its place when it appears. */
export function Rise({ distance, duration, style, children }: RiseProps) {
  const offset = useRef(new Animated.Value(distance)).current;
  useEffect(() => {
    const easing = Easing.bezier(0.2, 0.8, 0.2, 1);
    Animated.timing(offset, { toValue: 0, duration, easing, useNativeDriver: true }).start();
  }, [offset, duration]);
  return <Animated.View style={[style, { transform: [{ translateY: offset }] }]}>{children}</Animated.View>;
}
