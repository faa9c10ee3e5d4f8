import type { ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { ZuiSheet } from '@/design/controls/Sheet';

/** A sheet with one column, which scrolls where the window is too low for it. */
export const ChatSheet = ({
  title,
  close,
  children,
}: {
  title: string;
  close(): void;
  children: ReactNode;
}) => (
  <ZuiSheet visible title={title} onDismiss={close}>
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.column}>
      {children}
    </ScrollView>
  </ZuiSheet>
);

// The focus ring of a field lies outside it.
const styles = StyleSheet.create({ column: { gap: 8, padding: 2 } });
