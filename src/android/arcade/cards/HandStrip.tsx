import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { useMouseScroll } from '@/platform/touch/mouseScroll';

/** A hand that may be wider than the board: centred while it fits, and scrolled sideways when not. */
export function HandStrip({ style, children }: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  return (
    <ScrollView
      ref={useMouseScroll()}
      horizontal
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={[styles.strip, style]}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ strip: { flexGrow: 1, justifyContent: 'center' } });
