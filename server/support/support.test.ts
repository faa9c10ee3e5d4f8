import { afterEach, beforeEach, expect, test } from 'vitest';
import { SUPPORT } from '@/support/threads/conversation';
import { sql } from '../base/sql';
import { startServer, type TestServer } from '../testing';

let server: TestServer;
beforeEach(async () => {
  server = await startServer();
});
afterEach(async () => {
  await server.stop();
});

test('a thread is its member’s and the staff’s; only they resolve it, and the member’s next word reopens it', async () => {
  const [ada, bob] = [await server.person('ada'), await server.person('bob')];
  const staff = await server.person('house', { role: 'management', displayName: 'Sara' });
  const open = async () => (await ada.call(`POST ${SUPPORT}`, { action: 'open' })).body.threadId;
  const thread = `${SUPPORT}/${await open()}`;
  expect(thread).toBe(`${SUPPORT}/${await open()}`);

  const resolve = { action: 'status', status: 'resolved' };
  const refusals = [
    await bob.call(`GET ${thread}`),
    await bob.call(`POST ${thread}`, { action: 'send', body: 'Hi' }),
    await ada.call(`POST ${thread}`, resolve),
    await ada.call(`POST ${thread}`, { action: 'send', body: '  ' }),
  ];
  expect(refusals.map(({ status }) => status)).toEqual([404, 404, 403, 400]);

  await staff.call(`POST ${thread}`, { action: 'send', body: 'Hello' });
  await staff.call(`POST ${thread}`, resolve);
  expect((await staff.call(`GET ${thread}`)).body).toMatchObject({ isStaffView: true, status: 'resolved' });
  await ada.call(`POST ${thread}`, { action: 'send', body: 'One more' });
  expect((await ada.call(`GET ${thread}`)).body).toMatchObject({
    isStaffView: false,
    status: 'open',
    messages: [{ senderName: 'Zemb Support · Sara' }, { senderName: 'ada', body: 'One more' }],
  });

  await server.app.house.store.run(sql`DELETE FROM user WHERE id = ${staff.id}`);
  expect((await ada.call(`GET ${thread}`)).body.messages[0]).toMatchObject({ senderName: '', body: 'Hello' });
});
