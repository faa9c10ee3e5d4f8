/*
 * Changes a post that already exists, one property per request. The route finds the post as the
 * viewer may see it, reads the body against `patch` and hands both to `change`, all in one
 * transaction. `change` picks the branch by the single key present; new words go on to `rewrite`
 * and a new audience to `readdress`, as these need checks of their own. Some settings belong to
 * one part, others to the whole chain, which shows in whether a statement matches `id` or
 * `chainId`.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { PostPatch } from '@/post/postDetail';
import { ALL_AUDIENCES, isWritten, type PostAudience } from '@/timeline/post';
import { clock } from '../base/clock';
import type { House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';
import { notifyMentioned } from '../notifications/mentions';
import { originalOf } from '../timeline/access';
import { checkAudience, checkCircle, checkReach } from '../timeline/audiences';
import type { PostPath } from '../timeline/postActions';
import { type PostDetails, type PostRow, visiblePost, wordsOf } from '../timeline/posts';
import { LIMITS, tooLong } from '../timeline/sentPost';
import { keepUnseen } from './readers';
import { checkFeature, mute } from './rights';

/**
 * Strict objects refuse extra keys, so a body with both `hidden` and `commentsDisabled` fits no
 * member and fails. `change` relies on this when it tests for one key after another. Words are
 * trimmed before their length is checked, so blanks alone are refused.
 */
const patch = schemaOf<PostPatch>()(
  z.union([
    z.strictObject({ audience: z.enum(ALL_AUDIENCES) }),
    z.strictObject({ commentsDisabled: z.boolean() }),
    z.strictObject({ hidden: z.boolean() }),
    z.strictObject({ profilePinned: z.boolean() }),
    z.strictObject({ timelinePinned: z.boolean() }),
    z.strictObject({ timelinePinHidden: z.literal(true) }),
    z.strictObject({ body: z.string().trim().min(1) }),
  ]),
);

async function rewrite(house: House, viewer: Viewer, post: PostRow, body: string) {
  const { store } = house;
  await checkFeature(store, viewer, 'post_editing');
  if (!isWritten(post)) throw new Refusal(422, 'This post cannot be edited.');
  const details: PostDetails = JSON.parse(post.details);
  // A photo or video of a check-in is held to the limit for text, not to that for captions.
  const isCaption = (post.kind === 'photo' || post.kind === 'video') && !details.locationIsCheckin;
  const most = isCaption ? LIMITS.photo : LIMITS.text;
  if (body.length > most) throw new Refusal(422, tooLong(most));
  // Unchanged words end here, so the post gets no `editedAt` and nobody is notified.
  if (body === post.body) return;
  // `words` is derived from the body and must be written along with it, or the two would disagree.
  await store.run(sql`UPDATE post SET body = ${body}, words = ${wordsOf(post.kind, body, details)},
    editedAt = ${clock.date()} WHERE id = ${post.id}`);
  await notifyMentioned(house, {
    actorId: viewer.id,
    postId: post.id,
    text: body,
    except: details.taggedUserIds,
  });
}

/** A chain has one audience. Photos and comments follow by themselves: their rules ask the post at every request. */
async function readdress(store: Store, viewer: Viewer, post: PostRow, audience: PostAudience) {
  await checkFeature(store, viewer, 'post_audience_change');
  // "Only me" also ends a choice of friends.
  if (audience === post.audience && audience !== 'lock') return;
  // All checks come before the first write. The reach is asked for every part of the chain that is
  // not deleted, since one part may stand in the way of the new audience for all of them.
  await checkAudience(store, viewer, audience);
  if (audience === 'inner_circle') await checkCircle(store, viewer.id);
  await checkReach(
    store,
    sql`SELECT ${originalOf(sql`post`)} FROM post WHERE post.chainId = ${post.chainId} AND post.deletedAt IS NULL`,
    audience,
  );
  await store.batch([
    sql`UPDATE post SET audience = ${audience} WHERE chainId = ${post.chainId}`,
    // Or "Only me" would later mean those for whom it was once written.
    sql`DELETE FROM postRecipient WHERE chainId = ${post.chainId}`,
  ]);
}

/**
 * The order of the branches carries the rights: muting is for any viewer who got the post, the
 * timeline pin for admins, and the rest for the author. The last statement handles the profile
 * pin. If chain B is pinned and A is to be, it touches the rows of both, and only those of A come
 * out true. Unpinning A touches A alone.
 */
async function change(house: House, viewer: Viewer, post: PostRow, asked: PostPatch): Promise<unknown> {
  const { store } = house;
  if ('timelinePinHidden' in asked) return store.run(mute(viewer, post));
  if ('timelinePinned' in asked) {
    if (!viewer.isAdmin) throw new Refusal(403, 'Only an admin can pin a post to the timeline.');
    await checkFeature(store, viewer, 'timeline_pin');
    // A timeline shows a chain by its first part.
    return store.run(
      sql`UPDATE post SET timelinePinned = ${asked.timelinePinned} WHERE chainId = ${post.chainId}`,
    );
  }
  // Holds for everything below, for admins too: one who is not the author is refused here. A
  // change open to others has to stand above this line.
  if (post.authorId !== viewer.id) throw new Refusal(403, 'Only its author can change this post.');
  if ('body' in asked) return rewrite(house, viewer, post, asked.body);
  if ('audience' in asked) return readdress(store, viewer, post, asked.audience);
  if ('hidden' in asked)
    return store.run(sql`UPDATE post SET hidden = ${asked.hidden} WHERE id = ${post.id}`);
  if ('commentsDisabled' in asked) {
    return store.run(sql`UPDATE post SET commentsDisabled = ${asked.commentsDisabled} WHERE id = ${post.id}`);
  }
  // A profile has one pin; it too shows a chain by its first part.
  return store.run(sql`UPDATE post SET profilePinned = ${asked.profilePinned} AND chainId = ${post.chainId}
    WHERE authorId = ${viewer.id} AND (chainId = ${post.chainId} OR (profilePinned AND ${asked.profilePinned}))`);
}

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.patch<PostPath>('/api/mobile/posts/:id', (request) =>
    store.transaction(async () => {
      // The post is looked up before the body is read, so the lookup decides first for somebody
      // who may not see the post.
      const { viewer, params } = request;
      const post = await visiblePost(store, viewer, params.id);
      const asked = read(patch, request.body);
      if ('timelinePinHidden' in asked) keepUnseen(request);
      await change(house, viewer, post, asked);
      return { ok: true };
    }),
  );
}
