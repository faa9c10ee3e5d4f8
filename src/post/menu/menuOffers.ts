import type { FeedRow } from '@/timeline/feedRow';
import { offeredRights, postRights } from '@/timeline/postRights';
import type { PostDetail } from '../postDetail';

/** Which entries the post's own menu has for this viewer. Here alone admins may delete and pin. */
export function menuOffers(
  { post, viewerId, viewerIsAdmin }: PostDetail,
  row: FeedRow,
  features: Record<string, boolean> = {},
) {
  const { kind, playSessionActive, timelinePinned } = row;
  const allowed = postRights(row, viewerId, post);
  const rights = offeredRights(allowed, features);
  const admin = viewerIsAdmin === true;
  const pinToTimeline = admin && features.timeline_pin !== false && kind !== 'quote' && kind !== 'roadmap';
  return {
    ...rights,
    // A card is made to be sent on.
    design: allowed.share && features.premium_card_creator === true,
    audience: rights.own && features.post_audience_change === true,
    stopPlaying: rights.own && playSessionActive,
    pinToProfile: rights.own && kind !== 'quote',
    pinToTimeline,
    hidePin: timelinePinned && !pinToTimeline,
    remove: admin || rights.remove,
  };
}
