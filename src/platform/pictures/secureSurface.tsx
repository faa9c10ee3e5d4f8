import { usePreventScreenCapture } from 'expo-screen-capture';
import { type ComponentType, useId } from 'react';
import { Picture } from './picture';
import type { SecureSurfaceProps } from './pictureTypes';

/** A picture that screenshots and recordings do not hold; absent where the device cannot promise that. */
export const SecureSurface: ComponentType<SecureSurfaceProps> | undefined = ({
  data,
  fill,
  backdrop,
  style,
}) => {
  // The system then leaves the whole window out of captures, for as long as one such picture is shown.
  // The library does not count the holders of one key, so each picture has its own.
  usePreventScreenCapture(useId());
  return (
    <Picture
      uri={data}
      uncached
      fit={fill ? 'cover' : 'contain'}
      style={[style, { backgroundColor: backdrop }]}
    />
  );
};
