/*
 * Serves the catalogue's pictures under one route and fixes the day from which its dates are
 * counted. An address has to match the pattern of widths and names; posters of games are read from
 * disk, and the rest is drawn and kept in memory. On the first start the day is stored, and later
 * starts pass that stored day to `countFrom`.
 */
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import type { FastifyInstance } from 'fastify';
import { utcDay } from '@/core/time/dates';
import { clock } from '../base/clock';
import { networkOf, PUBLIC } from '../base/gate';
import type { Area } from '../base/house';
import { notFound } from '../base/refusal';
import { sql } from '../base/sql';
import { keptForever } from '../base/web';
import { drawInTurn } from '../files/drawing';
import { DEMO_PICTURES } from '../files/files';
import { GAMES } from '../outside/games';
import { drawPicture } from './art/pictures';
import { countFrom } from './invented';

/** Stands in for a film database's picture service: each picture is drawn when it is first asked for. */

const ADDRESS = /^w(92|154|185|342|500|780)\/(\d+|(?:\d+|actor|service)-\d{1,4})\.webp$/;
/** About ten kilobytes each. */
const MOST_KEPT = 1000;
/**
 * Holds promises and not finished bytes, so requests that arrive during a drawing wait for that
 * one instead of starting another.
 */
const kept = new Map<string, Promise<Buffer | undefined>>();

function pictureAt(address: string, who: string): Promise<Buffer | undefined> | undefined {
  const [, width, name] = ADDRESS.exec(address) ?? [];
  if (!name) return undefined;
  if (GAMES.some(({ id }) => id === name))
    return readFile(path.join(DEMO_PICTURES, 'posters', `${name}.webp`));
  if (!kept.has(address)) {
    // A Map keeps the order of insertion, so this drops the picture that was added first, even if
    // it was asked for a moment ago.
    if (kept.size >= MOST_KEPT) kept.delete(kept.keys().next().value!);
    const drawing = drawInTurn(who, () => drawPicture(name, Number(width)));
    kept.set(address, drawing);
    // A failed drawing is forgotten, or each later request would get the same error again.
    drawing.catch(() => kept.delete(address));
  }
  return kept.get(address);
}

function routes(app: FastifyInstance) {
  app.get<{ Params: { '*': string } }>('/t/p/*', PUBLIC, async (request, reply) => {
    const picture = await pictureAt(request.params['*'], networkOf(request.ip));
    if (!picture) throw notFound('There is no such picture.');
    return keptForever(reply).type('image/webp').send(picture);
  });
}

export const titles: Area = {
  tables: 'CREATE TABLE firstStart (day TEXT NOT NULL)',
  routes,
  /** Films keep the dates that they were given on the first day. */
  async start({ store }) {
    const kept = await store.get<{ day: string }>(sql`SELECT day FROM firstStart`);
    const day = kept?.day ?? utcDay(clock.now());
    countFrom(day);
    if (!kept) await store.note(sql`INSERT INTO firstStart (day) VALUES (${day})`);
    return () => {};
  },
};
