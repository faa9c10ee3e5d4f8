/*
 * Sends things twice or more under one key to a test server, then reads them back as a friend, as
 * the sender or straight from the store, to see that one thing is left, with its latest words. The
 * server, two befriended people and a few ids from `beforeAll` are shared, so what one case writes
 * is still there for the next. That makes the order of the cases matter: the photo comment expects
 * the plain comment before it on the same post. The last two tests go beyond words, to a table's
 * game and a post's circle, photos and parts.
 */
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { ROOMS } from '@/android/arcade/table/room';
import { KEY_HEADER, SENT, TRY_HEADER } from '@/core/outgoing/key';
import { LOUNGE } from '@/lounge/loungeTypes';
import { BOOFS } from '@/poofs/boof';
import { STICKER_IDEAS } from '@/support/stickerIdeas';
import { BLANK_FORM, TEAM_APPLICATIONS } from '@/support/team/application';
import { SUPPORT } from '@/support/threads/conversation';
import { DEMO_PASSWORD } from '../demo/people';
import { DEMO_PICTURES } from '../files/files';
import { type Call, formWith, startServer, type TestServer } from '../testing';
import { type Sql, sql } from './sql';

/**
 * One picture for every upload, so that two tries of a form differ in their words alone.
 */
const PHOTO = readFileSync(`${DEMO_PICTURES}/posts/cat.webp`);
const POSTS = '/api/mobile/posts';
/**
 * What stays the same between the tries of an application; its case adds the link.
 */
const APPLICATION = {
  ...BLANK_FORM,
  experience: ['it'],
  experienceYears: '1_3',
  hours: '4_7',
  reason: 'I like to help.',
};

let server: TestServer;
let ada: { id: string; call: Call };
let bob: typeof ada;
let postId: string;
let boofId: string;
let supportId: string;
let tableId: string;

// Friendship comes first, since Bob's post and Poof are for friends and Ada is to answer both. No
// status is checked here: a refused step may leave an id undefined and show only in the case that
// uses it.
beforeAll(async () => {
  server = await startServer();
  [ada, bob] = [await server.person('ada'), await server.person('bob')];
  await server.befriend(ada.id, bob.id);
  const hello = { idempotencyKey: 'hello', kind: 'post', audience: 'friends', body: 'Hello' };
  postId = (await bob.call(`POST ${POSTS}`, hello)).body.postId;
  boofId = (await bob.call(`POST ${BOOFS}`, formWith(PHOTO, { audience: 'friends' }))).body.boofId;
  supportId = (await ada.call(`POST ${SUPPORT}`, { action: 'open' })).body.threadId;
  tableId = (await ada.call(`POST ${ROOMS}`, { game: 'zemb_one' })).body.room.id;
  await ada.call(`POST ${LOUNGE}`, { action: 'login', username: 'ada', password: DEMO_PASSWORD });
});
afterAll(() => server.stop());

/**
 * Drops the status, so a refused GET shows up as a missing field where the answer is read.
 */
const answerOf = async ({ call }: typeof ada, path: string) => (await call(`GET ${path}`)).body;
const bodies = (list: { body: string }[]) => list.map(({ body }) => body);
/** What only the staff reads. */
const kept = async (words: Sql) =>
  (await server.app.house.store.all<{ words: string }>(words)).map(({ words }) => words);

/** What a friend reads of a writer's own posts, newest first. */
const postsOf = async (reader: typeof ada) =>
  (await answerOf(reader, '/api/mobile/feed?tab=friends&limit=30&type=&')).posts.filter(
    ({ authorId }: { authorId: string }) => authorId === ada.id,
  );

interface Case {
  /**
   * A function, as the cases are built while the tests are collected, before `beforeAll` has
   * filled in the ids.
   */
  path: () => string;
  body: (text: string) => object;
  /**
   * One text for each thing that exists, so that a doubled thing shows as a second entry.
   */
  shown: () => Promise<string[]>;
}

