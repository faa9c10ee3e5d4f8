/**
 * The door for tests, there only with TEST_DOOR=1. A browser test begins with an empty store and makes what it
 * needs; everything else it does through the app. Each area adds its own paths (`testRoutes`).
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { clock } from './base/clock';
import { type House, startAreas, stopAreas } from './base/house';
import { read } from './base/refusal';
import { named, sql } from './base/sql';
import { seedDemo } from './demo/seed';

export function testDoor(door: FastifyInstance, house: House) {
  const { store, outbox } = house;

  door.post('/reset', async (request) => {
    const { seed } = read(z.object({ seed: z.enum(['demo']).optional() }), request.body);
    await stopAreas(house);
    const tables = await store.all<{ name: string }>(
      sql`SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'`,
    );
    await store.batch([
      sql`PRAGMA defer_foreign_keys = ON`,
      ...tables.map(({ name }) => sql`DELETE FROM ${named(name)}`),
    ]);
    outbox.letters = [];
    clock.reset();
    if (seed) await seedDemo(house);
    await startAreas(house);
    return { ok: true };
  });

  // Answers when the timers that fell due have run.
  door.post('/clock', async (request) => {
    await clock.advance(read(z.object({ advanceMs: z.number().min(0) }), request.body).advanceMs);
    return { now: clock.date() };
  });

  door.get('/outbox', async () => ({ letters: outbox.letters }));

  for (const area of house.areas) area.testRoutes?.(door, house);
}
