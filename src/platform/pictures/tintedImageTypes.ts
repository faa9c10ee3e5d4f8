/*
 * The props that both renderings of a one-colour silhouette take.
 */
import type { ImageSourcePropType } from 'react-native';

export interface TintedImageProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
  color: string;
  opacity?: number;
}
