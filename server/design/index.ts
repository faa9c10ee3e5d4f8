/*
 * Keeps the published design in a single row, hands it to clients, and takes the answers to the
 * forms on its pages. Both routes read the design through currentPublication, which falls back to
 * the built-in one until something has been published. An answer is checked against the pages that
 * its sender may see, told to the support in words, and then stored under the id which that
 * telling returned.
 */
import { createHash } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { isCatalogKey } from '@/design/catalog';
import {
  type FormSubmission,
  type PageForm,
  type RemotePage,
  resolveFormSubmission,
  twinText,
} from '@/design/publication/pages';
import { type RemotePublication, surfaceConfig, validateRemoteConfig } from '@/design/publication/schema';
import { clock } from '../base/clock';
import { PUBLIC } from '../base/gate';
import type { Area, House } from '../base/house';
import { attemptOf, once } from '../base/once';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { featuresOf, readsArabic } from '../settings/settings';
import { tellSupport } from '../support';
import { publication as builtIn } from './publication';

/** The published design, and the answers to the forms on its pages, which the support reads. */
const tables = `
  CREATE TABLE publication (id INTEGER PRIMARY KEY CHECK (id = 1), body TEXT NOT NULL);
  CREATE TABLE pageAnswer (
    id TEXT PRIMARY KEY,
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    page TEXT NOT NULL,
    form TEXT NOT NULL,
    answers TEXT NOT NULL,
    createdAt TEXT NOT NULL
  );
`;

export async function currentPublication(store: Store): Promise<RemotePublication> {
  const stored = await store.get<{ body: string }>(sql`SELECT body FROM publication`);
  // The body is parsed without another check, since publish stores only what passed validation.
  return stored ? JSON.parse(stored.body) : builtIn;
}

/** Phones refuse a publication whole for one wrong value, so it is judged by their own rules first. */
export async function publish(store: Store, next: unknown): Promise<void> {
  const checked = validateRemoteConfig(next, isCatalogKey);
  if (!checked.ok) throw new Refusal(422, checked.error);
  // The fixed id makes each publication replace the last; the table's CHECK allows no second row.
  // What is stored is the validated value, not the input.
  await store.run(
    sql`INSERT OR REPLACE INTO publication (id, body) VALUES (1, ${JSON.stringify(checked.value)})`,
  );
}

/** What somebody answered, as the page asked it. */
function wordsOf(pages: RemotePage[], { pageSlug, formId, answers }: FormSubmission, locale: string): string {
  // The `!` here and below hold only if `pages` is the same list that resolveFormSubmission
  // accepted the answer against.
  const page = pages.find(({ slug }) => slug === pageSlug)!;
  const form = page.blocks.find((block): block is PageForm => block.type === 'form' && block.id === formId)!;
  // Lines follow the order of the form, and fields without an answer are left out.
  const lines = form.fields
    .filter(({ key }) => answers[key])
    .map((field) => {
      // A choice is told by its label: "friday" for the game night becomes "Evening: Friday" under
      // the title "Game night". Text that matches no option is told as it was written.
      const option = field.options?.find(({ value }) => value.trim() === answers[field.key]);
      const answer = option ? twinText(option, 'label', locale) : answers[field.key];
      return `${twinText(field, 'label', locale)}: ${answer}`;
    });
  return [twinText(page, 'title', locale), ...lines].join('\n');
}

/**
 * `answers` stays unknown here because its fields depend on the form; resolveFormSubmission judges
 * them.
 */
const submission = schemaOf<FormSubmission>()(
  z.object({ pageSlug: z.string(), formId: z.string(), answers: z.unknown() }),
);

function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get('/api/client-config', PUBLIC, async (request, reply) => {
    const body = JSON.stringify(await currentPublication(store));
    // The hash is taken from the very text that is sent, so any change to the design changes the
    // tag. The quotation marks belong to the tag.
    const tag = `"${createHash('sha1').update(body).digest('base64url')}"`;
    reply.header('etag', tag).header('cache-control', 'no-cache');
    // A "W/" in front marks a weak tag and is ignored for the comparison. The headers are set
    // before this line so that a 304 carries them too.
    if (request.headers['if-none-match']?.replace(/^W\//, '') === tag) return reply.status(304).send();
    return reply.type('application/json').send(body);
  });

  app.post('/api/mobile/page-forms', async (request) => {
    const { viewer } = request;
    const sent = read(submission, request.body);
    const { pageSlug: page, formId: form, answers } = sent;
    const features = await featuresOf(store, viewer);
    const { pages = [] } = surfaceConfig(await currentPublication(store), 'android');
    // A page whose feature the viewer lacks is dropped before the answer is resolved, so its form
    // cannot be answered by naming its slug.
    const seen = pages.filter(({ requiresFeature }) => !requiresFeature || features[requiresFeature]);
    const result = resolveFormSubmission(seen, { page, form, answers });
    if (!result.ok) throw new Refusal(400, result.error);
    const locale = (await readsArabic(store, viewer)) ? 'ar' : 'en';
    await once<string>(store, attemptOf(request, 'pageAnswer', sent), async (earlier) => {
      const id = await tellSupport(house, viewer.id, wordsOf(seen, result.value, locale), earlier);
      // If a repeated attempt gets the same id back, its row is replaced instead of failing on the
      // primary key.
      await store.run(sql`INSERT OR REPLACE INTO pageAnswer (id, userId, page, form, answers, createdAt)
        VALUES (${id}, ${viewer.id}, ${page}, ${form}, ${JSON.stringify(result.value.answers)}, ${clock.date()})`);
      return id;
    });
    return { ok: true };
  });
}

function testRoutes(door: FastifyInstance, { store }: House) {
  // Goes through publish, so a test's design must pass the same validation or is refused with 422.
  door.post('/publication', async (request) => {
    await publish(store, request.body);
    return { ok: true };
  });
}

export const design: Area = { tables, routes, testRoutes };
