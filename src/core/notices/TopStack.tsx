import {
  createContext,
  type ReactNode,
  useContext,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { StyleSheet, View } from 'react-native';
import { type EdgeInsets, SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { StaysPut, TapSubject } from '@/platform/touch/secondTap';
import { createStore } from '../store';

/** How far down each notice reaches that lasts. */
const reaches = createStore<Record<string, number>>({});
const DeviceInsets = createContext<EdgeInsets | null>(null);
/** Changes whenever a notice comes or goes, which may move the others. */
const StackHeight = createContext(0);

/** Holds all that is told at the top of the screen, one below the other, over every page. */
export function TopStack({ children }: { children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  const [height, setHeight] = useState(0);
  return (
    <View
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.stack, { paddingTop: top }]}
    >
      <StackHeight value={height}>{children}</StackHeight>
    </View>
  );
}

export interface TopNoticeProps {
  /** Its distance from the safe area while it is alone. */
  above: number;
  /** Its distance from the screen's sides. */
  beside: number;
  /** It does not leave by itself after a moment, so the pages make room for it. */
  lasting?: boolean;
  /** Changes when it tells something else. */
  news?: string;
  children: ReactNode;
}

export function TopNotice({ above, beside, lasting = false, news = '', children }: TopNoticeProps) {
  const id = useId();
  const notice = useRef<View>(null);
  const stackHeight = useContext(StackHeight);
  useLayoutEffect(() => {
    if (!lasting || !stackHeight) return;
    let shown = true;
    notice.current?.measureInWindow((_x, y, _width, height) => {
      if (shown) reaches.set((held) => ({ ...held, [id]: y + height }));
    });
    return () => {
      shown = false;
    };
  }, [id, lasting, stackHeight]);
  useLayoutEffect(() => () => reaches.set(({ [id]: _gone, ...held }) => held), [id]);
  return (
    <View
      ref={notice}
      collapsable={false}
      style={[styles.notice, { marginTop: above, marginHorizontal: beside }]}
    >
      {/* Put away by a finger on its way to the page below, it would go unread. */}
      <TapSubject uncalled value={news}>
        {children}
      </TapSubject>
    </View>
  );
}

/** Around the pages: their safe area begins below the notices that last. */
export function BelowNotices({ children }: { children: ReactNode }) {
  const device = useSafeAreaInsets();
  const reach = Math.max(0, ...Object.values(reaches.use()));
  const top = Math.max(device.top, reach);
  const insets = useMemo(() => ({ ...device, top }), [device, top]);
  return (
    <DeviceInsets value={device}>
      <SafeAreaInsetsContext value={insets}>
        {/* A finger may be on its way to what a notice has just moved. */}
        <TapSubject moves value={`${reach}`}>
          {children}
        </TapSubject>
      </SafeAreaInsetsContext>
    </DeviceInsets>
  );
}

/** Around what covers the notices too: it has the device's whole safe area. */
export function OverNotices({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets();
  return (
    <SafeAreaInsetsContext value={useContext(DeviceInsets) ?? insets}>
      <StaysPut>{children}</StaysPut>
    </SafeAreaInsetsContext>
  );
}

const styles = StyleSheet.create({
  stack: { position: 'absolute', top: 0, left: 0, right: 0, gap: 6, zIndex: 999, pointerEvents: 'box-none' },
  notice: { alignItems: 'center', pointerEvents: 'box-none' },
});
