import type { ArtProps } from './artTypes';
import { pageClass } from './pageClass';

/** The browser's own element: the web library makes three of each picture. */
export const Art = ({ source, width, height, opacity = 1 }: ArtProps) => (
  <img
    alt=""
    draggable={false}
    src={(source as { uri: string }).uri}
    className={pageClass(
      `display:block;flex-shrink:0;object-fit:contain;width:${width}px;height:${height}px;opacity:${opacity}`,
    )}
  />
);
