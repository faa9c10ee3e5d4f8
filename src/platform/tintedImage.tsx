import { Image, type ImageSourcePropType } from 'react-native';

export interface TintedImageProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
  color: string;
  opacity?: number;
}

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
