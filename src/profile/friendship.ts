import type { Appearing, FriendStatus, ProfileAction, RelationshipAction } from './profile';

const NEXT_STEP: Record<FriendStatus, RelationshipAction> = {
  none: 'friend',
  pending_out: 'cancel',
  pending_in: 'accept',
  friends: 'unfriend',
};

/** What the friendship button sends; null where there is no such button. */
export function friendshipStep({
  friendStatus,
  allowFriendRequests,
  isBroadcast,
}: Appearing): RelationshipAction | null {
  if (isBroadcast || (friendStatus === 'none' && allowFriendRequests === false)) return null;
  return NEXT_STEP[friendStatus ?? 'none'] ?? 'friend';
}

/** Whether there is a button to follow: whoever has made their profile private since can be unfollowed. */
export const canFollow = ({ followEnabled, isFollowing }: Appearing): boolean =>
  followEnabled === true || isFollowing === true;

/** A step as it is sent by somebody who was shown `person` like this. */
export const stepFor = (
  { requestId, isFollowing }: Appearing,
  action: RelationshipAction,
  friendCode?: string,
): ProfileAction => ({
  action,
  requestId,
  friendCode,
  value: action === 'follow' ? !isFollowing : undefined,
});
