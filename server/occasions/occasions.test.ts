/*
 * Runs the job of `lookAtTheClock` against a started test server and checks what people then see
 * through the mobile API. Each test makes its own people, changes their town or date of birth,
 * moves the clock with `until`, and reads the timeline or the notifications. The tests share one
 * server, and the clock is reset after each. Within a test time runs forward, so the order of the
 * steps is part of what is tested.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import type { NotificationItem } from '@/inbox/notification';
import type { Post } from '@/timeline/post';
import { clock, DAY, HOUR, MINUTE } from '../base/clock';
import { sql } from '../base/sql';
import { writeProfile } from '../profiles/settings';
import { type Call, startServer, type TestServer } from '../testing';
import { lookAtTheClock } from './index';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
  await server.app.ready();
});
afterEach(() => clock.reset());
afterAll(() => server.stop());

/** Moves on to a moment, with two servers at work on the same data. */
async function until(time: string | number) {
  // `advance` takes a span and not a moment, so the time that the clock has already reached is
  // taken off.
  await clock.advance(new Date(time).getTime() - clock.now());
  // Both runs may find the same person untold before either has written. Expectations of exactly
  // one row therefore also test the second look inside each transaction.
  await Promise.all([lookAtTheClock(server.app.house), lookAtTheClock(server.app.house)]);
}

const rows = async (call: Call, kind: string) =>
  ((await call('GET /api/mobile/feed')).body.posts as Post[]).filter((post) => post.kind === kind);
const news = async (call: Call) =>
  ((await call('GET /api/mobile/notifications')).body.notifications as NotificationItem[]).map(
    ({ type }) => type,
  );

test('a birthday begins where the person is, and friends hear of it in their own morning', async () => {
  const sara = await server.person('sara', { homeCity: 'Riyadh' });
  const near = await server.person('near_friend', { homeCity: 'Riyadh' });
  const far = await server.person('far_friend', { homeCity: 'New York' });
  const mourned = await server.person('mourned_friend', { homeCity: 'Riyadh' });
  for (const friend of [near, far, mourned]) await server.befriend(sara.id, friend.id);
  const { store } = server.app.house;
  await writeProfile(store, mourned.id, sql`memorial = 'him'`);
  await store.run(sql`UPDATE user SET birthDate = '1996-02-29' WHERE id = ${sara.id}`);

  // Riyadh is three hours ahead of UTC, so this is 23:58 on 28 February there, and 21:02Z is 00:02
  // on 1 March. 2027 has no 29 February, which makes 1 March the day.
  await until('2027-02-28T20:58Z');
  expect(await rows(near.call, 'birthday')).toEqual([]);
  await until('2027-02-28T21:02Z');
  expect(await rows(far.call, 'birthday')).toMatchObject([
    { username: 'sara', body: 'is having a birthday' },
  ]);
  // It is two minutes past midnight for the near friend, and still the afternoon of 28 February in
  // New York.
  expect([await news(near.call), await news(far.call)]).toEqual([[], []]);
  // She spends it further west, where it had not begun yet.
  await store.run(sql`UPDATE user SET homeCity = 'London' WHERE id = ${sara.id}`);
  // This is 09:02 in Riyadh but 01:02 in New York, where the date fits and the hour does not. At
  // 14:02Z it is 09:02 there too.
  await until('2027-03-01T06:02Z');
  expect([await news(near.call), await news(far.call)]).toEqual([['birthday'], []]);
  await until('2027-03-01T14:02Z');
  await store.run(sql`UPDATE user SET birthDate = '1996-03-02' WHERE id = ${sara.id}`);
  // The new date fits today, but the post is less than 300 days old, so no second one is made.
  // That post is also less than two days old and is looked at again; the notifications already
  // there keep both friends from a second one.
  await until('2027-03-02T12:00Z');
  expect([await news(near.call), await news(far.call)]).toEqual([['birthday'], ['birthday']]);
  expect(await news(mourned.call)).toEqual([]);
  expect(await rows(near.call, 'birthday')).toHaveLength(1);
});

