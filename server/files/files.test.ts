/*
 * Drives one started server through uploads, posts and file addresses, and compares the answers
 * with the rows in the database and the files on disk. The tests share that server, its clock and
 * three members, so each works with uploads of its own and measures against what was there before.
 * A file is first uploaded, then named in a post, and then asked for by members with cookies or by
 * a caller without. Moving the clock forward ends passes and days, and lets the sweep come round.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { request } from 'node:http';
import path from 'node:path';
import sharp from 'sharp';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import type { Post } from '@/timeline/post';
import { clock, DAY, HOUR, MINUTE } from '../base/clock';
import { sql } from '../base/sql';
import { DEMO_PASSWORD } from '../demo/people';
import { type Call, cookieOf, formWith, startServer, type TestServer } from '../testing';
import { DEMO_PICTURES, uploadsIn } from './files';
import { SWEPT_AT_ONCE } from './sweep';

type Person = { id: string; call: Call };
let server: TestServer;
let author: Person;
let reader: Person;
let friend: Person;
/** Has no cookies, like the phone's picture, audio and video views. */
let view: Call;

beforeAll(async () => {
  server = await startServer();
  [author, reader, friend] = await Promise.all(
    ['the_author', 'the_reader', 'the_friend'].map((name) => server.person(name)),
  );
  // Posts go to friends unless a test says otherwise, so both see what the author posts. Nothing
  // here befriends these two with each other.
  for (const other of [reader, friend]) await server.befriend(author.id, other.id);
  view = server.client();
});
// Tests move the shared clock by hours or days, which must not carry over into the next one.
afterEach(() => clock.reset());
afterAll(() => server.stop());

const demo = (name: string) => readFileSync(path.join(DEMO_PICTURES, name));
const onDisk = () => readdirSync(uploadsIn(server.dataDir));
/**
 * Answers the plain address, which holds no pass: it works by cookie only.
 */
const upload = async ({ call }: Person, address: string, name: string): Promise<string> =>
  (await call(`POST /api/${address}`, formWith(demo(name)))).body.url;
const photoOf = (person: Person) => upload(person, 'upload', 'stickers/fox.webp');
const statusOf = async (call: Call, address?: string | null) => (await call(`GET ${address}`)).status;

/**
 * Each post takes a new key, so that none counts as a repeat of an earlier one.
 */
let keys = 0;
const post = ({ call }: Person, fields: object) =>
  call('POST /api/mobile/posts', {
    idempotencyKey: `k${keys++}`,
    kind: 'photo',
    audience: 'friends',
    ...fields,
  });
/**
 * The feed writes addresses for whoever asks, so the same post has a different pass for each
 * person.
 */
const newest = async ({ call }: Person): Promise<Post> => (await call('GET /api/mobile/feed')).body.posts[0];

test('a file answers exactly those who may see its post, as things stand now', async () => {
  const imageUrl = await photoOf(author);
  const url = await upload(author, 'videos', 'clips/voyage.mp4');
  // No post uses the video yet, and a file without a use is its owner's alone.
  expect([await statusOf(author.call, url), await statusOf(reader.call, url)]).toEqual([200, 404]);

  const { postId } = (await post(author, { kind: 'video', imageUrl, video: { url, durationMs: 4000 } })).body;
  const [ofReader, ofFriend] = [await newest(reader), await newest(friend)];
  expect(await statusOf(view, ofFriend.imageUrl)).toBe(200);
  expect(await statusOf(view, url)).toBe(404);
  // The mark in a pass is made over the viewer's id too, so another id put in front of it no
  // longer fits.
  expect(await statusOf(view, ofFriend.videoUrl?.replace(friend.id, reader.id))).toBe(404);
  const part = await view(`GET ${ofFriend.videoUrl}`, undefined, { range: 'bytes=0-99' });
  expect(part.status).toBe(206);
  expect(part.raw.headers['cache-control']).toMatch(/^private/);

  // Changes the audience behind addresses already given out. The passes stay valid, but the rule
  // is asked at each request, so the friend loses the video at once while the reader keeps it.
  await server.app.house.store.batch([
    sql`UPDATE post SET audience = 'lock' WHERE id = ${postId}`,
    sql`INSERT INTO postRecipient (chainId, userId) VALUES (${postId}, ${reader.id})`,
  ]);
  expect([await statusOf(view, ofReader.videoUrl), await statusOf(view, ofFriend.videoUrl)]).toEqual([
    200, 404,
  ]);
  expect([await statusOf(reader.call, url), await statusOf(friend.call, url)]).toEqual([200, 404]);
  // The photo is a protected one now, and has only its post's route.
  expect([await statusOf(view, ofReader.imageUrl), await statusOf(reader.call, imageUrl)]).toEqual([
    404, 404,
  ]);
  expect(await statusOf(reader.call, (await newest(reader)).imageUrl)).toBe(200);
});

