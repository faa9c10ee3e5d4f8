/*
 * Draws one row with a picture, a name, a detail and a sign that tells whether the person is
 * chosen. It keeps no state: a press only calls the owner, and the sign changes when the owner
 * passes a new `chosen`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

interface PersonChoiceProps {
  role: 'switch' | 'checkbox';
  name: string;
  detail: string;
  avatar?: ReactNode;
  chosen: boolean;
  disabled?: boolean;
  onPress(): void;
}

/** A row of a list from which several people are picked. */
export function PersonChoice({ name, detail, avatar, chosen, ...tap }: PersonChoiceProps) {
  const { token } = useZuiTheme();
  // Role, `disabled` and `onPress` reach Tap through the spread; `chosen` is taken out because Tap
  // knows it as `checked`.
  return (
    <Tap {...tap} checked={chosen} style={styles.row}>
      {avatar}
      <View style={styles.words}>
        <Text numberOfLines={1} size={15} weight="bold" tone="fg" style={styles.line}>
          {name}
        </Text>
        <Text numberOfLines={1} size={12} tone="quiet" style={styles.line}>
          {detail}
        </Text>
      </View>
      <Icon
        name={chosen ? 'checkmark-circle' : 'ellipse-outline'}
        size={24}
        color={token(chosen ? 'accent-ink' : 'fg3')}
      />
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 44 },
  words: { flex: 1 },
  line: { textAlign: 'left' },
});
