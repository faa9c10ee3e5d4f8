import type { ImageSourcePropType } from 'react-native';

interface Sized {
  width: number;
  height: number;
  fills?: undefined;
}

/** It covers the view that it stands in. */
interface Filling {
  fills: true;
  width?: undefined;
  height?: undefined;
}

export type ArtProps = (Sized | Filling) & {
  source: ImageSourcePropType;
  /** Draws only the picture's silhouette, in this colour. */
  color?: string;
  opacity?: number;
};
