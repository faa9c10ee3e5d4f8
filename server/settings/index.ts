/*
 * Joins the settings' tables and routes into one area of the server. The tables become a single
 * SQL text, and the four groups of routes are registered on the same app and house. The test
 * routes stand apart from these and write feature switches and reminders directly.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { Area, House } from '../base/house';
import { read } from '../base/refusal';
import { sql } from '../base/sql';
import { idCalled } from '../people/usernames';
import { commandRoutes } from './commands';
import * as credentials from './credentials';
import { exportRoutes } from './export/archive';
import * as extras from './extras';
import { routes, switchFeature, tables } from './settings';

const feature = z.object({ name: z.string(), enabled: z.boolean(), username: z.string().optional() });
const reminder = z.object({ id: z.string(), title: z.string(), body: z.string(), dismissLabel: z.string() });

function testRoutes(door: FastifyInstance, { store }: House) {
  // For one account, or for everybody.
  door.post('/features', async (request) => {
    const { name, enabled, username } = read(feature, request.body);
    // Without a username the switch belongs to no account, and it then holds for whoever has none
    // of their own by that name.
    await switchFeature(store, name, enabled, username ? await idCalled(store, username) : undefined);
    return { ok: true };
  });

  door.post('/reminder', async (request) => {
    const { id, title, body, dismissLabel } = read(reminder, request.body);
    // The Arabic columns may not be null, so they repeat the same text.
    await store.run(sql`INSERT INTO reminder (id, title, body, dismissLabel, titleAr, bodyAr, dismissLabelAr)
      VALUES (${id}, ${title}, ${body}, ${dismissLabel}, ${title}, ${body}, ${dismissLabel})`);
    return { ok: true };
  });
}

export const settings: Area = {
  tables: tables + credentials.tables + extras.tables,
  routes(app, house) {
    routes(app, house);
    commandRoutes(app, house);
    extras.routes(app, house);
    exportRoutes(app, house);
  },
  testRoutes,
};
