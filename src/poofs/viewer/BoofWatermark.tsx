import { memo } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { Text } from '@/design/Text';
import { TextScaleLimit } from '@/design/TextScaleLimit';
import { watermarkGrid } from './viewing';

const upTo = (count: number) => [...Array(count).keys()];

/** The viewer's own handle all over the photo: a picture taken of the screen tells who took it. */
export const BoofWatermark = memo(function BoofWatermark({ handle }: { handle: string | null }) {
  const { width, height } = useWindowDimensions();
  if (!handle) return null;
  const text = `@${handle}`;
  const { side, cell, rows, cells } = watermarkGrid(text, width, height);
  const square = { width: side, height: side, left: (width - side) / 2, top: (height - side) / 2 };
  return (
    // The cells are measured for this size: in a larger text a long handle would be cut short.
    <TextScaleLimit most={1}>
      <View aria-hidden style={[styles.square, square]}>
        {upTo(rows).map((row) => (
          <View key={row} style={[styles.row, row % 2 === 1 && { marginLeft: -cell / 2 }]}>
            {upTo(cells).map((place) => (
              <Text
                key={place}
                numberOfLines={1}
                size={13}
                weight="semibold"
                style={[styles.cell, { width: cell }]}
              >
                {text}
              </Text>
            ))}
          </View>
        ))}
      </View>
    </TextScaleLimit>
  );
});

const styles = StyleSheet.create({
  square: {
    position: 'absolute',
    justifyContent: 'space-around',
    transform: [{ rotate: '-24deg' }],
    pointerEvents: 'none',
  },
  row: { flexDirection: 'row' },
  cell: { flexShrink: 0, color: 'rgba(255,255,255,0.16)' },
});
