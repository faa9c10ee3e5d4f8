import type { NotificationItem } from './notification';

export interface InboxEntry {
  item: NotificationItem;
  /** Stands over the first of the unread and the first of the read. */
  heading?: 'New' | 'Earlier';
}

export const asAccepted = (item: NotificationItem): NotificationItem => ({
  ...item,
  type: 'friend_accept',
  read: true,
});

/** The inbox as it is shown. `answered` tells by id whether a friend request was accepted on this screen. */
export function listingOf(
  items: readonly NotificationItem[],
  answered: ReadonlyMap<string, boolean>,
): InboxEntry[] {
  const standing = items.flatMap((item) => {
    if (item.type !== 'friend_request' || !answered.has(item.id)) return item;
    return answered.get(item.id) ? asAccepted(item) : [];
  });
  const group = (read: boolean, heading: InboxEntry['heading']) =>
    standing
      .filter((item) => item.read === read)
      .map((item, index) => (index === 0 ? { item, heading } : { item }));
  return [...group(false, 'New'), ...group(true, 'Earlier')];
}
