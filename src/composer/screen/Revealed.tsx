import { createContext, type ReactNode, useContext, useRef } from 'react';
import { type LayoutChangeEvent, ScrollView, StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';

const GAP = 10;

const ScrollTo = createContext<(y: number) => void>(() => {});

/** The composer's body. It is low, so what opens in it would often open out of sight. */
export function RevealingList({ children }: { children: ReactNode }) {
  const list = useRef<ScrollView>(null);
  const scrollTo = useLatest((y: number) => list.current?.scrollTo({ y: Math.max(0, y - GAP) }));
  return (
    <ScrollView ref={list} keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
      <ScrollTo value={scrollTo}>{children}</ScrollTo>
    </ScrollView>
  );
}

/** Scrolls into sight when it appears, and again when what it loads makes it grow. It must stand directly in the list. */
export function Revealed({ children }: { children: ReactNode }) {
  const scrollTo = useContext(ScrollTo);
  const tallest = useRef(0);
  function reveal({ nativeEvent: { layout } }: LayoutChangeEvent) {
    if (layout.height > tallest.current + 1) scrollTo(layout.y);
    tallest.current = Math.max(tallest.current, layout.height);
  }
  return (
    <View onLayout={reveal} style={styles.column}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { gap: GAP, paddingHorizontal: 16, paddingTop: 4, paddingBottom: 12 },
  column: { gap: GAP },
});
