import { pageClass } from '../views/pageClass';
import type { TintedImageProps } from './tintedImageTypes';

/** The web library tints by an SVG filter on four elements for each picture; a mask needs one. */
export const TintedImage = ({ source, width, height, color, opacity = 1 }: TintedImageProps) => (
  <div
    className={pageClass(
      `flex-shrink:0;width:${width}px;height:${height}px;opacity:${opacity};background:${color};` +
        `mask:url("${(source as { uri: string }).uri}") center/contain no-repeat`,
    )}
  />
);
