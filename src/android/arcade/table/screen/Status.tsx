/*
 * Shows one centred line of text with room for something beside it, and has screen readers
 * announce a change politely.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';

interface StatusProps {
  text: string;
  /** Beside it: the clock of the turn. */
  children?: ReactNode;
}

export const Status = ({ text, children }: StatusProps) => (
  <View style={styles.row}>
    <Text aria-live="polite" size={18} weight="bold" tone="fg" style={styles.text}>
      {text}
    </Text>
    {children}
  </View>
);

/**
 * The text may shrink, so a long line wraps and does not push its neighbour out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  text: { flexShrink: 1, textAlign: 'center' },
});
