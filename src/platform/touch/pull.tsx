import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  makeMutable,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  AT_TOP,
  leftOfPull,
  PULL_ENOUGH,
  PULL_FAILS_SIDEWAYS,
  PULL_FAILS_UP,
  PULL_STARTS,
  type PullAreaProps,
  type PullGapProps,
  type PullLink,
  pulledBy,
  trackTop,
} from './pullRules';

export interface Pull extends PullLink {
  offset: SharedValue<number>;
  distance: SharedValue<number>;
}

export function usePull(): Pull {
  const [pull] = useState(() => {
    const top = trackTop();
    const offset = makeMutable(0);
    const distance = makeMutable(0);
    const scrolled = (y: number) => {
      offset.value = y;
      top.scrolled(y);
    };
    return { ...top, scrolled, offset, distance };
  });
  return pull;
}

/**
 * Closes the gap, unless a finger comes back. The library's own spring brings sixty functions along, which a phone would
 * compile before the app's first frame.
 */
function close(distance: SharedValue<number>, began: SharedValue<boolean>) {
  'worklet';
  const pulled = distance.value;
  if (pulled === 0) return;
  let released = 0;
  const step = (now: number) => {
    if (began.value) return;
    released = released || now;
    distance.value = pulled * leftOfPull(now - released);
    if (distance.value !== 0) requestAnimationFrame(step);
  };
  requestAnimationFrame(step);
}

/** Watches a list for a pull at its top. The gesture runs beside the script, so that the gap keeps to the finger. */
export function PullArea({
  link: { offset, distance, atTop },
  onReached,
  onRefresh,
  children,
}: PullAreaProps<Pull>) {
  const enabled = atTop.use();
  const began = useSharedValue(false);
  const reached = useSharedValue(false);
  const gesture = useMemo(
    () =>
      Gesture.Pan()
        .enabled(enabled)
        .activeOffsetY(PULL_STARTS)
        .failOffsetY(-PULL_FAILS_UP)
        .failOffsetX([-PULL_FAILS_SIDEWAYS, PULL_FAILS_SIDEWAYS])
        .shouldCancelWhenOutside(false)
        .onBegin(() => {
          began.value = offset.value <= AT_TOP;
          reached.value = false;
        })
        .onUpdate(({ translationY }) => {
          if (!began.value || offset.value > AT_TOP) return;
          distance.value = pulledBy(translationY);
          if (reached.value || distance.value < PULL_ENOUGH) return;
          reached.value = true;
          scheduleOnRN(onReached);
        })
        .onFinalize(() => {
          if (began.value && reached.value && offset.value <= AT_TOP) scheduleOnRN(onRefresh);
          began.value = false;
          reached.value = false;
          close(distance, began);
        }),
    [enabled, offset, distance, began, reached, onReached, onRefresh],
  );
  return (
    <GestureDetector gesture={gesture}>
      <View collapsable={false} style={styles.area}>
        {children}
      </View>
    </GestureDetector>
  );
}

function Stretched({ link: { distance }, height, children }: PullGapProps<Pull>) {
  const stretched = useAnimatedStyle(() => ({ height: height + distance.value }), [height]);
  return <Animated.View style={stretched}>{children}</Animated.View>;
}

/** The first style that moves has a phone compile eighty functions, which the list's first rows need not wait for. */
const FIRST_ROWS_MS = 1000;

/** The room above the list's first item, which a pull stretches. */
export function PullGap(gap: PullGapProps<Pull>) {
  const [stretches, setStretches] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setStretches, FIRST_ROWS_MS, true);
    return () => clearTimeout(timer);
  }, []);
  if (stretches) return <Stretched {...gap} />;
  return <View style={{ height: gap.height }}>{gap.children}</View>;
}

const styles = StyleSheet.create({ area: { flex: 1 } });
