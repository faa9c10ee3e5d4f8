import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BarButton } from '@/design/controls/bars';
import { Cover, DARK_GROUND } from '@/design/controls/Cover';
import { Spinner } from '@/design/states/Spinner';
import { useAfter } from '../time/debounce';
import { useGoBack } from './goBack';

const QUIET_MS = 300;

/** What comes sooner just appears. */
function useIsSlow(): boolean {
  const [slow, setSlow] = useState(false);
  useAfter(null, QUIET_MS, () => setSlow(true));
  return slow;
}

function Coming({ goBack }: { goBack(): void }) {
  const { top } = useSafeAreaInsets();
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

/**
 * Stands in place of a screen whose code is still on its way: empty at first, so that a quick one just appears. It has
 * no ground of its own, for some screens stand over the one below.
 */
export function ScreenComing() {
  const goBack = useGoBack();
  return useIsSlow() && <Coming goBack={goBack} />;
}

/** The same for a dark cover, such as a camera or a viewer. */
export function CoverComing({ onClose }: { onClose(): void }) {
  return (
    useIsSlow() && (
      <Cover form="full" edgeless onClose={onClose} style={styles.dark}>
        <Coming goBack={onClose} />
      </Cover>
    )
  );
}

/** In the browser this takes the place of what the router itself would show: nothing at all (tools/web/libraries.cjs). */
export const SuspenseFallback = ScreenComing;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  bar: { flexDirection: 'row', paddingHorizontal: 12 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  dark: { backgroundColor: DARK_GROUND },
});
