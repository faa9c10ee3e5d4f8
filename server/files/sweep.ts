import { readdir, rm } from 'node:fs/promises';
import path from 'node:path';
import { clock, DAY } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { type Sql, sql } from '../base/sql';
import { endedDays } from './allowance';
import { uploadsIn } from './files';
import { fileKindsOf } from './handOut';

/** A post may wait this long between its uploads and its sending. */
const UNUSED_LIFETIME = 7 * DAY;

/** Everybody waits for a sweep, so one looks at no more rows of each kind, and the next goes on from there. */
export const SWEPT_AT_ONCE = 1000;

const sweptUpTo = perHouse(() => new Map<string, string>());

/** A condition for the rows whose turn it is. After the last ones it is that of the first again. */
async function next(house: House, kind: string, rows: Sql, id: Sql): Promise<Sql> {
  const swept = sweptUpTo(house);
  const isAhead = sql`${id} > ${swept.get(kind) ?? ''}`;
  const last = await house.store.get<{ id: string }>(
    sql`SELECT ${id} AS id FROM ${rows} AND ${isAhead} ORDER BY ${id} LIMIT 1 OFFSET ${SWEPT_AT_ONCE - 1}`,
  );
  swept.set(kind, last?.id ?? '');
  return last ? sql`${isAhead} AND ${id} <= ${last.id}` : isAhead;
}

/** Removes the files of things that are gone, and uploads that nothing came to use. */
export async function sweepFiles(house: House): Promise<void> {
  const { store } = house;
  const endedUses = fileKindsOf(house).map(async ({ name, lasts }) => {
    const uses = sql`fileUse WHERE kind = ${name}`;
    return sql`DELETE FROM ${uses} AND ${await next(house, name, uses, sql`subjectId`)}
      AND NOT (${lasts(sql`fileUse.subjectId`)})`;
  });
  const old = sql`file WHERE createdAt < ${new Date(clock.now() - UNUSED_LIFETIME)}`;
  await store.batch([
    endedDays(),
    ...(await Promise.all(endedUses)),
    sql`DELETE FROM ${old} AND ${await next(house, 'file', old, sql`name`)}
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
