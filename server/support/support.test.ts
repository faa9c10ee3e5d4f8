/*
 * Drives support threads over HTTP on a freshly started server, as members and as people with the
 * management role, and checks what either side then reads. Most steps are calls to the routes;
 * direct SQL brings about changes from outside the conversation, such as a new display name, a
 * deleted account or a lifted restriction. Notifications carry the path of their thread, so
 * several tests go from an inbox entry to the conversation by cutting that path out. Server and
 * clock are shared state, renewed or put back around each test.
 */
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { ROOMS } from '@/android/arcade/table/room';
import { NEWS_PATH } from '@/core/news/frames';
import type { NotificationItem } from '@/inbox/notification';
import { STICKER_IDEAS } from '@/support/stickerIdeas';
import { BLANK_FORM, TEAM_APPLICATIONS } from '@/support/team/application';
import { SUPPORT, type SupportMessage } from '@/support/threads/conversation';
import { clock, DAY, HOUR } from '../base/clock';
import { sql } from '../base/sql';
import { DEMO_PASSWORD } from '../demo/people';
import { part, restrict } from '../people/friends';
import { type Call, cookieOf, formWith, startServer, type TestServer } from '../testing';
import { hasAdmin, makeAdmin } from './admins';
import { tellSupport } from './index';

let server: TestServer;
// A new server means an empty store in a folder of its own, so names such as ada can be made again
// in test after test.
beforeEach(async () => {
  server = await startServer();
});
afterEach(async () => {
  // The server runs in this process and reads the same clock, so the 31 days that one test
  // advances would otherwise carry over into the next.
  clock.reset();
  await server.stop();
});

test('a thread is its member’s and the staff’s; only they resolve it, and the member’s next word reopens it', async () => {
  const [ada, bob] = [await server.person('ada'), await server.person('bob')];
  const staff = await server.person('house', { role: 'management', displayName: 'Sara' });
  const open = async () => (await ada.call(`POST ${SUPPORT}`, { action: 'open' })).body.threadId;
  const thread = `${SUPPORT}/${await open()}`;
  // Opening again answers with the thread that is there already, so a member has one thread
  // however often it is opened.
  expect(thread).toBe(`${SUPPORT}/${await open()}`);

  const resolve = { action: 'status', status: 'resolved' };
  // Awaited one by one in the order of the expected list. Somebody else gets 404 for reading and
  // for writing, which does not even admit that the thread exists. Its member may see it, so
  // resolving is a plain 403, and a body of nothing but spaces is a 400.
  const refusals = [
    await bob.call(`GET ${thread}`),
    await bob.call(`POST ${thread}`, { action: 'send', body: 'Hi' }),
    await ada.call(`POST ${thread}`, resolve),
    await ada.call(`POST ${thread}`, { action: 'send', body: '  ' }),
  ];
  expect(refusals.map(({ status }) => status)).toEqual([404, 404, 403, 400]);

  // Written before the member says anything, which makes it messages[0]; the checks by index
  // further down depend on that.
  await staff.call(`POST ${thread}`, { action: 'send', body: 'Hello' });
  await staff.call(`POST ${thread}`, resolve);
  expect((await staff.call(`GET ${thread}`)).body).toMatchObject({ isStaffView: true, status: 'resolved' });
  await ada.call(`POST ${thread}`, { action: 'send', body: 'One more' });
  // `toMatchObject` wants arrays of equal length, so this also proves that resolving and reopening
  // leave no messages of their own.
  expect((await ada.call(`GET ${thread}`)).body).toMatchObject({
    isStaffView: false,
    status: 'open',
    messages: [{ senderName: 'Zemb Support · Sara' }, { senderName: 'ada', body: 'One more' }],
  });
  // Staff see the username with an @, which a changed display name cannot touch: ada cannot pass
  // for bob by calling herself Bob.
  await server.app.house.store.run(sql`UPDATE user SET displayName = 'Bob' WHERE id = ${ada.id}`);
  expect((await staff.call(`GET ${thread}`)).body.messages[1].senderName).toBe('@ada');

  // A message outlives the account of its sender: the name becomes empty and the text stays.
  await server.app.house.store.run(sql`DELETE FROM user WHERE id = ${staff.id}`);
  expect((await ada.call(`GET ${thread}`)).body.messages[0]).toMatchObject({ senderName: '', body: 'Hello' });
});

