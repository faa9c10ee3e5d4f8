import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Cover, type CoverProps } from '@/design/controls/Cover';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { IconButton } from './controls';

/** A bordered card in the middle of the safe area. */
export function CenteredCard({ style, ...cover }: Omit<CoverProps, 'form' | 'margin'>) {
  const { token } = useZuiTheme();
  return (
    <Cover
      {...cover}
      form="card"
      margin={16}
      style={[styles.card, { backgroundColor: token('bg'), borderColor: token('border') }, style]}
    />
  );
}

export interface DialogProps {
  title: string;
  close(): void;
  /** Closes it whole for a tapped notification, where `close` only goes back a page. */
  leave?(): void;
  /** Stays in sight under the body, however long that is. */
  footer?: ReactNode;
  /** As high as the screen allows: its rows stay under the finger while the footer grows. */
  tall?: boolean;
  children?: ReactNode;
}

/** Shown for as long as its owner draws it. */
export function Dialog({ title, close, leave, footer, tall, children }: DialogProps) {
  const { copy } = useCopy();
  return (
    <CenteredCard
      label={title}
      beside={copy('Close', 'إغلاق')}
      dim={0.55}
      onClose={close}
      onLeave={leave}
      style={tall && styles.tall}
    >
      <View style={styles.header}>
        <Text role="heading" size={16} weight="bold" tone="fg" style={styles.fill}>
          {title}
        </Text>
        <IconButton icon="close" label={copy('Close', 'إغلاق')} onPress={close} />
      </View>
      <ScrollView tabIndex={0} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.body}>
        {children}
      </ScrollView>
      {!!footer && <View style={styles.footer}>{footer}</View>}
    </CenteredCard>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { width: '100%', maxWidth: 428, borderRadius: 18, borderWidth: 1, overflow: 'hidden' },
  tall: { flexGrow: 1 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16, paddingBottom: 12 },
  footer: { padding: 16, paddingTop: 10, gap: 8 },
  body: { padding: 16, paddingTop: 0, gap: 14 },
});
