import { StyleSheet, View } from 'react-native';
import { useCopy } from '@/design/copy';
import { font } from '@/design/fonts';
import { Text } from '@/design/Text';

/** Lies over a blurred photo that its author has hidden until somebody taps it. */
export function PhotoVeil() {
  const { copy } = useCopy();
  return (
    <View style={styles.veil}>
      <Text style={styles.text}>{copy('Hidden — tap to reveal', 'مخفي — اضغط لإظهار الصورة')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 12,
    backgroundColor: 'rgba(0, 0, 0, 0.4)',
  },
  text: { ...font(14, 'semibold'), color: '#FFFFFF', textAlign: 'center' },
});
