import { PHONE_WIDTH, sizedImage } from '@/core/mediaUrls';
import { Picture } from '@/platform/pictures/picture';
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

const WIDEST_PHONE = 500;

/**
 * The address of a photo that stands so wide. On a phone it is the same wherever that is: once the timeline has shown it, it
 * is there without a connection, too, as the post is opened.
 */
export const shownPhoto = (uri: string, width: number): string =>
  sizedImage(uri, width < WIDEST_PHONE ? PHONE_WIDTH : width);

export function PostPhoto({ uri, width, height, veiled, privatePhoto, fill, onRatio }: PostPhotoProps) {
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
  return (
    <Picture
      inTurn
      uri={shownPhoto(uri, width)}
      fit={fill ? 'cover' : 'contain'}
      blur={veiled ? 28 : 0}
      uncached={privatePhoto}
      onLoad={(w, h) => {
        if (w > 0 && h > 0) onRatio(uri, w / h);
      }}
      style={{ width, height }}
    />
  );
}
