/*
 * Cuts a picture by a clip path that is defined beside it and found by its id.
 */
import { useId } from 'react';
import { ClipPath, Defs, Image, Path } from 'react-native-svg';
import type { ClippedImageProps } from './clippedImageTypes';

/** A square picture inside a drawing, cut to an outline. */
export function ClippedImage({ href, size, outline }: ClippedImageProps) {
  // Two pictures in one drawing need different ids, or both would refer to the same outline.
  const id = useId();
  return (
    <>
      <Defs>
        <ClipPath id={id}>
          <Path d={outline} />
        </ClipPath>
      </Defs>
      <Image
        href={href}
        width={size}
        height={size}
        preserveAspectRatio="xMidYMid slice"
        clipPath={`url(#${id})`}
      />
    </>
  );
}
