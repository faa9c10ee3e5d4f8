import type { FastifyInstance } from 'fastify';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { signalNews } from '../notifications/news';
import type { PostPath } from '../timeline/postActions';

/** Whoever has a post open sees at once what others say and do there, by whichever route. */
export function routes(app: FastifyInstance, house: House) {
  app.addHook('onResponse', async ({ method, routeOptions, params }, { statusCode }) => {
    const isChange = method !== 'GET' && statusCode < 300;
    if (!isChange || !routeOptions.url?.startsWith('/api/mobile/posts/:id')) return;
    const { id } = params as PostPath['Params'];
    const readers = await house.store.all<{ userId: string }>(sql`SELECT userId FROM seen WHERE postId = ${id}
      UNION SELECT authorId FROM post WHERE id = ${id}`);
    const ids = readers.map(({ userId }) => userId);
    signalNews(house, 'posts', ids);
  });
}
