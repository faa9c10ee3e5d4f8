import type { NotificationItem } from '@/inbox/notification';
import { withoutMarkup } from '@/timeline/atoms/markup';
import type { PostAudience } from '@/timeline/post';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { type Sql, sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { signedAddress } from '../files/handOut';
import { hiddenFrom, passesBlocks } from '../people/blocks';
import { shownName } from '../people/names';
import { isOn } from '../profiles/settings';
import { isDeedShown, passesOn, visibleTo } from '../timeline/access';
import { isProtected, type PostDetails } from '../timeline/posts';

const EXCERPT = 400;
const QUOTING = ['mention', 'tag', 'post_alert'];

interface Row
  extends Pick<
    NotificationItem,
    | 'id'
    | 'type'
    | 'createdAt'
    | 'actorId'
    | 'actorName'
    | 'actorDisplayName'
    | 'actorUsername'
    | 'actorAvatarUrl'
    | 'actorGender'
    | 'content'
    | 'postKind'
  > {
  read: number;
  subject: string;
  times: number;
  link: string | null;
  isToGroup: number;
  postId: string | null;
  commentId: string | null;
  commentBody: string | null;
  postBody: string | null;
  audience: PostAudience;
  details: string | null;
  /** The names of the others who reacted to the post, the latest first. */
  others: string | null;
}

/** What is older is no news to them, though they may not have read it. A clock that ran ahead has seen nothing. */
export const seenUntil = (userId: string): Sql => sql`coalesce((SELECT until FROM inboxSeen
  WHERE inboxSeen.userId = ${userId} AND until <= ${clock.date()}), '')`;

/** The team chooses whether its replies lead to a profile: the inbox is no way around that. */
const isUntappable = sql`(comment.id IS NOT NULL AND actor.verifiedManagement
  AND NOT ${isOn(sql`actor.id`, 'teamReplyProfileTappable')})`;

/** Sheep are told apart from the faces: whoever gave a heart sent none. */
const otherReactions = sql`notification AS other WHERE other.postId = notification.postId
  AND other.type = 'reaction' AND (other.content = 'sheep') = (notification.content = 'sheep')
  AND other.id != notification.id AND other.actorId NOT IN unseen`;

/** Of the reactions to one post only the latest is an entry; it speaks for the others. */
export const IS_LATEST = sql`(notification.type != 'reaction' OR NOT EXISTS (SELECT 1 FROM ${otherReactions}
  AND (other.createdAt, other.id) > (notification.createdAt, notification.id)))`;

function thumbnailOf(house: House, reader: Viewer, row: Row, { imageUrl, spoiler }: PostDetails) {
  if (!imageUrl || (spoiler && row.type !== 'reaction')) return undefined;
  return isProtected({ audience: row.audience, kind: row.postKind ?? '' })
    ? `/api/mobile/posts/${row.postId}/photos/0`
    : signedAddress(house, reader.id, imageUrl);
}

function toItem(house: House, reader: Viewer, row: Row): NotificationItem {
  const { id, type, createdAt, postId, commentId, postKind } = row;
  const post: PostDetails = JSON.parse(row.details ?? '{}');
  const names: string[] = JSON.parse(row.others ?? '[]');
  const quoted = row.commentBody ?? (QUOTING.includes(type) && !post.spoiler ? row.postBody : null);
  const postLink = postId && `/post/${postId}${commentId ? `?comment=${commentId}` : ''}`;
  return {
    id,
    type,
    createdAt,
    read: row.read === 1,
    actorId: row.actorId,
    actorName: row.actorName,
    actorDisplayName: row.actorDisplayName,
    actorUsername: row.actorUsername,
    actorAvatarUrl: row.actorAvatarUrl,
    actorGender: row.actorGender,
    content: quoted ? [...withoutMarkup(quoted)].slice(0, EXCERPT).join('') : row.content,
    linkHref: row.link ?? postLink,
    isToGroup: row.isToGroup === 1 || undefined,
    ...(type === 'friend_request' && { requestId: row.subject }),
    ...(type === 'profile_visit' && { visitCount: row.times }),
    ...(names.length > 0 && { otherCount: names.length, secondActorName: names[0] }),
    postKind,
    postImageUrl: thumbnailOf(house, reader, row, post),
    postTargetType: post.targetType,
    targetTitle: post.targetTitle,
    postIsCheckin: post.locationIsCheckin ?? undefined,
  };
}

/**
 * A reader's notifications, the latest first. Blocks, audiences and who is staff are asked anew at every reading, so what
 * the reader has lost the right to is gone from here as well.
 */
export async function entriesFor(
  house: House,
  reader: Viewer,
  wanted: Sql,
  limit: number,
): Promise<NotificationItem[]> {
  const rows = await house.store.all<Row>(sql`
    WITH unseen AS MATERIALIZED ${hiddenFrom(reader.id)}
    SELECT notification.id, notification.type, notification.read, notification.createdAt, notification.actorId,
      notification.content, notification.subject, notification.times, notification.link, notification.postId,
      notification.commentId, comment.body AS commentBody,
      notification.type = 'dm_message' AND EXISTS
        (SELECT 1 FROM conversation WHERE id = notification.subject AND oneId IS NULL) AS isToGroup,
      actor.name AS actorName, actor.displayName AS actorDisplayName,
      iif(${isUntappable}, NULL, actor.username) AS actorUsername,
      actor.image AS actorAvatarUrl, actor.gender AS actorGender,
      post.kind AS postKind, post.body AS postBody, post.audience,
      iif(${passesOn(reader)}, post.details, json_remove(post.details, '$.imageUrl')) AS details,
      CASE notification.type WHEN 'reaction' THEN (SELECT json_group_array(name) FROM
        (SELECT (SELECT ${shownName} FROM user WHERE id = other.actorId) AS name
          FROM ${otherReactions} ORDER BY other.createdAt DESC)) END AS others
    FROM notification JOIN user AS actor ON actor.id = notification.actorId
      LEFT JOIN post ON post.id = notification.postId
      LEFT JOIN comment ON comment.id = notification.commentId
    WHERE notification.userId = ${reader.id} AND ${wanted}
      AND (${reader.isAdmin} OR notification.type != 'support_request')
      AND (${passesBlocks(sql`notification.type`)} OR notification.actorId NOT IN unseen)
      AND comment.deletedAt IS NULL AND comment.hidden IS NOT 1
      AND (notification.postId IS NULL OR ${visibleTo(reader)} AND ${isDeedShown(reader, sql`notification.actorId`)})
    ORDER BY notification.createdAt DESC, notification.id DESC LIMIT ${limit}`);
  return rows.map((row) => toItem(house, reader, row));
}
