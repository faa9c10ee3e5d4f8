/*
 * Shows one field for each poll option and a button that adds another, while the parent owns the
 * list and gets a new array with every change.
 */
import { StyleSheet, View } from 'react-native';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';

/**
 * Once the list has four options the add button is no longer rendered.
 */
const MOST_OPTIONS = 4;

interface PollFieldsProps {
  options: readonly string[];
  /**
   * Gets the whole list, empty options included: adding to "a", "b" passes "a", "b" and an empty
   * string.
   */
  onChange(options: string[]): void;
  disabled: boolean;
}

export function PollFields({ options, onChange, disabled }: PollFieldsProps) {
  return (
    <View style={styles.column}>
      {options.map((option, index) => (
        <Field
          key={index}
          aria-label={`Poll option ${index + 1}`}
          placeholder={`Option ${index + 1}`}
          value={option}
          onChangeText={(text) => onChange(options.map((each, at) => (at === index ? text : each)))}
          maxLength={80}
          editable={!disabled}
        />
      ))}
      {options.length < MOST_OPTIONS && (
        <Action quiet label="Add option" disabled={disabled} onPress={() => onChange([...options, ''])} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ column: { gap: 8 } });
