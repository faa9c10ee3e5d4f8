import { PixelRatio } from 'react-native';

/** Device pixels in one point of the layout. */
export const pixelRatio = (): number => PixelRatio.get();
