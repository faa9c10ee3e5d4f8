import type { ClippedImageProps } from './clippedImageTypes';

/** The browser cuts by a style, without four more elements for each picture. */
export const ClippedImage = ({ href, size, outline }: ClippedImageProps) => (
  <image
    href={href}
    width={size}
    height={size}
    preserveAspectRatio="xMidYMid slice"
    style={{ clipPath: `path("${outline}")` }}
  />
);
