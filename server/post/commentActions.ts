/*
 * Takes in comments on a post and whatever is later done to them: editing, liking, hiding,
 * reporting, deleting and fetching the photo. A new comment comes as JSON or as an upload; both
 * ways meet in `write`, run under `once` so that a repeated request can carry on from its earlier
 * answer. Requests about an existing comment start at `commentAt`, which asks for the post first
 * and then for the comment as this viewer may see it. The rules for each deed follow in its own
 * function, inside the route's transaction.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import type { CommentPhotoFields } from '@/core/uploads';
import {
  COMMENT_EDIT_WINDOW,
  type CommentAction,
  REPORT_REASONS,
  type WrittenComment,
} from '@/post/postDetail';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { gone, Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { countWords } from '../files/allowance';
import { sendFile } from '../files/handOut';
import { receiveFile } from '../files/receive';
import { notifyMentioned } from '../notifications/mentions';
import { signalNews } from '../notifications/news';
import { withdraw } from '../notifications/notify';
import { ownGif } from '../outside/gifs';
import { stickerCalled, stickerPath } from '../stickers/packs';
import type { PostPath } from '../timeline/postActions';
import { type PostRow, visiblePost } from '../timeline/posts';
import { LIMITS, text } from '../timeline/sentPost';
import { addComment, type CommentRow, moderates, type NewComment, visibleComment } from './comments';
import { keepUnseen } from './readers';
import { checkFeature, isTeam, report } from './rights';

const COMMENTS = '/api/mobile/posts/:id/comments';
const COMMENT = `${COMMENTS}/:commentId`;

interface Written {
  ok: true;
  commentId: string;
}

interface CommentPath {
  Params: { id: string; commentId: string };
}

const id = z.string().min(1).max(160);
const words = text(LIMITS.text);

/**
 * The body may be missing, as a sticker or photo can stand alone. `addComment` refuses a comment
 * that has none of the three.
 */
const written = z.object({ body: words.default(''), parentCommentId: id.optional() });
const withSticker = schemaOf<WrittenComment>()(
  written.extend({
    gifUrl: z.string().max(1000).optional(),
    sticker: z.object({ kind: z.string().optional(), id }).optional(),
    requestId: id.optional(),
  }),
);
const withPhoto = schemaOf<CommentPhotoFields>()(written.extend({ requestId: id }));

/**
 * A report is the member without an `action`. Plain objects drop keys they do not know, so a
 * `reason` sent along with a like is gone after reading, and `'reason' in asked` is true for
 * reports alone.
 */
const action = schemaOf<CommentAction>()(
  z.discriminatedUnion('action', [
    z.object({ action: z.literal('edit'), body: words.min(1, 'A comment cannot be empty.') }),
    z.object({ action: z.enum(['like', 'hide']), value: z.boolean().optional() }),
    z.object({ action: z.undefined().optional(), reason: z.enum(REPORT_REASONS) }),
  ]),
);

/**
 * A GIF wins if both are sent; an empty `gifUrl` counts as none. Only a sticker from a pack brings
 * a `stickerPackId`.
 */
