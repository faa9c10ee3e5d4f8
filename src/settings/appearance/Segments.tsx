import { StyleSheet, View } from 'react-native';
import { useAppearance } from '@/design/appearance';
import { well } from '@/design/controls/well';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { useMirror } from '../mirror';

interface SegmentsProps<Value> {
  options: readonly (readonly [value: Value, label: string])[];
  selected: Value;
  onChange(value: Value): void;
  /** For languages: each is named in itself, and keeps its side though choosing it turns the page around. */
  asWritten?: boolean;
}

/** Two to five choices that share a row equally. */
export function Segments<Value extends string>({
  options,
  selected,
  onChange,
  asWritten,
}: SegmentsProps<Value>) {
  const theme = useZuiTheme();
  const { mirrored, row } = useMirror();
  const { textScale } = useAppearance();
  // Larger words would break in the middle where many share the row.
  const size = options.length > 3 ? 12 / Math.max(1, textScale) : 12;
  return (
    <View role="tablist" style={[styles.row, !asWritten && row, well(theme)]}>
      {options.map(([value, label]) => (
        <Tap
          key={value}
          role="tab"
          selected={value === selected}
          onPress={() => onChange(value)}
          style={[styles.tab, value === selected && { backgroundColor: theme.token('bg4') }]}
        >
          <Text
            translate={!asWritten}
            size={size}
            weight="semibold"
            tone={value === selected ? 'fg' : 'quiet'}
            style={[styles.label, !mirrored && styles.english]}
          >
            {label}
          </Text>
        </Tap>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', padding: 3, borderRadius: 10 },
  tab: { flex: 1, minHeight: 38, borderRadius: 8, justifyContent: 'center' },
  label: { textAlign: 'center' },
  // Arabic digits would turn an English label around.
  english: { writingDirection: 'ltr' },
});
