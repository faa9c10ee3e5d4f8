/*
 * Lays out everything that scrolls on a post's page: earlier parts of its thread, the post itself,
 * its poll, later parts and the comments. Data comes in through `detail`, `row` and `state`, and
 * votes or poll answers go back through `state.runAction`. The landing, sought-comment and
 * drawn-comments hooks share one scroll view, so its events are handed to all three from here. The
 * two sheets are siblings of the scroller and open from state kept in PostContent.
 */
import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Refresh } from '@/design/controls/Refresh';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { ThreadParts } from '@/timeline/cards/ThreadParts';
import type { FeedRow, RowActions } from '@/timeline/feedRow';
import { postRights } from '@/timeline/postRights';
import { FocusedPost } from './body/FocusedPost';
import { hasAuthorCaption } from './body/layouts';
import { Comments } from './comments/Comments';
import type { CommentDraft } from './comments/commentDraft';
import { useDrawnComments } from './comments/useDrawnComments';
import { useSoughtComment } from './comments/useSoughtComment';
import type { PostDetail } from './postDetail';
import { StickerPackModal } from './sheets/StickerPackModal';
import { Poll } from './social/Poll';
import { PostViewersSheet } from './social/PostViewersSheet';
import { SeersStrip } from './social/SeersStrip';
import { VoteControl } from './social/VoteControl';
import { useLanding } from './useLanding';
import type { PostState } from './usePost';

export interface PostContentProps {
  detail: PostDetail;
  row: FeedRow;
  state: PostState;
  draft: CommentDraft;
  actions: RowActions;
  /** The comment that a link has named. */
  linkedId?: string;
  onPhotoChange(index: number): void;
}

/**
 * Decides whether the viewer may add another part. It takes a post with a thread, owned by the
 * viewer, that is neither a rezemb nor one of the listed shapes and kinds. An empty thread array
 * still passes the first test; only undefined fails it.
 */
const mayContinue = ({ thread, viewerId }: PostDetail, row: FeedRow) =>
  thread !== undefined &&
  postRights(row, viewerId).own &&
  !row.isRezemb &&
  row.shape !== 'system' &&
  row.shape !== 'sleep' &&
  row.kind !== 'quote' &&
  row.kind !== 'roadmap';

/**
 * Leads to the composer with this post's id as `continues`; nothing is written from here.
 */
function AddToThread({ postId }: { postId: string }) {
  const { token } = useZuiTheme();
  const router = useRouter();
  return (
    <Tap
      role="link"
      onPress={() => router.push({ pathname: '/composer', params: { continues: postId } })}
      style={[styles.add, { borderColor: token('border') }]}
    >
      <Icon name="add-circle-outline" size={22} color={token('accent-ink')} />
      <Text size={15} weight="semibold" tone="accent">
        Add to thread
      </Text>
    </Tap>
  );
}

/**
 * On a phone, what is read stays where it is while others write or a photo above it comes, as a browser does it by itself. It
 * knows only what lies directly in the scroller: the post as a whole, and each comment.
 */
const IN_PLACE = { minIndexForVisible: 0 };

