/*
 * Edits the texts that come after a first thought as a numbered list of fields. The parent owns
 * the entries: typing, removing and adding each build a new array for onChange, and the change
 * shows when the parent renders with it. Below each field a Counter appears as the text nears the
 * limit, but the field itself does not cut the text off.
 */
import { StyleSheet, View } from 'react-native';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { ClearButton } from '@/media/SearchField';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { Counter } from './Counter';

/**
 * Counts only the texts after the first, so a full thread has ten. At nine entries the add button
 * is not rendered at all.
 */
export const MAX_FOLLOW_UPS = 9;

export interface ConnectedThoughtsProps {
  /**
   * Shown with numbers from 2 up, since the thought itself is the first: the entry at index 0 gets
   * 2, and the last one that can be added, at index 8, gets 10.
   */
  entries: readonly string[];
  /**
   * Gets the complete new list. Fields are keyed by index, so removing "b" from a, b, c keeps the
   * second field mounted and gives it "c" through its value.
   */
  onChange(entries: string[]): void;
  /** The characters of each entry. */
  limit: number;
  /**
   * Makes the fields read-only and takes the remove buttons away, while the add button stays in
   * place, dimmed and without effect.
   */
  disabled: boolean;
}

/** The texts that follow a thought and go out with it as one thread. */
export function ConnectedThoughts({ entries, onChange, limit, disabled }: ConnectedThoughtsProps) {
  const theme = useZuiTheme();
  return (
    <View style={styles.column}>
      {entries.map((entry, index) => (
        <View key={index}>
          <View style={styles.row}>
            <View style={[styles.number, { backgroundColor: theme.alpha('accent', 0.14) }]}>
              <Text size={12} weight="bold" tone="accent">
                {index + 2}
              </Text>
            </View>
            <Field
              composer
              multiline
              aria-label={`Connected thought ${index + 2}`}
              placeholder="Continue your thought…"
              value={entry}
              onChangeText={(text) => onChange(entries.map((each, at) => (at === index ? text : each)))}
              editable={!disabled}
              style={styles.field}
            />
            {!disabled && (
              <TapSubject value={entry}>
                <ClearButton
                  label="Remove"
                  onPress={() => onChange(entries.filter((_, at) => at !== index))}
                />
              </TapSubject>
            )}
          </View>
          <Counter length={entry.length} limit={limit} />
        </View>
      ))}
      {entries.length < MAX_FOLLOW_UPS && (
        <Tap
          role="button"
          disabled={disabled}
          onPress={() => onChange([...entries, ''])}
          style={[styles.row, styles.add, disabled && styles.inactive]}
        >
          <Icon name="chatbubble-outline" size={20} color={theme.token('accent-ink')} />
          <Text translate size={14} weight="semibold" tone="accent">
            Add connected thought
          </Text>
        </Tap>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  number: { width: 22, height: 22, borderRadius: 11, alignItems: 'center', justifyContent: 'center' },
  field: { flex: 1, minWidth: 0, minHeight: 44 },
  add: { alignSelf: 'flex-start', minHeight: 36 },
  inactive: { opacity: 0.5 },
});
