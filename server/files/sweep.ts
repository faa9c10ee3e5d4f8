import { readdir, rm } from 'node:fs/promises';
import path from 'node:path';
import { clock, DAY } from '../base/clock';
import type { House } from '../base/house';
import { sql } from '../base/sql';
import { endedDays } from './allowance';
import { uploadsIn } from './files';
import { fileKindsOf } from './handOut';

/** A post may wait this long between its uploads and its sending. */
const UNUSED_LIFETIME = 7 * DAY;

/** Removes the files of things that are gone, and uploads that nothing came to use. */
export async function sweepFiles(house: House): Promise<void> {
  const { store } = house;
  await store.batch([
    endedDays(),
    ...fileKindsOf(house).map(
      ({ name, lasts }) =>
        sql`DELETE FROM fileUse WHERE kind = ${name} AND NOT (${lasts(sql`fileUse.subjectId`)})`,
    ),
    sql`DELETE FROM file WHERE createdAt < ${new Date(clock.now() - UNUSED_LIFETIME)}
      AND name NOT IN (SELECT name FROM fileUse)`,
  ]);
  for (const { name } of await store.all<{ name: string }>(sql`SELECT name FROM endedFile`)) {
    await rm(path.join(uploadsIn(house.dataDir), name), { force: true });
    await store.run(sql`DELETE FROM endedFile WHERE name = ${name}`);
  }
}

/** What was arriving when the server last went down. */
export async function removeCutUploads({ dataDir }: House): Promise<void> {
  const folder = uploadsIn(dataDir);
  for (const name of await readdir(folder).catch(() => [])) {
    if (name.endsWith('.part')) await rm(path.join(folder, name), { force: true });
  }
}
