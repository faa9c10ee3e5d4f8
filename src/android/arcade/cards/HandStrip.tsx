import { type ReactNode, useEffect, useRef } from 'react';
import { ScrollView, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { HEEDS_FINGERS, whenLifted } from '@/platform/touch/lifted';
import { ClosingHand } from './ClosingHand';

interface HandStripProps {
  /** In the order in which they are drawn, all as wide as one another. */
  ids: string[];
  playable: string[];
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** The card that has just joined the hand, which no new deal counts as. */
function justDrawn(ids: string[], before: string[]): string | undefined {
  const joined = ids.filter((id) => !before.includes(id));
  return joined.length < ids.length ? joined.at(-1) : undefined;
}

/**
 * A hand that may be wider than the board: centred while it fits, and scrolled sideways when not. Whenever hand or
 * turn change, the card that matters comes into sight: the one just drawn, else the first that can be played.
 */
export function HandStrip({ ids, playable, style, children }: HandStripProps) {
  const strip = useRef<ScrollView>(null);

  const width = useRef({ seen: 0, whole: 0 });
  const sought = useRef(-1);
  const showSought = () =>
    whenLifted(() => {
      const { seen, whole } = width.current;
      if (sought.current < 0 || whole <= seen) return;
      strip.current?.scrollTo({ x: ((sought.current + 0.5) / ids.length) * whole - seen / 2 });
    });

  const held = useRef<{ ids: string[]; drawn?: string }>({ ids: [] });
  const hand = ids.join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: lists of the same cards are no change.
  useEffect(() => {
    const before = held.current.ids;
    if (before.join() !== hand) held.current = { ids, drawn: justDrawn(ids, before) };
    const { drawn } = held.current;
    const first = ids.find((id) => playable.includes(id));
    const wanted = drawn && playable.includes(drawn) ? drawn : (first ?? drawn);
    sought.current = ids.indexOf(wanted ?? '');
    showSought();
  }, [hand, playable.join()]);

  return (
    <ScrollView
      ref={strip}
      {...HEEDS_FINGERS}
      horizontal
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={[styles.strip, style]}
      onLayout={({ nativeEvent }) => {
        width.current.seen = nativeEvent.layout.width;
        showSought();
      }}
      onContentSizeChange={(whole) => {
        width.current.whole = whole;
        showSought();
      }}
    >
      <ClosingHand ids={ids}>{children}</ClosingHand>
    </ScrollView>
  );
}

const styles = StyleSheet.create({ strip: { flexGrow: 1, justifyContent: 'center' } });