describe('what is sent again under its key stays one thing, as it was sent last', () => {
  const cases: Record<string, Case> = {
    'a comment': {
      path: () => `${POSTS}/${postId}/comments`,
      body: (body) => ({ body }),
      shown: async () => bodies((await answerOf(bob, `${POSTS}/${postId}`)).comments),
    },
    'a comment with a photo': {
      path: () => `${POSTS}/${postId}/comments`,
      // `requestId` is a key of its own. Under `the-key` alone this would count as the plain
      // comment sent again, as both go to one address.
      body: (body) => formWith(PHOTO, { body, requestId: 'photo' }),
      shown: async () => bodies((await answerOf(bob, `${POSTS}/${postId}`)).comments.slice(1)),
    },
    'a Poof': {
      path: () => BOOFS,
      body: (caption) => formWith(PHOTO, { audience: 'friends', caption }),
      shown: async () => {
        const { authors } = await answerOf(bob, BOOFS);
        const own = authors.find(({ userId }: { userId: string }) => userId === ada.id);
        return own.boofs.map(({ caption }: { caption: string }) => caption);
      },
    },
    'a reply to a Poof': {
      path: () => `${BOOFS}/${boofId}/replies`,
      body: (text) => ({ threadViewerId: ada.id, text }),
      shown: async () => {
        const { replies } = await answerOf(bob, `${BOOFS}/${boofId}/replies?viewerId=${ada.id}`);
        // The notice must follow the correction too: one row for this reply, with its last words,
        // not one for each try.
        const told = await kept(sql`SELECT content AS words FROM notification WHERE type = 'boof_reply'`);
        expect(told).toEqual([replies.at(-1).text]);
        return replies.map(({ text }: { text: string }) => text);
      },
    },
    'a message to the support': {
      path: () => `${SUPPORT}/${supportId}`,
      body: (body) => ({ action: 'send', body }),
      shown: async () => bodies((await answerOf(ada, `${SUPPORT}/${supportId}`)).messages),
    },
    'what is said at a table': {
      path: () => `${ROOMS}/${tableId}/messages`,
      body: (body) => ({ body }),
      shown: async () => bodies((await answerOf(ada, `${ROOMS}/${tableId}/messages`)).messages),
    },
    'a post in the lounge': {
      path: () => LOUNGE,
      body: (body) => ({ action: 'publish', body, stake: body === 'frist' ? 10 : 3 }),
      async shown() {
        const [{ points }, { posts }] = [
          await answerOf(ada, `${LOUNGE}?view=me`),
          await answerOf(ada, LOUNGE),
        ];
        // Ada has 10 points in all. After `frist` that is 0 + 10, after `first` 7 + 3: the first
        // stake has to come back when the second is taken, or the sum falls short.
        expect(points + posts[0].stake).toBe(10);
        return bodies(posts);
      },
    },
    'a sticker idea': {
      path: () => STICKER_IDEAS,
      body: (caption) => formWith(PHOTO, { caption }),
      shown: async () =>
        (await answerOf(ada, STICKER_IDEAS)).items.map(({ caption }: { caption: string }) => caption),
    },
    'an answer on a published page': {
      path: () => '/api/mobile/page-forms',
      body: (title) => ({ pageSlug: 'your-ideas', formId: 'idea', answers: { title, where: 'arcade' } }),
      shown: () => kept(sql`SELECT answers ->> 'title' AS words FROM pageAnswer`),
    },
    'an application to the team': {
      path: () => TEAM_APPLICATIONS,
      body: (link) => ({ ...APPLICATION, link: `https://${link}.example` }),
      shown: () => kept(sql`SELECT substr(answers ->> 'link', 9, 5) AS words FROM teamApplication`),
    },
  };

  test.each(Object.entries(cases))('%s', async (_name, { path, body, shown }) => {
    const send = async (text: string, attempt?: string) => {
      // Without an attempt the header is left out, and the server can compare the content alone.
      const headers = { [KEY_HEADER]: 'the-key', ...(attempt && { [TRY_HEADER]: attempt }) };
      const answer = await ada.call(`POST ${path()}`, body(text), headers);
      expect(answer.status, answer.body.error).toBe(200);
      return answer.body;
    };
    const first = await send('frist');
    expect([await send('frist'), await shown()]).toEqual([first, ['frist']]);
    // Other content under the key, as try 2: the work runs with its earlier answer and corrects
    // what it made.
    await send('first', '2');
    expect(await shown()).toEqual(['first']);
    // An earlier try that was stuck on its way.
    await send('frist', '1');
    // Try 1 is not above the 2 that is noted, so its content counts for nothing, though it is
    // still answered with 200.
    expect(await shown()).toEqual(['first']);
    const arrival = async ({ call }: typeof ada) => (await call(`GET ${SENT}?key=the-key`)).body.hasArrived;
    // Arrival is looked up by person and key together, so Bob, who sent nothing under `the-key`,
    // gets a no.
    expect([await arrival(ada), await arrival(bob)]).toEqual([true, false]);
  });
});

