/*
 * Plays the life of a Poof through the routes of a running server: posting, looking, replying,
 * reporting and vanishing. Mona is the author, sami and hind are her friends, and the stranger is
 * nobody's. Each test starts a server of its own and moves the shared `clock` by hand instead of
 * waiting. What people may see is checked through their calls; what stays behind is checked in the
 * database and the uploads folder, with `stored` and `storedFiles`.
 */
import { readdirSync } from 'node:fs';
import sharp from 'sharp';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { NEWS_PATH } from '@/core/news/frames';
import { KEY_HEADER } from '@/core/outgoing/key';
import { BOOFS, type BoofGroup } from '@/poofs/boof';
import { clock, DAY, HOUR, MINUTE, SECOND } from '../base/clock';
import { named, sql } from '../base/sql';
import { DEMO_PASSWORD } from '../demo/people';
import { seedDemo } from '../demo/seed';
import { uploadsIn } from '../files/files';
import { part } from '../people/friends';
import { type Call, cookieOf, formWith, startServer, type TestServer } from '../testing';

type Member = { id: string; call: Call };

const PHOTO = await sharp({ create: { width: 540, height: 1170, channels: 3, background: 'teal' } })
  .jpeg()
  .toBuffer();

let server: TestServer;
let mona: Member, sami: Member, hind: Member, stranger: Member;

beforeEach(async () => {
  server = await startServer();
  // The stranger is female like hind, so that a Poof for girls only is kept from her for want of a
  // friendship and not for her gender.
  [mona, sami, hind, stranger] = await Promise.all([
    server.person('mona', { gender: 'female' }),
    server.person('sami', { gender: 'male' }),
    server.person('hind', { gender: 'female' }),
    server.person('stranger', { gender: 'female' }),
  ]);
  for (const { id } of [sami, hind]) await server.befriend(mona.id, id);
});
// The clock outlives the server, so a test that has moved it would otherwise pass its time on to
// the next one.
afterEach(async () => {
  await server.stop();
  clock.reset();
});

/**
 * The given fields come last and so can replace the audience. The answer is returned whole, for
 * tests that expect a refusal.
 */
const upload = (fields: Record<string, string> = {}, file: Uint8Array | string = PHOTO) =>
  mona.call(`POST ${BOOFS}`, formWith(file, { audience: 'friends', ...fields }));
/**
 * Gives the path of the new Poof, to which the tests append `/photo`, `/consume` and the like. It
 * suits uploads that succeed, as it doesn't look at the status.
 */
const post = async (fields?: Record<string, string>) => `${BOOFS}/${(await upload(fields)).body.boofId}`;
const status = async ({ call }: Member, request: string, body?: object) => (await call(request, body)).status;
const groups = async ({ call }: { call: Call }): Promise<BoofGroup[]> =>
  (await call(`GET ${BOOFS}`)).body.authors;
const inbox = async ({ call }: Member) => JSON.stringify((await call('GET /api/mobile/notifications')).body);
/**
 * Every table as one text, so that words which should be gone are found wherever they might have
 * stayed, also in tables that the Poofs don't own.
 */
const stored = async () => {
  const { store } = server.app.house;
  const tables = await store.all<{ name: string }>(sql`SELECT name FROM sqlite_master WHERE type = 'table'`);
  return JSON.stringify(
    await Promise.all(tables.map(({ name }) => store.all(sql`SELECT * FROM ${named(name)}`))),
  );
};
const storedFiles = () => readdirSync(uploadsIn(server.dataDir)).length;

