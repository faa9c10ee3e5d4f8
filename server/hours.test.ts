// What the server tells must hold at every hour, and wherever its people are.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { BOOFS } from '@/poofs/boof';
import type { Post } from '@/timeline/post';
import { zoneOf } from '@/timeline/sleep/cityZones';
import { clock, DAY, HOUR, MINUTE } from './base/clock';
import { sql } from './base/sql';
import { DEMO_PICTURES } from './files/files';
import { localHour, weatherIn } from './places/cities';
import { TOWNS } from './places/towns';
import { formWith, startServer, type TestServer } from './testing';
import { postStatements } from './timeline/posts';
import { catalogue } from './titles/catalogue';

// The clock of a computer that has just started is believed at once, and the one that runs this may have.
const uptime = await vi.hoisted(async () => {
  // Hoisted code runs before the imports of this file, so `os` has to be fetched here. That way
  // the spy is in place before the clock's module is loaded.
  const { default: os } = await import('node:os');
  // Keeps the real function; calling `os.uptime` inside the mock would call the mock itself.
  const read = os.uptime;
  // Uptime is in seconds, so a computer that started 5 seconds ago reports 3605, an hour more.
  return vi.spyOn(os, 'uptime').mockImplementation(() => read() + 3600);
});

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(async () => {
  clock.reset();
  await server.stop();
  uptime.mockRestore();
});

/**
 * Next year, so that the dates below lie ahead of the real one on whatever day the tests run.
 */
const year = new Date().getUTCFullYear() + 1;
/** Each time is later than the one before. It is in UTC, or by the clock of this computer. */
const goOnTo = (time: string, zone: 'Z' | '' = 'Z') =>
  clock.advance(Date.parse(`${year}-${time}:00${zone}`) - clock.now());

// In Riyadh the two times are 23:30 and 00:30, thus two days, though UTC sees one. In New York
// they are 18:30 and 19:30 of one day, though UTC sees two. Without a home city the computer's own
// zone counts, and there the times lie on both sides of midnight.
test.each([
  ['Riyadh', ['02-28T20:30', '02-28T21:30'], 2],
  ['New York', ['11-30T23:30', '12-01T00:30'], 1],
  [undefined, ['12-30T23:30', '12-31T00:30'], 2],
])('days of watching in a row are counted at home: %s', async (homeCity, times, streak) => {
  // Streak and month make the names differ: `of_2_02`, `of_1_11` and `of_2_12`.
  const { call } = await server.person(`of_${streak}_${times[0].slice(0, 2)}`, { homeCity });
  for (const [index, time] of times.entries()) {
    await goOnTo(time, homeCity ? 'Z' : '');
    await call(`POST /api/mobile/titles/movie/${101 + index}`, { action: 'status', status: 'watched' });
  }
  // Both films count in every row, so only the division into days can change the streak.
  expect((await call('GET /api/mobile/wrapped')).body.stats).toMatchObject({ movies: 2, streak });
});

test('a photo of a place has the date that it was there', async () => {
  const { id, call } = await server.person('in_tokyo');
  // Tokyo is nine hours ahead, so there it is already 01:00 on 1 January of the following year.
  // The person has no home city here, which leaves the coordinates of the place to decide the
  // date.
  await goOnTo('12-31T16:00');
  const place = { location: 'Ueno Park', locationIsCheckin: true, place: { lat: 35.7, lng: 139.7 } };
  // The post goes straight into the store under a known id, by which the page of the place is then
  // asked for.
  const post = { authorId: id, kind: 'post' as const, details: { ...place, imageUrl: '/uploads/park.webp' } };
  await server.app.house.store.batch(postStatements(post, 'in_the_park'));
  const { body } = await call(`GET /api/mobile/place-detail?name=Ueno%20Park&postId=in_the_park`);
  expect(body.photos).toMatchObject([{ dateLabel: `1 Jan ${year + 1}` }]);
});

