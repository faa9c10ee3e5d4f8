import { pageClass } from '../views/pageClass';
import type { ArtProps } from './artTypes';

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
