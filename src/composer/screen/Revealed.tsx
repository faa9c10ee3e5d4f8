import { createContext, type ReactNode, useContext, useRef, useState } from 'react';
import { type LayoutChangeEvent, type LayoutRectangle, ScrollView, StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';

const GAP = 10;

const Reveal = createContext<(area: LayoutRectangle) => void>(() => {});

const Room = createContext(0);
/** How tall something in the composer's body can be and still be seen whole. */
export const useRoom = () => useContext(Room);

/** The composer's body. It is low, so what opens in it would often open out of sight. */
export function RevealingList({ children }: { children: ReactNode }) {
  const list = useRef<ScrollView>(null);
  const seen = useRef({ top: 0, height: 0 }).current;
  const [room, setRoom] = useState(0);
  // No further than needed; of what is taller than the list, its beginning.
  const reveal = useLatest(({ y, height }: LayoutRectangle) => {
    const showingItsEnd = Math.max(seen.top, y + height + GAP - seen.height);
    list.current?.scrollTo({ y: Math.max(0, Math.min(showingItsEnd, y - GAP)) });
  });
  function measured({ nativeEvent: { layout } }: LayoutChangeEvent) {
    seen.height = layout.height;
    setRoom(Math.max(0, layout.height - 2 * GAP));
  }

  return (
    <ScrollView
      ref={list}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => Object.assign(seen, { top: nativeEvent.contentOffset.y })}
      onLayout={measured}
      contentContainerStyle={styles.content}
    >
      <Reveal value={reveal}>
        <Room value={room}>{children}</Room>
      </Reveal>
    </ScrollView>
  );
}

/** Scrolls into sight when it appears, and again when what it loads makes it grow. It stands directly in the list. */
export function Revealed({ children }: { children: ReactNode }) {
  const reveal = useContext(Reveal);
  const tallest = useRef(0);
  function measured({ nativeEvent: { layout } }: LayoutChangeEvent) {
    if (layout.height > tallest.current + 1) reveal(layout);
    tallest.current = Math.max(tallest.current, layout.height);
  }
  return (
    <View onLayout={measured} style={styles.column}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  content: { gap: GAP, paddingHorizontal: 12, paddingTop: 4, paddingBottom: 12 },
  column: { gap: GAP },
});
