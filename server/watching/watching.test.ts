/*
 * Runs whole stories of watching against a started server and checks that the desk, the counts of
 * a title, the summary, the leaderboard and the profile tell the same tale. `watcher` makes a
 * person and binds short helpers to their calls, so a test reads as a series of acts and looks.
 * One server and its store serve the whole file, so marks and posts of earlier tests stay, and
 * each test brings its own people. The shared `clock` is moved forward to let episodes air or
 * grace periods pass, and is put back after each test.
 */
import sharp from 'sharp';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { KEY_HEADER } from '@/core/outgoing/key';
import { BEHIND_UTC_HEADER, localDay, utcDay } from '@/core/time/dates';
import type { SuggestionEntry } from '@/watching/desk/watchDesk';
import { clock, DAY, HOUR } from '../base/clock';
import { sql } from '../base/sql';
import { changeProfile } from '../profiles/settings';
import { startServer, type TestServer } from '../testing';
import { addPost, type NewPost } from '../timeline/posts';
import { catalogue } from '../titles/catalogue';

/** Ended after two seasons of nine; on the air with four episodes of its fourth season out; a film. */
const [ENDED, RUNNING, FILM] = ['show/203', 'show/205', 'movie/101'];

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.stop());
afterEach(() => clock.reset());

/**
 * An empty `homeCity` stands for somebody whose home is not known, which the test of airing dates
 * needs.
 */
async function watcher(username: string, homeCity = 'London') {
  const { id, call } = await server.person(username, { homeCity });
  const get = async (path: string) => (await call(`GET /api/mobile/${path}`)).body;
  return {
    id,
    call,
    get,
    // Gives back the bare status and throws nothing for a refusal, so a test that ignores the
    // answer learns of a refused act from its later looks alone.
    act: async (title: string, body: object) => (await call(`POST /api/mobile/titles/${title}`, body)).status,
    // Asks for one fixed month. Tests that look at `watched` therefore call `get('watch-desk')`
    // without a month instead.
    desk: () => get('watch-desk?year=2020&month=1'),
    counts: async (title: string) =>
      (await get(`titles/${title}`)).title.seasons.map((each: { watchedCount: number }) => each.watchedCount),
    // Flattens a row to rank, name and amount, as in "2 eve 95". Minutes stand in where a row
    // carries no points, as on the gaming board.
    board: async (query = '') =>
      (await get(`leaderboard?${query}`)).rows.map(
        (row: Record<string, unknown>) => `${row.rank} ${row.username} ${row.points ?? row.minutes}`,
      ),
  };
}

const status = (status: string) => ({ action: 'status', status });
/**
 * The season is read off the id: 209 gives season 2. A test that needs a season and an episode
 * that disagree has to overwrite `season` afterwards.
 */
const episode = (episodeId: number, watched = true) => ({
  action: 'episode',
  season: Math.floor(episodeId / 100),
  episodeId,
  watched,
});
/**
 * Rounds to a tenth of an hour: 95 minutes / 6 is 15.83, rounded 16, which makes 1.6 hours. Add up
 * minutes before calling it, as sums of rounded hours can drift from the figure of the server.
 */
const hours = (minutes: number) => Math.round(minutes / 6) / 10;
const filmMinutes = catalogue.find('movie', '101')!.runtime;
const showMinutes = catalogue.find('show', '203')!.episodes.reduce((sum, { runtime }) => sum + runtime, 0);

