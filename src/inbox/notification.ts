import type { PostKind } from '@/timeline/post';

/** A new one needs a phrase (`phrases`), a badge or none (`marks`) and, if it leads to a new place, a `Link`. */
export type NotificationType =
  | 'reaction'
  | 'mention'
  | 'tag'
  | 'comment'
  | 'follow'
  | 'friend_request'
  | 'friend_accept'
  | 'post_screenshot'
  | 'post_photo_capture'
  | 'post_rezemb'
  | 'dm_message'
  | 'dm_screenshot'
  | 'birthday'
  | 'leaderboard_bonus'
  | 'post_alert'
  | 'profile_visit'
  | 'memorial'
  | 'support_request'
  | 'support_reply'
  | 'boof_reply'
  | 'boof_reaction'
  | 'boof_capture';

/** Reads a table of types, with whatever type the server has sent. */
export const ofType = <Entry>(
  table: Readonly<Partial<Record<NotificationType, Entry>>>,
  type: NotificationItem['type'],
): Entry | undefined => (table as Readonly<Record<string, Entry>>)[type];

export interface NotificationItem {
  id: string;
  /** A later server may know more types than this app. */
  type: NotificationType | (string & {});
  read: boolean;
  createdAt: string;
  actorId: string;
  actorName: string;
  actorDisplayName?: string | null;
  actorUsername?: string | null;
  actorAvatarUrl?: string | null;
  actorImage?: string | null;
  actorGender?: string | null;
  /** Reactions to one post are one entry: a second name, and how many reacted beside the actor. */
  secondActorName?: string | null;
  otherCount?: number;
  /** The kind of a reaction; for the other types an excerpt. */
  content?: string | null;
  visitCount?: number;
  linkHref?: string | null;
  /** A message that others read, too. */
  isToGroup?: boolean;
  requestId?: string | null;
  postImageUrl?: string | null;
  postKind?: PostKind | (string & {}) | null;
  postTargetType?: string | null;
  targetTitle?: string | null;
  postIsCheckin?: boolean;
}

/** Nothing in the inbox is new any more. */
export interface SentReading {
  action: 'read';
}

export interface NotificationPage {
  notifications: NotificationItem[];
  nextCursor?: string | null;
}
