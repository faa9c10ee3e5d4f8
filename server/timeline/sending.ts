import { isDeepStrictEqual } from 'node:util';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { type GivenUp, OUT_ALREADY, TRY_HEADER } from '@/core/outgoing/key';
import { readTry } from '@/core/outgoing/postTry';
import type { PostAudience } from '@/timeline/post';
import type { House } from '../base/house';
import { attemptOf, giveUp, heldUnder, keyIn, note, once } from '../base/once';
import { gone, Refusal } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { PostRow } from './posts';

export interface Published {
  postId: string;
  /** The further parts of a thought that was sent with them. */
  partIds?: string[];
}

interface Terms {
  audience: PostAudience;
  recipientIds: string[];
  commentsDisabled: boolean;
}

/** As it is kept under its key, with the terms that were asked for. Older apps have left the post alone. */
interface Sent extends Published, Partial<Terms> {
  /** The newest try found it out already. */
  wasOut?: true;
}

/** The post as it is now. */
async function standing(store: Store, postId: string) {
  const post = await store.get<PostRow & { recipients: string; preview: string }>(
    sql`SELECT audience, editedAt, commentsDisabled,
        coalesce(nullif(body, ''), details ->> 'location', details ->> 'targetTitle', '') AS preview,
        (SELECT json_group_array(userId) FROM postRecipient WHERE chainId = post.chainId) AS recipients
      FROM post WHERE id = ${postId} AND deletedAt IS NULL`,
  );
  const recipientIds: string[] = JSON.parse(post?.recipients ?? '[]');
  return post && { ...post, recipientIds, commentsDisabled: post.commentsDisabled === 1 };
}

/** What was changed on another device stays so, unless the writer has chosen anew since. */
function termsNow(asked: Terms, before: Partial<Terms>, there: Terms): Terms {
  const now = <Name extends keyof Terms>(name: Name): Terms[Name] =>
    isDeepStrictEqual(asked[name], before[name] ?? asked[name]) ? there[name] : asked[name];
  return {
    audience: now('audience'),
    recipientIds: now('recipientIds'),
    commentsDisabled: now('commentsDisabled'),
  };
}

/**
 * Publishes a post unless it is out. Its writer may not have heard of an earlier try, and may since have deleted or
 * changed what came of it, from here or from another device. `work` is given what it is to replace, if anything.
 */
export async function publishOnce(
  { store }: House,
  request: FastifyRequest,
  post: Terms & { idempotencyKey: string },
  work: (terms: Terms, earlier?: Published) => Promise<Published>,
): Promise<{ postId: string; wasOut?: true }> {
  const attempt = attemptOf(request, 'post', post, post.idempotencyKey);
  const header = request.headers[TRY_HEADER.toLowerCase()]?.toString();
  // Older apps mean every try as a correction of the last.
  if (!header) {
    const { postId } = await once<Published>(store, attempt, (earlier) => work(post, earlier));
    return { postId };
  }
  const { number, since, asks, byItself } = readTry(header);

  async function publish(terms: Terms, earlier?: Published) {
    const made = await work(terms, earlier);
    const { audience, recipientIds, commentsDisabled } = post;
    await note(store, attempt, { ...made, audience, recipientIds, commentsDisabled } satisfies Sent);
    return { postId: made.postId };
  }

  return store.transaction(async () => {
    const held = await heldUnder<Sent>(store, attempt);
    if (!held) return publish(post);
    const { earlier, isSame, newest } = held;
    const { postId } = earlier;
    if (number < newest && !byItself) throw gone('This is no longer available.');
    const there = await standing(store, postId);
    const isReplaced = since <= newest;
    const isOut = (isSame && there) || (byItself && isReplaced && (!there || there.editedAt));
    if (isOut) {
      // Should the app be closed over this answer, it sends the same once more, with its photos uploaded anew.
      if (number > newest && !byItself) await note(store, attempt, { ...earlier, wasOut: true });
      // A phone sends a try again by itself when its line has died over it: that is no news to its writer.
      return number === newest && !earlier.wasOut ? { postId } : { postId, wasOut: true };
    }
    if (isReplaced && there) return publish(termsNow(post, earlier, there), earlier);
    if (there && asks) throw new Refusal(409, 'It is out already.', OUT_ALREADY);
    return publish(post);
  });
}

export function routes(app: FastifyInstance, { store }: House) {
  /** Nothing comes under this key any more. Tells of the post that has, for its writer to decide about. */
  app.delete('/api/mobile/posts', async ({ viewer, query }): Promise<GivenUp> => {
    const earlier = await giveUp<Published>(store, { userId: viewer.id, action: 'post', key: keyIn(query) });
    const post = earlier && (await standing(store, earlier.postId));
    return post ? { postId: earlier.postId, isThread: !!earlier.partIds?.length, words: post.preview } : {};
  });
}
