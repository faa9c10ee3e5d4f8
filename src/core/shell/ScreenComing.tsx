import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BarButton } from '@/design/controls/bars';
import { Spinner } from '@/design/states/Spinner';
import { useAfter } from '../time/debounce';
import { useGoBack } from './goBack';

const QUIET_MS = 300;

/**
 * Stands in place of a screen whose code is still on its way: empty at first, so that a quick one just appears. It has
 * no ground of its own, for some screens stand over the one below.
 */
export function ScreenComing() {
  const { top } = useSafeAreaInsets();
  const goBack = useGoBack();
  const [slow, setSlow] = useState(false);
  useAfter(null, QUIET_MS, () => setSlow(true));
  if (!slow) return null;
  return (
    <View style={[styles.screen, { paddingTop: top + 6 }]}>
      <View style={styles.bar}>
        <BarButton icon="chevron-back" label="Back" onPress={goBack} />
      </View>
      <View style={styles.middle}>
        <Spinner size="large" />
      </View>
    </View>
  );
}

/** In the browser this takes the place of what the router itself would show: nothing at all (tools/web/libraries.cjs). */
export const SuspenseFallback = ScreenComing;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  bar: { flexDirection: 'row', paddingHorizontal: 12 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
