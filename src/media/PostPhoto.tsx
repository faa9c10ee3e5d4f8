import { useState } from 'react';
import { sizedImage } from '@/core/mediaUrls';
import { Picture } from '@/platform/pictures/picture';
import { pixelRatio } from '@/platform/views/pixelRatio';
import { ProtectedPhoto } from './protected/ProtectedPhoto';
import { protectedPostId } from './protected/protectedPhotos';

export interface PostPhotoProps {
  uri: string;
  width: number;
  height: number;
  veiled: boolean;
  privatePhoto: boolean;
  fill: boolean;
  /** Told the photo's width divided by its height. */
  onRatio: (uri: string, ratio: number) => void;
}

/** A smaller rendition of these would stand still. */
const MAY_MOVE = /\.(gif|webp)([?#]|$)/i;

export function PostPhoto({ uri, width, height, veiled, privatePhoto, fill, onRatio }: PostPhotoProps) {
  const [failed, setFailed] = useState<string>();
  if (protectedPostId(uri) !== null) {
    return (
      <ProtectedPhoto
        uri={uri}
        width={width}
        height={height}
        fill={fill}
        previewOnly={veiled}
        onRatio={(ratio) => onRatio(uri, ratio)}
      />
    );
  }
  const whole = failed === uri || privatePhoto || MAY_MOVE.test(uri);
  return (
    <Picture
      uri={whole ? uri : sizedImage(uri, Math.round(Math.max(1, width) * pixelRatio()))}
      fit={fill ? 'cover' : 'contain'}
      blur={veiled ? 28 : 0}
      uncached={privatePhoto}
      onLoad={(w, h) => {
        if (w > 0 && h > 0) onRatio(uri, w / h);
      }}
      onError={() => setFailed(uri)}
      style={{ width, height }}
    />
  );
}
