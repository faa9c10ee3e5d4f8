import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { PREFERENCES, type SentPreferences } from '@/core/preferences/preferenceMerge';
import type { House } from '../base/house';
import { Refusal, read } from '../base/refusal';
import { schemaOf } from '../base/schema';
import { type Sql, sql } from '../base/sql';
import type { Store } from '../base/store';
import type { Viewer } from '../base/viewer';

/** What an account may see and what it has chosen. */
export const tables = `
  CREATE TABLE feature (
    name TEXT NOT NULL,
    userId TEXT REFERENCES user ON DELETE CASCADE,
    enabled INTEGER NOT NULL
  );
  CREATE UNIQUE INDEX featureOnce ON feature (coalesce(userId, ''), name);
  CREATE TABLE preference (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    name TEXT NOT NULL,
    value TEXT NOT NULL,
    PRIMARY KEY (userId, name)
  ) WITHOUT ROWID;
  CREATE TABLE reminder (
    id TEXT PRIMARY KEY,
    title TEXT NOT NULL,
    body TEXT NOT NULL,
    dismissLabel TEXT NOT NULL,
    titleAr TEXT NOT NULL,
    bodyAr TEXT NOT NULL,
    dismissLabelAr TEXT NOT NULL
  );
`;

/** Features that the app keeps hidden until they are switched on. Those it shows by itself need no entry. */
const SWITCHED_ON = [
  'game_jump_run',
  'share_cards',
  'post_audience_change',
  'premium_card_creator',
  'integrated_threads',
];

/** The switches of one account: its own before everybody's, and both before the defaults. */
export async function featuresOf(store: Store, viewer: Viewer): Promise<Record<string, boolean>> {
  const switches = await store.all<{ name: string; enabled: number }>(
    sql`SELECT name, enabled FROM feature WHERE coalesce(userId, '') IN ('', ${viewer.id}) ORDER BY userId`,
  );
  return {
    ...Object.fromEntries(SWITCHED_ON.map((name) => [name, true])),
    girls_only_search: viewer.gender === 'female',
    audience_girls_only: viewer.gender === 'female',
    audience_men_only: viewer.gender === 'male',
    ...Object.fromEntries(switches.map(({ name, enabled }) => [name, enabled === 1])),
  };
}

export async function switchFeature(
  store: Store,
  name: string,
  enabled: boolean,
  userId?: string,
): Promise<void> {
  await store.run(
    sql`INSERT OR REPLACE INTO feature (name, userId, enabled) VALUES (${name}, ${userId}, ${enabled})`,
  );
}

/** Keeps the JSON type of each value: the app compares what it reads strictly. */
async function preferencesOf(store: Store, userId: string): Promise<Record<string, unknown>> {
  const rows = await store.all<{ name: string; value: string }>(
    sql`SELECT name, value FROM preference WHERE userId = ${userId}`,
  );
  return Object.fromEntries(rows.map(({ name, value }) => [name, JSON.parse(value)]));
}

export const setPreferences = (store: Store, userId: string, values: Record<string, unknown>) =>
  store.batch(
    Object.entries(values).map(
      ([name, value]) =>
        sql`INSERT OR REPLACE INTO preference (userId, name, value) VALUES (${userId}, ${name}, ${JSON.stringify(value)})`,
    ),
  );

/**
 * Whether a member of staff stays off the list of those who saw an author's post, as a condition. The choice of somebody who
 * has left the staff counts no more.
 */
export const hidesViews = (person: Sql | string, authorId: Sql | string) =>
  sql`(EXISTS (SELECT 1 FROM preference JOIN user AS staff ON staff.id = preference.userId AND staff.isAdmin
      WHERE preference.userId = ${person} AND preference.name = 'hideViewsFromNonFriends' AND value = 'true')
    AND NOT EXISTS (SELECT 1 FROM friendship WHERE friendship.userId = ${authorId} AND friendId = ${person}))`;

/** Whether somebody reads Arabic: by the language that they chose in the app, else by the one of their sign-up. */
export async function readsArabic(
  store: Store,
  { id, locale }: Pick<Viewer, 'id' | 'locale'>,
): Promise<boolean> {
  const { locale: chosen = locale } = await preferencesOf(store, id);
  return String(chosen).startsWith('ar');
}

const MOST_PREFERENCES = 100;
const TOO_MANY = 'That is more settings than an account can hold.';

const changes = schemaOf<SentPreferences>()(
  z.object({
    settings: z
      .record(z.string().regex(/^[A-Za-z]{1,40}$/), z.union([z.string().max(200), z.number(), z.boolean()]))
      .refine((settings) => Object.keys(settings).length <= MOST_PREFERENCES, TOO_MANY),
  }),
);

export function routes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get('/api/mobile/features', async (request) => ({
    features: await featuresOf(store, request.viewer),
  }));

  app.get(PREFERENCES, async (request) => {
    const { id } = request.viewer;
    return { userId: id, settings: await preferencesOf(store, id) };
  });

  app.post(PREFERENCES, async (request) => {
    const { id, isAdmin } = request.viewer;
    const { settings } = read(changes, request.body);
    if (settings.hideViewsFromNonFriends && !isAdmin)
      throw new Refusal(403, 'Only staff can hide their views.');
    await store.transaction(async () => {
      await setPreferences(store, id, settings);
      if (Object.keys(await preferencesOf(store, id)).length > MOST_PREFERENCES)
        throw new Refusal(400, TOO_MANY);
    });
    return { ok: true };
  });

  app.get('/api/mobile/in-app-reminder', async (request) => {
    const { viewer } = request;
    const isArabic = await readsArabic(store, viewer);
    const reminder = await store.get(
      isArabic
        ? sql`SELECT id, titleAr AS title, bodyAr AS body, dismissLabelAr AS dismissLabel FROM reminder`
        : sql`SELECT id, title, body, dismissLabel FROM reminder`,
    );
    return { reminder: reminder ?? null };
  });
}
