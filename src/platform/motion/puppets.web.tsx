/*
 * Moves many views without a render: each `Puppet` enters its view in a shared map under its name,
 * and `move` restyles those views directly. A puppet that a move does not name keeps its pose.
 */
import { useMemo } from 'react';
import { View } from 'react-native';
import { restyle } from '../views/restyle';
import type { Poses, PuppetProps } from './puppetsTypes';

interface Puppets {
  views: Map<string, View>;
  move(poses: Poses): void;
}

export const usePuppets = (): Puppets =>
  useMemo(() => {
    const views = new Map<string, View>();
    return {
      views,
      move: (poses) => {
        for (const [name, view] of views) if (poses[name]) restyle(view, poses[name]);
      },
    };
  }, []);

/** A move before the first frame places it. */
export function Puppet({ puppets: { views }, name, first: _, ...view }: PuppetProps<Puppets>) {
  // This function is new with each render, so React calls the old one with null and then this one
  // with the view.
  const hold = (held: View | null) => {
    if (held) views.set(name, held);
    else views.delete(name);
  };
  return <View {...view} ref={hold} />;
}
