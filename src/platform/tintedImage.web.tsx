import type { ImageSourcePropType } from 'react-native';
import { pageClass } from './pageClass';

export interface TintedImageProps {
  source: ImageSourcePropType;
  width: number;
  height: number;
  color: string;
  opacity?: number;
}

/** The web library tints by an SVG filter on four elements for each picture; a mask needs one. */
export const TintedImage = ({ source, width, height, color, opacity = 1 }: TintedImageProps) => (
  <div
    className={pageClass(
      `flex-shrink:0;width:${width}px;height:${height}px;opacity:${opacity};background:${color};` +
        `mask:url("${(source as { uri: string }).uri}") center/contain no-repeat`,
    )}
  />
);
