import type { RefObject } from 'react';
import type { View } from 'react-native';

export interface BlurLayerProps {
  /** 0 to 100. */
  intensity: number;
  /** Laid over the blurred backdrop. */
  color: string;
  radius?: number;
  target?: RefObject<View | null>;
}
