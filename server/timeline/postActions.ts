/*
 * Handles what a viewer does with one existing post: reacting to it, re-posting it, deleting it,
 * listing who saw it and fetching its protected photos. The routes look the post up through
 * `visiblePost`, though deletion first tries two lookups of its own. Reactions and deletions run
 * in a transaction, and a re-post runs under `once`, so that what is read still holds when it is
 * written. Reacting and re-posting notify the author; taking either back withdraws that notice.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { type Post, REACTION_KINDS, type ReactionAnswer, type SentReaction } from '@/timeline/post';
import { canSharePost } from '@/timeline/postRights';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { notFound, Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Viewer } from '../base/viewer';
import { sendFile } from '../files/handOut';
import { notify, withdraw } from '../notifications/notify';
import { hiddenFrom } from '../people/blocks';
import { isMourned } from '../profiles/settings';
import { hidesViews } from '../settings/settings';
import { isDeedShown, isStillFor, mayKnow, passesOn } from './access';
import { keepFindable } from './joining';
import { isForgottenSleep } from './moments';
import { addPost, moveChain, POST_COLUMNS, type PostDetails, type PostRow, visiblePost } from './posts';
import { toPosts } from './postView';

const SHORT_LIST = 25;
const SLEEP_KINDS = ['sleep_start', 'sleep_end'];

/**
 * With `value` the request names the state it wants, so repeating it changes nothing. Without it,
 * sending the kind that is already held takes the reaction back.
 */
const reaction = schemaOf<SentReaction>()(
  z.object({
    reaction: z.enum(REACTION_KINDS),
    value: z.boolean().optional(),
  }),
);

export interface PostPath {
  Params: { id: string };
}

