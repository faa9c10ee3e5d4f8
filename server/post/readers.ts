import type { FastifyInstance } from 'fastify';
import { isRecord } from '@/core/isRecord';
import { CAPTURE_KINDS } from '@/media/protected/captureKinds';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { signalNews } from '../notifications/news';
import type { PostPath } from '../timeline/postActions';

/** Nothing to the other readers, as reports are: it does not show on the post. */
const UNSEEN: unknown[] = ['mute', ...CAPTURE_KINDS];

/** Whoever has a post open sees at once what others say and do there, by whichever route. */
export function routes(app: FastifyInstance, house: House) {
  app.addHook('onResponse', async ({ method, routeOptions: { url }, params, body }, { statusCode }) => {
    if (method === 'GET' || statusCode >= 300 || !url?.startsWith('/api/mobile/posts/:id')) return;
    if (isRecord(body) && ('reason' in body || UNSEEN.includes(body.action))) return;
    const { id } = params as PostPath['Params'];
    const readers = await house.store.all<{ userId: string }>(sql`SELECT userId FROM seen WHERE postId = ${id}
      UNION SELECT authorId FROM post WHERE id = ${id}`);
    const ids = readers.map(({ userId }) => userId);
    signalNews(house, 'posts', ids);
  });
}