test('a thread that is open elsewhere hears of what its member writes, and of what the staff do', async () => {
  const [ada, staff] = [await server.person('ada'), await server.person('house', { role: 'management' })];
  await server.person('other', { role: 'management' });
  const { threadId } = (await ada.call(`POST ${SUPPORT}`, { action: 'open' })).body;
  // A row holds who listens, whose client acts, and the deed. In the first, ada listens through a
  // second sign-in of her own; in the others, a second staff member hears what the first one did.
  for (const [username, { call }, deed] of [
    ['ada', ada, { action: 'send', body: 'Hello' }],
    ['other', staff, { action: 'send', body: 'Hello' }],
    ['other', staff, { action: 'status', status: 'resolved' }],
  ] as const) {
    const account = { username, password: DEMO_PASSWORD };
    const cookie = cookieOf(await server.client()('POST /api/auth/sign-in/username', account));
    const socket = await server.socket(NEWS_PATH, { cookie });
    // Listening starts before the deed, because the frame may arrive while the call is still
    // awaited and would then be missed. After 3 seconds the signal rejects, so silence fails the
    // test instead of hanging it.
    const heard = once(socket, 'message', { signal: AbortSignal.timeout(3000) });
    await call(`POST ${SUPPORT}/${threadId}`, deed);
    // Strict equality: the frame says only that the inbox changed, and carries neither the thread
    // nor the text.
    expect(JSON.parse(String((await heard)[0]))).toEqual({ kind: 'inbox' });
    socket.close();
  }
});

/**
 * Flattens an inbox to strings like "support_request /support/<id>", so that one comparison covers
 * type, target, number and order of the entries.
 */
const inbox = async ({ call }: { call: Call }) =>
  (await call('GET /api/mobile/notifications')).body.notifications.map(
    ({ type, linkHref }: NotificationItem) => `${type} ${linkHref}`,
  );

test('a block keeps nobody from the support, nor the answer from who asked', async () => {
  const [ada, staff] = [await server.person('ada'), await server.person('house', { role: 'management' })];
  const { store } = server.app.house;
  // Reporting an issue from the settings is another way into the same thread, as the id in the
  // inbox check below shows.
  const tell = (description: string) =>
    ada.call('POST /api/mobile/settings', { action: 'issue', input: { description } });
  await tell('It broke');
  const { threadId } = (await ada.call(`POST ${SUPPORT}`, { action: 'open' })).body;
  // The first id is the one who blocks. It is ada who shuts out the staff member, and both
  // directions must still work afterwards.
  await part(store, ada.id, staff.id, { block: true });
  expect(await inbox(staff)).toEqual([`support_request /support/${threadId}`]);
  // With the entry marked as read, only the second report can make it unread again.
  await staff.call('POST /api/mobile/notifications', { action: 'read' });
  await tell('It broke again');
  // One element, unread: a further report on the same thread does not pile up a second entry.
  expect((await staff.call('GET /api/mobile/notifications')).body.notifications).toMatchObject([
    { read: false },
  ]);
  await staff.call(`POST ${SUPPORT}/${threadId}`, { action: 'send', body: 'Mended' });
  expect(await inbox(ada)).toEqual([`support_reply /support/${threadId}`]);
});