test('a friend sees a Poof once, under their own handle; its author as often as she likes', async () => {
  const poof = await post();
  const photo = await sami.call(`GET ${poof}/photo`);
  expect(photo.raw.headers).toMatchObject({ 'x-zemb-viewer': 'sami', 'content-type': 'image/jpeg' });
  expect(photo.raw.headers['cache-control']).toContain('no-store');

  // Sami reports twice and the author once, yet `viewCount` is 1 below: a person counts once, and
  // the author's own look doesn't count.
  for (const { call } of [sami, sami, mona]) await call(`POST ${poof}/consume`, {});
  expect(await status(sami, `GET ${poof}/photo`)).toBe(410);
  expect(await status(sami, `GET ${poof}/photo?variant=preview`)).toBe(410);
  expect(await groups(sami)).toEqual([]);
  expect(await status(mona, `GET ${poof}/photo`)).toBe(200);
  expect(await groups(mona)).toMatchObject([{ isOwn: true, unseenCount: 0, boofs: [{ viewCount: 1 }] }]);
});

test('a photo in sight is used up a minute after its time; one that may have got lost is only told of, after an hour', async () => {
  const poof = await post({ viewSeconds: '10' });
  // A preview doesn't start the hour after which the author is told. If it did, hind would already
  // be among the viewers at the first count below, 3669 seconds from here.
  const preview = await hind.call(`GET ${poof}/photo?variant=preview`);
  expect((await sharp(preview.raw.rawPayload).metadata()).height).toBe(48);
  await sami.call(`GET ${poof}/photo`);
  await sami.call(`POST ${poof}/begin`, {});
  // Sami's photo is used up 10 + 60 = 70 seconds after `begin`. At 60 it still opens, and 10
  // seconds later it doesn't.
  await clock.advance(MINUTE);
  expect(await status(sami, `GET ${poof}/photo`)).toBe(200);
  await clock.advance(10 * SECOND);
  expect(await status(sami, `GET ${poof}/photo`)).toBe(410);
  // This is hind's first fetch of the photo itself, and her hour runs from here. The next two
  // steps stop at 3599 and at 3600 seconds.
  expect(await status(hind, `GET ${poof}/photo`)).toBe(200);
  const viewers = async () => (await mona.call(`GET ${poof}/activity`)).body.viewers.length;
  await clock.advance(HOUR - SECOND);
  expect(await viewers()).toBe(1);
  await clock.advance(SECOND);
  expect(await viewers()).toBe(2);
  expect(await status(hind, `GET ${poof}/photo`)).toBe(200);
  // `markSeen` keeps the earlier of two times. Hind's has passed already, so once the photo is in
  // sight it is used up at once, without another 70 seconds.
  await hind.call(`POST ${poof}/begin`, {});
  expect(await status(hind, `GET ${poof}/photo`)).toBe(410);
});

test('audiences and blocks decide who gets a Poof', async () => {
  // Asks by fetching the photo, in the order sami, hind, stranger. Fetching alone doesn't use it
  // up, which is why `forFriends` can be asked about again after the block.
  const reaches = (poof: string) =>
    Promise.all([sami, hind, stranger].map(async (one) => (await status(one, `GET ${poof}/photo`)) === 200));
  const forFriends = await post();
  expect(await reaches(forFriends)).toEqual([true, true, false]);
  expect(await reaches(await post({ audience: 'girls_only' }))).toEqual([false, true, false]);
  // Nobody is in mona's circle until she stars hind, and a Poof for an empty circle is refused.
  expect((await upload({ audience: 'inner_circle' })).status).toBe(422);
  await mona.call('POST /api/mobile/friends', { action: 'star', userId: hind.id });
  expect(await reaches(await post({ audience: 'inner_circle' }))).toEqual([false, true, false]);
  // The stranger is no friend, so her id is dropped from the picks and the Poof goes to sami
  // alone.
  const recipientIds = JSON.stringify([sami.id, stranger.id]);
  expect(await reaches(await post({ audience: 'lock', recipientIds }))).toEqual([true, false, false]);

  await part(server.app.house.store, sami.id, mona.id, { block: true });
  expect(await reaches(forFriends)).toEqual([false, true, false]);
  // Somebody who is blocked and somebody who never was a friend get the same 410 as for a Poof
  // that is over, so the answer doesn't give away that it exists.
  for (const outsider of [sami, stranger]) {
    expect(await groups(outsider)).toEqual([]);
    expect(await status(outsider, `POST ${forFriends}/react`, { reaction: 'heart' })).toBe(410);
    expect(
      await status(outsider, `POST ${forFriends}/replies`, { threadViewerId: outsider.id, text: 'Hi' }),
    ).toBe(410);
  }
});

