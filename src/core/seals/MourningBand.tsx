import { View } from 'react-native';

/** The black band across the corner of a memorial avatar. */
export const MourningBand = ({ size }: { size: number }) => (
  <View
    pointerEvents="none"
    style={{
      position: 'absolute',
      top: 0,
      left: 0,
      width: size,
      height: size,
      borderRadius: size * 0.34,
      overflow: 'hidden',
    }}
  >
    <View
      style={{
        position: 'absolute',
        top: size * 0.14,
        left: size * -0.2,
        width: size * 0.86,
        height: size * 0.15,
        backgroundColor: '#050505',
        borderWidth: 0.5,
        borderColor: 'rgba(255,255,255,0.18)',
        transform: [{ rotate: '-45deg' }],
      }}
    />
  </View>
);
