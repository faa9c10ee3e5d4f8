import { clock, DAY, SECOND } from './clock';
import { named, type Sql, sql } from './sql';
import type { Store } from './store';

/** For how long a clock may have run ahead. */
const LONGEST = 30 * DAY;
/** The clock may have been set right a little differently than it was set wrong. */
const INEXACT = 5 * SECOND;

interface Column {
  owner: string;
  name: string;
}

/** Of deeds and of terms. The sign-in library keeps its own in columns of another type. */
const TIMES = sql`SELECT held.name AS owner, part.name FROM sqlite_master AS held
  JOIN pragma_table_info(held.name) AS part WHERE held.type = 'table' AND part.type = 'TEXT'
    AND (part.name GLOB '*At' OR part.name GLOB '*UpTo' OR part.name GLOB '*[Uu]ntil' OR part.name IN ('at', 'since'))`;

/** Where the clock leapt ahead it has left a gap in what was written, at least as long as its lead. */
async function leaptAt(store: Store, times: Column[], lead: number): Promise<string | undefined> {
  const since = new Date(clock.now() - lead - LONGEST);
  const written = times
    .filter(({ name }) => name === 'createdAt')
    .map(({ owner }) => sql`SELECT createdAt AS at FROM ${named(owner)} WHERE createdAt > ${since}`)
    .reduce((all: Sql, one) => sql`${all} UNION ALL ${one}`);
  const leap = await store.get<{ at: string }>(sql`SELECT at
    FROM (SELECT at, lag(at) OVER (ORDER BY at) AS before FROM (${written}))
    WHERE (julianday(at) - julianday(before)) * ${DAY} >= ${lead - INEXACT} ORDER BY at DESC LIMIT 1`);
  return leap?.at;
}

/**
 * What was written by a clock that ran ahead is dated anew once it is set right, or it would stand before all that
 * follows until its time has come. Its order stays, and what was left of each term. What lies before the leap is not
 * touched, nor is anything where there was none: then the clock has been set wrong.
 */
export const correctDates = (store: Store, lead: number, done: () => void): Promise<void> =>
  store.transaction(async () => {
    const times = await store.all<Column>(TIMES);
    const leapt = await leaptAt(store, times, lead);
    for (const { owner, name } of leapt ? times : []) {
      const [table, time] = [named(owner), named(name)];
      // In two steps: no two messages of a conversation may share a time, not even for a moment.
      await store.run(sql`UPDATE ${table}
        SET ${time} = '+' || strftime('%Y-%m-%dT%H:%M:%fZ', ${time}, ${`-${lead / SECOND} seconds`}) WHERE ${time} >= ${leapt}`);
      await store.run(sql`UPDATE ${table} SET ${time} = substr(${time}, 2) WHERE ${time} GLOB '+*'`);
    }
    // Whoever writes next goes by the right time.
    done();
  });
