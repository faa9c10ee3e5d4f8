import { type ReactNode, useEffect, useRef } from 'react';
import { Animated, type StyleProp, type ViewStyle } from 'react-native';

export interface PulseProps {
  /** Fades between full and this opacity while true. */
  active: boolean;
  low: number;
  /** One way, in milliseconds. */
  duration: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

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