test('marks move a show along the desk, and its last one completes it', async () => {
  const ana = await watcher('ana');
  await ana.act(ENDED, episode(102));
  // The desk goes on after the furthest mark: with 102 alone marked it offers 103, not the skipped
  // 101.
  expect((await ana.desk()).upNext).toMatchObject([{ showId: '203', episodeId: 103 }]);
  const fromDesk = { action: 'episode', showId: '203', seasonNumber: 1, episodeId: 101 };
  // The same mark is sent twice without a key. The total of 2 episodes below, 101 and 102, shows
  // that the second one added nothing.
  for (const _twice of [1, 2]) await ana.call('POST /api/mobile/watch-desk', fromDesk);
  expect((await ana.desk()).upNext).toMatchObject([{ seasonNumber: 1, episodeNumber: 3 }]);
  expect((await ana.get('wrapped')).stats.episodes).toBe(2);

  // With `autoMark` on, marking 208 also fills in what lies before it, so the seasons go from two
  // marks to 9 and 8, one short of the end.
  await ana.act(ENDED, { action: 'autoMark', value: true });
  await ana.act(ENDED, episode(208));
  expect(await ana.counts(ENDED)).toEqual([9, 8]);
  await ana.act(ENDED, episode(209));
  expect(await ana.desk()).toMatchObject({ upNext: [], caughtUp: [{ showId: '203' }] });
  expect((await ana.get('watch-desk')).watched).toMatchObject([{ kind: 'show', targetId: '203' }]);

  // Taking back one mark in the middle leaves nothing after 209 to go on to, so the desk falls
  // back to the gap itself and the show is no longer among the watched.
  await ana.act(ENDED, episode(205, false));
  expect(await ana.counts(ENDED)).toEqual([9, 8]);
  expect((await ana.desk()).upNext, 'what was left out').toMatchObject([{ episodeId: 205 }]);
  expect((await ana.get('watch-desk')).watched).toEqual([]);
  // Dropping a show clears it from both lists of the desk, yet its 17 marks stay.
  await ana.act(ENDED, status('dropped'));
  expect(await ana.desk()).toMatchObject({ upNext: [], caughtUp: [] });
  expect(await ana.counts(ENDED)).toEqual([9, 8]);
});

test('only what has aired is marked, and a new episode brings a show back to the desk', async () => {
  const ben = await watcher('ben');
  // "Completed" marks the 28 episodes that are out. The fifth of season 4 has not aired, so
  // marking it by hand answers 404 as well.
  await ben.act(RUNNING, status('completed'));
  expect(await ben.counts(RUNNING)).toEqual([8, 8, 8, 4]);
  expect(await ben.act(RUNNING, episode(405))).toBe(404);
  await ben.act(ENDED, episode(101));
  // A week on, 405 is out. The show that was caught up with comes ahead of 203, which was left
  // after one episode.
  await clock.advance(7 * DAY);
  expect((await ben.desk()).upNext, 'before what was given up').toMatchObject([
    { episodeId: 405 },
    { showId: '203' },
  ]);
  // Now "completed" would add 405 as a fifth mark in season 4; going back to "watching" at once
  // withdraws just that one and keeps the older 28.
  for (const each of ['completed', 'watching']) await ben.act(RUNNING, status(each));
  expect(await ben.counts(RUNNING), 'of a slip').toEqual([8, 8, 8, 4]);
});

test('an episode is out once its date has come where its watcher lives', async () => {
  const [riad, lou] = [await watcher('riad', 'Riyadh'), await watcher('lou', 'London')];
  // Midnight UTC at the start of the day on which 405 airs. Two hours earlier it is 01:00 of that
  // day in Riyadh, while London, in winter or summer time, is still on the day before.
  const airs = Math.floor(clock.now() / DAY) * DAY + 7 * DAY;
  await clock.advance(airs - 2 * HOUR - clock.now());
  expect(await lou.act(RUNNING, episode(405))).toBe(404);
  expect(await riad.act(RUNNING, episode(405))).toBe(200);
  // Of somebody who has never told where that is, their phone's clock decides, or else the server's.
  const { call } = await watcher('sam', '');
  // The header holds minutes behind UTC, so places to the east are negative: -60 is 23:00 on the
  // day before, and -180 is 01:00 on the day itself.
  const statusAt = async (behindUtc: string) =>
    (await call(`POST /api/mobile/titles/${RUNNING}`, episode(405), { [BEHIND_UTC_HEADER]: behindUtc }))
      .status;
  // What an unreadable header leads to depends on the zone of the machine that runs the test, so
  // the expected status is worked out from the local day instead of being fixed.
  const atServer = localDay(clock.now()) < utcDay(airs) ? 404 : 200;
  expect(await Promise.all(['-60', 'no number', '-180'].map(statusAt))).toEqual([404, atServer, 200]);
});

