import { type ComponentType, useContext } from 'react';
import { View } from 'react-native';
import { InGuardedWindow, useGuard } from '../window/guard';
import { Picture } from './picture';
import type { SecureSurfaceProps } from './pictureTypes';

/**
 * A picture that screenshots and recordings do not hold; absent where the device cannot promise that. The system leaves
 * the whole window out of captures. A `Layer` must be `guarded`, else nothing shows in it.
 */
export const SecureSurface: ComponentType<SecureSurfaceProps> | undefined = ({
  data,
  fill,
  backdrop,
  onShown,
  onBroken,
  style,
}) => {
  const mayShow = useContext(InGuardedWindow);
  const isSafe = useGuard(true) && mayShow;
  const look = [style, { backgroundColor: backdrop }];
  if (!isSafe) return <View style={look} />;
  const fit = fill ? 'cover' : 'contain';
  return <Picture uri={data} uncached fit={fit} onLoad={onShown} onError={onBroken} style={look} />;
};
