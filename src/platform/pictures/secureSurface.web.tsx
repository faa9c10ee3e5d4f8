import type { ComponentType } from 'react';
import { Picture } from './picture.web';
import type { SecureSurfaceProps } from './pictureTypes';

const PlainSurface = ({ data, fill, backdrop, style }: SecureSurfaceProps) => (
  <Picture uri={data} fit={fill ? 'cover' : 'contain'} style={[style, { backgroundColor: backdrop }]} />
);

/** Any page can be captured, so there is none; browser tests ask for the plain picture to see the rest. */
export const SecureSurface: ComponentType<SecureSurfaceProps> | undefined = globalThis.localStorage?.getItem(
  'zemb.test.secureSurface',
)
  ? PlainSurface
  : undefined;
