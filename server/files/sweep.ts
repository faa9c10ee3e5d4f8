import { readdir, rm } from 'node:fs/promises';
import path from 'node:path';
import { clock, DAY } from '../base/clock';
import { type House, perHouse } from '../base/house';
import { type Sql, sql } from '../base/sql';
import { endedDays } from './allowance';
import { type FileKind, uploadsIn } from './files';
import { fileKindsOf } from './handOut';

/** A post may wait this long between its uploads and its sending. */
const UNUSED_LIFETIME = 7 * DAY;

/** Everybody waits for a sweep, so one looks at no more things of each kind, and the next goes on from there. */
export const SWEPT_AT_ONCE = 1000;

const sweptUpTo = perHouse(() => new Map<string, string>());

/** Lets go of the files of things that are gone, among the next ones of a kind. */
async function letGo(house: House, { name, lasts }: FileKind): Promise<Sql> {
  const swept = sweptUpTo(house);
  const next = sql`kind = ${name} AND subjectId > ${swept.get(name) ?? ''}`;
  const last = await house.store.get<{ subjectId: string }>(
    sql`SELECT subjectId FROM fileUse WHERE ${next} ORDER BY subjectId LIMIT 1 OFFSET ${SWEPT_AT_ONCE - 1}`,
  );
  swept.set(name, last?.subjectId ?? '');
  return sql`DELETE FROM fileUse WHERE ${next} AND ${last ? sql`subjectId <= ${last.subjectId}` : sql`1`}
    AND NOT (${lasts(sql`fileUse.subjectId`)})`;
}

/** Removes the files of things that are gone, and uploads that nothing came to use. */
export async function sweepFiles(house: House): Promise<void> {
  const { store } = house;
  await store.batch([
    endedDays(),
    ...(await Promise.all(fileKindsOf(house).map((kind) => letGo(house, kind)))),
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
