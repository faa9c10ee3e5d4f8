import { request } from '@/core/api';
import { hasStatus } from '@/core/failure';
import { type FriendStatus, type ProfileAnswer, profilePath } from '@/profile/profile';
import { sendProfileAction } from '@/profile/sendAction';
import { asAccepted } from './listing';
import type { NotificationPage } from './notification';

export const INBOX_PATH = '/api/mobile/notifications';

const friendStatusOf = async (userId: string): Promise<FriendStatus | undefined> =>
  (await request<ProfileAnswer>(profilePath(userId))).profile.friendStatus;

/** The server's word that a friend request no longer stands. */
export const isGone = (failure: unknown): boolean => hasStatus(failure, 400);

/** Corrects the friend requests that a page still lists after they were answered elsewhere. */
export async function reconcileNotificationPage(page: NotificationPage): Promise<NotificationPage> {
  const doubtful = page.notifications.filter(
    ({ type, requestId }) => type === 'friend_request' && !requestId,
  );
  const lookUps = [...new Set(doubtful.map(({ actorId }) => actorId))].map(
    async (actorId) => [actorId, await friendStatusOf(actorId).catch(() => undefined)] as const,
  );
  const statuses = new Map(await Promise.all(lookUps));
  return {
    ...page,
    notifications: page.notifications.flatMap((item) => {
      const status = item.type === 'friend_request' ? statuses.get(item.actorId) : undefined;
      if (status === 'none' || status === 'pending_out') return [];
      return status === 'friends' ? asAccepted(item) : item;
    }),
  };
}

export async function respondToFriendRequest(
  actorId: string,
  accept: boolean,
  requestId?: string | null,
): Promise<void> {
  try {
    await sendProfileAction(actorId, {
      action: accept ? 'accept' : 'decline',
      requestId: requestId ?? undefined,
    });
  } catch (failure) {
    // Without its id, a request that is gone may have been accepted on another device.
    const mayBeDone = accept && !requestId && isGone(failure);
    if (!mayBeDone || (await friendStatusOf(actorId)) !== 'friends') throw failure;
  }
}