test('a show that was seen to its end stays among the watched as its new episodes are caught up with', async () => {
  const mia = await watcher('mia');
  await mia.act(RUNNING, status('completed'));
  await clock.advance(14 * DAY);
  // After 405 is marked, 406 is out and still unseen. The show must count as watched in that state
  // too, which is why the look is inside the loop.
  for (const id of [405, 406]) {
    await mia.act(RUNNING, episode(id));
    expect((await mia.get('watch-desk')).watched).toMatchObject([{ targetId: '205' }]);
  }
  expect((await mia.desk()).upNext).toEqual([]);
  // Unmarks both new episodes and marks them again: such a slip must not cost the show its place
  // among the watched.
  for (const watched of [false, true])
    for (const id of [405, 406]) await mia.act(RUNNING, episode(id, watched));
  expect((await mia.get('watch-desk')).watched, 'after slips').toMatchObject([{ targetId: '205' }]);
});

test('"Completed" that is soon taken back leaves the marks as they were', async () => {
  const ida = await watcher('ida');
  await ida.act(ENDED, episode(102));
  // The second "completed" must not replace what is remembered of the time before the first one;
  // otherwise going back to "watching" would find all 18 marked instead of the single 102.
  for (const each of ['completed', 'completed', 'watching']) await ida.act(ENDED, status(each));
  expect(await ida.counts(ENDED)).toEqual([1, 0]);
  // A rewatch between the two statuses stands for real watching, so the quick return to "watching"
  // may no longer empty the seasons.
  for (const each of [status('completed'), { action: 'rewatch' }, status('watching')])
    await ida.act(RUNNING, each);
  expect(await ida.counts(RUNNING), 'of what was watched again').not.toContain(0);
  // Unmarking 209 by hand after "completed" settles the marks: the change to "dropped" keeps the
  // corrected 9 and 8 and does not fall back to the single mark of before.
  await ida.act(ENDED, status('completed'));
  await ida.act(ENDED, episode(209, false));
  await ida.act(ENDED, status('dropped'));
  expect(await ida.counts(ENDED), 'of what was put right').toEqual([9, 8]);
  await ida.act(ENDED, status('completed'));
  // Two days later the time for taking "completed" back is over, so the new status leaves all 18
  // marks.
  await clock.advance(2 * DAY);
  await ida.act(ENDED, status('watchlist'));
  expect(await ida.counts(ENDED)).toEqual([9, 9]);
});

test('a heart that is sent again after a lost answer stays as it was meant', async () => {
  const gia = await watcher('gia');
  const isFavorite = async () => (await gia.get(`titles/${FILM}`)).state.favorited;
  // With a `value` the act says what the heart shall be, so repeating it is harmless. Without one,
  // as further down, it flips the heart, and a repeat would undo it.
  for (const _again of [1, 2]) await gia.act(FILM, { action: 'favorite', value: true });
  expect(await isFavorite()).toBe(true);
  await gia.act(FILM, { action: 'favorite' });
  expect(await isFavorite()).toBe(false);
});

test('a mark that comes once more after a lost answer leaves what was taken back elsewhere', async () => {
  const moss = await watcher('moss');
  const season = { action: 'season', season: 1 };
  const marks: [string, object][] = [
    [`titles/${ENDED}`, { ...season, watched: true }],
    ['watch-desk', { action: 'episode', showId: '203', seasonNumber: 1, episodeId: 101 }],
  ];
  for (const [path, body] of marks) {
    // The path doubles as the key, so both sendings of one mark share a key while the two kinds of
    // mark do not. The repeat has to answer 200 like the first, but must not set the marks again
    // that were removed in between.
    const mark = () => moss.call(`POST /api/mobile/${path}`, body, { [KEY_HEADER]: path });
    await mark();
    expect(await moss.counts(ENDED)).not.toEqual([0, 0]);
    await moss.act(ENDED, { ...season, watched: false });
    expect((await mark()).status).toBe(200);
    expect(await moss.counts(ENDED)).toEqual([0, 0]);
  }
});

