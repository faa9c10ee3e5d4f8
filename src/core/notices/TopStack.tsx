import { createContext, type ReactNode, useContext, useId, useLayoutEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type EdgeInsets, SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { createStore } from '../store';

/** How far down each notice reaches that stays until its cause has gone. */
const reaches = createStore<Record<string, number>>({});
const DeviceInsets = createContext<EdgeInsets | null>(null);

/** Holds all that is told at the top of the screen, one below the other, over every page. */
export function TopStack({ children }: { children: ReactNode }) {
  const { top } = useSafeAreaInsets();
  return <View style={[styles.stack, { paddingTop: top }]}>{children}</View>;
}

export interface TopNoticeProps {
  /** Its distance from the safe area while it is alone. */
  above: number;
  /** Its distance from the screen's sides. */
  beside: number;
  /** Whoever reads cannot put it away, so the pages make room for it. */
  lasting?: boolean;
  children: ReactNode;
}

export function TopNotice({ above, beside, lasting = false, children }: TopNoticeProps) {
  const id = useId();
  const report = (reach: number) => reaches.set((held) => ({ ...held, [id]: reach }));
  useLayoutEffect(
    () => () => {
      if (lasting) reaches.set(({ [id]: _gone, ...held }) => held);
    },
    [id, lasting],
  );
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => lasting && report(layout.y + layout.height)}
      style={[styles.notice, { marginTop: above, marginHorizontal: beside }]}
    >
      {children}
    </View>
  );
}

/** Around the pages: their safe area begins below the notices that last. */
export function BelowNotices({ children }: { children: ReactNode }) {
  const device = useSafeAreaInsets();
  const top = Math.max(device.top, ...Object.values(reaches.use()));
  const insets = useMemo(() => ({ ...device, top }), [device, top]);
  return (
    <DeviceInsets value={device}>
      <SafeAreaInsetsContext value={insets}>{children}</SafeAreaInsetsContext>
    </DeviceInsets>
  );
}

/** Around what covers the notices too: it has the device's whole safe area. */
export function OverNotices({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets();
  return <SafeAreaInsetsContext value={useContext(DeviceInsets) ?? insets}>{children}</SafeAreaInsetsContext>;
}

const styles = StyleSheet.create({
  stack: { position: 'absolute', top: 0, left: 0, right: 0, gap: 6, zIndex: 999, pointerEvents: 'box-none' },
  notice: { alignItems: 'center', pointerEvents: 'box-none' },
});
