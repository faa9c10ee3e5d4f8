import type { ImageSourcePropType } from 'react-native';

export interface ArtProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
  opacity?: number;
}