test('a thread belongs to the author and one viewer, and keeps a seen Poof behind the unseen ones', async () => {
  const [seen, unseen] = [await post(), await post()];
  const reply = (from: Member, text: string) =>
    status(from, `POST ${seen}/replies`, { threadViewerId: sami.id, text });
  await sami.call(`POST ${seen}/consume`, {});
  // The replies go one after the other, as the thread is compared in order below. Hind is a friend
  // and may see the Poof, but this thread is sami's, hence 403. The spaces around the first text
  // are trimmed.
  expect([await reply(sami, ' Lovely '), await reply(mona, 'Thanks'), await reply(hind, 'Me too')]).toEqual([
    200, 200, 403,
  ]);

  const thread = `GET ${seen}/replies?viewerId=${sami.id}`;
  expect(await status(hind, thread)).toBe(403);
  expect((await sami.call(thread)).body).toMatchObject({
    photoVanished: true,
    replies: [{ text: 'Lovely' }, { text: 'Thanks', senderId: mona.id }],
  });
  expect((await mona.call(thread)).body, 'the author can open it').toMatchObject({ photoVanished: false });
  expect(await inbox(sami)).toContain(`?viewer=${sami.id}`);
  // A seen Poof without a thread leaves the list, as in the first test. Here the replies keep it,
  // but it isn't counted as unseen.
  const [{ unseenCount, boofs }] = await groups(sami);
  expect([unseenCount, ...boofs.map(({ id }) => `${BOOFS}/${id}`)]).toEqual([1, unseen, seen]);

  await part(server.app.house.store, sami.id, mona.id);
  // With the friendship over, sami can't open the thread any more. The author is told so, and no
  // notification may carry her words to him.
  expect(await reply(mona, 'Still there?'), 'to somebody who could not read it').toBe(409);
  expect(await inbox(sami)).not.toContain('Still there?');
});

test('a thread that is open on another device hears of what its owner replies', async () => {
  const boof = await post();
  const account = { username: 'sami', password: DEMO_PASSWORD };
  const cookie = cookieOf(await sami.call('POST /api/auth/sign-in/username', account));
  const heard: string[] = [];
  // The socket belongs to a new sign-in, as a second device would have. Listening starts before
  // the reply is sent, or its message could be missed.
  (await server.socket(NEWS_PATH, { cookie })).on('message', (data) => heard.push(String(data)));
  await sami.call(`POST ${boof}/replies`, { threadViewerId: sami.id, text: 'Lovely' });
  // The message may come after the reply was answered, hence the polling. It tells only that the
  // inbox has changed and carries none of the words.
  await expect.poll(() => heard).toEqual(['{"kind":"inbox"}']);
});

test('only the author learns of views, reactions and captures', async () => {
  const poof = await post();
  // The same kind of capture twice from one person is one entry in the activity.
  for (const kind of ['screenshot', 'screenshot']) await sami.call(`POST ${poof}/capture`, { kind });
  await sami.call(`POST ${poof}/consume`, {});
  // The fixed key makes both calls of `heart` the same request, so that the second can stand for a
  // repeat.
  const heart = () => hind.call(`POST ${poof}/react`, { reaction: 'heart' }, { [KEY_HEADER]: 'heart' });
  await heart();
  expect((await mona.call(`GET ${poof}/activity`)).body).toMatchObject({
    viewers: [{ userId: sami.id }],
    captures: [{ userId: sami.id, kind: 'screenshot' }],
  });
  expect(await status(hind, `GET ${poof}/activity`)).toBe(403);
  // Sami has looked and taken a screenshot by now, but to hind both counts read 0.
  expect((await groups(hind))[0].boofs).toMatchObject([
    { myReaction: 'heart', viewCount: 0, captureCount: 0 },
  ]);
  // Either notification may come first.
  expect(await inbox(mona)).toMatch(/boof_reaction.*boof_capture|boof_capture.*boof_reaction/);
  expect(await inbox(mona), 'the code of a reaction, where words are shown').not.toContain('heart');

  await hind.call(`POST ${poof}/react`, { reaction: '' });
  // The first phone had no answer, and sends it again.
  await heart();
  // Had the repeat been carried out anew, the notification would be back.
  expect(await inbox(mona)).not.toContain('boof_reaction');
});

