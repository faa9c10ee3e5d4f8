/** The server looks at itself once a minute, and writes down whatever did not work and for how long. */
import { mkdir, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { clock, MINUTE } from '../base/clock';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { newId } from '../base/store';
import { uploadsIn } from '../files/files';

/**
 * The check on its key keeps statusWatch to a single row, which the upsert in check relies on.
 */
export const tables = `
  CREATE TABLE statusWatch (only INTEGER PRIMARY KEY CHECK (only = 1), since INTEGER NOT NULL, checkedAt INTEGER NOT NULL);
  CREATE TABLE outage (id TEXT PRIMARY KEY, service TEXT NOT NULL, startedAt INTEGER NOT NULL, endedAt INTEGER);
`;

export type Service = 'server' | 'mail' | 'uploads';

export interface Watch {
  /**
   * Set by the first check and left alone by later ones, which move only checkedAt.
   */
  since: number;
  checkedAt: number;
}

export interface Outage {
  id: string;
  service: Service;
  startedAt: number;
  /** Null while it lasts. */
  endedAt: number | null;
}

export const CHECK_EVERY = MINUTE;
/** A check that comes later than this was missed: the server was not running. */
export const LONGEST_SILENCE = 2 * CHECK_EVERY;

/**
 * Tries a real write, and turns a failure into false so that check can still record it.
 */
async function takesUploads({ dataDir }: House): Promise<boolean> {
  const probe = path.join(uploadsIn(dataDir), 'probe.part');
  try {
    await mkdir(uploadsIn(dataDir), { recursive: true });
    await writeFile(probe, 'probe');
    await rm(probe);
    return true;
  } catch {
    return false;
  }
}

/**
 * Keeps at most one open outage for a service: repeated failures leave the first start in place,
 * and a success closes it or changes nothing.
 */
const noted = (service: Service, works: boolean, now: number) =>
  works
    ? sql`UPDATE outage SET endedAt = ${now} WHERE service = ${service} AND endedAt IS NULL`
    : sql`INSERT INTO outage (id, service, startedAt) SELECT ${newId()}, ${service}, ${now}
        WHERE NOT EXISTS (SELECT 1 FROM outage WHERE service = ${service} AND endedAt IS NULL)`;

export async function check(house: House): Promise<void> {
  const uploadsWork = await takesUploads(house);
  const now = clock.now();
  // The silence has to be read before checkedAt is overwritten. With a last check at 10:00 and
  // this one at 11:00, the first statement records a server outage of an hour, already ended. On
  // the very first check the table is empty, so none is recorded.
  await house.store.batch([
    sql`INSERT INTO outage (id, service, startedAt, endedAt) SELECT ${newId()}, 'server', checkedAt, ${now}
      FROM statusWatch WHERE checkedAt < ${now - LONGEST_SILENCE}`,
    sql`INSERT INTO statusWatch (only, since, checkedAt) VALUES (1, ${now}, ${now})
      ON CONFLICT DO UPDATE SET checkedAt = ${now}`,
    noted('uploads', uploadsWork, now),
    noted('mail', !house.outbox.isFailing, now),
  ]);
}
