import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Field, type FieldProps } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

interface SearchFieldProps extends FieldProps {
  /** For accessibility services, and the placeholder unless there is another. */
  label: string;
  /** Stands at the field's end: a spinner, or a `ClearButton`. */
  end?: ReactNode;
}

/** The server refuses a longer search. */
const LONGEST = 200;

/** The low field with a magnifier that every picker searches with. */
export function SearchField({ label, end, style, ...props }: SearchFieldProps) {
  const theme = useZuiTheme();
  return (
    <View>
      <Field
        aria-label={label}
        placeholder={label}
        returnKeyType="search"
        autoCorrect={false}
        maxLength={LONGEST}
        {...props}
        style={[styles.field, !!end && styles.beforeEnd, style]}
      />
      <View style={[styles.side, styles.start]}>
        <Icon name="search" size={17} color={theme.token('fg3')} />
      </View>
      {!!end && <View style={[styles.side, styles.end]}>{end}</View>}
    </View>
  );
}

export function ClearButton(props: { label: string; onPress(): void }) {
  const theme = useZuiTheme();
  return (
    <Tap role="button" margin={8} {...props}>
      <Icon name="close-circle" size={20} color={theme.token('fg3')} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  field: { minHeight: 42, paddingVertical: 0, paddingLeft: 38, paddingRight: 12 },
  beforeEnd: { paddingRight: 40 },
  side: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    width: 40,
    alignItems: 'center',
    justifyContent: 'center',
  },
  start: { left: 0, pointerEvents: 'none' },
  end: { right: 0 },
});
