import { clock, DAY, MINUTE } from '../base/clock';
import { sql } from '../base/sql';
import type { Store } from '../base/store';
import { weatherIn } from '../places/cities';
import { isOn } from '../profiles/settings';
import { addPost } from '../timeline/posts';
import { isHere, whereabouts } from './people';

/**
 * `city` is where friends know somebody to be, `heading` where they are now, and `since` when. `formerStay` has the
 * towns where they were lately.
 */
export const tables = `
  CREATE TABLE whereabouts (
    userId TEXT PRIMARY KEY REFERENCES user ON DELETE CASCADE,
    city TEXT NOT NULL,
    heading TEXT NOT NULL,
    since TEXT NOT NULL
  ) WITHOUT ROWID;

  CREATE TABLE formerStay (
    userId TEXT NOT NULL REFERENCES user ON DELETE CASCADE,
    city TEXT NOT NULL,
    until TEXT NOT NULL,
    PRIMARY KEY (userId, city)
  ) WITHOUT ROWID;
`;

/** A city is typed letter by letter, and a phone on the way passes through many. */
const SETTLED = 10 * MINUTE;

/** Whoever was in a town so lately has not arrived there: many go to and fro every day. */
const LATELY = 7 * DAY;

/** Tells friends of a new town, but not of the first one that is known, nor of one that somebody hides. */
export async function tellOfArrivals(store: Store): Promise<void> {
  const now = clock.date();
  const lately = new Date(now.getTime() - LATELY);
  await store.batch([
    sql`DELETE FROM formerStay WHERE until <= ${lately}`,
    sql`INSERT OR IGNORE INTO whereabouts (userId, city, heading, since)
      SELECT id, ${whereabouts}, ${whereabouts}, ${now} FROM user WHERE ${whereabouts} != ''`,
    sql`UPDATE whereabouts SET heading = ${whereabouts}, since = ${now} FROM user
      WHERE user.id = userId AND ${whereabouts} != '' AND heading != ${whereabouts}`,
  ]);
  const settled = sql`city != heading AND since <= ${new Date(now.getTime() - SETTLED)}`;
  const arrived = await store.all<{ id: string; city: string; isTold: number }>(
    sql`SELECT userId AS id, heading AS city, ${isHere} AND NOT ${isOn(sql`user.id`, 'hideCity')}
        AND NOT EXISTS (SELECT 1 FROM formerStay WHERE formerStay.userId = user.id AND formerStay.city = heading)
        AS isTold
      FROM whereabouts JOIN user ON user.id = userId WHERE ${settled}`,
  );
  for (const { id, city, isTold } of arrived) {
    await store.transaction(async () => {
      await store.run(sql`INSERT OR REPLACE INTO formerStay (userId, city, until)
        SELECT userId, city, since FROM whereabouts WHERE userId = ${id} AND ${settled}`);
      const isNews = await store.run(
        sql`UPDATE whereabouts SET city = heading WHERE userId = ${id} AND ${settled}`,
      );
      if (!isNews || !isTold) return;
      const details = { location: city, title: weatherIn(city, false) };
      await addPost(store, { authorId: id, kind: 'travel_arrival', details });
    });
  }
}
