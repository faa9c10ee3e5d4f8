/**
 * The door for tests, there only with TEST_DOOR=1. A browser test begins with an empty store and makes what
 * it needs; everything else it does through the app.
 *
 *   POST /test/reset        { seed?: 'demo' }                     empties the store, then fills it if asked
 *   POST /test/people       { people: [{ username, displayName?, gender?, locale?, image?, note?, … }] }
 *                           → { ids: { [username]: id } }         all are friends of each other unless
 *                                                                 `strangers: true`; password "demo-evening"
 *   POST /test/part         { one, other, block? }                ids of two friends who are none any more
 *   POST /test/features     { name, enabled, username? }          for one account, or for everybody
 *   POST /test/publication  a whole publication                   judged by the app's own rules
 *   POST /test/reminder     { id, title, body, dismissLabel }
 *   GET  /test/outbox       → { letters: [{ to, subject, secret }] }, oldest first
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { createPerson, type NewPerson } from './demo/people';
import { seedDemo } from './demo/seed';
import { publish } from './design';
import type { House } from './house';
import { befriend, part } from './people';
import { Refusal, read } from './refusal';
import { switchFeature } from './settings';
import { sql } from './store';

const newPeople = z.object({
  people: z.array(z.looseObject({ username: z.string() }) as unknown as z.ZodType<NewPerson>),
  strangers: z.boolean().optional(),
});
const parting = z.object({ one: z.string(), other: z.string(), block: z.boolean().optional() });
const feature = z.object({ name: z.string(), enabled: z.boolean(), username: z.string().optional() });
const reminder = z.object({ id: z.string(), title: z.string(), body: z.string(), dismissLabel: z.string() });

export function testDoor(app: FastifyInstance, house: House) {
  const { store, outbox } = house;

  app.post('/test/reset', async (request) => {
    const { seed } = read(z.object({ seed: z.enum(['demo']).optional() }), request.body);
    const tables = await store.all<{ name: string }>(
      sql`SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'`,
    );
    await store.client.migrate(tables.map(({ name }) => `DELETE FROM "${name}"`));
    outbox.letters = [];
    if (seed) await seedDemo(house);
    return { ok: true };
  });

  app.post('/test/people', async (request) => {
    const { people, strangers } = read(newPeople, request.body);
    const ids: Record<string, string> = {};
    for (const person of people) ids[person.username] = await createPerson(house, person);
    const all = Object.values(ids);
    if (!strangers) {
      for (const [index, one] of all.entries()) {
        for (const other of all.slice(index + 1)) await befriend(store, one, other);
      }
    }
    return { ids };
  });

  app.post('/test/part', async (request) => {
    const { one, other, block } = read(parting, request.body);
    await part(store, one, other, { block });
    return { ok: true };
  });

  app.post('/test/features', async (request) => {
    const { name, enabled, username } = read(feature, request.body);
    const person =
      username && (await store.get<{ id: string }>(sql`SELECT id FROM user WHERE username = ${username}`));
    if (username && !person) throw new Refusal(404, `There is nobody called ${username}.`);
    await switchFeature(store, name, enabled, person ? person.id : '');
    return { ok: true };
  });

  app.post('/test/publication', async (request) => {
    await publish(store, request.body);
    return { ok: true };
  });

  app.post('/test/reminder', async (request) => {
    const { id, title, body, dismissLabel } = read(reminder, request.body);
    await store.run(sql`INSERT INTO reminder (id, title, body, dismissLabel, titleAr, bodyAr, dismissLabelAr)
      VALUES (${id}, ${title}, ${body}, ${dismissLabel}, ${title}, ${body}, ${dismissLabel})`);
    return { ok: true };
  });

  app.get('/test/outbox', async () => ({ letters: outbox.letters }));
}
