import { useMemo, useState } from 'react';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import type { Poses, PuppetProps } from './puppetsTypes';

interface Puppets {
  poses: SharedValue<Poses>;
  move(poses: Poses): void;
}

/** Many views that move with every frame. The animation thread draws them in one go, and React is not asked. */
export function usePuppets(): Puppets {
  const poses = useSharedValue<Poses>({});
  return useMemo(() => ({ poses, move: (next) => poses.set(next) }), [poses]);
}

export function Puppet({ puppets: { poses }, name, first, style, ...view }: PuppetProps<Puppets>) {
  // Another one with every drawing would have the library make the puppet's strings anew.
  const [start] = useState(first);
  const pose = useAnimatedStyle(() => poses.get()[name] ?? start);
  return <Animated.View {...view} style={[style, pose]} />;
}
