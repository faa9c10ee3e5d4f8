import type { View } from 'react-native';
import type { MovingStyle } from './restyleTypes';

/** Moves a mounted view without redrawing React, for what changes with every frame. */
export function restyle(view: View | null, style: MovingStyle): void {
  view?.setNativeProps({ style });
}