test('a new admin finds what waits for an answer, and shows strangers nothing that was taken back from them', async () => {
  const [ada, bob, cem] = [
    await server.person('ada'),
    await server.person('bob'),
    await server.person('cem'),
  ];
  const { store } = server.app.house;
  // Returns the line that `inbox` would print for this thread, ready to be compared.
  const ask = async ({ call }: { call: Call }) => {
    const { threadId } = (await call(`POST ${SUPPORT}`, { action: 'open' })).body;
    await call(`POST ${SUPPORT}/${threadId}`, { action: 'send', body: 'Hello?' });
    return `support_request /support/${threadId}`;
  };
  // Bob asks as well, but only ada's line is kept: his thread is resolved next and must not reach
  // the new admin.
  const [first] = [await ask(ada), await ask(bob)];
  await store.run(sql`UPDATE supportThread SET status = 'resolved' WHERE userId = ${bob.id}`);

  const post = async (body: string) => {
    // The text doubles as the idempotency key, so posts with different texts count as different
    // attempts.
    const sent = { idempotencyKey: body, kind: 'post', audience: 'everyone', body };
    return (await cem.call('POST /api/mobile/posts', sent)).body.postId;
  };
  // Ada is no friend of cem, so she sees his posts as a stranger does.
  const shows = async (id: string) => (await ada.call(`GET /api/mobile/posts/${id}`)).status === 200;
  const withdrawn = await post('For everybody, once');
  expect(await shows(withdrawn)).toBe(true);
  await cem.call('POST /api/mobile/settings', { action: 'privacy', isPrivate: true });

  expect(await makeAdmin(store, 'nobody')).toBe(false);
  expect(await hasAdmin(store)).toBe(false);
  // The second round must succeed too and add nothing: the inbox below still holds a single line.
  for (const _ of [1, 2]) expect(await makeAdmin(store, 'cem')).toBe(true);
  expect(await hasAdmin(store)).toBe(true);
  expect(await inbox(cem)).toEqual([first]);
  // The post was for everyone when it was written, but cem then went private. Becoming an admin
  // must not hand it back to strangers.
  expect(await shows(withdrawn)).toBe(false);
  const sinceThen = await post('From the staff');
  // Repeating the promotion after a new post shows that only the first one closes older posts;
  // otherwise this one would vanish as well.
  await makeAdmin(store, 'cem');
  expect(await shows(sinceThen)).toBe(true);
  await store.run(sql`UPDATE user SET isAdmin = 0 WHERE id = ${cem.id}`);
  // The request goes with the role: once `isAdmin` is 0, the entry is no longer shown.
  expect(await inbox(cem)).toEqual([]);
});

test('who cannot sign in appeals on the status page, and is answered by mail', async () => {
  const [dana, ada] = [await server.person('dana'), await server.person('ada')];
  const staff = await server.person('house', { role: 'management' });
  await restrict(server.app.house.store, dana.id);
  // To everybody else who is signed in, the app shows its own screen there.
  const seesForm = async ({ call }: typeof dana) =>
    JSON.stringify((await call('GET /status')).body).includes('/api/appeals');
  expect([await seesForm(dana), await seesForm(ada)]).toEqual([true, false]);
  // A new client has no cookies, so these appeals come from somebody who is not signed in.
  const appeal = (username: string) =>
    server.client()('POST /api/appeals', { username, message: 'It was not me.' });
  // A bad line brings one several times, which is none too often. The name comes out of an Arabic text.
  for (const username of [...Array(11).fill('\u200e@Dana'), 'ada', 'nobody'])
    expect((await appeal(username)).body).toEqual({ ok: true });

  // Thirteen appeals were all answered alike, so the answer does not tell which names exist or are
  // restricted. Only dana's reached the staff, as one entry.
  const entries: string[] = await inbox(staff);
  expect(entries).toHaveLength(1);
  const thread = `GET /api/mobile${entries[0].split(' ')[1]}`;
  const { messages } = (await staff.call(thread)).body;
  // Eleven equal appeals became one message, and the name was found despite the invisible mark,
  // the @ and the capital letter.
  expect(messages).toMatchObject([{ senderName: '@dana', body: expect.stringContaining('It was not me.') }]);
  await staff.call(thread.replace('GET', 'POST'), { action: 'send', body: 'Welcome back.' });
  expect(server.app.house.outbox.letters).toMatchObject([
    { to: 'dana@demo.example', secret: 'Welcome back.' },
  ]);
  // Anybody can type ada's name into the form. As her account is not restricted, she hears nothing
  // of it.
  expect((await ada.call('GET /api/mobile/notifications')).body.notifications).toEqual([]);

  // The account is often opened before the answer says so. Back in the app, its owner is answered there.
  await server.app.house.store.run(sql`UPDATE user SET restricted = 0 WHERE id = ${dana.id}`);
  const answer = (body: string) => staff.call(thread.replace('GET', 'POST'), { action: 'send', body });
  await answer('It is open again.');
  await dana.call('POST /api/auth/sign-in/username', { username: 'dana', password: DEMO_PASSWORD });
  await dana.call(thread.replace('GET', 'POST'), { action: 'send', body: 'Thanks!' });
  await answer('Any time.');
  // Three answers came after the appeal but only two went by mail. The last followed dana's
  // sign-in and her own message in the thread, so it stays in the app.
  expect(server.app.house.outbox.letters.map(({ secret }) => secret)).toEqual([
    'Welcome back.',
    'It is open again.',
  ]);
  await clock.advance(31 * DAY);
  expect(await server.app.house.store.get(sql`SELECT 1 FROM appeal`)).toBeUndefined();
});