test('a rewatch counts again, and summary, leaderboard and profile agree', async () => {
  const cleo = await watcher('cleo');
  await cleo.act(ENDED, status('completed'));
  await cleo.act(FILM, status('watched'));
  // A second "watched" is no second viewing; it takes a "rewatch" to count the film again.
  await cleo.act(FILM, status('watched'));
  await clock.advance(DAY);
  await cleo.act(ENDED, { action: 'rewatch' });
  // Sent again, as after a lost answer.
  for (const _try of [1, 2])
    await cleo.call(`POST /api/mobile/titles/${FILM}`, { action: 'rewatch' }, { [KEY_HEADER]: 'again' });
  // Everything was seen twice, so 2 × 18 makes the 36 episodes below. Genres and completed series
  // count titles rather than viewings and stay at 1 or 2.
  const twice = hours(2 * (showMinutes + filmMinutes));
  expect((await cleo.get('wrapped')).stats).toEqual({
    hours: twice,
    episodes: 36,
    movies: 2,
    seriesCompleted: 1,
    genres: { Drama: 2, History: 1, Mystery: 1 },
    streak: 2,
    maxPerDay: 18,
  });
  expect(await cleo.board('scope=friends')).toEqual([`1 cleo ${twice}`]);
  expect((await cleo.get('profiles/cleo/sections/watching')).watching).toHaveLength(2);

  // The first viewings are now 7.5 days old and the second ones 6.5, so the week holds a single
  // round of the show and the film.
  await clock.advance(6.5 * DAY);
  expect(await cleo.board('scope=friends&range=week')).toEqual([
    `1 cleo ${hours(showMinutes + filmMinutes)}`,
  ]);
  // Viewings of a week ago are not undone by moving the film back to the watchlist; it merely
  // turns up as the first suggestion again.
  await cleo.act(FILM, status('watchlist'));
  const films = async () => (await cleo.get('wrapped')).stats.movies;
  expect(await films()).toBe(2);
  expect((await cleo.desk()).suggestions[0]).toMatchObject({ kind: 'movie', id: '101' });
  // Put there by mistake: nobody sees a film in no time.
  await cleo.act(FILM, status('watched'));
  expect(await films()).toBe(2);
  await cleo.act(FILM, status('watchlist'));
  // Three hours on the watchlist leave time to have seen the film, so this "watched" is a third
  // viewing, where the one sent at once was not.
  await clock.advance(3 * HOUR);
  await cleo.act(FILM, status('watched'));
  expect(await films()).toBe(3);
  // Marked by mistake.
  await cleo.act(FILM, status('watchlist'));
  expect(await films()).toBe(2);
});

test('whoever enters what they saw long ago has not watched it in a day', async () => {
  const nur = await watcher('nur');
  const long = catalogue.search({ kind: 'show' }).find(({ episodes }) => episodes.length > 100)!;
  await nur.act(ENDED, episode(101));
  // The episode and the long show are entered on different days. Both days carry the streak to 2,
  // but the day with the long show holds more minutes than a day can, so the busiest day stays at
  // one episode.
  await clock.advance(DAY);
  await nur.act(`show/${long.id}`, status('completed'));
  expect((await nur.get('wrapped')).stats).toMatchObject({ streak: 2, maxPerDay: 1 });
  // 48 minutes make 0.8 hours: the long show adds nothing to the week, although it was entered
  // within it.
  expect(await nur.board('scope=friends&range=week')).toEqual([`1 nur ${hours(48)}`]);
});

test('an evening watched stays on its day when its watcher flies east', async () => {
  const ola = await watcher('ola', 'Riyadh');
  // 19:00 UTC is 22:00 in Riyadh. The second evening is an hour and a half later, 23:30 there but
  // already 00:30 of the next day in Dubai, the city of the coordinates below. Were the days
  // worked out anew after the move, the second would be empty and the streak 1 instead of 3.
  const evening = Math.ceil(clock.now() / DAY) * DAY + 19 * HOUR;
  for (const [day, late] of [0, 1.5, 0].entries()) {
    await clock.advance(evening + day * DAY + late * HOUR - clock.now());
    await ola.act(ENDED, episode(101 + day));
  }
  await ola.call('POST /api/mobile/session-city', { latitude: 25.2, longitude: 55.27 });
  expect((await ola.get('wrapped')).stats.streak).toBe(3);
});

test('suggestions hold all that was put aside, and follow the genres chosen in the settings', async () => {
  const kim = await watcher('kim');
  const horror = catalogue.genres().find(({ name }) => name === 'Horror')!;
  await kim.call('POST /api/mobile/settings', { action: 'genres', movie: [], tv: [horror.id] });
  const [first, second] = (await kim.desk()).suggestions;
  // Sorted, since the order between the two horror shows is not fixed; what follows uses whichever
  // came first.
  expect([first.id, second.id].sort()).toEqual(['214', '230']);
  await kim.act(`show/${first.id}`, { action: 'source', source: 'stremio' });
  expect((await kim.desk()).suggestions[0].id, 'after it was said where').toBe(first.id);
  await kim.act(`show/${first.id}`, { action: 'rating', score: 9 });
  expect((await kim.desk()).suggestions[0].id, 'after the first was rated').toBe(second.id);
  const films = catalogue.search({ kind: 'movie' }).slice(-12);
  // Twelve films put aside must all be listed, and they crowd out the suggestions by genre, as the
  // two lists have to match exactly.
  for (const { id } of films) await kim.act(`movie/${id}`, status('watchlist'));
  const suggested: SuggestionEntry[] = (await kim.desk()).suggestions;
  expect(suggested.map(({ id }) => id).sort()).toEqual(films.map(({ id }) => id).sort());
});

