import { type ImageSourcePropType, View, type ViewStyle } from 'react-native';

export interface TintedImageProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
  color: string;
  opacity?: number;
}

/** The web library tints by an SVG filter on four elements for each picture; a mask needs one. */
export function TintedImage({ source, width, height, color, opacity }: TintedImageProps) {
  const mask = `url("${(source as { uri: string }).uri}") center / contain no-repeat`;
  return <View style={{ width, height, opacity, backgroundColor: color, WebkitMask: mask } as ViewStyle} />;
}