test('a table that is opened again with other choices is one table', async () => {
  // A new person, because Ada already has a table and the list at the end must hold this one
  // alone.
  const host = await server.person('host');
  const open = async (game: string) =>
    (await host.call(`POST ${ROOMS}`, { game }, { [KEY_HEADER]: 'table' })).body.room;
  const first = await open('zemb_one');
  expect((await open('zemb_one')).id).toBe(first.id);
  // No try is counted here, so the other game alone tells that something changed. The room's id
  // may change with it: what is checked is that the list holds just the room of the last answer.
  const other = await open('baloot');
  expect((await answerOf(host, ROOMS)).rooms.map(({ id }: { id: string }) => id)).toEqual([other.id]);
});

// The key goes in the body here, the same for a plain post and a thread: whichever address a try
// takes, it is about one post.
test('a post that is shared again follows its new words, circle, photos and parts', async () => {
  const send = async (fields: object, path = POSTS) => {
    const answer = await ada.call(`POST ${path}`, { idempotencyKey: 'again', kind: 'post', ...fields });
    expect(answer.status, answer.body.error).toBe(200);
    return answer.body;
  };
  const [cat, sea] = ['cat', 'sea'].map((name) => `/uploads/demo/posts/${name}.webp`);
  const photos = { kind: 'photo', audience: 'friends', body: 'My cta', imageUrl: cat, extraImageUrls: [sea] };
  const sent = await send(photos);
  expect(await postsOf(bob)).toMatchObject([{ id: sent.postId, body: 'My cta', extraImageUrls: [sea] }]);

  expect(await send({ ...photos, body: 'My cat @bob', extraImageUrls: [] })).toEqual(sent);
  // `toMatchObject` compares the length of an array too, so a second post would fail here.
  // `editedAt` stays null, as a correction under the key does not count as an edit.
  expect(await postsOf(bob)).toMatchObject([{ body: 'My cat @bob', editedAt: null }]);
  expect((await postsOf(bob))[0].extraImageUrls ?? []).toEqual([]);

  await send({ audience: 'friends', entries: ['One', 'Two', 'Three'] }, `${POSTS}/thread`);
  // `chainCount` leaves out the first part: three entries give 2, and the two below give 1.
  expect(await postsOf(bob)).toMatchObject([{ id: sent.postId, body: 'One', chainCount: 2 }]);
  await send({ audience: 'friends', entries: ['One', '2'] }, `${POSTS}/thread`);
  expect(await postsOf(bob)).toMatchObject([{ body: 'One', chainCount: 1 }]);

  // From a thread back to a single post, and from friends to Ada alone: Bob must lose it and the
  // further parts must go, while the id stays.
  expect(await send({ audience: 'lock', body: 'For me' })).toEqual(sent);
  expect(await postsOf(bob)).toEqual([]);
  expect(await postsOf(ada)).toMatchObject([{ id: sent.postId, body: 'For me', chainCount: 0 }]);
});
