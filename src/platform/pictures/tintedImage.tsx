import { Image } from 'react-native';
import type { TintedImageProps } from './tintedImageTypes';

/** A picture's silhouette in one colour, fitted into its box. */
export const TintedImage = ({ source, width, height, color, opacity }: TintedImageProps) => (
  <Image
    accessible={false}
    fadeDuration={0}
    resizeMode="contain"
    source={source}
    style={{ width, height, opacity, tintColor: color }}
  />
);
