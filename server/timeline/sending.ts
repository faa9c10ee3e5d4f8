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

/** As it is kept under its key. */
interface Sent extends Published {
  version?: number;
  audience?: PostAudience;
  /** It was for picked friends. */
  isPicked?: boolean;
}

const standing = (store: Store, postId: string) =>
  store.get<Pick<PostRow, 'audience' | 'editedAt'> & { isPicked: number }>(
    sql`SELECT audience, editedAt, EXISTS (SELECT 1 FROM postRecipient WHERE chainId = post.chainId) AS isPicked
      FROM post WHERE id = ${postId} AND deletedAt IS NULL`,
  );

/**
 * Publishes a post unless it is out. Its writer may not have heard of an earlier try, and may since have deleted or
 * changed what came of it, from here or from another device. `work` is given what it is to replace, if anything.
 */
export async function publishOnce(
  { store }: House,
  request: FastifyRequest,
  post: { idempotencyKey: string; audience: PostAudience; recipientIds: string[] },
  work: (
    earlier: Published | undefined,
    reach: { audience: PostAudience; recipientIds: string[] },
  ) => Promise<Published>,
): Promise<{ postId: string; wasOut?: true }> {
  const attempt = attemptOf(request, 'post', post, post.idempotencyKey);
  const header = request.headers[TRY_HEADER.toLowerCase()]?.toString();
  // Older apps mean every try as a correction of the last.
  if (!header) {
    const { postId } = await once<Published>(store, attempt, (earlier) => work(earlier, post));
    return { postId };
  }
  const version = Number.parseInt(header, 10) || 0;
  const [replaces, byItself] = ['replaces', 'byItself'].map((mark) => header.includes(mark));

  return store.transaction(async () => {
    const held = await heldUnder<Sent>(store, attempt);
    let replaced: Published | undefined;
    let { audience, recipientIds } = post;
    let isPicked = false;
    if (held) {
      const { earlier } = held;
      const { version: newest = 0 } = earlier;
      if (version < newest && !byItself) throw gone('This is no longer available.');
      const there = await standing(store, earlier.postId);
      const isSame = held.isSame || version <= newest;
      const isShut = there && earlier.isPicked && !there.isPicked;
      // What an older app has sent is without its audience.
      const isAsSent = there?.audience === (earlier.audience ?? there?.audience);
      const isUntouched = there && isAsSent && !isShut && !there.editedAt;
      if (isSame ? byItself || there : byItself && replaces && !isUntouched) {
        return { postId: earlier.postId, wasOut: true };
      }
      if (replaces && there) {
        replaced = earlier;
        // What was narrowed on another device stays so, unless its writer has chosen anew.
        if (audience === (earlier.audience ?? audience)) audience = there.audience;
        if (isShut) [recipientIds, isPicked] = [[], true];
      }
    }
    const { postId, partIds } = await work(replaced, { audience, recipientIds });
    const reached = await standing(store, postId);
    isPicked ||= reached?.isPicked === 1;
    const sent: Sent = { postId, partIds, version, audience: reached?.audience ?? audience, isPicked };
    await note(store, attempt, sent);
    return { postId };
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
