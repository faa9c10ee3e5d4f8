import type { FeedRow } from './feedRow';
import { isWritten, type Post } from './post';

type Shareable = Partial<Pick<Post, 'authorId' | 'isBroadcast' | 'authorAllowsRezemb' | 'audience'>>;

const isOpen = ({ audience }: Shareable) => !audience || audience === 'friends' || audience === 'everyone';

/** Whether a post's author shows nothing new to their friends by sharing it. */
export const isForAllFriends = (post: Pick<Post, 'audience' | 'hidden'>): boolean =>
  isOpen(post) && !post.hidden;

/** Whether a post may be shared, by the viewer and as a picture too. */
export function canSharePost(post: Shareable, viewerId: string | null): boolean {
  if (viewerId && viewerId === post.authorId) return true;
  if (post.isBroadcast === true || post.authorAllowsRezemb === false) return false;
  return isOpen(post);
}

/** Whether a picture of a post would show anything of it: a voice note without words or a night's sleep leaves none. */
export const showsOnCard = ({ photos, body, targetTitle, isLocation }: FeedRow): boolean =>
  photos.length > 0 || body.trim() !== '' || !!targetTitle || isLocation;

/**
 * Whether a row may be re-posted: re-posts and places stay what they are. An author who said nothing about sharing has
 * said no in a row, and yes in the `post` as it was sent.
 */
export const canRezembRow = (row: FeedRow, viewerId: string | null, post: Shareable = row): boolean =>
  !row.isRezemb && !row.isLocation && showsOnCard(row) && canSharePost(post, viewerId);

/** What a viewer may do with a post. Pass the `post` on where it is at hand. */
export function postRights(row: FeedRow, viewerId: string | null, post: Shareable = row) {
  const own = viewerId !== null && viewerId === row.authorId;
  return {
    own,
    share: canSharePost(post, viewerId),
    shareToTimeline: canRezembRow(row, viewerId, post),
    edit: own && isWritten(row),
    remove: own && row.shape !== 'sleep',
  };
}

/** Which of these rights a menu offers: the service may have switched some off. */
export function offeredRights(rights: ReturnType<typeof postRights>, features: Record<string, boolean> = {}) {
  const hasCards = features.share_cards === true;
  return {
    ...rights,
    share: rights.share && hasCards,
    shareToTimeline: rights.shareToTimeline && hasCards,
    edit: rights.edit && features.post_editing !== false,
  };
}