test('equals share a rank, the blocked are left out, and a deleted person leaves nothing', async () => {
  const { store } = server.app.house;
  const [dan, eve, fay] = [await watcher('dan'), await watcher('eve'), await watcher('fay')];
  for (const each of [dan, eve, fay]) await each.act(FILM, status('watched'));
  // Dan is a friend of both, while Eve and Fay are none of each other, so his is the board of
  // friends that shows all three.
  for (const friend of [eve, fay]) await server.befriend(dan.id, friend.id);
  const points = hours(filmMinutes);
  expect(await dan.board('scope=friends')).toEqual([`1 dan ${points}`, `1 eve ${points}`, `1 fay ${points}`]);

  await addPost(store, { authorId: eve.id, kind: 'post', details: { playSessionMinutes: 95 } });
  // A session of 10,080 minutes, a full week, counts as 720 on the board. The exact lists below
  // also need no other test of this file to post play sessions.
  await addPost(store, { authorId: fay.id, kind: 'post', details: { playSessionMinutes: 10_080 } });
  // What nobody else may read does not count.
  const alone = { authorId: dan.id, kind: 'post', details: { playSessionMinutes: 60 } } as const;
  await addPost(store, { ...alone, audience: 'lock' });
  const hidden = await addPost(store, alone);
  await dan.call(`PATCH /api/mobile/posts/${hidden}`, { hidden: true });
  expect(await dan.board('board=gaming')).toEqual(['1 fay 720', '2 eve 95']);
  // Shared with Eve alone, the post counts for her and for Dan himself, while the board Fay reads
  // stays without him.
  await addPost(store, { ...alone, audience: 'lock', recipientIds: [eve.id] });
  expect(await dan.board('board=gaming')).toEqual(['1 fay 720', '2 eve 95', '3 dan 60']);
  expect(await eve.board('board=gaming')).toContain('3 dan 60');
  expect(await fay.board('board=gaming')).toEqual(['1 fay 720', '2 eve 95']);
  await eve.call('POST /api/mobile/profiles/dan', { action: 'block' });
  // Eve did the blocking, yet she is gone from the board of Dan too. The whole text is searched,
  // so a name such as "steven" on it would fail the test.
  expect((await dan.board()).join()).not.toContain('eve');

  // Deletes the row by plain SQL and not through a route, so the store has to clear the watch time
  // that belongs to it.
  await store.run(sql`DELETE FROM user WHERE id = ${fay.id}`);
  expect(await store.all(sql`SELECT 1 FROM watchTime WHERE userId = ${fay.id}`)).toEqual([]);
});

test('a private person is ranked for friends alone', async () => {
  const [lea, max, stranger] = [await watcher('lea'), await watcher('max'), await watcher('outsider')];
  await server.befriend(lea.id, max.id);
  await lea.act(FILM, status('watched'));
  await changeProfile(server.app.house.store, lea.id, { flair: 'Morning person', flairColor: '#0E7490' });
  const flairs = async () => {
    const lists = await Promise.all([lea, max, stranger].map(({ get }) => get('leaderboard')));
    // A missing row yields undefined here, as would a row without a flair; the first expectation
    // shows that the flair is there for all three readers.
    return lists.map(({ rows }) => rows.find(({ userId }: { userId: string }) => userId === lea.id)?.flair);
  };
  expect(await flairs()).toEqual(['Morning person', 'Morning person', 'Morning person']);
  await server.app.house.store.run(sql`UPDATE user SET isPrivate = 1 WHERE id = ${lea.id}`);
  expect(await flairs()).toEqual(['Morning person', 'Morning person', undefined]);
});

