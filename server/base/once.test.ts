import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { KEY_HEADER, SENT } from '@/core/outgoing/key';
import { BOOFS } from '@/poofs/boof';
import { SUPPORT } from '@/support/threads/conversation';
import { DEMO_PICTURES } from '../files/files';
import { type Call, formWith, startServer, type TestServer } from '../testing';

const PHOTO = readFileSync(`${DEMO_PICTURES}/posts/cat.webp`);
const POSTS = '/api/mobile/posts';

let server: TestServer;
let ada: { id: string; call: Call };
let bob: typeof ada;
let postId: string;
let boofId: string;
let supportId: string;

beforeAll(async () => {
  server = await startServer();
  [ada, bob] = [await server.person('ada'), await server.person('bob')];
  await server.befriend(ada.id, bob.id);
  const hello = { idempotencyKey: 'hello', kind: 'post', audience: 'friends', body: 'Hello' };
  postId = (await bob.call(`POST ${POSTS}`, hello)).body.postId;
  boofId = (await bob.call(`POST ${BOOFS}`, formWith(PHOTO, { audience: 'friends' }))).body.boofId;
  supportId = (await ada.call(`POST ${SUPPORT}`, { action: 'open' })).body.threadId;
});
afterAll(() => server.stop());

const answerOf = async ({ call }: typeof ada, path: string) => (await call(`GET ${path}`)).body;
const bodies = (list: { body: string }[]) => list.map(({ body }) => body);

/** What a friend reads of a writer's own posts, newest first. */
const postsOf = async (reader: typeof ada) =>
  (await answerOf(reader, '/api/mobile/feed?tab=friends&limit=30&type=&')).posts.filter(
    ({ authorId }: { authorId: string }) => authorId === ada.id,
  );

interface Case {
  path: () => string;
  body: (text: string) => object;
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
        return replies.map(({ text }: { text: string }) => text);
      },
    },
    'a message to the support': {
      path: () => `${SUPPORT}/${supportId}`,
      body: (body) => ({ action: 'send', body }),
      shown: async () => bodies((await answerOf(ada, `${SUPPORT}/${supportId}`)).messages),
    },
  };

  test.each(Object.entries(cases))('%s', async (_name, { path, body, shown }) => {
    const send = async (text: string) => {
      const answer = await ada.call(`POST ${path()}`, body(text), { [KEY_HEADER]: 'the-key' });
      expect(answer.status, answer.body.error).toBe(200);
      return answer.body;
    };
    const first = await send('frist');
    expect([await send('frist'), await shown()]).toEqual([first, ['frist']]);
    await send('first');
    expect(await shown()).toEqual(['first']);
    const arrival = async ({ call }: typeof ada) => (await call(`GET ${SENT}?key=the-key`)).body.hasArrived;
    expect([await arrival(ada), await arrival(bob)]).toEqual([true, false]);
  });
});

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
  expect(await postsOf(bob)).toMatchObject([{ body: 'My cat @bob', editedAt: null }]);
  expect((await postsOf(bob))[0].extraImageUrls ?? []).toEqual([]);

  await send({ audience: 'friends', entries: ['One', 'Two', 'Three'] }, `${POSTS}/thread`);
  expect(await postsOf(bob)).toMatchObject([{ id: sent.postId, body: 'One', chainCount: 2 }]);
  await send({ audience: 'friends', entries: ['One', '2'] }, `${POSTS}/thread`);
  expect(await postsOf(bob)).toMatchObject([{ body: 'One', chainCount: 1 }]);

  expect(await send({ audience: 'lock', body: 'For me' })).toEqual(sent);
  expect(await postsOf(bob)).toEqual([]);
  expect(await postsOf(ada)).toMatchObject([{ id: sent.postId, body: 'For me', chainCount: 0 }]);
});
