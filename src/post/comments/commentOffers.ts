import { COMMENT_EDIT_WINDOW, type PostComment, type PostDetail } from '../postDetail';

/** What the viewer can do with a comment beside liking it. */
export function commentOffers(
  comment: PostComment,
  detail: PostDetail,
  features: Record<string, boolean> | undefined,
  now: number,
) {
  const own = comment.userId === detail.viewerId;
  const stands = !comment.isDeleted;
  const isYoung = now - Date.parse(comment.createdAt) < COMMENT_EDIT_WINDOW;
  const mayAnswer = detail.post.isBroadcast
    ? detail.viewerIsTeam || detail.viewerIsAdmin
    : detail.threadsUnlocked;
  return {
    // With comments turned off there is no bar to write an answer in.
    reply: mayAnswer === true && !detail.post.commentsDisabled,
    copy: stands && /https?:\/\//i.test(comment.body),
    edit: stands && own && isYoung && features?.comment_editing !== false,
    remove: stands && (own || detail.viewerIsAdmin === true),
    hide: comment.canHide === true,
    report: !own,
  };
}
