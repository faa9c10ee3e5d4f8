import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import { Cover } from '@/design/controls/Cover';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';

interface PopUpProps {
  /** What a screen reader says as it opens. */
  label?: string;
  /** The back button's work. */
  onClose(): void;
  /** With a label the backdrop closes the pop-up too. */
  closeLabel?: string;
  dim?: number;
  /** Between its children. */
  gap?: number;
  style?: ViewStyle;
  children: ReactNode;
}

/** A card in the middle of a dimmed screen. */
export function PopUp({ label, onClose, closeLabel, dim = 0.55, gap = 14, style, children }: PopUpProps) {
  const theme = useZuiTheme();
  return (
    <Cover
      form="card"
      label={label}
      beside={closeLabel}
      dim={dim}
      onClose={onClose}
      style={[styles.card, { backgroundColor: theme.token('bg2') }, style]}
    >
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={{ gap }}>
        {children}
      </ScrollView>
    </Cover>
  );
}

interface Answer {
  label: string;
  disabled?: boolean;
  onPress(): void;
}

/** The foot of a pop-up that asks something: why the last try failed, then no and yes. */
export function PopUpAnswers({ error, no, yes }: { error: string | null; no: Answer; yes: Answer }) {
  const theme = useZuiTheme();
  const button = ({ label, disabled, onPress }: Answer, fill: string, ink: string) => (
    <Tap
      role="button"
      disabled={disabled}
      onPress={onPress}
      style={[styles.button, { backgroundColor: theme.token(fill), opacity: disabled ? 0.5 : 1 }]}
      pressedStyle={styles.pressed}
    >
      <Text size={15} weight="semibold" tone={ink} style={styles.answer}>
        {label}
      </Text>
    </Tap>
  );
  return (
    <>
      {!!error && (
        <Text role="alert" size={13} tone="danger-ink">
          {error}
        </Text>
      )}
      <View style={styles.buttons}>
        {button(no, 'bg3', 'fg')}
        {button(yes, 'accent', 'on-accent')}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  card: { width: '85%', maxWidth: 380, padding: 20, borderRadius: 24 },
  buttons: { flexDirection: 'row', gap: 10 },
  button: {
    flex: 1,
    minHeight: 44,
    paddingHorizontal: 12,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  answer: { textAlign: 'center' },
  pressed: { opacity: 0.7 },
});
