/*
 * Draws a profile's header and posts as one scrolling list, and floats the clock, the end note and
 * the reaction picker over it. Rows, pages and the profile come from the owner; kept here are the
 * picker's selection, the header's height and whether the page has scrolled past it. Each scroll
 * event goes through one handler, which updates that last flag and passes the event on to the end
 * note and the clock. Reactions from the rows and from the picker take the same path back to
 * `posts.react`.
 */
import { type ReactNode, useCallback, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { RemoteData } from '@/core/data/remote';
import { useLatest } from '@/core/latest';
import { useSession } from '@/core/session';
import { createStore } from '@/core/store';
import { List, type ListScroll } from '@/design/controls/List';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Refresh } from '@/design/controls/Refresh';
import { useCopy } from '@/design/copy';
import { Empty } from '@/design/states/Empty';
import { useZuiTheme } from '@/design/theme';
import { ScrollClock, type ScrollClockHandle } from '@/timeline/clock/ScrollClock';
import { HiddenEndNote, TimelineEndFlourish, useHiddenEndNote } from '@/timeline/endNote/EndNote';
import type { FeedRow } from '@/timeline/feedRow';
import { ListedRow, StatusBeyondCover, useRowActions } from '@/timeline/listedRows';
import type { ReactionKind } from '@/timeline/post';
import { ReactionPicker, type ReactionSelection } from '@/timeline/reactions/ReactionPicker';
import type { Profile, ProfileAnswer } from './profile';
import type { ProfileRows } from './useProfileRows';

/**
 * Used twice: as the travel given to the end note, and as room under the last row. With a bottom
 * inset of 34 the list's padding is 34 + 42 + 40 = 116.
 */
const END_TRAVEL = 42;
const NOTE_HEIGHT = 40;

/**
 * Stands outside the component so that the list gets the same function at each render.
 */
const idOf = (row: FeedRow) => row.id;

interface PostListProps {
  profile: Profile;
  remote: RemoteData<ProfileAnswer>;
  posts: ProfileRows;
  header: ReactNode;
  onError(message: string | null): void;
}

/** The scrolling body of a profile, with all that floats over a list of posts. */
export function PostList({ profile, remote, posts, header, onError }: PostListProps) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const insets = useSafeAreaInsets();
  const { userId } = useSession();
  const { rows, pages } = posts;
  const clock = useRef<ScrollClockHandle>(null);
  // A ref, because a new height need not draw the list again. It is 0 until the header has been
  // laid out, and `onScroll` relies on that.
  const headerHeight = useRef(0);
  // A store instead of plain state: scrolling writes to it often, and StatusBeyondCover is handed
  // the store itself, so this component sets no state of its own for it. The initialiser makes it
  // once for each mount.
  const [beyondCover] = useState(() => createStore(false));
  const [selection, setSelection] = useState<ReactionSelection | null>(null);
  const closePicker = useCallback(() => setSelection(null), []);
  // The picker closes before the reaction is sent and does not wait for the answer.
  const react = useLatest((postId: string, kind: ReactionKind) => {
    closePicker();
    void posts.react(postId, kind);
  });
  const actions = useRowActions(userId, react, setSelection);

  // True only when there are rows, no older page is left and the profile itself is neither loading
  // nor failed. An empty profile is therefore never complete here: it gets the empty message, not
  // the closing flourish.
  const complete = !!profile.canSee && rows.length > 0 && pages.complete && !remote.loading && !remote.error;
  // Only the owner's finished list passes a user id; in other cases the hook gets undefined.
  const endNote = useHiddenEndNote(complete && profile.isOwn ? userId : undefined, END_TRAVEL);
  // Stays undefined while older pages may follow, so that no row is drawn as the last one too
  // early. `renderItem` depends on it and changes once the end is known.
  const lastId = pages.complete ? rows.at(-1)?.id : undefined;
  const renderItem = useCallback(
    ({ item }: { item: FeedRow }) => (
      <ListedRow
        row={item}
        pinned={item.pinned}
        actions={actions}
        isLast={item.id === lastId}
        clock={clock}
      />
    ),
    [actions, lastId],
  );

  // Clears the message of the last failed action first, then drops the older pages and loads the
  // profile again. The reload is not awaited: the spinner follows `remote.loading`.
  function pullToRefresh() {
    onError(null);
    pages.reset();
    void remote.reload();
  }

  function onScroll(event: ListScroll) {
    const { y } = event.nativeEvent.contentOffset;
    // With a header of 440 and a top inset of 47 this turns true beyond 393, where the header's
    // end passes under the status bar. Without the check for 0, a page at rest would count as
    // beyond it before the first layout, since 0 > -47.
    beyondCover.set(headerHeight.current > 0 && y > headerHeight.current - insets.top);
    // The list's own `onScroll` replaces the one spread from `endNote.events`, so the event has to
    // be passed on by hand.
    endNote.events.onScroll(event);
    clock.current?.scroll(event);
  }

  function footer() {
    // The order decides, and one of these shows at most. Nothing shows while more pages are left
    // but none is loading or has failed.
    if (complete) return <TimelineEndFlourish />;
    if (pages.loading) return <Loading kind="inline" />;
    return pages.error ? <Notice message="Older moments could not be loaded." retry={pages.retry} /> : null;
  }

  return (
    <View style={[styles.screen, { backgroundColor: theme.token('bg') }]}>
      <List
        {...endNote.events}
        items={rows}
        keyOf={idOf}
        estimatedHeight={230}
        renderItem={renderItem}
        estimatedHeaderHeight={440}
        header={
          <View
            onLayout={({ nativeEvent: { layout } }) => {
              // Kept here for `onScroll` and told to the clock as well, because both need the new
              // height whenever the header grows or shrinks.
              headerHeight.current = layout.height;
              clock.current?.header(layout.height);
            }}
          >
            {header}
          </View>
        }
        empty={
          // What a private profile holds is not told, and of the dead nothing more is awaited.
          profile.canSee && !profile.memorial && pages.complete ? (
            <Empty message={copy('No moments here yet.', 'ما فيه ثوتات هنا لسا.')} />
          ) : null
        }
        footer={footer()}
        paddingBottom={insets.bottom + END_TRAVEL + NOTE_HEIGHT}
        refreshControl={<Refresh refreshing={remote.loading} onRefresh={pullToRefresh} />}
        covered={selection !== null}
        onEndNear={remote.loading ? undefined : pages.more}
        onDrag={closePicker}
        onScroll={onScroll}
      />
      <StatusBeyondCover beyond={beyondCover} />
      <ScrollClock ref={clock} rows={rows} />
      <HiddenEndNote note={endNote.note} bottom={NOTE_HEIGHT} />
      <ReactionPicker selection={selection} onClose={closePicker} onReact={react} onOpen={actions.openPost} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
