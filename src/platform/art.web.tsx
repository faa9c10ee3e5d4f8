import type { ArtProps } from './artTypes';

/** The browser's own element: the web library makes three of each picture. */
export const Art = ({ source, width, height, opacity }: ArtProps) => (
  <img
    alt=""
    draggable={false}
    src={(source as { uri: string }).uri}
    style={{ display: 'block', flexShrink: 0, width, height, objectFit: 'contain', opacity }}
  />
);
