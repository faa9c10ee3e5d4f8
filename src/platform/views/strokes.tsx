import { Canvas, Path } from '@shopify/react-native-skia';
import type { StrokesProps } from './strokesTypes';

/** Lines with round ends that change many times a second: a canvas draws them without a bitmap in between. */
export const Strokes = ({ width, height, strokes }: StrokesProps) => (
  <Canvas style={{ width, height }}>
    {strokes.map(({ width, ...stroke }, index) => (
      <Path key={index} {...stroke} style="stroke" strokeCap="round" strokeWidth={width} />
    ))}
  </Canvas>
);
