import type { FastifyInstance, FastifyRequest } from 'fastify';
import { type GivenUp, TRY_HEADER } from '@/core/outgoing/key';
import type { PostAudience } from '@/timeline/post';
import type { House } from '../base/house';
import { attemptOf, giveUp, heldUnder, keyIn, note, once } from '../base/once';
import { gone } from '../base/refusal';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import type { PostRow } from './posts';

export interface Published {
  postId: string;
  /** The further parts of a thought that was sent with them. */
  partIds?: string[];
}

interface Reach {
  audience: PostAudience;
  recipientIds: string[];
}

/** As it is kept under its key, with the reach that its writer asked for. Older apps have left the post alone. */
interface Sent extends Published, Partial<Reach> {
  /** The try that it came with. */
  version?: number;
}

/** The post as it is now, whatever was done to it since it came. */
async function standing(store: Store, postId: string) {
  const post = await store.get<Pick<PostRow, 'audience' | 'editedAt'> & { recipients: string }>(
    sql`SELECT audience, editedAt, (SELECT json_group_array(userId) FROM postRecipient
        WHERE chainId = post.chainId) AS recipients
      FROM post WHERE id = ${postId} AND deletedAt IS NULL`,
  );
  return post && { ...post, recipientIds: JSON.parse(post.recipients) as string[] };
}

const isReach = (one: Reach, { audience = one.audience, recipientIds = one.recipientIds }: Partial<Reach>) =>
  one.audience === audience && one.recipientIds.join() === recipientIds.join();

/**
 * Publishes a post unless it is out. Its writer may not have heard of an earlier try, and may since have deleted or
 * changed what came of it, from here or from another device. `work` is given what it is to replace, if anything.
 */
export async function publishOnce(
  { store }: House,
  request: FastifyRequest,
  post: Reach & { idempotencyKey: string },
  work: (reach: Reach, earlier?: Published) => Promise<Published>,
): Promise<{ postId: string; wasOut?: true }> {
  const attempt = attemptOf(request, 'post', post, post.idempotencyKey);
  const header = request.headers[TRY_HEADER.toLowerCase()]?.toString();
  // Older apps mean every try as a correction of the last.
  if (!header) {
    const { postId } = await once<Published>(store, attempt, (earlier) => work(post, earlier));
    return { postId };
  }
  const version = Number.parseInt(header, 10) || 0;
  const [, first = version] = /replaces ?(\d*)/.exec(header) ?? [];
  const byItself = header.includes('byItself');

  return store.transaction(async () => {
    const held = await heldUnder<Sent>(store, attempt);
    const { version: newest = 0, ...earlier } = held?.earlier ?? { postId: '' };
    if (version < newest && !byItself) throw gone('This is no longer available.');
    const there = held && (await standing(store, earlier.postId));
    const isSame = held && (held.isSame || version <= newest);
    const isReplaced = held && Number(first) <= newest;
    const isOut = byItself ? isSame || (isReplaced && (!there || there.editedAt)) : isSame && there;
    if (isOut) return { postId: earlier.postId, wasOut: true };

    const replaced = isReplaced && there;
    // What was narrowed on another device stays so, unless its writer has chosen anew.
    const reach = replaced && isReach(post, earlier) ? there : post;
    const made = await work(reach, replaced ? earlier : undefined);
    const { audience, recipientIds } = post;
    await note(store, attempt, { ...made, version, audience, recipientIds } satisfies Sent);
    return { postId: made.postId };
  });
}

export function routes(app: FastifyInstance, { store }: House) {
  /** Nothing comes under this key any more. Tells of the post that has, for its writer to decide about. */
  app.delete('/api/mobile/posts', async ({ viewer, query }): Promise<GivenUp> => {
    const earlier = await giveUp<Published>(store, { userId: viewer.id, action: 'post', key: keyIn(query) });
    if (!earlier || !(await standing(store, earlier.postId))) return {};
    return { postId: earlier.postId, isThread: !!earlier.partIds?.length };
  });
}
