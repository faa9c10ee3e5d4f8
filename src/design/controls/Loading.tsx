/*
 * Fills the place of loading content with a labelled, busy box and, once a delay has passed, a
 * skeleton inside it. The box is there from the first render, so assistive technology has
 * something to name before anything is drawn.
 */
import { useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { Pulse } from '@/platform/motion/motion';
import { useReduceMotion } from '@/platform/motion/reduceMotion';
import { useInWords } from '@/platform/text/labelWords';
import { useZuiTheme } from '../theme';
import { type LoadingKind, Skeleton } from './Skeleton';

const QUIET_MS = 800;

/**
 * Kinds without an entry get the filling box with the page's ground. `inline` is an empty object
 * because a missing entry would fall back to that box.
 */
const containers: { [Kind in LoadingKind]?: ViewStyle } = {
  inline: {},
  pack: { alignSelf: 'stretch' },
  about: { alignSelf: 'stretch' },
};

/** Holds the place of coming content: empty at first, so that quick loads show nothing, then its outline. */
export function Loading({ kind = 'list' }: { kind?: LoadingKind }) {
  const theme = useZuiTheme();
  // Compared with `false` below, so the skeleton stays still for every other value.
  const reduced = useReduceMotion();
  const [shown, setShown] = useState(false);
  useAfter(null, QUIET_MS, () => setShown(true));
  return (
    <View
      accessible
      role="group"
      aria-label={useInWords('Loading')}
      aria-busy
      style={containers[kind] ?? [styles.fill, { backgroundColor: theme.token('bg') }]}
    >
      {shown && kind !== 'blank' && (
        <Pulse active={reduced === false} low={0.55} duration={700}>
          <Skeleton kind={kind} />
        </Pulse>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1, minHeight: 120 } });
