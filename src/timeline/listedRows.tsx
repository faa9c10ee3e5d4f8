/** What every list of posts draws and offers: the timeline, and a person's profile. */
import { useRouter } from 'expo-router';
import { memo, type RefObject, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Store } from '@/core/store';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { isDarkLook, useZuiTheme } from '@/design/theme';
import { StatusBar } from '@/platform/views/statusBar';
import { type TimelineRowProps, TimelineRowView } from './cards/TimelineRowView';
import type { ScrollClockHandle } from './clock/ScrollClock';
import type { RowActions } from './feedRow';
import { useMarked } from './marks/marks';
import type { ReactionSelection } from './reactions/ReactionPicker';

/**
 * The object stays the same until an argument or the router changes, because `ListedRow` is
 * memoised and a new one would redraw the rows. Callers therefore need to pass functions that keep
 * their identity between renders.
 */
export function useRowActions(
  viewerId: string | null,
  react: RowActions['react'],
  openPicker: (selection: ReactionSelection) => void,
  openBoofGroup?: RowActions['openBoofGroup'],
): RowActions {
  const router = useRouter();
  return useMemo(
    () => ({
      viewerId,
      openPost: (id) => router.push({ pathname: '/post/[id]', params: { id } }),
      openProfile: (handle) => router.push({ pathname: '/profile-card/[handle]', params: { handle } }),
      openBoofGroup,
      react,
      openPicker: (row, pill) => openPicker({ row, pill }),
    }),
    [viewerId, react, openPicker, openBoofGroup, router],
  );
}

/** The phone's clock is white over a cover, and dark once a light list has taken its place. */
export function StatusBeyondCover({ beyond }: { beyond: Store<boolean> }) {
  const { look } = useZuiTheme();
  // `beyond.use()` stands first so that it runs on each render. Behind the look check it would be
  // skipped in dark looks, and the order of hooks would change with the theme.
  return beyond.use() && !isDarkLook(look) ? <StatusBar style="dark" /> : null;
}

interface ListedRowProps extends TimelineRowProps {
  /** In this list: the timeline and a profile have pins of their own. */
  pinned?: boolean;
  /**
   * Read only when a layout arrives; if it is null then, that height is not reported.
   */
  clock: RefObject<ScrollClockHandle | null>;
  target?: RefObject<View | null>;
}

/**
 * Props are compared shallowly, so a list that redraws leaves unchanged rows alone. A mark on this
 * post still gets through, as `useMarked` subscribes from inside. The height is taken from the
 * outer view, so a pinned row counts its label too.
 */
export const ListedRow = memo(function ListedRow({
  row,
  actions,
  isLast,
  pinned,
  clock,
  target,
}: ListedRowProps) {
  const shown = useMarked(row);
  return (
    <View
      ref={target}
      role="article"
      onLayout={(event) => clock.current?.row(row.id, event.nativeEvent.layout.height)}
    >
      {pinned && <PinnedLabel />}
      <TimelineRowView row={shown} actions={actions} isLast={isLast} />
    </View>
  );
});

function PinnedLabel() {
  const { copy } = useCopy();
  return (
    <Text size={11} weight="semibold" tone="quiet" style={styles.pinned}>
      {copy('📌 Pinned', '📌 مثبّت')}
    </Text>
  );
}

const styles = StyleSheet.create({ pinned: { paddingHorizontal: 16, paddingTop: 8, paddingBottom: 4 } });
