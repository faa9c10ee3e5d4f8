import { pageClass } from '../views/pageClass';
import type { ArtProps } from './artTypes';

/** One element of the browser's own: the web library makes three of each picture, and tints by an SVG filter. */
export function Art({ source, width, height, color, opacity = 1 }: ArtProps) {
  const { uri } = source as { uri: string };
  const box = `flex-shrink:0;width:${width}px;height:${height}px;opacity:${opacity}`;
  return color ? (
    <div className={pageClass(`${box};background:${color};mask:url("${uri}") center/contain no-repeat`)} />
  ) : (
    <img
      alt=""
      draggable={false}
      src={uri}
      className={pageClass(`${box};display:block;object-fit:contain`)}
    />
  );
}