test('an appeal that was refused has not arrived when it is sent again', async () => {
  const { id } = await server.person('hasty');
  await restrict(server.app.house.store, id);
  // Sixty different messages come first, so that the appeal after them meets the limit.
  for (let count = 0; count < 60; count++) await tellSupport(server.app.house, id, `${count}`);
  const appeal = () => server.client()('POST /api/appeals', { username: 'hasty', message: 'It was not me.' });
  // Equal appeals are normally taken as one that has arrived. The refused one must not be
  // remembered that way, or the second try would be told that all is well.
  expect([(await appeal()).status, (await appeal()).status]).toEqual([429, 429]);
});

test('the answers to a published form are read', async () => {
  const noura = await server.person('noura', { locale: 'ar-SA' });
  const staff = await server.person('house', { role: 'management' });
  const answers = { title: 'خرائط', where: 'timeline' };
  await noura.call('POST /api/mobile/page-forms', { pageSlug: 'your-ideas', formId: 'idea', answers });
  const [entry] = await inbox(staff);
  const { messages } = (await staff.call(`GET /api/mobile${entry.split(' ')[1]}`)).body;
  // One line for the title of the form, then one for each answer. The pattern wants a non-ASCII
  // character after the question, so the option appears by its Arabic label and not by its id,
  // "timeline".
  expect(messages[0].body.split('\n')).toEqual([
    'أفكارك',
    'بسطر واحد: خرائط',
    expect.stringMatching(/^في أي مكان من التطبيق؟: \P{ASCII}/u),
  ]);
});

test('the staff hears of every application, idea and report but those about themselves, in its sender’s language', async () => {
  const [ada, troll] = [await server.person('ada'), await server.person('troll')];
  const staff = await server.person('house', { role: 'management' });
  // The post is for friends, so ada has to be one before she can report it.
  await server.befriend(ada.id, troll.id);
  const draft = { kind: 'post', audience: 'friends', body: 'Cruel', idempotencyKey: 'one' };
  const { postId } = (await troll.call('POST /api/mobile/posts', draft)).body;
  const { room } = (await troll.call(`POST ${ROOMS}`, { game: 'tictactoe' })).body;
  await ada.call(`POST /api/mobile/posts/${postId}/social`, { action: 'report', reason: 'harassment' });
  // The second time as after a lost answer.
  for (let tries = 0; tries < 2; tries += 1)
    await ada.call('POST /api/mobile/profiles/troll', { action: 'report', reason: 'spam' });
  // This report is about the staff member who would read it; it is missing from the list at the
  // end.
  await ada.call('POST /api/mobile/profiles/house', { action: 'report', reason: 'harassment' });
  // From here on her messages are Arabic, while the two reports before stay English: the language
  // is settled when a message is written.
  await ada.call('POST /api/mobile/preferences', { settings: { locale: 'ar-SA' } });
  await ada.call(`POST ${ROOMS}/${room.id}/safety`, { action: 'report_room', reason: 'other' });

  await ada.call(`POST ${TEAM_APPLICATIONS}`, {
    ...BLANK_FORM,
    experience: ['it'],
    experienceYears: '1_3',
    hours: '4_7',
    reason: 'I like helping.',
  });
  // The path is relative to the working directory, so the tests have to run from the root of the
  // project.
  const suggest = () =>
    ada.call(`POST ${STICKER_IDEAS}`, formWith(readFileSync('server/demo/pictures/stickers/fox.webp')));
  await suggest();
  const [news] = await inbox(staff);
  const thread = news.replace('support_request /support', SUPPORT);
  // What the staff has dealt with can be asked for again, and so can what they may only have forgotten to close.
  await staff.call(`POST ${thread}`, { action: 'status', status: 'resolved' });
  await suggest();
  // The thread is open again by now, so only the hour that passed makes the same sentence count
  // anew. The spam report above, repeated at once, is listed once.
  await clock.advance(HOUR);
  await suggest();

  const { status, messages } = (await staff.call(`GET ${thread}`)).body;
  expect([status, ...messages.map(({ body }: SupportMessage) => body)]).toEqual([
    'open',
    `I am reporting zemb://profile/troll zemb://post/${postId} (harassment)`,
    'I am reporting zemb://profile/troll (spam)',
    `أبلّغ عن arcade/room/${room.id} (سبب ثاني)`,
    'أبي أنضم لفريق زمب.',
    'أقترح ستكر.',
    'أقترح ستكر.',
    'أقترح ستكر.',
  ]);
});
