import type { NotificationItem } from './notification';

/** A friend request that was answered here, as it stood. */
export interface AnsweredRequest {
  item: NotificationItem;
  accepted: boolean;
  /** It has its place until the screen is left: whoever taps on there would answer somebody else's. */
  stays: boolean;
}

export interface InboxEntry {
  item: NotificationItem;
  /** Stands over the first of the unread and the first of the read. */
  heading?: 'New' | 'Earlier';
  /** Of a friend request that has just been answered. */
  accepted?: boolean;
}

export const asAccepted = (item: NotificationItem): NotificationItem => ({
  ...item,
  type: 'friend_accept',
  read: true,
});

const latestFirst = (one: InboxEntry, other: InboxEntry) =>
  Date.parse(other.item.createdAt) - Date.parse(one.item.createdAt);

/** The inbox as it is shown, with the friend requests that were `answered` on this screen, by their ids. */
export function listingOf(
  items: readonly NotificationItem[],
  answered: ReadonlyMap<string, AnsweredRequest>,
): InboxEntry[] {
  const staying = [...answered.values()].filter(({ stays }) => stays);
  const standing = items.flatMap((item): InboxEntry[] => {
    const answer = answered.get(item.id);
    if (!answer || (item.type !== 'friend_request' && !answer.stays)) return [{ item }];
    return answer.accepted && !answer.stays ? [{ item: asAccepted(item) }] : [];
  });
  if (staying.length > 0) {
    standing.push(...staying.map(({ item, accepted }) => ({ item, accepted })));
    standing.sort(latestFirst);
  }
  const group = (read: boolean, heading: InboxEntry['heading']) =>
    standing
      .filter(({ item }) => item.read === read)
      .map((entry, index) => (index === 0 ? { ...entry, heading } : entry));
  return [...group(false, 'New'), ...group(true, 'Earlier')];
}
