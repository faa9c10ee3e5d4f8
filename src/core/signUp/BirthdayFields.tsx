/*
 * Draws the day, month and year as three inputs in a row and holds no state. Each edit gives the
 * caller a whole new value, in which one part is replaced and its digits have been through
 * westernDigits.
 */
import { View } from 'react-native';
import { Field } from '@/design/controls/Field';
import { useCopy } from '@/design/copy';
import { westernDigits } from '../digits';
import type { BirthdayInput } from './birthday';

/**
 * `length` is both the most characters a part takes and its share of the row: the year with 4 is
 * twice as wide as the day with 2.
 */
const PARTS = [
  { part: 'day', names: ['Day', 'اليوم'], length: 2 },
  { part: 'month', names: ['Month', 'الشهر'], length: 2 },
  { part: 'year', names: ['Year', 'السنة'], length: 4 },
] as const;

export function BirthdayFields(props: {
  value: BirthdayInput;
  onChange: (value: BirthdayInput) => void;
  editable?: boolean;
}) {
  const { value, onChange, editable = true } = props;
  const { copy } = useCopy();
  return (
    <View style={{ flexDirection: 'row', gap: 8 }}>
      {PARTS.map(({ part, names: [en, ar], length }) => (
        <View key={part} style={{ flex: length }}>
          <Field
            accessibilityLabel={copy(en, ar)}
            placeholder={copy(en, ar)}
            keyboardType="number-pad"
            maxLength={length}
            editable={editable}
            value={value[part]}
            onChangeText={(text) => onChange({ ...value, [part]: westernDigits(text) })}
            style={{ textAlign: 'center', paddingHorizontal: 4 }}
          />
        </View>
      ))}
    </View>
  );
}
