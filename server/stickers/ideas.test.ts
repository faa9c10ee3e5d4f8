/*
 * Runs the sticker idea routes against a test server that is started afresh for each test, as a
 * member, another member and one of the staff. The single test is one long story: it fills the
 * waiting list, looks at it, withdraws one idea and sweeps the files, so each step relies on the
 * rows that the steps before it left.
 */
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { STICKER_IDEAS } from '@/support/stickerIdeas';
import { sql } from '../base/sql';
import { sweepFiles } from '../files/sweep';
import { formWith, startServer, type TestServer } from '../testing';

let server: TestServer;
beforeEach(async () => {
  server = await startServer();
});
afterEach(async () => {
  await server.stop();
});

/**
 * The path is relative, so the tests have to be started from the directory that contains `server`.
 */
const picture = readFileSync('server/demo/pictures/stickers/fox.webp');

test('three ideas may wait; their pictures are the sender’s and the staff’s, and go when they are withdrawn', async () => {
  const { house } = server.app;
  const [ada, bob] = [await server.person('ada'), await server.person('bob')];
  const staff = await server.person('house', { role: 'management' });
  const send = async (caption: string, content: Uint8Array | string = picture) =>
    (await ada.call(`POST ${STICKER_IDEAS}`, formWith(content, { caption }))).status;
  const list = async () => (await ada.call(`GET ${STICKER_IDEAS}`)).body;

  // Neither of these may leave a row behind, or fewer than three of the next four would fit.
  expect([await send('', 'no picture'), await send('x'.repeat(81))]).toEqual([415, 400]);
  // Four are sent at once for three places. Which one loses is open, so the statuses are sorted
  // before they are compared.
  expect((await Promise.all(['', '', '', ''].map((caption) => send(caption)))).sort()).toEqual([
    200, 200, 200, 409,
  ]);
  expect(await list()).toMatchObject({
    canSend: false,
    reason: 'limit',
    limit: 3,
    items: [{ caption: null }, {}, {}],
  });

  const { id, url } = (await house.store.get<{ id: string; url: string }>(
    sql`SELECT id, url FROM stickerIdea`,
  ))!;
  const seenBy = () =>
    Promise.all([ada, staff, bob].map(async ({ call }) => (await call(`GET ${url}`)).status));
  expect(await seenBy()).toEqual([200, 200, 404]);
  // The idea still exists after Bob's request, since deleting also asks for the owner, and that is
  // what turns his answer into a 404.
  expect((await bob.call(`DELETE ${STICKER_IDEAS}?id=${id}`)).status).toBe(404);
  const withdraw = async () => (await ada.call(`DELETE ${STICKER_IDEAS}?id=${id}`)).status;
  // The second time as by a phone whose line has died.
  expect([await withdraw(), await withdraw()]).toEqual([200, 200]);
  // The row is gone by now, so the sweep finds a picture that nothing holds any longer.
  await sweepFiles(house);
  expect([(await list()).canSend, await seenBy()]).toEqual([true, [404, 404, 404]]);
});
