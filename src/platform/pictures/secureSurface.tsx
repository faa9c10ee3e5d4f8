import { type ComponentType, useContext, useRef } from 'react';
import { View } from 'react-native';
import { InGuardedWindow, useGuard } from '../window/guard';
import { Picture } from './picture';
import type { SecureSurfaceProps } from './pictureTypes';

const HIDDEN = { opacity: 0 };

/**
 * A picture that screenshots and recordings do not hold; absent where the device cannot promise that. The system leaves
 * the whole window out of captures. A `Layer` must be `guarded`, else nothing shows in it.
 */
export const SecureSurface: ComponentType<SecureSurfaceProps> | undefined = ({
  data,
  fill,
  backdrop,
  away = false,
  onShown,
  onBroken,
  style,
}) => {
  const mayShow = useContext(InGuardedWindow);
  const isSafe = useGuard(!away) && mayShow;
  // One that is away is measured and loaded before its reader comes to it. Of any other `onShown` tells that it can be seen.
  const mayLoad = useRef(false);
  mayLoad.current ||= isSafe || away;
  const look = [style, { backgroundColor: backdrop }];
  if (!mayLoad.current) return <View style={look} />;
  const fit = fill ? 'cover' : 'contain';
  return (
    <Picture
      uri={data}
      uncached
      fit={fit}
      onLoad={onShown}
      onError={onBroken}
      style={[look, !isSafe && HIDDEN]}
    />
  );
};
