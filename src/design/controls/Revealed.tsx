import {
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react';
import {
  type LayoutChangeEvent,
  type LayoutRectangle,
  ScrollView,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { useLatest } from '@/core/latest';
import { ScrollBy } from './heldInPlace';

const GAP = 10;

interface Scroller {
  content: RefObject<View | null>;
  reveal(area: Pick<LayoutRectangle, 'y' | 'height'>): void;
}
const Around = createContext<Scroller | null>(null);

const Room = createContext(0);
/** How tall something in the list can be and still be seen whole. */
export const useRoom = () => useContext(Room);

/** A form that is low, at least over a keyboard: what opens or is found in it would often be out of sight. */
export function RevealingList({ style, children }: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  const list = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const seen = useRef({ top: 0, height: 0 }).current;
  const [room, setRoom] = useState(0);
  // No further than needed; of what is taller than the list, its beginning.
  const reveal: Scroller['reveal'] = useLatest(({ y, height }) => {
    const showingItsEnd = Math.max(seen.top, y + height + GAP - seen.height);
    list.current?.scrollTo({ y: Math.max(0, Math.min(showingItsEnd, y - GAP)) });
  });
  const [around] = useState({ content, reveal });
  const scrollBy = useLatest((distance: number) =>
    list.current?.scrollTo({ y: seen.top + distance, animated: false }),
  );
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
    >
      <View ref={content} collapsable={false} style={style}>
        <Around value={around}>
          <ScrollBy value={scrollBy}>
            <Room value={room}>{children}</Room>
          </ScrollBy>
        </Around>
      </View>
    </ScrollView>
  );
}

interface RevealedProps {
  /**
   * What is typed into a search field that stands here from the start, above what it finds. Each letter makes it low
   * again. While it is empty nothing moves: a larger text or a late font makes the field itself grow. What it offers
   * from the start comes into sight with the first letter.
   */
  search?: string;
  children: ReactNode;
}

/** Scrolls its list until it is in sight when it appears, and again when what it loads makes it grow. */
export function Revealed({ search, children }: RevealedProps) {
  const around = useContext(Around);
  const view = useRef<View>(null);
  const isFromStart = search !== undefined;
  const tallest = useRef(isFromStart ? Number.POSITIVE_INFINITY : 0);
  const show = useLatest(() => {
    if (!around?.content.current) return;
    view.current?.measureLayout(around.content.current, (_x, y, _width, height) =>
      around.reveal({ y, height }),
    );
  });
  function measured({ nativeEvent: { layout } }: LayoutChangeEvent) {
    const { height } = layout;
    if (search !== '' && height > tallest.current + 1) show();
    tallest.current = isFromStart ? height : Math.max(tallest.current, height);
  }
  const isTyped = isFromStart && search !== '';
  useEffect(() => {
    // Not for what was typed on an earlier visit.
    if (isTyped && Number.isFinite(tallest.current)) show();
  }, [isTyped, show]);
  return (
    <View ref={view} collapsable={false} onLayout={measured} style={styles.column}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ column: { gap: GAP } });