test('a signed address stays the same between refreshes, and does not hold for long', async () => {
  await post(author, { imageUrl: await photoOf(author) });
  // Goes to the start of a UTC day, which also starts a six-hour period, as four of them fill a
  // day. After 1 hour the period and so the address are the same; after 11 hours the pass is one
  // period old and still holds; after 12 it is two old and refused.
  await clock.advance(DAY - (clock.now() % DAY));
  const { imageUrl } = await newest(reader);
  await clock.advance(HOUR);
  expect((await newest(reader)).imageUrl).toBe(imageUrl);
  await clock.advance(10 * HOUR);
  expect(await statusOf(view, imageUrl)).toBe(200);
  await clock.advance(HOUR);
  expect(await statusOf(view, imageUrl)).toBe(404);
});

test('a post names only its author’s own uploads', async () => {
  const before = await newest(author);
  const sound = await upload(author, 'voice-notes/upload', 'clips/hum.m4a');
  // In turn: another member's photo, the wrong media, a name without a row, a demo picture that
  // does not exist, and two addresses that do not have the form of an upload.
  for (const imageUrl of [
    await photoOf(friend),
    sound,
    '/uploads/none.webp',
    '/uploads/demo/none.webp',
    '/uploads/../secret',
    'https://else.example/a.webp',
  ]) {
    expect((await post(author, { imageUrl })).status, imageUrl).toBe(422);
  }
  // A refusal must leave no post behind either, so the newest one is still that from before.
  expect((await newest(author)).id).toBe(before.id);
});

test('files end with their last post, with their owner, or unused', async () => {
  const leaver = await server.person('the_leaver');
  const [shared, unused, left] = [await photoOf(author), await photoOf(author), await photoOf(leaver)];
  // Two posts share one file, which gives it two uses; deleting the first must not take it from
  // the second.
  const first = (await post(author, { imageUrl: shared })).body.postId;
  const second = (await post(author, { imageUrl: shared })).body.postId;
  await post(leaver, { imageUrl: left });
  const keptAfter = async (time: number) => {
    await clock.advance(time);
    return [shared, unused, left].filter((url) => onDisk().includes(path.basename(url)));
  };

  await author.call(`DELETE /api/mobile/posts/${first}`);
  // The member's file rows go by cascade, not by a call of the file code; a trigger still notes
  // their names for the sweep.
  await server.app.house.store.run(sql`DELETE FROM user WHERE id = ${leaver.id}`);
  // The unused upload outlasts two days, as its owner may yet post it, but not eight.
  expect(await keptAfter(2 * DAY)).toEqual([shared, unused]);
  expect(await keptAfter(6 * DAY)).toEqual([shared]);
  await author.call(`DELETE /api/mobile/posts/${second}`);
  // The address ends before the clock moves; the file on disk has until the next minute.
  expect(await statusOf(author.call, shared)).toBe(404);
  expect(await keptAfter(MINUTE)).toEqual([]);
});

test('a sweep looks at some files at a time, and comes to all of them', async () => {
  const { store } = server.app.house;
  const kept = sql`SELECT count(*) AS count FROM fileUse WHERE subjectId GLOB 'gone*'`;
  // More than one sweep takes and less than two: the first minute must leave some, and the second
  // must end them.
  const count = SWEPT_AT_ONCE * 1.5;
  // The file rows come first, since each use refers to one. The uses name posts that do not exist,
  // so the sweep has reason to end them.
  await store.batch([
    sql`INSERT INTO file (name, ownerId, media, createdAt)
      SELECT 'gone' || value, ${author.id}, 'photo', ${clock.date()} FROM generate_series(1, ${count})`,
    sql`INSERT INTO fileUse (name, kind, subjectId)
      SELECT name, 'postPhoto', name FROM file WHERE name GLOB 'gone*'`,
  ]);
  await clock.advance(MINUTE);
  expect((await store.get<{ count: number }>(kept))!.count).toBeGreaterThan(0);
  await clock.advance(MINUTE);
  expect(await store.get(kept)).toEqual({ count: 0 });
});

test('pictures come out upright, no larger than needed, without their position, and still moving', async () => {
  const stored = async (picture: Buffer) => {
    const { url } = (await author.call('POST /api/upload', formWith(picture))).body;
    return sharp((await author.call(`GET ${url}`)).raw.rawPayload).metadata();
  };
  // Orientation 6 means a picture lying on its side: 8000 by 1080 stands upright as 1080 by 8000,
  // and is then shrunk in about the same proportion to 651 by 4827.
  const fromCamera = await sharp({ create: { width: 8000, height: 1080, channels: 3, background: 'teal' } })
    .withExif({ IFD3: { GPSLatitudeRef: 'N', GPSLatitude: '24/1 42/1 0/1' } })
    .withMetadata({ orientation: 6 })
    .jpeg()
    .toBuffer();
  const photo = await stored(fromCamera);
  expect([photo.format, photo.width, photo.height, photo.exif]).toEqual(['jpeg', 651, 4827, undefined]);
  const gif = await stored(demo('gifs/fox.gif'));
  expect(gif.format).toBe('gif');
  expect(gif.pages).toBeGreaterThan(1);
});

