/*
 * Answers the app's status screen and starts the checks that supply its records. One address
 * serves three views, tried in this order: a single incident, the history, and otherwise a page of
 * the overview. They share one list of outages, oldest first, an order on which the overview's
 * sums depend.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { OLDEST_PAGE, type StatusReport } from '@/support/status/report';
import { clock } from '../base/clock';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { sql } from '../base/sql';
import { readsArabic } from '../settings/settings';
import { incidentOf, overviewOf } from './report';
import { CHECK_EVERY, check, type Outage, tables, type Watch } from './watch';
import { wordsIn } from './words';

const MOST_IN_HISTORY = 100;

const question = z.object({
  incident: z.string().optional(),
  history: z.string().optional(),
  page: z.coerce.number().int().min(0).max(OLDEST_PAGE).default(0),
});

function routes(app: FastifyInstance, { store }: House) {
  app.get('/api/mobile/status', async ({ viewer, query }): Promise<StatusReport> => {
    const { incident, history, page } = read(question, query);
    const words = wordsIn((await readsArabic(store, viewer)) ? 'ar' : 'en');
    const outages = await store.all<Outage>(sql`SELECT * FROM outage ORDER BY startedAt`);
    if (incident) {
      const outage = outages.find(({ id }) => id === incident);
      // For an unknown id the field is undefined, which JSON leaves out, so the answer is an empty
      // object and not an error.
      return { incident: outage && incidentOf(outage, words) };
    }
    if (history === 'true') {
      // The list ascends, so the newest are at its end; they are turned round to come first.
      const newest = outages.slice(-MOST_IN_HISTORY).reverse();
      return { incidents: newest.map((outage) => incidentOf(outage, words)) };
    }
    // The first check is made before the first request is heard.
    const watch = (await store.get<Watch>(sql`SELECT since, checkedAt FROM statusWatch`))!;
    return overviewOf({ watch, outages, now: clock.now() }, page, words);
  });
}

export const status: Area = {
  tables,
  routes,
  start: (house) => clock.everyFromNow(CHECK_EVERY, () => check(house)),
};
