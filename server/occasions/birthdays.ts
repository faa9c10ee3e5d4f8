import { setImmediate } from 'node:timers/promises';
import { clock, DAY } from '../base/clock';
import type { House } from '../base/house';
import { anyOf, sql } from '../base/sql';
import type { Store } from '../base/store';
import { notify } from '../notifications/notify';
import { localDate, localHour } from '../places/cities';
import { isAround } from '../profiles/settings';
import { addPost } from '../timeline/posts';
import { isHere, whereabouts } from './people';

/** When friends are told, by their own clocks: nobody is woken for it. */
const MORNING = 9;

/** A corrected date of birth brings no second birthday. */
const MOST_OF_A_YEAR = 300 * DAY;

/** Who was born on 29 February celebrates on 1 March in the years without one. */
function isBirthday(birthDate: string, today: string): boolean {
  const leapDay = new Date(`${today.slice(0, 4)}-02-29T00:00:00Z`);
  const isCommonYear = leapDay.getUTCMonth() !== 1;
  const born = birthDate.slice(5, 10);
  return today.slice(5) === (born === '02-29' && isCommonYear ? '03-01' : born);
}

/** A birthday stands on the timeline from the moment at which it begins where the person is. */
export async function beginBirthdays(store: Store): Promise<void> {
  const days = [-DAY, 0, DAY].map((away) => new Date(clock.now() + away).toISOString().slice(5, 10));
  const isTold = sql`EXISTS (SELECT 1 FROM post WHERE authorId = user.id AND kind = 'birthday'
    AND createdAt > ${new Date(clock.now() - MOST_OF_A_YEAR)})`;
  const people = await store.all<{ id: string; birthDate: string; city: string | null }>(
    sql`SELECT id, birthDate, ${whereabouts} AS city FROM user
      WHERE substr(birthDate, 6, 5) IN ${anyOf([...days, '02-29'])} AND ${isHere} AND NOT ${isTold}`,
  );
  for (const { id, birthDate, city } of people) {
    if (!isBirthday(birthDate, localDate(city))) continue;
    await store.transaction(async () => {
      // Another server on the same data may have been quicker.
      if (await store.get(sql`SELECT 1 FROM user WHERE id = ${id} AND ${isTold}`)) return;
      await addPost(store, { authorId: id, kind: 'birthday' });
    });
  }
}

/** Friends hear of it in the morning of that date where they are, for it says "today". */
export async function tellOfBirthdays(house: House): Promise<void> {
  const { store } = house;
  const birthdays = await store.all<{ id: string; authorId: string; birthDate: string }>(
    sql`SELECT post.id, authorId, birthDate FROM post JOIN user ON user.id = authorId
      WHERE kind = 'birthday' AND post.id = chainId AND deletedAt IS NULL
        AND post.createdAt > ${new Date(clock.now() - 2 * DAY)}`,
  );
  for (const { id: postId, authorId: actorId, birthDate } of birthdays) {
    const friends = await store.all<{ id: string; city: string | null }>(
      sql`SELECT friendId AS id, ${whereabouts} AS city FROM friendship JOIN user ON user.id = friendId
        WHERE friendship.userId = ${actorId} AND ${isAround} AND NOT EXISTS (SELECT 1 FROM notification
          WHERE actorId = ${actorId} AND type = 'birthday' AND subject = ${postId} AND notification.userId = friendId)`,
    );
    const cities = [...new Set(friends.map((friend) => friend.city))];
    const awake = new Set(
      cities.filter((city) => isBirthday(birthDate, localDate(city)) && localHour(city) >= MORNING),
    );
    const to = friends.filter((friend) => awake.has(friend.city)).map(({ id }) => id);
    if (to.length === 0) continue;
    await notify(house, { type: 'birthday', actorId, postId, to });
    // Many have their birthday today, and nobody's request shall wait for all of them.
    await setImmediate();
  }
}
