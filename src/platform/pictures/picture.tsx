import { Image } from 'expo-image';
import type { PictureProps } from './pictureTypes';

/** A photo or artwork from an address, a kept file or memory. */
export const Picture = ({
  uri,
  fit = 'cover',
  keepsFoot = false,
  blur = 0,
  uncached = false,
  onLoad,
  onError,
  label,
  style,
}: PictureProps) => (
  <Image
    accessible={label !== undefined}
    alt={label}
    source={uri}
    contentFit={fit}
    contentPosition={keepsFoot ? 'bottom' : 'center'}
    blurRadius={blur}
    cachePolicy={uncached ? 'none' : 'disk'}
    onLoad={onLoad && (({ source }) => onLoad(source.width, source.height))}
    onError={onError}
    style={style}
  />
);
