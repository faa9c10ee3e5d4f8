/*
 * Runs a whole server on a computer whose clock is set wrong and then right, and checks what
 * becomes of the dates it stored. `run` moves the simulated time and waits for the writing that
 * the clock may have begun. The tests share one server and one computer, so the time that has
 * passed and the error of the clock carry over from one to the next.
 */
import os from 'node:os';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { ROOMS } from '@/android/arcade/table/room';
import type { NotificationItem } from '@/inbox/notification';
import { roomContent } from '@/messages/state/content';
import type { Post } from '@/timeline/post';
import { hasTriesLeft, noteTry } from '../account/tries';
import { friends } from '../messages/testing';
import { startServer, type TestServer } from '../testing';
import { addPost } from '../timeline/posts';
import { clock, DAY, HOUR, MINUTE, SECOND } from './clock';
import { sql } from './sql';

let server: TestServer;
const computer = { off: 0, ran: 0 };

/** Lets the computer run on, by a clock that is off by so much. */
async function run(time: number, off = computer.off) {
  // Stays until another value is given, so `run(HOUR)` goes on with the error of the call before.
  computer.off = off;
  for (let left = time; left > 0; left -= 10 * SECOND) {
    computer.ran += Math.min(left, 10 * SECOND);
    clock.now();
  }
  // Whoever writes now waits for what the clock has begun.
  await server.app.house.store.transaction(async () => {});
  clock.now();
}

beforeAll(async () => {
  // The clock's module was loaded with the real values, so the simulation goes on from these. From
  // here on time stands still except in `run`.
  const [wall, tick, uptime] = [Date.now(), performance.now(), os.uptime()];
  vi.spyOn(Date, 'now').mockImplementation(() => wall + computer.ran + computer.off);
  vi.spyOn(performance, 'now').mockImplementation(() => tick + computer.ran);
  vi.spyOn(os, 'uptime').mockImplementation(() => uptime + computer.ran / SECOND);
  server = await startServer();
});
afterAll(async () => {
  // Stopped while the simulated clocks still hold, so that the server sees no leap back to the
  // real ones.
  await server.stop();
  vi.restoreAllMocks();
});

/**
 * The right time comes 72 minutes after the start. With a lead of 10 minutes `ahead` is dated at
 * minute 16, by then past, and `still ahead` at 76, still to come. With the longer leads both lie
 * in the future.
 */
const LEADS = [10 * MINUTE, 3 * HOUR, 2 * DAY];

test.each(LEADS)(
  'what is written after a lead of %i ms is set right stands after all the rest',
  async (lead) => {
    const { store } = server.app.house;
    const [ana, ben] = await friends(server, 2);
    const chat = await ana.openRoom(ben.userId);
    const said: string[] = [];
    // Puts the same words in three places: a post of Ana's, a comment of Ben's that notifies her,
    // and a message in their chat.
    async function say(words: string) {
      said.push(words);
      const postId = await addPost(store, { authorId: ana.userId, kind: 'post', body: words });
      await ben.call(`POST /api/mobile/posts/${postId}/comments`, { body: words });
      await ana.send(chat, roomContent(words));
    }
    await say('before');
    // Six minutes outlast the proof, so the wrong time is believed before anything is written by
    // it.
    await run(6 * MINUTE, lead);
    await say('ahead');
    await run(HOUR);
    await say('still ahead');
    const status = { mood: 'smile', text: 'Out', until: new Date(clock.now() + HOUR).toISOString() };
    await ben.call('POST /api/mobile/profile/status', status);
    // Uses up all tries by the wrong clock. They have to be free again once it is right, instead
    // of staying locked for as long as the lead.
    while (hasTriesLeft(server.app.house, ben.username, 'mailedCode'))
      noteTry(server.app.house, ben.username, 'mailedCode');
    const { room } = (await ben.call(`POST ${ROOMS}`, { game: 'chess' })).body;
    const talk = async () => (await ben.call(`POST ${ROOMS}/${room.id}/messages`, { body: 'Hi' })).status;
    // The request is in the condition: Ben talks until he is refused, and must be let through
    // again after the correction.
    while ((await talk()) === 200);
    await run(6 * MINUTE, 0);
    expect(hasTriesLeft(server.app.house, ben.username, 'mailedCode')).toBe(true);
    expect(await talk()).toBe(200);
    await say('right');

    const [{ until }] = await store.all<{ until: string }>(
      sql`SELECT statusUntil AS until FROM profile WHERE userId = ${ben.userId}`,
    );
    // Six minutes have passed since the status was set for an hour. Had its end been left alone, a
    // lead of two days would keep it for almost 49 hours.
    expect(Date.parse(until) - clock.now()).toBeLessThan(HOUR);
    const now = new Date(clock.now()).toISOString();
    const { posts } = (await ana.call('GET /api/mobile/feed')).body;
    const { notifications } = (await ana.call('GET /api/mobile/notifications')).body;
    const { messages } = await ben.thread(chat);
    const newestFirst = said.toReversed();
    expect(posts.map(({ body }: Post) => body)).toEqual(newestFirst);
    expect(
      notifications
        .filter(({ type }: NotificationItem) => type === 'comment')
        .map(({ content }: NotificationItem) => content),
    ).toEqual(newestFirst);
    expect(await ben.read(chat)).toEqual(said);
    // ISO dates of one format sort as text in the order of time, so this finds anything still
    // dated in the future.
    for (const { createdAt } of [...posts, ...notifications, ...messages])
      expect(createdAt <= now).toBe(true);
  },
);

test('a clock that is set wrong by a year dates nothing anew', async () => {
  const { store } = server.app.house;
  const { id: authorId } = await server.person('ana');
  await addPost(store, { authorId, kind: 'post' });
  const dates = () => store.all<{ createdAt: string }>(sql`SELECT createdAt FROM post`);
  const before = await dates();
  // Our time is then a year ahead of the computer's, and is set back once the proof is over. The
  // error is not undone afterwards, so a test added below would start with it.
  await run(6 * MINUTE, -365 * DAY);
  // The second value shows that the clock really went back behind the post; without it, unchanged
  // dates would prove nothing.
  expect([await dates(), clock.now() < Date.parse(before[0].createdAt)]).toEqual([before, true]);
});
