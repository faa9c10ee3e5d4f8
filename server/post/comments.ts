import { COMMENT_EDIT_WINDOW, type PostComment } from '@/post/postDetail';
import { postPath } from '@/timeline/post';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { notFound, Refusal } from '../base/refusal';
import { type Sql, sql, truth } from '../base/sql';
import { newId, type Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { type FileKind, keepFiles } from '../files/files';
import { notifyMentioned } from '../notifications/mentions';
import { notify, toldOf } from '../notifications/notify';
import { isOn } from '../profiles/settings';
import { isDeedShown } from '../timeline/access';
import type { PostRow } from '../timeline/posts';

type Host = Pick<PostRow, 'id' | 'authorId'>;

export const commentPhotos: FileKind = {
  name: 'commentPhoto',
  media: ['photo'],
  lasts: (id) => sql`EXISTS (SELECT 1 FROM comment JOIN post ON post.id = comment.postId
    WHERE comment.id = ${id} AND comment.deletedAt IS NULL AND post.deletedAt IS NULL)`,
  seenBy: 'nobody',
};

/** Who keeps order under a post. */
export const moderates = (viewer: Viewer, post: Host) => viewer.isAdmin || viewer.id === post.authorId;

/** The comments that a reader of the post gets. A hidden one is left to its writer and to those who can show it again. */
const shownTo = (
  viewer: Viewer,
  post: Host,
): Sql => sql`comment.postId = ${post.id} AND comment.deletedAt IS NULL
  AND EXISTS (SELECT 1 FROM post WHERE post.id = comment.postId AND ${isDeedShown(viewer, sql`comment.userId`)})
  AND (comment.hidden = 0 OR comment.userId = ${viewer.id} OR ${moderates(viewer, post)})`;

export interface CommentRow {
  id: string;
  userId: string;
  body: string;
  createdAt: string;
  parentCommentId: string | null;
  hidden: number;
  photo: string | null;
}

export async function visibleComment(store: Store, viewer: Viewer, post: Host, id: string) {
  const row =
    await store.get<CommentRow>(sql`SELECT id, userId, body, createdAt, parentCommentId, hidden, photo
    FROM comment WHERE id = ${id} AND ${shownTo(viewer, post)}`);
  if (!row) throw notFound('This comment is no longer available.');
  return row;
}

/**
 * Oldest first. The database writes the list: hundreds of rows cost several times as much as one text, and a text half as
 * long half as much. So what few comments have, such as likes, is left out of the others.
 */
export async function commentsOf(store: Store, viewer: Viewer, post: Host): Promise<PostComment[]> {
  // A patch leaves out what is NULL.
  const mark = (condition: Sql) => sql`json(iif(${condition}, 'true', NULL))`;
  const found = await store.get<{ list: string }>(sql`SELECT json_group_array(json_patch(details, json_object(
      'id', comment.id, 'userId', userId, 'body', body, 'createdAt', comment.createdAt, 'editedAt', editedAt,
      'parentCommentId', parentCommentId, 'replyToCommentId', replyToCommentId,
      'name', name, 'displayName', displayName, 'username', username, 'avatarUrl', image,
      'isTeamReply', ${mark(sql`verifiedManagement`)},
      'profileTappable', iif(verifiedManagement, ${truth(isOn(sql`user.id`, 'teamReplyProfileTappable'))}, NULL),
      'isHidden', ${mark(sql`comment.hidden`)},
      'canHide', ${truth(sql`${moderates(viewer, post)} AND userId != ${viewer.id}`)},
      'likeCount', nullif(likes, 0),
      'likedByViewer', iif(likes, ${truth(sql`EXISTS (SELECT 1 FROM commentLike
        WHERE commentId = comment.id AND commentLike.userId = ${viewer.id})`)}, NULL)
    ))) AS list
    FROM (SELECT *, (SELECT count(*) FROM commentLike WHERE commentId = comment.id) AS likes
      FROM comment WHERE ${shownTo(viewer, post)} ORDER BY createdAt, rowid) AS comment
      CROSS JOIN user ON user.id = comment.userId`);
  return JSON.parse(found?.list ?? '[]');
}

export interface NewComment {
  userId: string;
  body: string;
  /** The comment that it answers. */
  answers?: Pick<CommentRow, 'id' | 'userId' | 'parentCommentId'>;
  sticker?: Pick<PostComment, 'stickerUrl' | 'stickerPackId'>;
  /** An upload of the writer. */
  photo?: string;
  /** For the demo's past. */
  at?: Date;
}

/**
 * Adds a comment and tells of it, each person once: the post's author, whoever is answered, and those named. One that
 * was sent `earlier` is brought up to date in its place, and only new names are told.
 */
export function addComment(house: House, post: Host, comment: NewComment, earlier?: string): Promise<string> {
  const { store } = house;
  const { userId, body, answers, sticker, photo, at } = comment;
  if (!body && !sticker && !photo) throw new Refusal(422, 'There is nothing in this comment yet.');
  // The parent is the comment at the top of the branch, which is what a row of the timeline hangs an answer under.
  const parentId = answers && (answers.parentCommentId ?? answers.id);
  return store.transaction(async () => {
    // Nothing answers itself, or what was written after it: such words are another comment.
    const held = await store.get<{ id: string }>(sql`SELECT id FROM comment
      WHERE id = ${earlier} AND postId = ${post.id} AND userId = ${userId} AND deletedAt IS NULL
        AND NOT EXISTS (SELECT 1 FROM comment AS answered
          WHERE answered.id = ${answers?.id} AND answered.rowid >= comment.rowid)`);
    const id = held?.id ?? newId();
    // Every reader of the comment gets these as they stand. What is kept from them has a column.
    const details: Partial<PostComment> = {
      ...sticker,
      photoUrl: photo && `${postPath(post.id)}/comments/${id}/photo`,
    };
    // Sent again with other words after so long, when people have read it, it shows that it was changed.
    const editable = new Date(clock.now() - COMMENT_EDIT_WINDOW);
    await store.run(sql`INSERT INTO comment
        (id, postId, userId, body, createdAt, parentCommentId, replyToCommentId, photo, details)
      VALUES (${id}, ${post.id}, ${userId}, ${body}, ${at ?? clock.date()}, ${parentId}, ${answers?.id}, ${photo},
        ${JSON.stringify(details)})
      ON CONFLICT (id) DO UPDATE SET body = excluded.body, photo = excluded.photo, details = excluded.details,
        editedAt = iif(body = excluded.body OR createdAt > ${editable}, editedAt, ${clock.date()}),
        parentCommentId = excluded.parentCommentId, replyToCommentId = excluded.replyToCommentId`);
    if (photo || held) await keepFiles(store, commentPhotos, { id, ownerId: userId }, [photo]);
    const deed = { actorId: userId, postId: post.id, commentId: id, at };
    const to = answers ? [post.authorId, answers.userId] : [post.authorId];
    const told = held ? await toldOf(store, { ...deed, type: 'comment' }) : [];
    await notify(house, { ...deed, type: 'comment', to: to.filter((id) => !told.includes(id)) });
    await notifyMentioned(house, { ...deed, text: body, isNew: !held, except: to });
    return id;
  });
}
