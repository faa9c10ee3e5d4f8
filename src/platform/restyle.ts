import type { View } from 'react-native';

export interface MovingStyle {
  /** CSS transform text; the phone reads plain decimals only. */
  transform?: string;
  opacity?: number;
}

/** Moves a mounted view without redrawing React, for what changes with every frame. */
export function restyle(view: View | null, style: MovingStyle): void {
  view?.setNativeProps({ style });
}
