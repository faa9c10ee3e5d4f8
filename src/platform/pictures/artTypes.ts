import type { ImageSourcePropType } from 'react-native';

export interface ArtProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
  /** Draws only the picture's silhouette, in this colour. */
  color?: string;
  opacity?: number;
}
