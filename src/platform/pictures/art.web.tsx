import type { ImageSourcePropType } from 'react-native';
import { pageClass, renewPictures } from '../views/pageClass';
import type { ArtProps } from './artTypes';
import { onRetry } from './missing';

onRetry(renewPictures);

/** Has pictures fetched ahead: one that is first drawn without a connection would leave its place empty. */
export async function fetchArt(sources: ImageSourcePropType[]): Promise<void> {
  for (const source of sources) new Image().src = (source as { uri: string }).uri;
}

/**
 * One element of the browser's own: the web library makes three of each picture, decodes it twice and tints by an SVG
 * filter. It is a ground, for a picture that does not come would show a frame and a broken sheet.
 */
export function Art({ source, width, height, fills, color, opacity = 1 }: ArtProps) {
  const { uri } = source as { uri: string };
  const place = fills ? 'position:absolute;inset:0' : `flex-shrink:0;width:${width}px;height:${height}px`;
  const box = `${place};opacity:${opacity}`;
  const picture = `url("${uri}") center/${fills ? 'cover' : 'contain'} no-repeat`;
  // Where the system chooses the colours, it would paint the ground behind the mask like the page.
  const drawn = color
    ? `background:${color};mask:${picture};forced-color-adjust:none`
    : `background:${picture}`;
  return <div className={pageClass(`${box};${drawn}`)} />;
}
