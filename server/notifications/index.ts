/*
 * Joins the inbox's parts into one area: its tables, its routes, the demo's content and a check
 * that runs each minute. The list is read in pages with a cursor, through the same entriesFor that
 * answers whether there is news, so both follow the same rules on blocks and audiences.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { NotificationPage, SentReading } from '@/inbox/notification';
import { clock, MINUTE } from '../base/clock';
import type { Area, House } from '../base/house';
import { isBehind, pageOf } from '../base/paging';
import { read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import { seedInboxes } from './demo';
import { entriesFor, IS_LATEST } from './entries';
import { endSignedOut, newsRoutes, newsTables, signalNews } from './news';
import { tables } from './notify';

const PAGE = 30;

const reading = schemaOf<SentReading>()(z.object({ action: z.literal('read') }));

function routes(app: FastifyInstance, house: House) {
  newsRoutes(app, house);

  app.get<{ Querystring: { before?: string } }>(
    '/api/mobile/notifications',
    async ({ viewer, query }): Promise<NotificationPage> => {
      const isOlder = isBehind(query.before, sql`notification.createdAt`, sql`notification.id`);
      // These conditions belong in the query and not after it: rows dropped later would already
      // have used up the limit and left a page short.
      const wanted = sql`${isOlder} AND notification.type != 'table_nudge' AND ${IS_LATEST}`;
      // The 31st entry is there for pageOf to see that another page follows.
      const found = await entriesFor(house, viewer, wanted, PAGE + 1);
      const { rows, nextCursor } = pageOf(found, PAGE, ({ createdAt }) => createdAt);
      return { notifications: rows, nextCursor };
    },
  );

  app.post('/api/mobile/notifications', async ({ viewer, body }) => {
    read(reading, body);
    // Reaches every unread row, also the earlier reactions that the list folds into the latest
    // one.
    await house.store.run(sql`UPDATE notification SET read = 1 WHERE userId = ${viewer.id} AND read = 0`);
    signalNews(house, 'inbox', [viewer.id]);
    return { ok: true };
  });
}

export const notifications: Area = {
  tables: tables + newsTables,
  routes,
  demo: seedInboxes,
  // A line whose sign-in has ended is thus closed within about a minute, even if no signal is sent
  // to it.
  start: (house) => clock.every(MINUTE, () => endSignedOut(house)),
};
