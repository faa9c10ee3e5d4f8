/*
 * Works out what a viewer may do with a post: edit it, continue its chain, share it, or pick from
 * its menu. Authorship and sharing are asked of the post itself, kind and shape of its row, so
 * both must belong to the same post. `menuOffers` joins these answers with the feature switches.
 */
import type { FeedRow } from '@/timeline/feedRow';
import { isWritten } from '@/timeline/post';
import { canSharePost, isRezembable } from '@/timeline/repost';
import type { PostDetail } from './postDetail';

export const isOwnPost = ({ post, viewerId }: PostDetail): boolean => post.authorId === viewerId;

export const mayEdit = (detail: PostDetail): boolean => isOwnPost(detail) && isWritten(detail.post);

/**
 * `thread` is undefined where a post cannot be part of a chain; an empty list would still pass.
 */
export const mayContinue = (detail: PostDetail, { isRezemb, shape, kind }: FeedRow): boolean =>
  isOwnPost(detail) &&
  !isRezemb &&
  detail.thread !== undefined &&
  shape !== 'system' &&
  shape !== 'sleep' &&
  kind !== 'quote' &&
  kind !== 'roadmap';

/** Asked of the post and not of its row, for which an author who said nothing has said no. */
const mayShare = ({ post, viewerId }: PostDetail) => canSharePost(post, viewerId);

/**
 * The post must allow sharing and its row must be of a sort that can be re-posted; either alone is
 * not enough.
 */
export const mayShareToTimeline = (detail: PostDetail, row: FeedRow): boolean =>
  mayShare(detail) && isRezembable(row);

/** Which entries the post's menu has for this viewer. */
export function menuOffers(detail: PostDetail, row: FeedRow, features: Record<string, boolean> = {}) {
  const { kind, playSessionActive, timelinePinned } = row;
  const own = isOwnPost(detail);
  const admin = detail.viewerIsAdmin === true;
  const pinToTimeline = admin && features.timeline_pin !== false && kind !== 'quote' && kind !== 'roadmap';
  // Sharing, design and audience need their switch to be `true`, while editing and timeline
  // pinning stay on until theirs is `false`. With no features given, an author can thus edit a
  // written post but not share it.
  return {
    own,
    share: features.share_cards === true && mayShare(detail),
    shareToTimeline: features.share_cards === true && mayShareToTimeline(detail, row),
    design: features.premium_card_creator === true,
    edit: mayEdit(detail) && features.post_editing !== false,
    audience: own && features.post_audience_change === true,
    stopPlaying: own && playSessionActive,
    pinToProfile: own && kind !== 'quote',
    pinToTimeline,
    hidePin: timelinePinned && !pinToTimeline,
    remove: admin || (own && row.shape !== 'sleep'),
  };
}
