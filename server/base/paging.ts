import { type Sql, sql } from './sql';

/** For a list in the order of its times, newest first, and of its ids: what stands behind a cursor, all without one. */
export function isBehind(cursor: string | undefined, time: Sql, id: Sql): Sql {
  const [, before, beforeId] = /^([^_]+)_(.+)$/.exec(cursor ?? '') ?? [];
  return before ? sql`(${time}, ${id}) < (${before}, ${beforeId})` : sql`1`;
}

/** The first `size` of the rows, of which one more was asked for, and the cursor that leads on from them. */
export function pageOf<Row extends { id: string }>(found: Row[], size: number, timeOf: (row: Row) => string) {
  const last = found.length > size ? found[size - 1] : undefined;
  return { rows: found.slice(0, size), nextCursor: last ? `${timeOf(last)}_${last.id}` : null };
}