test('a discussion holds what the reader may see, and no words of a spoiler', async () => {
  const [gil, hana] = [await watcher('gil'), await watcher('hana')];
  await server.befriend(gil.id, hana.id);
  const write = (body: string, details: NewPost['details'], audience?: NewPost['audience']) =>
    addPost(server.app.house.store, {
      authorId: hana.id,
      kind: 'post',
      body,
      audience,
      details: { showId: '203', ...details },
    });
  // A post about season 1 belongs to the discussion of its first episode, one about episode 2 does
  // not, and one for the inner circle stays hidden even from a friend.
  const first = { targetType: 'episode', episodeSeasonNumber: 1, episodeNumber: 1 } as const;
  await write('He did it', { ...first, spoiler: true });
  await write('A fine season', { targetType: 'show', seasonNumber: 1 });
  await write('For my circle', first, 'inner_circle');
  await write('The next one', { ...first, episodeNumber: 2 });
  const path = `titles/${ENDED}/seasons/1/episodes/101`;
  expect((await gil.get(path)).posts).toMatchObject([
    { spoiler: true, body: '' },
    { spoiler: false, body: 'A fine season' },
  ]);
  expect((await (await watcher('stranger')).get(path)).posts).toEqual([]);
});

test('what makes no sense is refused and changes nothing', async () => {
  const ivo = await watcher('ivo');
  // Each row differs from a valid act in one respect: a status or score that does not fit, a
  // rewatch of something unseen, a wrong kind of title, or an episode filed under another season.
  const refused: [string, object, number][] = [
    [FILM, status('completed'), 400],
    [FILM, { action: 'rating', score: 11 }, 400],
    [FILM, { action: 'rewatch' }, 409],
    [FILM, episode(101), 404],
    ['movie/170', status('watched'), 409],
    ['movie/203', { action: 'favorite' }, 404],
    ['book/101', { action: 'favorite' }, 404],
    [ENDED, { ...episode(101), season: 2 }, 404],
  ];
  for (const [title, body, answer] of refused)
    expect([title, body, await ivo.act(title, body)]).toEqual([title, body, answer]);
  expect(await ivo.get('wrapped')).toMatchObject({ rank: 0, exportUnlocked: false, stats: { hours: 0 } });
});

test('the search pages through everything once, and its filters narrow it', async () => {
  const { get } = await watcher('joud');
  // `encodeURI` escapes the Arabic letters and digits of the queries but leaves `&` and `=` to
  // separate the filters.
  const found = async (query: string): Promise<string[]> =>
    (await get(`discover?${encodeURI(query)}`)).results.map(({ id }: { id: string }) => id);
  // Page 5 is the last, so page 6 must add nothing. Joined and sorted, the pages equal the
  // catalogue, which rules out both gaps and repeats; a catalogue that outgrows them breaks this
  // test.
  const pages = await Promise.all([1, 2, 3, 4, 5, 6].map((page) => found(`page=${page}`)));
  expect(pages.flat().sort()).toEqual(
    catalogue
      .search({})
      .map(({ id }) => id)
      .sort(),
  );
  expect((await get('discover?page=5')).hasMore).toBe(false);
  expect(await found('q=lighthouse&type=tv')).toEqual(['239']);
  expect(await found('q=المناره')).toEqual(['101']);
  // The year is written in Arabic-Indic digits and reads 197, the beginning of a year instead of a
  // whole one.
  expect((await found('genre=Horror&year=١٩٧')).sort()).toEqual(['145', '156']);
  expect(await found('region=ZZ')).toEqual([]);
});

test('pictures are drawn at the width asked for, and only those that exist', async () => {
  const visitor = server.client();
  for (const name of ['109', '201-0', '201-101', 'actor-7', 'service-0']) {
    const { raw } = await visitor(`GET /t/p/w92/${name}.webp`);
    // The picture itself is decoded, so the width is that of the pixels sent and not of the
    // address.
    expect(await sharp(raw.rawPayload).metadata()).toMatchObject({ format: 'webp', width: 92 });
  }
  // In turn: a width that is not offered, an unknown title, an unknown part of a known title, and
  // an escaped slash that leads to another folder.
  for (const address of ['w9000/101.webp', 'w92/999.webp', 'w92/201-999.webp', 'w92/..%2Fsongs%2Fx.webp']) {
    expect((await visitor(`GET /t/p/${address}`)).status).toBe(404);
  }
});