test('a forgotten sleep ends by itself, and its flock with it', async () => {
  const { call } = await server.person('forgetful');
  const isAsleep = async () => (await call('GET /api/mobile/sleep')).body.asleep;
  await call('POST /api/mobile/sleep', {});
  await clock.advance(15 * HOUR);
  // Still asleep after 15 hours and awake after 17, so the limit lies between the two.
  expect(await isAsleep()).toBe(true);
  await clock.advance(2 * HOUR);
  expect(await isAsleep()).toBe(false);
  // An empty body turns sleep on or off. The old sleep is over, so this has to begin a new one and
  // not end the forgotten one.
  expect((await call('POST /api/mobile/sleep', {})).body).toEqual({ asleep: true });
  // Reads the sleep posts of everybody, so no test before this one may leave any. SQLite gives a
  // JSON `true` as 1 and a missing key as null: the first flock is closed, the second open, and no
  // post was written for the end.
  const flocks = await server.app.house.store.all(
    sql`SELECT kind, json_extract(details, '$.sheepClosed') AS closed FROM post WHERE kind LIKE 'sleep%' ORDER BY createdAt`,
  );
  expect(flocks).toEqual([
    { kind: 'sleep_start', closed: 1 },
    { kind: 'sleep_start', closed: null },
  ]);
});

test('friends see a forgotten sleep end, and send no sheep after it', async () => {
  const [sleeper, friend] = [await server.person('sleeps_on'), await server.person('sends_sheep')];
  await server.befriend(sleeper.id, friend.id);
  await sleeper.call('POST /api/mobile/sleep', { asleep: true });
  // Gathers what the friend sees in the feed and on the profile, since the two have to agree about
  // the sleep.
  const look = async () => {
    const { posts } = (await friend.call('GET /api/mobile/feed')).body;
    const { profile } = (await friend.call(`GET /api/mobile/profiles/${sleeper.id}`)).body;
    return { id: posts[0].id, posts: posts.length, closed: !!posts[0].sheepClosed, asleep: profile.asleep };
  };
  const { id, ...before } = await look();
  expect(before).toEqual({ posts: 1, closed: false, asleep: true });
  await clock.advance(17 * HOUR);
  // As from a page that was open all the time.
  expect((await sleeper.call('POST /api/mobile/sleep', { asleep: false })).body).toEqual({ asleep: false });
  // The same id and still one post: waking up late neither replaces the post nor adds another.
  expect(await look()).toEqual({ id, posts: 1, closed: true, asleep: false });
  const { body } = await friend.call(`POST /api/mobile/posts/${id}/reactions`, { reaction: 'sheep' });
  // A late sheep is not an error. The answer says that no reaction was kept and that the flock is
  // closed, so that an old page can correct itself.
  expect(body).toEqual({ reaction: null, sheepClosed: true });
});

test('the phone tells night from day, also after a flight from the town that is known', async () => {
  const { call } = await server.person('flies_away', { homeCity: 'Riyadh' });
  // This is 23:00 in Tokyo and 14:00 in London, so the first sleep is a night without a title and
  // the second a nap. In Riyadh it is 17:00 both times; going by the home city would give two
  // equal answers.
  await goOnTo('12-31T14:00');
  const fallAsleep = async (timeZone: string) => {
    expect((await call('POST /api/mobile/sleep', { asleep: true, timeZone })).status).toBe(200);
    const [{ title }] = (await call('GET /api/mobile/feed')).body.posts;
    // Waking up lets the next call begin a sleep of its own.
    await call('POST /api/mobile/sleep', { asleep: false });
    return title;
  };
  expect([await fallAsleep('Asia/Tokyo'), await fallAsleep('Europe/London')]).toEqual([null, 'nap']);
  // A zone that does not exist must not stop anybody from sleeping; the check for status 200 is
  // inside `fallAsleep`.
  await fallAsleep('Nowhere/At_all');
});

test('whoever fell asleep by a clock that was wrong wakes up by the right one', async () => {
  const { call } = await server.person('dreamer');
  const change = async (asleep: boolean) => {
    await call('POST /api/mobile/sleep', { asleep });
    return (await call('GET /api/mobile/sleep')).body.asleep;
  };
  await clock.advance(2 * DAY);
  expect(await change(true)).toBe(true);
  // The sleep now began two days in the future. Waking must work even so, and after it falling
  // asleep and waking go on as usual.
  await clock.advance(-2 * DAY);
  expect([await change(false), await change(true), await change(false)]).toEqual([false, true, false]);
});

test('the time is known in every town by which a position is told', () => {
  // Comparing lists makes a failure print the towns that lack a zone. A town added to `TOWNS`
  // needs one too.
  expect(TOWNS.filter(([name]) => !zoneOf(name))).toEqual([]);
});