/** Whether the server makes a re-post itself: of somebody else's words or title, where the author allows it. */
function isRezembable(post: Post, viewer: Viewer): boolean {
  // Check-ins and arrivals are refused even when they have a targetType. Other posts need a
  // targetType, or must be plain words without picture or video. Re-posts are refused too, so a
  // new re-post points straight at an original.
  const isPlace = post.locationIsCheckin || post.kind === 'travel_arrival';
  const isText = post.kind === 'post' && !post.imageUrl && !post.videoUrl && post.body.trim() !== '';
  return (
    post.authorId !== viewer.id &&
    canSharePost(post, viewer.id) &&
    !post.rezembOf &&
    !isPlace &&
    (Boolean(post.targetType) || isText)
  );
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.post<PostPath>('/api/mobile/posts/:id/reactions', ({ viewer, params, body }) =>
    store.transaction(async (): Promise<ReactionAnswer> => {
      const post = await visiblePost(store, viewer, params.id);
      const { reaction: kind, value } = read(reaction, body);
      // Sheep are closed by the flag in the details, by a sleep that has lasted too long, or by an
      // author who is mourned. The last is asked for sheep alone, which spares other reactions a
      // query.
      const sheepClosed =
        (JSON.parse(post.details) as PostDetails).sheepClosed === true ||
        isForgottenSleep(post) ||
        (kind === 'sheep' &&
          (await store.get(sql`SELECT 1 WHERE ${isMourned(sql`${post.authorId}`)}`)) !== undefined);
      const held = await store.get<{ kind: ReactionAnswer['reaction'] }>(
        sql`SELECT kind FROM reaction WHERE postId = ${post.id} AND userId = ${viewer.id}`,
      );
      // Stands before the check for closed sheep, so that a sheep for any other kind of post is
      // refused and not quietly answered with the present state.
      if (kind === 'sheep' && post.kind !== 'sleep_start') throw new Refusal(422, 'Sheep are for sleepers.');
      const isHeld = held?.kind === kind;
      // Whoever is up again takes no more sheep.
      if ((kind === 'sheep' && sheepClosed) || value === isHeld) {
        // Nothing is written or notified here. Whoever holds another kind and sends a sheep with
        // `value` false gets that other kind back as the answer, and keeps it.
        return { reaction: held?.kind ?? null, sheepClosed };
      }
      // Shared by `notify` and `withdraw`, so that a reaction taken back names the same deed as
      // the one that was announced.
      const deed = { type: 'reaction', actorId: viewer.id, postId: post.id } as const;
      if (isHeld) {
        await store.run(sql`DELETE FROM reaction WHERE postId = ${post.id} AND userId = ${viewer.id}`);
        await withdraw(house, deed);
        return { reaction: null, sheepClosed };
      }
      // About one sheep in ten is black. The draw is made at each insert, so a sheep taken back
      // and given again is drawn anew.
      const isBlack = kind === 'sheep' && Math.random() < 0.1;
      await store.run(sql`INSERT OR REPLACE INTO reaction (postId, userId, kind, isBlack, createdAt)
        VALUES (${post.id}, ${viewer.id}, ${kind}, ${isBlack}, ${clock.date()})`);
      await notify(house, { ...deed, to: post.authorId, content: kind });
      return { reaction: kind, sheepClosed };
    }),
  );

  app.post<PostPath>('/api/mobile/posts/:id/rezemb', async (request) => {
    const { viewer } = request;
    const row = await visiblePost(store, viewer, request.params.id);
    const [post] = await toPosts(house, viewer, [row]);
    if (!isRezembable(post, viewer)) throw new Refusal(422, 'This post cannot be shared.');
    // Two taps at the same moment are one re-post; a deleted one makes room for the next, but not for a late try.
    return once(store, attemptOf(request, 'rezemb', post.id), async () => {
      const held = await store.get<{ id: string }>(
        sql`SELECT id FROM post WHERE rezembOf = ${post.id} AND authorId = ${viewer.id} AND deletedAt IS NULL`,
      );
      if (held) return { postId: held.id };
      // The same type, actor and original are named by the `withdraw` in the delete route; a
      // change here must be made there too.
      await notify(house, { type: 'post_rezemb', actorId: viewer.id, postId: post.id, to: row.authorId });
      return { postId: await addPost(store, { authorId: viewer.id, kind: 'post', rezembOf: post.id }) };
    });
  });

  /** Its maker no longer sees a re-post whose original was closed, and it would be back once that opens again. */
  const ownPost = (viewer: Viewer, id: string) =>
    store.get<PostRow>(
      sql`SELECT ${POST_COLUMNS} FROM post WHERE id = ${id} AND authorId = ${viewer.id} AND deletedAt IS NULL`,
    );

  /** A post that its author has deleted while the rest of its chain stands, perhaps without hearing of it. */
  const deletedPart = (viewer: Viewer, id: string) =>
    store.get<PostRow>(sql`SELECT ${POST_COLUMNS} FROM post
      WHERE id = ${id} AND deletedAt IS NOT NULL AND (authorId = ${viewer.id} OR ${viewer.isAdmin})
        AND EXISTS (SELECT 1 FROM post AS part WHERE part.chainId = post.chainId AND part.deletedAt IS NULL)`);

  app.delete<PostPath & { Querystring: { thread?: string } }>('/api/mobile/posts/:id', (request) =>
    store.transaction(async () => {
      const { viewer, params } = request;
      const isWhole = request.query.thread === '1';
      // The order matters. For a whole thread, a part that is deleted already still leads to the
      // rest of its chain. Then comes the viewer's own post, even one that they can no longer see,
      // and last a post by somebody else, for which the author check below follows.
      const post =
        (isWhole && (await deletedPart(viewer, params.id))) ||
        (await ownPost(viewer, params.id)) ||
        (await visiblePost(store, viewer, params.id));
      if (!viewer.isAdmin) {
        if (post.authorId !== viewer.id) throw new Refusal(403, 'Only its author can delete this post.');
        if (SLEEP_KINDS.includes(post.kind)) throw new Refusal(403, 'Sleep posts cannot be deleted.');
      }
      const { authorId, chainId, rezembOf } = post;
      if (rezembOf) await withdraw(house, { type: 'post_rezemb', actorId: authorId, postId: rezembOf });
      const now = clock.date();
      if (isWhole) {
        // Parts that were deleted earlier keep their own date, and every part keeps its chainId,
        // since no successor is needed.
        await store.run(
          sql`UPDATE post SET deletedAt = ${now} WHERE chainId = ${chainId} AND deletedAt IS NULL`,
        );
        return { ok: true };
      }
      // A chain that loses its first post goes on: the next one takes its place, for the same people.
      const first = sql`(SELECT id FROM post WHERE chainId = ${chainId} AND deletedAt IS NULL
        ORDER BY createdAt LIMIT 1)`;
      // `first` is worked out again in each statement, so the deletion must come first, and
      // recipients and mutes must be copied before the chainId changes. With A, B and C in a chain
      // and A deleted, `first` is B, and all three rows get B as their chainId. With B deleted,
      // `first` is A and the chain keeps its id. If nothing is left, `coalesce` keeps the old id.
      // Being hidden passes on only from a deleted first post.
      await store.batch([
        sql`UPDATE post SET deletedAt = ${now} WHERE id = ${post.id}`,
        sql`INSERT OR IGNORE INTO postRecipient SELECT ${first}, userId FROM postRecipient WHERE chainId = ${chainId}`,
        sql`INSERT OR IGNORE INTO mutedPost SELECT userId, ${first} FROM mutedPost WHERE chainId = ${chainId}`,
        sql`UPDATE post SET hidden = 1 WHERE id = ${first} AND ${post.id === chainId && post.hidden === 1}`,
        sql`UPDATE post SET chainId = coalesce(${first}, chainId) WHERE chainId = ${chainId}`,
        moveChain(post.id),
      ]);
      // Must follow the batch: it looks for people whose joining posts all have a deletedAt, and
      // gives them an unlisted one.
      if (post.kind === 'joined') await keepFindable(store);
      return { ok: true };
    }),
  );

  app.get<PostPath & { Querystring: { all?: string } }>('/api/mobile/posts/:id/seers', async (request) => {
    const { viewer } = request;
    const post = await visiblePost(store, viewer, request.params.id);
    // In SQLite a negative LIMIT means no limit.
    const limit = request.query.all === '1' ? -1 : SHORT_LIST;
    // The inner query picks the latest seers and the outer one turns them round: of 30, the last
    // 25 come back, oldest first. A reaction that the viewer may not see leaves its emoji null
    // without dropping the seer by itself. AND binds tighter than OR in the last condition, so
    // whoever captured the post is listed even if they hide their views.
    const seers = await store.all<{ captured: number }>(
      sql`SELECT userId, displayName, name, username, avatarUrl, emoji, captured FROM (
          SELECT user.id AS userId, displayName, name, username, image AS avatarUrl, reaction.kind AS emoji,
            captured, at
          FROM seen JOIN user ON user.id = seen.userId JOIN post ON post.id = seen.postId
            LEFT JOIN reaction ON reaction.postId = seen.postId AND reaction.userId = seen.userId
              AND ${isDeedShown(viewer, sql`seen.userId`)}
          WHERE seen.postId = ${post.id} AND seen.userId NOT IN ${hiddenFrom(viewer.id)}
            AND (${mayKnow(viewer, sql`seen.userId`)} OR reaction.kind IS NOT NULL)
            AND (captured OR NOT ${hidesViews(sql`seen.userId`, post.authorId)} AND ${isStillFor(sql`seen.userId`)})
          ORDER BY at DESC LIMIT ${limit})
        ORDER BY at`,
    );
    return { seers: seers.map(({ captured, ...seer }) => ({ ...seer, screenshotted: captured === 1 })) };
  });

  app.get<{ Params: { id: string; number: string } }>(
    '/api/mobile/posts/:id/photos/:number',
    async (request, reply) => {
      const { viewer } = request;
      const post = await visiblePost(store, viewer, request.params.id);
      const { imageUrl, extraImageUrls }: PostDetails = JSON.parse(post.details);
      // Numbered as in `withAddresses`: 0 is imageUrl and the extra ones begin at 1, so 2 is the
      // second extra photo. A number out of range, or one that is no number, gives undefined and
      // ends in the refusal below.
      const photo = [imageUrl, ...(extraImageUrls ?? [])][Number(request.params.number)];
      // Seeing a post is not enough for its picture, which may come from another post. Both
      // failures get the same answer.
      const isShown = await store.get(
        sql`SELECT 1 FROM post WHERE post.id = ${post.id} AND ${passesOn(viewer)}`,
      );
      if (!photo || !isShown) throw notFound('This photo is no longer available.');
      return sendFile(reply.header('x-zemb-viewer', viewer.username), house, photo);
    },
  );
}
