import type { NotificationItem } from './notification';

export type Destination = { path: string } | { boofId: string; viewerId: string | null };

/** The links that the server may give a notification: what `destinationOf` can follow. */
export type Link =
  | `/boofs/${string}`
  | `/post/${string}`
  | `/messages/${string}`
  | `/support/${string}`
  | `/arcade/room/${string}`
  | '/leaderboard';

export type Linked = Pick<NotificationItem, 'linkHref' | 'actorUsername'>;

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Where a tap on a notification leads. Only the ids are taken from its link, never the path. */
export function destinationOf({ linkHref, actorUsername }: Linked): Destination | null {
  const link = linkHref ?? '';
  const [, boofId, query = ''] = /^\/boofs\/([^/?#]+)(?:\?(.*))?$/.exec(link) ?? [];
  if (boofId) return { boofId: decoded(boofId), viewerId: new URLSearchParams(query).get('viewer') };
  const [, postId, comment = ''] = /\/posts?\/([^/?#]+)(\?comment=[\w-]+)?/.exec(link) ?? [];
  if (postId) return { path: `/post/${postId}${comment}` };
  const [, threadId] = /\/messages\/([^/?#]+)/.exec(link) ?? [];
  if (threadId) return { path: `/chat/${threadId}` };
  const [, supportId] = /^\/support\/([\w-]+)$/.exec(link) ?? [];
  if (supportId) return { path: `/support/${supportId}` };
  if (link.startsWith('/leaderboard')) return { path: '/leaderboard' };
  const [, tableId] = /^\/arcade\/room\/([\w-]+)$/.exec(link) ?? [];
  if (tableId) return { path: `/arcade/table/${tableId}` };
  return actorUsername ? { path: `/profile/${encodeURIComponent(actorUsername)}` } : null;
}
