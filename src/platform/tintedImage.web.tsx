import type { ImageSourcePropType } from 'react-native';

export interface TintedImageProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
  color: string;
  opacity?: number;
}

/** The web library tints by an SVG filter on four elements for each picture; a mask needs one. */
export const TintedImage = ({ source, width, height, color, opacity }: TintedImageProps) => (
  <div
    style={{
      flexShrink: 0,
      width,
      height,
      opacity,
      backgroundColor: color,
      mask: `url("${(source as { uri: string }).uri}") center / contain no-repeat`,
    }}
  />
);
