import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { SentPost } from '@/composer/draft/postRequest';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { signalNews } from '../notifications/news';
import { blockedBetween } from '../people/blocks';
import { isStillFor } from '../timeline/access';
import type { PostPath } from '../timeline/postActions';

const POSTS = '/api/mobile/posts';
const POST_PATH = `${POSTS}/:id`;

/** The post in a request's address, or the one whose thread it goes on with. */
function concerned({ routeOptions: { url }, params, body }: FastifyRequest): string | undefined {
  if (url?.startsWith(POST_PATH)) return (params as PostPath['Params']).id;
  return url === POSTS ? (body as Partial<SentPost> | undefined)?.continuesPostId : undefined;
}

const unseen = new WeakSet<FastifyRequest>();

/** Says of a request that its deed shows on the post to nobody else, as a report does not. */
export const keepUnseen = (request: FastifyRequest): void => void unseen.add(request);

/** Whoever has a post open sees at once what others say and do there, by whichever route. */
export function routes(app: FastifyInstance, house: House) {
  app.addHook('onResponse', async (request, { statusCode }) => {
    const id = concerned(request);
    if (!id || request.method === 'GET' || statusCode >= 300 || unseen.has(request)) return;
    // That may have shut somebody out, whose open page must hear of it. Of what is said there they hear no more.
    const isChanged = request.routeOptions.url === POST_PATH;
    const isOpen = sql`(${isStillFor(sql`reader.userId`)} AND NOT ${blockedBetween(sql`authorId`, sql`reader.userId`)})`;
    // Some look at it unseen, and take part all the same.
    const readers = await house.store.all<{ userId: string }>(sql`SELECT reader.userId FROM post
        JOIN (SELECT userId FROM seen WHERE postId = ${id} UNION SELECT userId FROM comment WHERE postId = ${id}) AS reader
      WHERE post.id = ${id} AND (${isChanged} OR ${isOpen})
      UNION SELECT authorId FROM post WHERE id = ${id}`);
    const ids = readers.map(({ userId }) => userId);
    signalNews(house, 'posts', ids);
    if (!isChanged) return;
    // Whoever was told of it reads there what it says now, or nothing more.
    const told = await house.store.all<{ userId: string }>(sql`SELECT DISTINCT userId FROM notification
      WHERE postId IN (SELECT part.id FROM post JOIN post AS part USING (chainId) WHERE post.id = ${id})`);
    signalNews(
      house,
      'inbox',
      told.map(({ userId }) => userId),
    );
  });
}