function stickerOf({ gifUrl, sticker }: z.output<typeof withSticker>): NewComment['sticker'] {
  if (gifUrl) {
    const stickerUrl = ownGif(gifUrl);
    if (!stickerUrl) throw new Refusal(422, 'This GIF is no longer available.');
    return { stickerUrl };
  }
  if (!sticker) return undefined;
  const known = stickerCalled(sticker.id);
  if (!known) throw new Refusal(422, 'This sticker is no longer available.');
  return { stickerUrl: stickerPath(known.id), stickerPackId: known.packId };
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  // For new comments only. `commentAt` does not ask about `commentsDisabled`, so comments already
  // there can still be edited, liked, hidden or deleted once commenting is off.
  async function openPost(viewer: Viewer, postId: string): Promise<PostRow> {
    const post = await visiblePost(store, viewer, postId);
    if (post.commentsDisabled) throw gone('Comments are turned off for this post.', 403);
    return post;
  }

  function write(
    { viewer, params }: FastifyRequest<PostPath>,
    { body, parentCommentId }: z.output<typeof written>,
    attached: Pick<NewComment, 'sticker' | 'photo'>,
    earlier?: Written,
  ): Promise<Written> {
    return store.transaction(async () => {
      // Asked again although the route has asked: during an upload the post may have gone or its
      // comments been turned off.
      const post = await openPost(viewer, params.id);
      const answers = parentCommentId
        ? await visibleComment(store, viewer, post, parentCommentId)
        : undefined;
      // Under a broadcast, anybody who may comment can still start a branch; only answering
      // another comment is kept to admins and the team.
      if (answers && post.isBroadcast && !viewer.isAdmin && !(await isTeam(store, viewer))) {
        throw new Refusal(403, 'Only the Zemb team answers comments here.');
      }
      // A repeated request that brings its earlier answer is not counted a second time.
      if (!earlier) await countWords(store, viewer.id);
      const comment = { userId: viewer.id, body, answers, ...attached };
      return { ok: true, commentId: await addComment(house, post, comment, earlier?.commentId) };
    });
  }

  async function commentAt({ viewer, params }: FastifyRequest<CommentPath>) {
    const post = await visiblePost(store, viewer, params.id);
    return { post, comment: await visibleComment(store, viewer, post, params.commentId) };
  }

  // Everybody who holds a notification about this comment, of whatever type.
  async function toldOf({ id }: CommentRow): Promise<string[]> {
    const told = await store.all<{ userId: string }>(
      sql`SELECT userId FROM notification WHERE commentId = ${id}`,
    );
    return told.map(({ userId }) => userId);
  }

  async function edit(viewer: Viewer, post: PostRow, comment: CommentRow, body: string) {
    if (comment.userId !== viewer.id) throw new Refusal(403, 'Only its author can edit this comment.');
    await checkFeature(store, viewer, 'comment_editing');
    // Measured from when the comment was written, so an edit does not extend the time. The end is
    // excluded: with the 15 minutes of the message, a comment from 12:00:00 is refused at 12:15:00
    // sharp.
    if (clock.now() - Date.parse(comment.createdAt) >= COMMENT_EDIT_WINDOW) {
      throw new Refusal(403, 'Comments can be edited for 15 minutes.');
    }
    if (body === comment.body) return;
    await store.run(
      sql`UPDATE comment SET body = ${body}, editedAt = ${clock.date()} WHERE id = ${comment.id}`,
    );
    // Read before the new mentions go out. Whoever already has an entry is not told again, only
    // has the inbox signalled, while a name added by the edit is notified.
    const except = await toldOf(comment);
    await notifyMentioned(house, {
      actorId: viewer.id,
      postId: post.id,
      commentId: comment.id,
      text: body,
      except,
    });
    // Inboxes quote it.
    signalNews(house, 'inbox', except);
  }

  async function like(viewer: Viewer, { id }: CommentRow, value?: boolean) {
    // Deleting first both tells whether there was a like and keeps a second row from arising.
    // Without a `value` it toggles: one row deleted means no insert, none deleted means a like.
    // With `true` the like is there afterwards either way.
    const wasLiked = await store.run(
      sql`DELETE FROM commentLike WHERE commentId = ${id} AND userId = ${viewer.id}`,
    );
    if (value ?? !wasLiked)
      await store.run(sql`INSERT INTO commentLike (commentId, userId) VALUES (${id}, ${viewer.id})`);
  }

  async function hide(viewer: Viewer, post: PostRow, comment: CommentRow, value?: boolean) {
    // Even those who moderate cannot hide a comment of their own.
    if (!moderates(viewer, post) || comment.userId === viewer.id) {
      throw new Refusal(403, 'Only the author of the post can hide this comment.');
    }
    // Without a `value` the flag flips, so 0 becomes 1; with one, it is set to that whatever it
    // was.
    await store.run(sql`UPDATE comment SET hidden = coalesce(${value}, NOT hidden) WHERE id = ${comment.id}`);
    // Inboxes leave out what is hidden (`entriesFor`), and have it again once it is shown.
    signalNews(house, 'inbox', await toldOf(comment));
  }

  app.post<PostPath>(COMMENTS, async (request) => {
    const { viewer } = request;
    // Asked before an upload too, so that nothing is stored for somebody who may not comment.
    await openPost(viewer, request.params.id);
    if (!request.isMultipart()) {
      const comment = read(withSticker, request.body);
      return once<Written>(store, attemptOf(request, 'comment', comment, comment.requestId), (earlier) =>
        write(request, comment, { sticker: stickerOf(comment) }, earlier),
      );
    }
    // Stands before `receiveFile`, so that no photo is taken in from somebody without the feature.
    await checkFeature(store, viewer, 'comment_photos');
    // The fields travel in the same multipart body as the file, so they can be checked only once
    // it has been received.
    const { url, fields } = await receiveFile(request, house, 'photo');
    const comment = read(withPhoto, fields);
    // The address of the photo belongs to the attempt, as the fields alone do not say which
    // picture was sent.
    return once<Written>(store, attemptOf(request, 'comment', [comment, url], comment.requestId), (earlier) =>
      write(request, comment, { photo: url }, earlier),
    );
  });

  app.post<CommentPath>(COMMENT, (request) =>
    store.transaction(async () => {
      const { viewer } = request;
      const { post, comment } = await commentAt(request);
      const asked = read(action, request.body);
      if ('reason' in asked) {
        keepUnseen(request);
        await report(house, viewer, post.id, { ...comment, writerId: comment.userId }, asked.reason);
      } else if (asked.action === 'edit') await edit(viewer, post, comment, asked.body);
      else if (asked.action === 'like') await like(viewer, comment, asked.value);
      else await hide(viewer, post, comment, asked.value);
      return { ok: true };
    }),
  );

  app.delete<CommentPath>(COMMENT, (request) =>
    store.transaction(async () => {
      const { viewer } = request;
      const { comment } = await commentAt(request);
      // The author of the post has no say here unless also the writer or an admin; for others'
      // comments `hide` is the means.
      if (comment.userId !== viewer.id && !viewer.isAdmin) {
        throw new Refusal(403, 'Only its author can delete this comment.');
      }
      // The row stays and is only marked. The rules in comments.ts look at `deletedAt`, so the
      // comment leaves the lists and its photo is no longer kept for it. Notifications are
      // withdrawn under the writer's id, since an admin may be the one deleting.
      await store.run(sql`UPDATE comment SET deletedAt = ${clock.date()} WHERE id = ${comment.id}`);
      // An inbox quotes the comment, so it must not outlast it there.
      for (const type of ['comment', 'mention'] as const)
        await withdraw(house, { type, actorId: comment.userId, commentId: comment.id });
      return { ok: true };
    }),
  );

  // Goes through `commentAt`, so a photo can be fetched only by those who may see its comment at
  // that moment; hiding or deleting the comment closes it as well.
  app.get<CommentPath>(`${COMMENT}/photo`, async (request, reply) =>
    sendFile(reply, house, (await commentAt(request)).comment.photo),
  );
}
