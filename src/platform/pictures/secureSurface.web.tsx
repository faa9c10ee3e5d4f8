import type { ComponentType, SyntheticEvent } from 'react';
import { StyleSheet } from 'react-native';
import { ground, webElement } from '../views/webElement';
import { Picture } from './picture';
import type { SecureSurfaceProps } from './pictureTypes';

const LOOPBACK = /^(localhost|127(\.\d+){3}|\[::1\])$/;

/** The picture itself takes no pointer, so it can be neither dragged out nor saved from a menu. */
const GuardedPicture = ({ data, fill, backdrop, onShown, onBroken, style }: SecureSurfaceProps) =>
  webElement('div', {
    onContextMenu: (event: SyntheticEvent) => event.preventDefault(),
    style: [ground, style, { backgroundColor: backdrop }],
    children: (
      <Picture
        uri={data}
        fit={fill ? 'cover' : 'contain'}
        onLoad={onShown}
        onError={onBroken}
        style={styles.picture}
      />
    ),
  });

/** Any page can be captured. Only on the computer that runs the server, which holds the photos anyway, is there one. */
export const SecureSurface: ComponentType<SecureSurfaceProps> | undefined = LOOPBACK.test(
  globalThis.location?.hostname ?? '',
)
  ? GuardedPicture
  : undefined;

const styles = StyleSheet.create({
  picture: {
    position: 'absolute',
    width: '100%',
    height: '100%',
    pointerEvents: 'none',
    userSelect: 'none',
  },
});