test('a Poof that is deleted or a day old takes its file and its replies with it', async () => {
  const [deleted, aged] = [await post(), await post()];
  const reply = { threadViewerId: sami.id, text: 'Between us' };
  // Both rounds send the same key, and the second has to get the reply back like the first.
  for (const _ of ['sent', 'after a lost answer'])
    expect((await sami.call(`POST ${deleted}/replies`, reply, { [KEY_HEADER]: 'k' })).body).toMatchObject({
      reply: { text: 'Between us' },
    });
  expect(await status(sami, `DELETE ${deleted}`)).toBe(403);
  expect(await inbox(mona)).toContain('Between us');
  expect((await mona.call(`DELETE ${deleted}`)).body).toEqual({ ok: true });
  expect(await status(sami, `POST ${deleted}/consume`), 'whoever was looking at it').toBe(200);
  expect(await inbox(mona)).not.toContain('Between us');
  expect(await stored()).not.toContain('Between us');
  // Deleting the Poof doesn't take its file yet; the sweep does, within the minute. The one file
  // left belongs to `aged`.
  await clock.advance(MINUTE);
  expect(storedFiles()).toBe(1);

  await clock.advance(DAY);
  expect(await status(mona, `GET ${aged}/photo`)).toBe(404);
  expect(storedFiles()).toBe(0);
});

test('a Poof that was discarded does not come, or goes again; others do', async () => {
  const send = (key: string) =>
    mona.call(`POST ${BOOFS}`, formWith(PHOTO, { audience: 'friends' }), { [KEY_HEADER]: key });
  const discard = (key: string) => status(mona, `POST ${BOOFS}/discard`, { key });
  // This one did arrive, though its sender never heard so. The key `still on its way` is discarded
  // before its upload comes.
  const { boofId } = (await send('heard late')).body;
  await send('wanted');
  // Keys belong to a person: sami's request is answered with 200 but leaves mona's Poof alone, as
  // the next line shows.
  expect(await status(sami, `POST ${BOOFS}/discard`, { key: 'heard late' })).toBe(200);
  expect(await status(sami, `GET ${BOOFS}/${boofId}/photo`)).toBe(200);
  for (const key of ['heard late', 'heard late', 'still on its way']) expect(await discard(key)).toBe(200);
  expect(await status(sami, `GET ${BOOFS}/${boofId}/photo`)).toBe(404);
  // A discarded key stays discarded, whether its upload had come before or not. Only `wanted`
  // remains, with its one file.
  for (const key of ['heard late', 'still on its way']) expect((await send(key)).status).toBe(404);
  expect(await groups(sami)).toMatchObject([{ totalCount: 1 }]);
  await clock.advance(MINUTE);
  expect(storedFiles()).toBe(1);
});

test('a report counts also after the block that followed it, and once the Poof has gone', async () => {
  const { store } = server.app.house;
  // The first is reported while it is still up, the second after it was deleted, and the third
  // after its day is over.
  const poofs = [await post({ caption: 'Ha' }), await post({ caption: 'Ha' }), await post({ caption: 'Ha' })];
  const reports = () =>
    store.all(sql`SELECT userId, reportedId, reason, caption FROM boofReport ORDER BY rowid`);
  const report = (person: Member, poof: string) => status(person, `POST ${poof}/report`, { reason: 'spam' });
  // Having been given the photo is what lets sami report after the block. The stranger was given
  // none and gets 410.
  for (const poof of poofs) await sami.call(`GET ${poof}/photo`);
  await part(store, sami.id, mona.id, { block: true });
  expect(await status(mona, `DELETE ${poofs[1]}`)).toBe(200);
  for (const poof of poofs.slice(0, 2)) {
    expect(await report(sami, poof)).toBe(200);
    expect(await report(stranger, poof)).toBe(410);
  }
  // The extra minute lets the tidying run, which moves the third Poof to `pastBoof` and clears its
  // caption. That report therefore has null, while the two earlier ones keep their own copy of the
  // words.
  await clock.advance(DAY + MINUTE);
  expect(await report(sami, poofs[2])).toBe(200);
  const about = { userId: sami.id, reportedId: mona.id, reason: 'spam' };
  expect(await reports()).toEqual(['Ha', 'Ha', null].map((caption) => ({ ...about, caption })));
  expect(await store.all(sql`SELECT DISTINCT caption FROM pastBoof`)).toEqual([{ caption: null }]);
});

