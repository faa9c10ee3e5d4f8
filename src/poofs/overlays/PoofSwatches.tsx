/*
 * Offers a fixed row of colours and reports the one that is tapped. It holds no state: the caller
 * passes the present colour back in, and that marks the swatch.
 */
import { StyleSheet, View } from 'react-native';
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { Tap } from '@/platform/touch/tap';

/**
 * The keys are both the colour that is handed out and what the present one is compared with,
 * letter by letter. A colour outside this list marks no swatch. Their order is the order on the
 * screen.
 */
const SWATCHES: Record<string, Pair> = {
  '#FFFFFF': ['White', 'أبيض'],
  '#000000': ['Black', 'أسود'],
  '#EF4444': ['Red', 'أحمر'],
  '#F59E0B': ['Orange', 'برتقالي'],
  '#34C759': ['Green', 'أخضر'],
  '#3B82F6': ['Blue', 'أزرق'],
  '#EC4899': ['Pink', 'وردي'],
};

/** The colours of texts and of the pen. */
export function PoofSwatches({ color, onChange }: { color: string; onChange(color: string): void }) {
  const { pick } = useCopy();
  return (
    <View style={styles.row}>
      {Object.entries(SWATCHES).map(([swatch, name]) => (
        <Tap
          key={swatch}
          role="button"
          label={pick(name)}
          selected={swatch === color}
          margin={4}
          onPress={() => onChange(swatch)}
          style={styles.button}
        >
          <View style={[styles.swatch, { backgroundColor: swatch, borderWidth: swatch === color ? 3 : 1 }]} />
        </Tap>
      ))}
    </View>
  );
}

/**
 * The buttons may shrink from 30 to 28, so that the row gives way a little on narrow screens.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexShrink: 1 },
  button: {
    width: 30,
    minWidth: 28,
    height: 44,
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  swatch: { width: 25, height: 25, borderRadius: 12.5, borderColor: '#FFFFFF' },
});
