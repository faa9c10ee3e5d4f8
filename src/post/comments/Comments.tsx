/*
 * Draws the comments of a post as a thread and handles what is done to a row. `threadOrder` turns
 * the flat list into entries, a slice of them becomes rows, and one memoised `actions` object
 * serves them all. A double tap likes, a long press opens the sheet, and the sent or linked
 * comment gets a wrapper by which it can be brought into sight.
 */
import { useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { useLatest } from '@/core/latest';
import { useReadingNews } from '@/core/news/useNews';
import { Rows } from '@/platform/touch/secondTap';
import { postPath } from '@/timeline/post';
import type { PostComment, PostDetail, VoteValue } from '../postDetail';
import type { PostState } from '../usePost';
import { CommentRow } from './CommentRow';
import { CommentSheet } from './CommentSheet';
import { type CommentDraft, commentPath } from './commentDraft';
import { threadOrder } from './threadOrder';
import type { SoughtComment } from './useSoughtComment';

export interface CommentsProps {
  detail: PostDetail;
  state: PostState;
  draft: CommentDraft;
  /** So many are drawn, and all before the one that is sought. */
  drawn: number;
  sought: SoughtComment;
  /** The comment that a link has named. */
  linkedId?: string;
  openProfile(key: string): void;
  openPack(packId: string): void;
}

const DOUBLE_TAP = 350;

/** The reply tree under a post, drawn as far as the reader has come. */
export function Comments({
  detail,
  state,
  draft,
  drawn,
  sought,
  linkedId,
  openProfile,
  openPack,
}: CommentsProps) {
  const { post, comments, viewerId, votes } = detail;
  const entries = useMemo(() => threadOrder(comments), [comments]);
  useReadingNews({ postId: post.id });
  // Just the id is kept. The sheet thus shows the comment as last loaded, and goes when the
  // comment is no longer in the list.
  const [heldId, setHeldId] = useState<string>();
  const held = comments.find(({ id }) => id === heldId);

  const lastTap = useRef({ id: '', time: 0 });
  // Taps on one comment at 1000 and 1300 are 300 apart, under 350, and toggle its like; at 1000
  // and 1350 they do not. Each tap is noted before the check, so a quick third one pairs with the
  // second.
  const tap = useLatest((comment: PostComment) => {
    const before = lastTap.current;
    lastTap.current = { id: comment.id, time: Date.now() };
    if (before.id !== comment.id || Date.now() - before.time >= DOUBLE_TAP) return;
    void state.runAction(commentPath(post.id, comment), { action: 'like', value: !comment.likedByViewer });
  });
  const vote = useLatest(({ id }: PostComment, value: VoteValue) =>
    state.runAction(`${postPath(post.id)}/votes`, { value, commentId: id }),
  );
  // Must stay the same object between drawings, or the memo of each row is lost.
  const actions = useMemo(
    () => ({ tap, vote, hold: ({ id }: PostComment) => setHeldId(id), openProfile, openPack }),
    [tap, vote, openProfile, openPack],
  );

  const sentId = draft.sentId.use();
  // A comment just sent goes before the one from the link. With neither in the list the index is
  // -1, and the slice below is simply `drawn` long. With index 7 and 20 drawn it takes 28: eight
  // up to the sought one, then 20 more.
  const soughtIndex = entries.findIndex(({ comment }) => comment.id === (sentId ?? linkedId));
  const rows = entries.slice(0, soughtIndex + 1 + drawn).map((entry, index) => {
    // The time of the last fetch, not of this drawing, so that rows keep equal props until the
    // next load.
    const shared = { entry, viewerId, votes, actions, now: state.detail.fetchedAt };
    const { id } = entry.comment;
    if (index !== soughtIndex) return <CommentRow key={id} {...shared} highlighted={false} />;
    // The key moves to the wrapper, which is now the list's direct child. Its layout starts the
    // scrolling, as the row has no position before that.
    return (
      <View key={id} ref={sought.row} onLayout={() => sought.bringIntoSight(id, id === linkedId)}>
        <CommentRow {...shared} highlighted={sought.highlighted === id} />
      </View>
    );
  });
  return (
    <>
      {/* What others write stands anywhere among them, and moves the rest. */}
      <Rows>{rows}</Rows>
      {held && (
        <CommentSheet
          comment={held}
          detail={detail}
          state={state}
          draft={draft}
          close={() => setHeldId(undefined)}
        />
      )}
    </>
  );
}