/** What scrolls: the post between the other parts of its chain, with its poll and comments. */
export function PostContent({
  detail,
  row,
  state,
  draft,
  actions,
  linkedId,
  onPhotoChange,
}: PostContentProps) {
  const { path, runAction, social } = state;
  const { post, thread = [], comments, votes } = detail;
  // One pack sheet serves both the post and the comments, which each get the same setter.
  // Undefined means closed, and the id is also the sheet's key, so another pack starts with fresh
  // state.
  const [packId, setPackId] = useState<string>();
  const [viewersOpen, setViewersOpen] = useState(false);

  // Splits the thread around the post. In a thread of four with the post at index 1, one part
  // stands above it and two below. Without a thread, or if the post is not in it, the result is -1
  // and neither side is drawn, which is why the later parts also test for `position >= 0`.
  const position = thread.findIndex(({ id }) => id === post.id);
  const avatar = hasAuthorCaption(row) ? 32 : 36;

  const scroller = useRef<ScrollView>(null);
  // Zero until the first layout has measured the scroller; both scrolling hooks receive it and
  // must cope with that.
  const [viewport, setViewport] = useState(0);
  // Parts above would push the post down, so the page lands on it unless the linked comment is
  // among those loaded. A link to a comment that is not there falls back to the post. At position
  // 0 nothing stands above and no landing is needed.
  const landsOnPost = position > 0 && !comments.some(({ id }) => id === linkedId);
  const landing = useLanding(scroller, viewport, landsOnPost);
  const sought = useSoughtComment(scroller, viewport);
  const { drawn, onScroll: drawMore } = useDrawnComments(comments.length);
  // The scroll view takes a single handler, so the event is passed on to each hook.
  // `sought.following` is spread after this prop and would replace it if it ever carried an
  // `onScroll` of its own.
  function onScroll({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    landing.onScroll(nativeEvent);
    sought.onScroll(nativeEvent);
    drawMore(nativeEvent);
  }

  // False for a broadcast, so FocusedPost then gets no strip. Until the seers have loaded, the
  // strip is drawn with an empty list.
  const strip = !row.isBroadcast && (
    <SeersStrip
      row={row}
      seers={state.seers.data?.seers ?? []}
      actions={actions}
      onMore={() => setViewersOpen(true)}
    />
  );
  const voteControl = votes && (
    <VoteControl vote={votes.post} onVote={(value) => runAction(`${path}/votes`, { value })} />
  );
  // The poll is read again only after the vote has gone through `runAction`, since its counts live
  // in `social` and not in `detail`. The promise is returned so that Poll can wait for both.
  const answerPoll = (optionIndex: number) =>
    runAction(`${path}/social`, { action: 'vote', optionIndex }).then(social.reload);

  // The minimum height leaves room to scroll the post to the top. If `landing.top` is 900 and the
  // viewport 700, the content is at least 1600 high and can scroll by 900, even if the post is one
  // line. Both thread halves and the post share one View, because the scroller holds its place by
  // direct children.
  return (
    <>
      <ScrollView
        ref={scroller}
        scrollEventThrottle={32}
        onLayout={({ nativeEvent }) => setViewport(nativeEvent.layout.height)}
        onScrollBeginDrag={landing.onDrag}
        onScroll={onScroll}
        {...sought.following}
        keyboardShouldPersistTaps="handled"
        refreshControl={<Refresh refreshing={state.pulling} onRefresh={state.pull} />}
        maintainVisibleContentPosition={IN_PLACE}
        style={styles.scroller}
        // The focused post can then rest at the top, however short it is.
        contentContainerStyle={[styles.content, position > 0 && { minHeight: landing.top + viewport }]}
      >
        <View>
          {position > 0 && (
            <View ref={landing.earlier} onLayout={landing.onEarlierLayout} style={styles.parts}>
              <ThreadParts parts={thread.slice(0, position)} avatar={avatar} />
            </View>
          )}
          <FocusedPost
            key={row.id}
            post={post}
            row={row}
            fetchedAt={state.detail.fetchedAt}
            actions={actions}
            onPhotoChange={onPhotoChange}
            onPack={setPackId}
            strip={strip}
            voteControl={voteControl}
          />
          {social.data?.poll && (
            <Poll
              poll={social.data.poll}
              disabled={state.busy}
              onAnswer={answerPoll}
              openProfile={actions.openProfile}
            />
          )}
          {position >= 0 && position < thread.length - 1 && (
            <View style={styles.parts}>
              <ThreadParts parts={thread.slice(position + 1)} avatar={avatar} closes />
            </View>
          )}
          {mayContinue(detail, row) && <AddToThread postId={row.id} />}
        </View>
        <Comments
          detail={detail}
          state={state}
          draft={draft}
          drawn={drawn}
          sought={sought}
          linkedId={linkedId}
          openProfile={actions.openProfile}
          openPack={setPackId}
        />
      </ScrollView>
      {viewersOpen && (
        <PostViewersSheet
          endpoint={`${path}/seers?all=1`}
          chickens={row.chickens}
          onClose={() => setViewersOpen(false)}
          onOpen={actions.openProfile}
        />
      )}
      {!!packId && <StickerPackModal key={packId} packId={packId} onClose={() => setPackId(undefined)} />}
    </>
  );
}

/**
 * `content` leaves a gap below the last comment; its minimum height is added at render, as it
 * depends on measured values.
 */
const styles = StyleSheet.create({
  scroller: { flex: 1 },
  content: { paddingBottom: 24 },
  parts: { paddingTop: 12 },
  add: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingHorizontal: 17,
    borderBottomWidth: 1,
  },
});
