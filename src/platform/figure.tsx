import { View } from 'react-native';
import { Svg } from 'react-native-svg';
import type { FigureProps } from './figureTypes';

/** A square drawing with a name for screen readers. */
export const Figure = ({ label, size, children }: FigureProps) => (
  <View accessible role="img" aria-label={label} style={{ width: size, height: size }}>
    <Svg width={size} height={size}>
      {children}
    </Svg>
  </View>
);
