/*
 * Draws the module-wide state of postingStatus as one capsule: a spinner while a post is under
 * way, then a checkmark or an alert with the outcome's text. The component keeps no state and runs
 * no timer; postingStatus hides an outcome when its time is up, or sooner through the tap handed
 * to it here.
 */
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Spinner } from '@/design/states/Spinner';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { TopNotice } from '../notices/TopStack';
import { postingStatus } from './postingStatus';

/** The capsule at the top of every screen that tells how the newest post fares. */
export function PostingStatusPill() {
  const theme = useZuiTheme();
  const state = postingStatus.use();
  // Both hooks stand above this return because React needs them called in the same order at each
  // render, hidden or not.
  if (state.kind === 'hidden') return null;
  const failed = state.kind === 'failed';
  const working = state.kind === 'working';
  return (
    <TopNotice above={8} beside={16} news={state.kind}>
      {/* On a slow line photos take minutes, and the way from the inbox to the messages lies below. */}
      <View role="status" style={working && styles.passed}>
        <Tap
          role={working ? undefined : 'button'}
          onPress={postingStatus.tap}
          style={[
            styles.capsule,
            { backgroundColor: theme.token('bg2'), borderColor: theme.token('border') },
          ]}
        >
          {working && <Spinner color={theme.token('fg')} />}
          {state.kind === 'sent' && (
            <Icon name="checkmark-circle" size={17} color={theme.token('accent-ink')} />
          )}
          {failed && <Icon name="alert-circle" size={17} color="#EF4444" />}
          <Text aria-live="polite" size={failed ? 13 : 13.5} weight="semibold" tone="fg" style={styles.label}>
            {failed ? state.message : state.label}
          </Text>
        </Tap>
      </View>
    </TopNotice>
  );
}

/**
 * A radius of 999 exceeds half the height, which rounds the ends fully. The label may shrink to
 * the row's width, and minHeight, unlike a fixed height, lets the capsule grow.
 */
const styles = StyleSheet.create({
  passed: { pointerEvents: 'none' },
  capsule: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 40,
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderRadius: 999,
    borderWidth: 1,
    boxShadow: '0 6px 12px rgba(0,0,0,0.2)',
  },
  label: { flexShrink: 1 },
});
