import { setImmediate } from 'node:timers/promises';
import type { PostKind } from '@/timeline/post';
import { clock, HOUR, MINUTE } from '../base/clock';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';
import { localDate } from '../places/cities';
import { sunAt } from '../places/sun';
import { FASTING_TOWNS, type Town } from '../places/towns';
import { BEFORE_PRAYER } from '../timeline/access';
import { postStatements } from '../timeline/posts';
import { isHere, whereabouts } from './people';

/** The sun's height at dawn as Makkah reckons it, and when it has just set. */
const DAWN = -18.5;
const SUNSET = -0.833;

/** The row says how long it still is. Whoever was away at that moment, the server included, gets none. */
const LATEST = 5 * MINUTE;

/** A whole town is told in small parts, with everybody's requests in between. */
const AT_ONCE = 50;

const islamicMonth = new Intl.DateTimeFormat('en-u-ca-islamic-umalqura', {
  month: 'numeric',
  timeZone: 'UTC',
});
const RAMADAN = '9';

/** The prayer that is half an hour away in a town, and since when. */
function nextPrayer([city, , latitude, longitude]: Town) {
  const date = localDate(city);
  if (islamicMonth.format(Date.parse(date)) !== RAMADAN) return undefined;
  const sky = { latitude, longitude, date };
  const prayers: [kind: PostKind, time?: number][] = [
    ['ramadan_fajr', sunAt({ ...sky, altitude: DAWN })?.morning],
    ['ramadan_maghrib', sunAt({ ...sky, altitude: SUNSET })?.evening],
  ];
  return prayers
    .map(([kind, time = 0]) => ({ kind, createdAt: new Date(time - BEFORE_PRAYER) }))
    .find(({ createdAt }) => createdAt <= clock.date() && clock.now() - createdAt.getTime() < LATEST);
}

/**
 * Before the fast begins and ends, everybody finds the time of their own town on their timeline. Nobody else sees it,
 * and each one takes the place of the one before.
 */
export async function announcePrayers(store: Store): Promise<void> {
  for (const town of FASTING_TOWNS) {
    const prayer = nextPrayer(town);
    if (!prayer) continue;
    const { kind } = prayer;
    const [location, inArabic] = town;
    const isUntold = sql`NOT EXISTS (SELECT 1 FROM post
      WHERE authorId = user.id AND kind = ${kind} AND createdAt > ${new Date(clock.now() - HOUR)})`;
    const people = await store.all<{ id: string }>(sql`SELECT id FROM user
      WHERE ${isHere} AND lower(${whereabouts}) IN (${location.toLowerCase()}, ${inArabic}) AND ${isUntold}`);
    while (people.length > 0) {
      const some = people.splice(0, AT_ONCE).map(({ id }) => id);
      await store.transaction(async () => {
        // Another server on the same data may have been quicker.
        const untold = await store.all<{ id: string }>(
          sql`SELECT id FROM user WHERE id IN ${anyOf(some)} AND ${isUntold}`,
        );
        await store.batch(
          untold.flatMap(({ id }) => [
            sql`DELETE FROM post WHERE authorId = ${id} AND kind IN ('ramadan_fajr', 'ramadan_maghrib')`,
            ...postStatements({ authorId: id, ...prayer, audience: 'lock', details: { location } }),
          ]),
        );
      });
      await setImmediate();
    }
  }
}