test.each(['Riyadh', 'London', 'New York'])('the sun shines by day alone: %s', (city) => {
  // `Date.UTC` carries hours over into days, so index 25 is 01:00 on 2 January. The 1440 hours
  // cover 60 days, up to the end of February.
  const sunny = Array.from({ length: 60 * 24 }, (_, hour) => new Date(Date.UTC(2028, 0, 1, hour)))
    .filter((time) => weatherIn(city, false, time).endsWith('Sunny'))
    .map((time) => localHour(city, time));
  // Every one of these hours must have sun at least once, and no other hour may. The sort is by
  // number because the default one compares texts and would put 10 before 9.
  expect([...new Set(sunny)].sort((one, other) => one - other)).toEqual([9, 10, 11, 12, 13, 14]);
});

test('films keep the dates of the first day, and something comes out in every month after it', async () => {
  // Two servers, one after the other, share this folder, so the second finds the first day that
  // the first one stored.
  const dataDir = mkdtempSync(path.join(tmpdir(), 'zemb-'));
  const first = await startServer({ dataDir });
  await first.app.ready();
  // One changed row also shows that starting had written the day.
  expect(await first.app.house.store.run(sql`UPDATE firstStart SET day = '2024-02-29'`)).toBe(1);
  await first.stop();
  const second = await startServer({ dataDir });
  await second.app.ready();
  const film = catalogue.find('movie', '163')!;
  // The film comes out 17 days after the first day: 29 February 2024 plus 17 is 17 March.
  expect(film.releaseDate).toBe('2024-03-17');
  // It was still to come on that first day.
  expect(film.rating).toBeGreaterThan(0);
  // Months above 11 run on into the next years, so this covers three whole years from January of
  // the clock's year.
  const months = Array.from({ length: 36 }, (_, month) =>
    new Date(Date.UTC(clock.date().getUTCFullYear(), month)).toISOString().slice(0, 7),
  );
  expect(months.filter((month) => catalogue.releases(month).length === 0)).toEqual([]);
  await second.stop();
  rmSync(dataDir, { recursive: true });
});

test('while the computer’s clock is a year ahead, nothing is lost, and what is over by it is hidden', async () => {
  const [writer, friend] = [await server.person('keeps_all'), await server.person('looks_on')];
  await server.befriend(writer.id, friend.id);
  const photo = readFileSync(path.join(DEMO_PICTURES, 'stickers/fox.webp'));
  // The text is also the idempotency key, so each post needs a different one.
  const write = (body: string) =>
    writer.call('POST /api/mobile/posts', { idempotencyKey: body, kind: 'post', audience: 'friends', body });
  const shown = async () => {
    const { posts } = (await friend.call('GET /api/mobile/feed')).body;
    return {
      posts: posts.map(({ body }: Post) => body),
      poofs: (await friend.call(`GET ${BOOFS}`)).body.authors.length,
    };
  };
  // No post uses this photo, so a sweep that believed the wrong year would take it for an old,
  // unused upload.
  const { url } = (await writer.call('POST /api/upload', formWith(photo))).body;
  await writer.call(`POST ${BOOFS}`, formWith(photo, { audience: 'friends' }));
  await write('before');

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 365 * DAY });
  await write('meanwhile');
  // Gives the work that is due every minute, such as the sweep of files, a chance to run under the
  // wrong date.
  await clock.advance(2 * MINUTE);
  expect(await shown()).toEqual({ posts: ['meanwhile', 'before'], poofs: 0 });
  // With the cookie's cache off, the answer has to come from the stored session, which must still
  // be there.
  const session = 'GET /api/auth/get-session?disableCookieCache=true';
  expect((await writer.call(session)).body.user.username).toBe('keeps_all');
  vi.useRealTimers();

  await write('after');
  await clock.advance(2 * MINUTE);
  // The poof was only hidden and is back. `after` stands above `meanwhile` although the computer's
  // date went back a year between them.
  expect(await shown()).toEqual({ posts: ['after', 'meanwhile', 'before'], poofs: 1 });
  expect((await writer.call(`GET ${url}`)).status).toBe(200);
  expect((await writer.call('POST /api/mobile/sleep', {})).body).toEqual({ asleep: true });
  expect((await writer.call('GET /api/mobile/sleep')).body).toEqual({ asleep: true });
});