test('a screenshot is told of also by whoever has unfriended the author over it, or was offline until the Poof had gone', async () => {
  const { store } = server.app.house;
  const [open, over] = [await post(), await post()];
  const capture = (person: Member, poof: string) =>
    status(person, `POST ${poof}/capture`, { kind: 'screenshot' });
  for (const poof of [open, over]) await sami.call(`GET ${poof}/photo`);
  await part(store, sami.id, mona.id);
  expect(await capture(sami, open)).toBe(200);
  expect((await mona.call(`GET ${open}/activity`)).body.captures).toMatchObject([{ userId: sami.id }]);
  await mona.call(`DELETE ${over}`);
  expect(await capture(sami, over)).toBe(200);
  const told = await inbox(mona);
  expect(told.match(/boof_capture/g)).toHaveLength(2);
  // The repeats are accepted, but the inbox stays the same to the letter: neither adds a second
  // notification, not even for the Poof that is gone.
  for (const poof of [open, over]) expect(await capture(sami, poof), 'after a lost answer').toBe(200);
  expect(await inbox(mona)).toBe(told);
  for (const poof of [open, over]) expect(await capture(stranger, poof), 'who was shown nothing').toBe(410);
});

test('a refused upload leaves no file, and the ninth of a day is told why', async () => {
  const refused: Record<string, string>[] = [
    { audience: 'everyone' },
    { audience: 'men_only' },
    { audience: 'lock', recipientIds: '{' },
    { audience: 'lock', recipientIds: JSON.stringify([stranger.id]) },
    { viewSeconds: '600' },
  ];
  // The fields serve as the message, so a failure names the case. Among them are a list that isn't
  // JSON, a pick that leaves no friend, and a time that isn't offered.
  for (const fields of refused)
    expect((await upload(fields)).body, JSON.stringify(fields)).toHaveProperty('error');
  expect((await upload({}, '<svg/>')).body).toHaveProperty('error');

  // All nine go out at once. If two of them could both count seven active Poofs before either was
  // added, there would be nine in the end.
  const answers = await Promise.all(Array.from({ length: 9 }, () => upload()));
  expect(answers.flatMap(({ body }) => body.error ?? [])).toEqual([expect.stringContaining('8 Poofs a day')]);
  await clock.advance(MINUTE);
  // Eight files for eight Poofs: neither the ninth nor the uploads refused before it have left
  // one.
  expect(storedFiles()).toBe(8);
});

test('the demo has fresh Poofs also days later', async () => {
  await seedDemo(server.app.house);
  await clock.advance(3 * DAY);
  const call = server.client();
  await call('POST /api/auth/sign-in/username', { username: 'layla_n', password: DEMO_PASSWORD });
  const authors = await groups({ call });
  // These are maya_rose, whose two Poofs make one group, and noura_k. The views and the reply on
  // layla_n's own Poof must have been renewed as well.
  expect(authors.filter(({ unseenCount }) => unseenCount > 0)).toHaveLength(2);
  expect(authors.find(({ isOwn }) => isOwn)?.boofs).toMatchObject([{ viewCount: 3, replyCount: 1 }]);
  expect((await call(`GET ${BOOFS}/${authors[0].boofs[0].id}/photo`)).status).toBe(200);
});
