/*
 * Shows the lounge in a cover over the whole screen, as its feed when logged in with the terminal
 * closed, and as the terminal otherwise. One store is created on the first render and handed to
 * the header and to both views, which read their state from it and act through it. The store
 * reaches the app around it through the callbacks given at its creation: to hide the lounge, open
 * the updates or open a profile.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLatest } from '@/core/latest';
import { Cover } from '@/design/controls/Cover';
import { leftToRight } from '@/platform/text/layoutDirection';
import { FeedView } from './feed/FeedView';
import { createLounge, type Lounge } from './loungeStore';
import { CodeRainBackdrop } from './rain/CodeRainBackdrop';
import { MatrixRain } from './rain/MatrixRain';
import { TerminalView } from './shell/TerminalView';
import { bootText } from './shell/texts';
import { DIM, green, Key, Mono, WHITE } from './terminal';

export interface GeeksLoungeModalProps {
  visible: boolean;
  onExit(): void;
}

/** The hidden terminal. It keeps its login, console and posts while it is hidden; only "exit" forgets them. */
export function GeeksLoungeModal({ visible, onExit }: GeeksLoungeModalProps) {
  const insets = useSafeAreaInsets();
  // The store is created once and keeps this function, so it has to lead to the `onExit` of the
  // latest render, not of the first.
  const hide = useLatest(onExit);
  // Computed in the initialiser, so the text keeps the time of the first render however often the
  // lounge is hidden and shown.
  const [boot] = useState(() => bootText(Date.now()));
  const [lounge] = useState(() =>
    createLounge({
      hide,
      openUpdater() {
        // Hides the lounge before moving on; the cover would otherwise stay open over the new
        // screen.
        hide();
        router.push('/updates');
      },
      openProfile(handle) {
        hide();
        router.push({ pathname: '/profile-card/[handle]', params: { handle } });
      },
    }),
  );
  const { loggedIn, terminalShown, matrixShown } = lounge.useState();
  // Both conditions are needed: logging out leads back to the terminal even if `terminalShown` is
  // false.
  const inFeed = loggedIn && !terminalShown;
  const margins = {
    paddingTop: insets.top + 8,
    paddingBottom: insets.bottom + 8,
    paddingLeft: insets.left + 16,
    paddingRight: insets.right + 16,
  };

  // Must stay below the hooks, which have to run on every render. Returning `null` removes the
  // views, while this component and its store live on.
  if (!visible) return null;
  return (
    <Cover form="full" edgeless onClose={lounge.back} onLeave={hide} style={[styles.screen, leftToRight]}>
      {!inFeed && <CodeRainBackdrop />}
      <View style={[styles.fill, margins]}>
        <Header lounge={lounge} inFeed={inFeed} />
        {inFeed ? <FeedView lounge={lounge} /> : <TerminalView lounge={lounge} boot={boot} />}
      </View>
      {matrixShown && <MatrixRain onClose={() => lounge.set({ matrixShown: false })} />}
    </Cover>
  );
}

/**
 * Stands above both views, so the progress and the failure of a step show in the same place in
 * either. The bar at its foot keeps its height of 2 when idle and only changes colour, so the
 * content below doesn't jump.
 */
function Header({ lounge, inFeed }: { lounge: Lounge; inFeed: boolean }) {
  const { loggedIn, viewer } = lounge.useState();
  const { busy, error } = lounge.useStep();
  return (
    <>
      <View style={styles.header}>
        <Mono role="heading" size={16} style={styles.title}>
          zemb terminal
        </Mono>
        {loggedIn && viewer && <Mono size={13} aria-label={`Rank ${viewer.rank}`}>{`[${viewer.rank}]`}</Mono>}
        {inFeed && (
          <Key
            text="[>_]"
            label="Open terminal"
            disabled={busy}
            onPress={() => lounge.set({ terminalShown: true })}
          />
        )}
      </View>
      {!!error && (
        <Mono role="alert" size={12} color={WHITE} style={styles.error}>
          {error}
        </Mono>
      )}
      <View style={[styles.bar, busy && styles.busy]} />
    </>
  );
}

const styles = StyleSheet.create({
  screen: { backgroundColor: '#000000' },
  fill: { flex: 1 },
  header: {
    minHeight: 45,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderBottomWidth: 1,
    borderBottomColor: DIM,
  },
  title: { flex: 1, fontWeight: '700' },
  error: { paddingVertical: 6 },
  bar: { height: 2 },
  busy: { backgroundColor: green(0.45) },
});
