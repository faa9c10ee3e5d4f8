import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { signalNews } from '../notifications/news';
import type { PostPath } from '../timeline/postActions';

const unseen = new WeakSet<FastifyRequest>();

/** Says of a request that its deed shows on the post to nobody else, as a report does not. */
export const keepUnseen = (request: FastifyRequest): void => void unseen.add(request);

/** Whoever has a post open sees at once what others say and do there, by whichever route. */
export function routes(app: FastifyInstance, house: House) {
  app.addHook('onResponse', async (request, { statusCode }) => {
    const isAbout = request.routeOptions.url?.startsWith('/api/mobile/posts/:id');
    if (!isAbout || request.method === 'GET' || statusCode >= 300 || unseen.has(request)) return;
    const { id } = request.params as PostPath['Params'];
    const readers = await house.store.all<{ userId: string }>(sql`SELECT userId FROM seen WHERE postId = ${id}
      UNION SELECT authorId FROM post WHERE id = ${id}`);
    const ids = readers.map(({ userId }) => userId);
    signalNews(house, 'posts', ids);
  });
}