test('friends hear where somebody has arrived, once the place is settled', async () => {
  const dalia = await server.person('dalia', { homeCity: 'Riyadh' });
  const friend = await server.person('her_friend');
  await server.befriend(dalia.id, friend.id);
  const travel = (input: object) => dalia.call('POST /api/mobile/settings', { action: 'profile', input });
  const after = (time: number) => until(clock.now() + time);
  const arrivals = async () => (await rows(friend.call, 'travel_arrival')).map(({ location }) => location);

  await after(DAY);
  await dalia.call('POST /api/mobile/session-city', { latitude: 21.49, longitude: 39.19 });
  await after(MINUTE);
  expect(await arrivals()).toEqual([]);
  // The run a minute after the move set `since`. Eleven minutes later the ten of `SETTLED` have
  // passed.
  await after(11 * MINUTE);
  expect(await arrivals()).toEqual(['Jeddah']);

  expect((await travel({ travelMode: true, travelCity: 'Ist' })).status).toBe(200);
  await after(MINUTE);
  // The run before this has noted "Ist" as `heading`. The next one notes "Istanbul" and starts
  // `since` anew, so the half-typed name never settles.
  await travel({ travelCity: 'Istanbul' });
  await after(MINUTE);
  await after(11 * MINUTE);
  expect(await arrivals()).toEqual(['Istanbul', 'Jeddah']);

  await travel({ travelMode: false, hideCity: true });
  await after(MINUTE);
  await after(11 * MINUTE);
  expect(await arrivals()).toEqual([]);
  // A move that settles while the town is hidden still brings `city` up to `heading`, just without
  // a post. Nothing is left over to be told once the town shows again.
  await travel({ hideCity: false });
  await after(HOUR);
  expect(await arrivals()).toEqual(['Istanbul', 'Jeddah']);
});

test('where somebody was in the last days they do not arrive', async () => {
  const commuter = await server.person('commuter', { homeCity: 'Riyadh' });
  const friend = await server.person('stays_home');
  await server.befriend(commuter.id, friend.id);
  const { store } = server.app.house;
  async function go(homeCity: string, away = 12 * HOUR) {
    await until(clock.now() + away);
    await store.run(sql`UPDATE user SET homeCity = ${homeCity} WHERE id = ${commuter.id}`);
    await until(clock.now() + MINUTE);
    await until(clock.now() + 11 * MINUTE);
    return (await rows(friend.call, 'travel_arrival')).length;
  }
  const arrivals = [];
  for (const city of ['Riyadh', 'Dammam', 'Riyadh', 'Dammam', 'Riyadh']) arrivals.push(await go(city));
  // The first Riyadh is merely the first known town, and Dammam is news. The later trips lead back
  // to towns left less than seven days before, as each round takes little more than twelve hours.
  expect(arrivals).toEqual([0, 1, 1, 1, 1]);
  // Jeddah is new. After ten days there, the stay in Riyadh has been deleted from `formerStay`, so
  // coming back counts as an arrival.
  expect([await go('Jeddah'), await go('Riyadh', 10 * DAY)]).toEqual([2, 3]);
  const kept = sql`SELECT city FROM formerStay WHERE userId = ${commuter.id}`;
  expect(await store.all(kept)).toEqual([{ city: 'Jeddah' }]);
});

test('in Ramadan everybody sees the next prayer of their own town half an hour before', async () => {
  const here = await server.person('in_riyadh', { homeCity: 'Riyadh' });
  const there = await server.person('in_london', { homeCity: 'London' });
  await server.befriend(here.id, there.id);
  /** The local time at which a row appears. */
  async function appears(kind: string, from: string) {
    // Steps of two minutes cannot leap over the five in which a prayer may still be announced. The
    // clock stays where the search ends, so each later call has to start after that.
    for (let time = Date.parse(from); time < Date.parse(from) + HOUR; time += 2 * MINUTE) {
      await until(time);
      const [row] = await rows(here.call, kind);
      // Three hours are added because the ISO text is in UTC: 01:44Z reads as 04:44 in Riyadh.
      if (row) return { at: new Date(time + 3 * HOUR).toISOString().slice(11, 16), city: row.location };
    }
    return null;
  }
  expect(await appears('ramadan_maghrib', '2027-02-07T14:00Z')).toBeNull();
  expect(await appears('ramadan_fajr', '2027-02-08T01:20Z')).toEqual({ at: '04:44', city: 'Riyadh' });
  expect(await appears('ramadan_maghrib', '2027-02-08T14:00Z')).toEqual({ at: '17:14', city: 'Riyadh' });
  expect(await rows(here.call, 'ramadan_fajr')).toEqual([]);
  await until('2027-02-08T14:42Z');
  expect(await rows(here.call, 'ramadan_maghrib')).toHaveLength(1);
  await until('2027-02-08T14:44Z');
  expect(await rows(here.call, 'ramadan_maghrib')).toEqual([]);
  expect(await rows(there.call, 'ramadan_maghrib')).toEqual([]);
});
