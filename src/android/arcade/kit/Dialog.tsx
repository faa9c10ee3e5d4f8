import type { ReactNode } from 'react';
import { Modal, ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { Tap } from '@/platform/touch/tap';
import { IconButton } from './controls';

export interface ScrimProps {
  /** Called on the system's back action, and on a tap beside the content unless `insistent`. */
  close(): void;
  insistent?: boolean;
  /** How black the screen behind turns, from 0 to 1. */
  dim: number;
  style?: ViewStyle;
  children?: ReactNode;
}

/** What lies over a screen, fading in on a darkened ground. */
export function Scrim({ close, insistent, dim, style, children }: ScrimProps) {
  const { copy } = useCopy();
  return (
    <Modal
      transparent
      visible
      statusBarTranslucent
      navigationBarTranslucent
      animationType="fade"
      onRequestClose={close}
    >
      <KeyboardAvoider style={[styles.fill, { backgroundColor: `rgba(0,0,0,${dim})` }]}>
        {!insistent && <Tap label={copy('Close', 'إغلاق')} onPress={close} style={StyleSheet.absoluteFill} />}
        <View style={[styles.content, style]}>{children}</View>
      </KeyboardAvoider>
    </Modal>
  );
}

/** A bordered card in the middle of the safe area. */
export function CenteredCard({ style, children, ...scrim }: ScrimProps) {
  const { token } = useZuiTheme();
  const insets = useSafeAreaInsets();
  return (
    <Scrim
      {...scrim}
      style={{
        justifyContent: 'center',
        padding: 16,
        paddingTop: insets.top + 16,
        paddingBottom: insets.bottom + 16,
      }}
    >
      <View style={[styles.card, { backgroundColor: token('bg'), borderColor: token('border') }, style]}>
        {children}
      </View>
    </Scrim>
  );
}

export interface DialogProps {
  title: string;
  close(): void;
  /** Stays in sight under the body, however long that is. */
  footer?: ReactNode;
  children?: ReactNode;
}

/** Shown for as long as its owner draws it. */
export function Dialog({ title, close, footer, children }: DialogProps) {
  const { copy } = useCopy();
  return (
    <CenteredCard close={close} dim={0.55}>
      <View style={styles.header}>
        <Text role="heading" size={16} weight="bold" tone="fg" style={styles.fill}>
          {title}
        </Text>
        <IconButton icon="close" label={copy('Close', 'إغلاق')} onPress={close} />
      </View>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.body}>
        {children}
      </ScrollView>
      {!!footer && <View style={styles.footer}>{footer}</View>}
    </CenteredCard>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flex: 1, alignItems: 'center', pointerEvents: 'box-none' },
  card: { width: '100%', maxWidth: 428, flexShrink: 1, borderRadius: 18, borderWidth: 1, overflow: 'hidden' },
  header: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16, paddingBottom: 12 },
  footer: { padding: 16, paddingTop: 10, gap: 8 },
  body: { padding: 16, paddingTop: 0, gap: 14 },
});