test('a photo comes as small as it is drawn, to the same readers, and one that moves stays whole', async () => {
  const wide = await sharp({ create: { width: 900, height: 600, channels: 3, background: 'teal' } })
    .jpeg()
    .toBuffer();
  const [imageUrl, moving] = await Promise.all(
    [wide, demo('gifs/fox.gif')].map(
      async (file) => (await author.call('POST /api/upload', formWith(file))).body.url,
    ),
  );
  const sizeAt = async (address: string) => {
    const { width, pages } = await sharp((await author.call(`GET ${address}`)).raw.rawPayload).metadata();
    return [width, pages];
  };
  expect(await sizeAt(`${imageUrl}?width=192`)).toEqual([192, undefined]);
  // The photo is only 900 wide, so asking for 1280 gives the stored file and never enlarges it.
  expect(await sizeAt(`${imageUrl}?width=1280`)).toEqual([900, undefined]);
  expect(await sizeAt(`${moving}?width=96`)).toEqual(await sizeAt(moving));

  await post(author, { imageUrl });
  // The width goes in front of the pass, which covers name, viewer and period but not the width,
  // and so stays valid.
  const forReader = (await newest(reader)).imageUrl!.replace('?', '?width=192&');
  expect([await statusOf(view, forReader), await statusOf(view, `${imageUrl}?width=192`)]).toEqual([
    200, 404,
  ]);
});

test('a member’s uploads of a day have a sum, which a refused file does not count for', async () => {
  const sender = await server.person('the_sender');
  const send = (file: string) => sender.call('POST /api/upload', formWith(demo(file)));
  await send('stickers/fox.webp');
  await send('clips/hum.m4a');
  const sum = sql`SELECT bytes FROM uploadDay WHERE userId = ${sender.id}`;
  // The small picture counts as the least, 1,000,000. The sound is refused as a photo, and its
  // count is taken back.
  expect(await server.app.house.store.get(sum)).toEqual({ bytes: 1_000_000 });

  // A form may fail once its file is kept.
  const twice = formWith(demo('stickers/fox.webp'));
  twice.append('file', new Blob(['more']), 'another');
  expect((await sender.call('POST /api/upload', twice)).status).toBe(413);
  expect(await server.app.house.store.get(sum)).toEqual({ bytes: 2_000_000 });

  // Leaves room for one: 2,998,500,000 and 1,000,000 make 2,999,500,000, while a second would pass
  // 3,000,000,000. Five at once show that the check and the sum are one step.
  await server.app.house.store.run(sql`UPDATE uploadDay SET bytes = 2998500000 WHERE userId = ${sender.id}`);
  const answers = await Promise.all(Array.from({ length: 5 }, () => send('stickers/fox.webp')));
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 413, 413, 413, 413]);
  expect(answers.find(({ status }) => status === 413)!.body.error).toBe(
    'You have sent as much as a day allows. Please try again tomorrow.',
  );
  // The sum is kept by day, so a new day begins without a row.
  await clock.advance(DAY);
  expect((await send('stickers/fox.webp')).status).toBe(200);
});

test('what is no whole file of its kind is refused and leaves nothing', async () => {
  const before = onDisk();
  // A form that breaks off inside its file: the closing boundary is missing.
  const start = '--b\r\ncontent-disposition: form-data; name="file"; filename="a.gif"\r\n\r\nGIF89a';
  const raw = (body: string, type: string) =>
    author.call('POST /api/upload', Buffer.from(body), { 'content-type': type });
  // First come the wrong contents: text, a picture cut short, a picture sent as a video, and one
  // byte over 20 MB. Then the broken forms: no end, cut within the part's header, and no boundary
  // named.
  const answers = [
    await author.call('POST /api/upload', formWith('<script>alert(1)</script>')),
    await author.call('POST /api/upload', formWith(demo('posts/sea.webp').subarray(0, 900))),
    await author.call('POST /api/videos', formWith(demo('stickers/fox.webp'))),
    await author.call('POST /api/upload', formWith(new Uint8Array(20_000_001))),
    await raw(start, 'multipart/form-data; boundary=b'),
    await raw(start.slice(0, 30), 'multipart/form-data; boundary=b'),
    await raw(start, 'multipart/form-data'),
  ];
  expect(answers.map(({ status }) => status)).toEqual([415, 415, 415, 413, 400, 400, 400]);
  expect(answers[0].body.error).toBe('This file is not a photo that Zemb can show.');

  // A sender who is cut off half-way.
  const origin = await server.app.listen({ host: '127.0.0.1', port: 0 });
  const account = { username: 'the_author', password: DEMO_PASSWORD };
  const cookie = cookieOf(await view('POST /api/auth/sign-in/username', account));
  const headers = { cookie, 'content-type': 'multipart/form-data; boundary=b' };
  // Destroying the request raises an error on it, which would fail the run if nobody listened.
  const sending = request(`${origin}/api/upload`, { method: 'POST', headers }).on('error', () => {});
  sending.write(start + 'x'.repeat(100_000));
  // Waits until part of the file is on disk; cut off sooner, the sender would leave nothing to
  // remove and the test would prove nothing.
  await vi.waitFor(() => expect(onDisk()).not.toEqual(before), 10_000);
  sending.destroy();
  await vi.waitFor(() => expect(onDisk()).toEqual(before), 10_000);
});
