/*
 * Drives encrypted messaging end to end: test devices talk to one running server over its HTTP
 * routes and sockets, and each test checks what other devices can open, what lists and inboxes
 * show, and how a request is refused. A test usually asks for its own people, opens a room or
 * group, acts through one device and reads back through another. The server and its store are
 * shared by the whole file, so assertions are tied to the people or thread at hand rather than to
 * totals. The clock is shared too and is reset after each test. Some tests write to the store
 * directly to reach states such as a full day's sum, a closed account or an ended friendship.
 */
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { utf8 } from '@/core/bytes';
import { ApiError, isGone } from '@/core/failure';
import { noConnection } from '@/core/fakes';
import { NEWS_PATH } from '@/core/news/frames';
import { KEY_HEADER } from '@/core/outgoing/key';
import type { NotificationItem } from '@/inbox/notification';
import { createEngine } from '@/messages/engine/engine';
import type { Envelope } from '@/messages/engine/protocol';
import { reactionContent, roomContent } from '@/messages/state/content';
import { KNOWN_HEADER } from '@/messages/state/records';
import { clock, DAY, MINUTE } from '../base/clock';
import { anyOf, sql } from '../base/sql';
import { seedDemo } from '../demo/seed';
import { part } from '../people/friends';
import { writeProfile } from '../profiles/settings';
import { wordsOf } from '../push/words';
import { cookieOf, startServer, type TestServer } from '../testing';
import { addPost } from '../timeline/posts';
import { DEMO_PIN } from './demo/keys';
import { writeConversation } from './demo/write';
import { type Device, friends, startedDevice } from './testing';

// Replaces Vitest's default of five seconds a test, since some tests start several devices or make
// dozens of requests one after another.
vi.setConfig({ testTimeout: 60_000 });

/**
 * Filled in by beforeAll, so it can be used inside tests and hooks but not at module level, where
 * it is still undefined while the tests are collected.
 */
let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.stop());
// Several tests move the clock by minutes or a whole day; without the reset the tests after them
// would run at a shifted time.
afterEach(() => clock.reset());

const at = (id: string) => `/api/mobile/messages/${id}`;
/**
 * Gives back the raw answer, so a refusal shows up as a status to compare. Device methods such as
 * send and editText reject instead, which is why both styles of assertion occur below.
 */
const act = (by: Device, id: string, action: object) => by.call(`POST ${at(id)}`, action);
/**
 * Fetching the newest page also marks the chat as read for this reader, so calling this in a test
 * changes unread counts and the other side's otherLastReadAt. In an empty thread the result is
 * undefined despite the assertion.
 */
const last = async (reader: Device, id: string) => (await reader.thread(id)).messages.at(-1)!;
/**
 * The body that comes with a thread is still sealed; it is opened here with the reader's own
 * device, so a message that device cannot open makes this reject.
 */
const lastOpened = async (reader: Device, id: string) => reader.decrypt(id, (await last(reader, id)).body);

/**
 * Only ana and ben share the room. Cleo is left outside it, which gives tests both an outsider for
 * refusals and a third person for groups.
 */
async function pair() {
  const [ana, ben, cleo] = await friends(server, 3);
  return { ana, ben, cleo, id: await ana.openRoom(ben.userId) };
}

test('every kind of message arrives, can be forwarded, and leaves nothing readable on the server', async () => {
  const { ana, ben, cleo, id } = await pair();
  // Ana is not in this room and cleo is not in the first one, so a forwarded file has to reach
  // somebody without access to the original.
  const onward = await ben.openRoom(cleo.userId);
  // Readable text instead of real image bytes, so that the search through the stored files at the
  // end would find it if it were kept unsealed.
  const picture = utf8('the pixels of a private picture');
  ana.files.set('picked', picture);
  await ana.pin('739105', true);
  const first = await ana.send(id, roomContent('a secret, سر'));
  const song = { title: 'Neon Rain', artist: '', trackId: 'neonrain0006' };

  // Each send is wrapped in a function so that nothing goes out until the loop reaches it. The
  // voice entry also fixes the unit: 2500 goes in and a duration of 2.5 comes out.
  const kinds: [() => Promise<string>, object][] = [
    [() => ana.send(id, roomContent('yes', 'text', null, first)), { body: 'yes', replyTo: first }],
    [() => ana.send(id, roomContent('', 'checkmark')), { kind: 'checkmark', body: '' }],
    [() => ana.send(id, reactionContent('👍', first)), { kind: 'reaction', data: { target: first } }],
    [() => ana.send(id, roomContent('Neon Rain', 'music', song)), { kind: 'music', data: song }],
    [() => ana.sendSticker(id, 'coffee', 'pack'), { kind: 'sticker', stickerUrl: '/stickers/coffee.webp' }],
    [() => ana.sendVoice(id, 'picked', 2500), { kind: 'voice', data: { duration: 2.5 } }],
    [
      () => ana.sendPhoto(id, 'picked', 'image/png'),
      { kind: 'photo', mediaUri: expect.stringMatching(/png$/) },
    ],
  ];
  // One at a time, because lastOpened looks only at the end of the thread: each message must be
  // opened before the next one takes its place.
  for (const [send, opened] of kinds) {
    const messageId = await send();
    expect(await lastOpened(ben, id)).toMatchObject({ ...opened, messageId, senderId: ana.userId });
  }

  // Installed after the loop, so the first recorded call belongs to the forwarding and not to one
  // of the openings above.
  const download = vi.spyOn(ben.host, 'download');
  await ben.forward(id, (await last(ben, id)).body, onward);
  // The address ben downloaded from belongs to the room with ana, and cleo is refused there. The
  // copy she opens below must therefore have been stored anew for her room.
  await expect(cleo.host.download(download.mock.calls[0][0])).rejects.toThrow('no longer available');
  const forwarded = await lastOpened(cleo, onward);
  expect(forwarded).toMatchObject({ kind: 'photo', forwarded: true, senderId: ben.userId });
  expect(cleo.files.get(forwarded.mediaUri!)).toEqual(picture);

  // Reads every file under the data directory as text, at any depth, so the check does not depend
  // on knowing which file holds what.
  const stored = readdirSync(server.dataDir, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => readFileSync(path.join(entry.parentPath, entry.name), 'utf8'))
    .join();
  // The message id is expected in plain form. Finding it proves that the search really covers the
  // stored messages; otherwise the absences below would also hold for an empty directory.
  expect(stored).toContain(first);
  // The PIN is looked for as a quoted JSON string and in base64, since six bare digits could also
  // turn up by chance inside a longer number.
  for (const secret of [
    'a secret',
    'Neon Rain',
    'private picture',
    'coffee.webp',
    '"739105"',
    btoa('739105'),
  ]) {
    expect(stored).not.toContain(secret);
  }
});

test('whoever has the newest page of a chat is told in a word that it still is', async () => {
  const { ana, ben, id } = await pair();
  await ana.send(id, roomContent('Hello'));
  // The page comes with a mark that the client can send back later to say which state it already
  // holds.
  const { mark } = (await ben.call(`GET ${at(id)}`)).body;
  // Both looks send the same old mark. Before the second message it still matches and the answer
  // is just the word; afterwards it no longer does, and the full page with two messages comes
  // back.
  const look = async () => (await ben.call(`GET ${at(id)}`, undefined, { [KNOWN_HEADER]: mark })).body;
  expect(await look()).toEqual({ unchanged: true });
  await ana.send(id, roomContent('Are you there?'));
  expect((await look()).thread.messages).toHaveLength(2);
});

test('on a full disk messages are read and written, and a photo is not fetched anew at each look', async () => {
  const { ana, ben, id } = await pair();
  await ben.pin('1234', true);
  ana.files.set('picked', utf8('pixels'));
  await ana.sendPhoto(id, 'picked', 'image/png');
  await ana.send(id, roomContent('Look!'));

  // Stands in for every write to the phone; it rejects the way a full disk would.
  const full = () => Promise.reject(new Error('There is no room left on this phone.'));
  // Runs the content function first and fails only afterwards, so the picture is fetched and then
  // cannot be kept. Each call therefore stands for one fetch.
  const keepFile = vi.fn((_name: string, content: () => Promise<unknown>) => content().then(full));
  // Object.assign changes ben.host itself, so from here on ben's own device has the failing writes
  // as well. The second engine starts on that host and needs no PIN, although ben has set one.
  const phone = await createEngine(Object.assign(ben.host, { writeSecret: full, keepFile }));
  expect(await phone.start()).toMatchObject({ needsPin: false });
  const [photo, words] = (await ben.thread(id)).messages;
  // The message still opens as a photo, only without a file to show. The second look must not try
  // the file again, which the single keepFile call below confirms.
  for (const _look of [1, 2]) {
    const opened = await phone.decrypt(id, photo.body);
    expect([opened.kind, opened.mediaUri]).toEqual(['photo', undefined]);
  }
  expect(keepFile).toHaveBeenCalledTimes(1);
  expect(await phone.decrypt(id, words.body)).toMatchObject({ body: 'Look!' });
  await phone.send(id, roomContent('Seen'));
  expect(await lastOpened(ana, id)).toMatchObject({ body: 'Seen' });
});

test('a photo that was out of reach once is still a photo without a connection, and no locked message', async () => {
  const { ana, ben, id } = await pair();
  ana.files.set('picked', utf8('pixels'));
  await ana.sendPhoto(id, 'picked', 'image/png');
  const { body } = await last(ben, id);
  const download = vi.spyOn(ben.host, 'download');
  // Forwarding cannot do without the file, so the missing file makes it reject. This first failure
  // is what the next opening must not mistake for a message that cannot be read.
  download.mockRejectedValueOnce(new ApiError('This file is no longer available.', 404));
  await expect(ben.forward(id, body, id)).rejects.toThrow('no longer available');
  // Now the download fails for want of a connection. Merely opening the message does not need the
  // file, so the kind still comes back.
  download.mockRejectedValueOnce(noConnection);
  expect(await ben.decrypt(id, body)).toMatchObject({ kind: 'photo' });
});

test('a chat does not wait for a look at the keys, which are then left alone for a minute', async () => {
  const { ana } = await pair();
  // This promise never settles. If sync waited for the answer, the test would hang until its
  // timeout, so getting past the first sync is already half of the proof.
  const call = vi.spyOn(ana.host, 'call').mockReturnValue(new Promise(() => {}));
  // Two minutes ahead, the last look at the keys is more than a minute old and the first sync
  // makes a call. Time then stands still, so the second sync falls within the same minute and
  // makes none.
  const now = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 2 * MINUTE);
  await ana.sync();
  await ana.sync();
  expect(call).toHaveBeenCalledTimes(1);
  // Date.now is global and would stay frozen for the rest of the file if it were not put back.
  now.mockRestore();
  call.mockRestore();
});

test('a group that is opened again with somebody else is one group', async () => {
  const [ana, ben, cleo, dora] = await friends(server, 4);
  // Every call carries the same key header, which marks the requests as repeats of one attempt to
  // open a group.
  const open = async (...userIds: string[]): Promise<string> =>
    (await ana.call('POST /api/mobile/messages/groups', { userIds }, { [KEY_HEADER]: 'group' })).body
      .threadId;
  const first = await open(ben.userId, cleo.userId);
  // The same people in another order are the same group, so the repeated attempt gets the first
  // thread back.
  expect(await open(cleo.userId, ben.userId)).toBe(first);
  // With other people under the same key, a new thread takes the place of the first: ana then gets
  // 404 for the old one and 200 for the new one.
  const other = await open(ben.userId, dora.userId);
  expect([(await ana.call(`GET ${at(first)}`)).status, (await ana.call(`GET ${at(other)}`)).status]).toEqual([
    404, 200,
  ]);

  // One that was hidden is back with its people, and only for whoever asks for them.
  await ana.send(other, roomContent('Dunes'));
  // No key header this time, so only a hidden group with exactly these people can be handed back.
  const groupOf = async (...userIds: string[]) =>
    (await ana.call('POST /api/mobile/messages/groups', { userIds })).body.threadId;
  await act(ana, other, { action: 'hide' });
  // Cleo is one person too many, so the hidden group of ben and dora does not match and a new
  // group is made.
  expect(await groupOf(ben.userId, dora.userId, cleo.userId)).not.toBe(other);
  expect(await groupOf(dora.userId, ben.userId)).toBe(other);
  expect((await ana.list()).map(({ id }) => id)).toContain(other);
  // The group is visible again by now. The very same request therefore makes a new group instead
  // of returning the one in use.
  expect(await groupOf(dora.userId, ben.userId)).not.toBe(other);
});

test('nobody can bury the chats of others under groups', async () => {
  const { ana, ben, cleo } = await pair();
  const open = () => ana.call('POST /api/mobile/messages/groups', { userIds: [ben.userId, cleo.userId] });
  // The same two people each time, and still each request counts: thirty pass and the thirty-first
  // is answered with 429.
  for (let count = 0; count < 30; count++) expect((await open()).status).toBe(200);
  expect((await open()).status).toBe(429);
});

test('whoever renames a group leaves a name in everybody’s list, in one line', async () => {
  const { ana, ben, cleo } = await pair();
  const userIds = [ben.userId, cleo.userId];
  const { threadId } = (await ana.call('POST /api/mobile/messages/groups', { userIds })).body;
  const rename = async (name: string) => (await act(ben, threadId, { action: 'rename_group', name })).status;
  // The right-to-left override is dropped and the line break becomes a space, which leaves 'Camp
  // team' in cleo's list.
  expect(await rename('\u202eCamp\nteam')).toBe(200);
  // A Hangul filler counts as a letter in Unicode but shows nothing, so a name made of it alone is
  // refused like an empty one.
  expect(await rename('\u3164')).toBe(400);
  expect((await cleo.list())[0].otherName).toBe('Camp team');
});

test('a message to a group is told as one, and not as words for the reader alone', async () => {
  const { ana, ben, cleo, id } = await pair();
  const userIds = [ben.userId, cleo.userId];
  const { threadId } = (await ana.call('POST /api/mobile/messages/groups', { userIds })).body;
  // The room is written to first and the group second. Notifications come newest first, so the
  // group's words lead in both expectations.
  for (const place of [id, threadId]) await ana.send(place, roomContent('How did it go?'));
  const { notifications } = (await ben.call('GET /api/mobile/notifications')).body;
  // The gender is set here, because the Arabic verb takes its form from it and the expected words
  // are the feminine ones.
  const told = (arabic: boolean) =>
    notifications.map((item: NotificationItem) => wordsOf({ ...item, actorGender: 'female' }, arabic).body);
  expect(told(false)).toEqual(['sent a message to your group', 'sent you a message']);
  expect(told(true)).toEqual(['أرسلت رسالة لمجموعتكم', 'أرسلت لك رسالة']);
});

test('two of one name are told apart in a group', async () => {
  const { ana, ben, cleo } = await pair();
  const userIds = [ben.userId, cleo.userId];
  // Ben and cleo now share a name while ana keeps hers. Showing plain display names would give a
  // set of two in the group; three means the namesakes are told apart.
  await server.app.house.store.run(sql`UPDATE user SET displayName = 'Noor' WHERE id IN ${anyOf(userIds)}`);
  const { threadId } = (await ana.call('POST /api/mobile/messages/groups', { userIds })).body;
  for (const member of [ana, ben, cleo]) await member.send(threadId, roomContent('Me'));
  const { messages } = await ana.thread(threadId);
  expect(new Set(messages.map(({ senderName }) => senderName)).size).toBe(3);
});

test('a changed byte, a swapped sender or id, another thread and a stranger’s key are refused', async () => {
  const { ana, ben, cleo, id } = await pair();
  const group = (await ana.call('POST /api/mobile/messages/groups', { userIds: [ben.userId, cleo.userId] }))
    .body.threadId;
  await ana.send(group, roomContent('to the group'));
  await ana.send(id, roomContent('to Ben'));
  // The body of a message is a JSON envelope. Its fields can be changed one by one and handed back
  // to ben's device as if the server had delivered them so.
  const sealed: Envelope = JSON.parse((await last(ben, group)).body);
  const open = (change: Partial<Envelope>, thread = group) =>
    ben.decrypt(thread, JSON.stringify({ ...sealed, ...change }));

  // The untouched copy has to open first; only then do the refusals below follow from the change
  // and not from the way the envelope is rebuilt.
  expect((await open({})).body).toBe('to the group');
  // The first character is swapped for another letter that is valid in base64, so the text still
  // decodes and the refusal has to come from checking the content.
  await expect(open({ body: (sealed.body[0] === 'A' ? 'B' : 'A') + sealed.body.slice(1) })).rejects.toThrow();
  await expect(open({ senderId: cleo.userId })).rejects.toThrow();
  await expect(open({ senderId: ben.userId })).rejects.toThrow();
  await expect(open({ id: '0'.repeat(32) })).rejects.toThrow();
  await expect(open({}, id)).rejects.toThrow();
  // Here the envelope names the same thread it is opened in, so comparing the two would find
  // nothing wrong. It must still fail, because the thread id was bound in when the message was
  // sealed.
  await expect(open({ threadId: id }, id)).rejects.toThrow();

  const forBen: Envelope = JSON.parse((await last(ben, id)).body);
  // The key entries made for the room of ana and ben are relabelled as cleo's. The label alone
  // must not let her open anything.
  const keys = forBen.keys.map((key) => ({ ...key, userId: cleo.userId }));
  // By now cleo's device has opened a message from ana in the group, so the refusal below comes
  // from a device that can otherwise read her.
  await cleo.read(group);
  await expect(cleo.decrypt(id, JSON.stringify({ ...forBen, keys }))).rejects.toThrow();
});

test('a send whose answer was lost, sent again, makes one message', async () => {
  const { ana, ben, id } = await pair();
  // The id is chosen by the sender and kept over both tries; it is what lets the second one be
  // recognised as the same message.
  const attempt = { id: '8'.repeat(32) };
  await ana.send(id, roomContent('first'));
  const { call } = ana.host;
  // The request really reaches the server and only the answer is thrown away, so the message is
  // stored while ana sees a failure. Just one call is replaced; the retry goes through normally.
  vi.spyOn(ana.host, 'call').mockImplementationOnce(async (...asked) => {
    await call(...asked);
    throw new Error('The connection broke.');
  });
  await expect(ana.send(id, roomContent('ok'), attempt)).rejects.toThrow('broke');
  await ana.send(id, roomContent('ok'), attempt);
  expect(await ben.read(id)).toEqual(['first', 'ok']);
  // The same words without the earlier id are a new message. Repeats are recognised by id and
  // never by text.
  await ana.send(id, roomContent('ok'));
  expect(await ben.read(id)).toEqual(['first', 'ok', 'ok']);
});

test('what has arrived stays as it came; words that were corrected after a lost answer are an edit', async () => {
  const { ana, ben, id } = await pair();
  const attempt = { id: '7'.repeat(32) };
  // Every send here uses the same id. Only isCorrected tells a changed text apart from a plain
  // repeat.
  const send = (text: string, isCorrected?: true) =>
    ana.send(id, roomContent(text), { ...attempt, isCorrected });
  await send('meet at six');
  const { body: first } = await last(ben, id);
  await send('meet at six');
  // The sealed body is exactly the first one: the repeat neither replaced it nor counted as an
  // edit.
  expect(await last(ben, id)).toMatchObject({ body: first });
  await send('meet at seven', true);
  expect(await ben.read(id)).toEqual(['meet at seven']);
  // By now another device of hers has edited it.
  await send('meet at six');
  expect(await ben.read(id)).toEqual(['meet at seven']);
  const edited = await last(ben, id);
  expect(edited).toMatchObject({ editCount: 1, editedAt: expect.any(String) });

  // A changed client would have its message say something else, and nobody told.
  expect((await ana.call(`POST ${at(id)}/messages`, { ciphertext: first })).status).toBe(200);
  // Compares the whole message with the state before, including editCount and editedAt. The old
  // ciphertext is answered with 200 like any repeat, but changes nothing.
  expect(await last(ben, id)).toEqual(edited);
});

test('a day’s messages have a sum, as its uploads have', async () => {
  const { ana, id } = await pair();
  await ana.send(id, roomContent('hello'));
  const { store } = server.app.house;
  // Exactly one changed row shows that the first message already opened ana's sum for the day, in
  // the same table that uploads use. It is set so high that the next message goes over the limit.
  expect(await store.run(sql`UPDATE uploadDay SET bytes = 2999999000 WHERE userId = ${ana.userId}`)).toBe(1);
  await expect(ana.send(id, roomContent('and again'))).rejects.toThrow('as much as a day allows');
  await clock.advance(DAY);
  await ana.send(id, roomContent('good morning'));
});

test('the sender is told of a friend without keys, and can write once there are some', async () => {
  const [ana, ben] = await friends(server, 2);
  // An account without a started device, and so without keys to seal a message for.
  const newcomer = await server.person('newcomer', { displayName: 'Rami' });
  await server.befriend(ana.userId, newcomer.id);
  const id = await ana.openRoom(newcomer.id);
  await expect(ana.send(id, roomContent('hello'))).rejects.toThrow('Rami can’t get encrypted messages');
  const other = await server.person('other', { displayName: 'Lina' });
  await server.befriend(ana.userId, other.id);
  const userIds = [ben.userId, newcomer.id, other.id];
  const group = await ana.call('POST /api/mobile/messages/groups', { userIds });
  // Both people without keys are named and ben, who has some, is not. The order of the names is
  // left open.
  expect(group.body.error).toMatch(/Rami.*Lina|Lina.*Rami/);
  // Starting a device gives rami keys. The room opened before that goes on working, and ana need
  // not open it again.
  const rami = await startedDevice(server, 'newcomer');
  await ana.send(id, roomContent('hello'));
  expect(await rami.read(id)).toEqual(['hello']);
});

test('only members reach a conversation, and nobody changes another’s message', async () => {
  const { ana, ben, cleo, id } = await pair();
  const messageId = await ana.send(id, roomContent('mine'));
  const { body: ciphertext } = await last(ana, id);
  // The first space is replaced by a space and the thread's path, so 'GET /keys' becomes 'GET
  // /api/mobile/messages/<id>/keys'. Cleo gets 404 everywhere, as if there were no such chat.
  for (const request of ['GET ', 'DELETE ', 'GET /keys', 'POST /files', 'POST /messages']) {
    expect(
      (await cleo.call(request.replace(' ', ` ${at(id)}`), request[0] === 'P' ? { ciphertext } : undefined))
        .status,
    ).toBe(404);
  }
  // Ben may write here, but the envelope names ana as its sender, so he cannot post it as his own.
  expect((await ben.call(`POST ${at(id)}/messages`, { ciphertext })).status).toBe(400);
  expect((await ana.call(`POST ${at(id)}/messages`, { ciphertext: 'plain words' })).status).toBe(400);
  expect((await act(ben, id, { action: 'unsend', messageId })).status).toBe(403);
  await expect(ben.editText(id, messageId, 'yours', null)).rejects.toThrow('your own');
  const elsewhere = await ana.openRoom(cleo.userId);
  // Ana belongs to both rooms, yet the message is looked up within the room of the request and is
  // not found in this one.
  expect((await act(ana, elsewhere, { action: 'pin_message', messageId })).status).toBe(404);

  // Ending the friendship is enough to refuse a new group with cleo, although ben is still a
  // friend.
  await part(server.app.house.store, ana.userId, cleo.userId);
  expect(
    (await ana.call('POST /api/mobile/messages/groups', { userIds: [ben.userId, cleo.userId] })).status,
  ).toBe(403);
});

test('a text is edited five times within fifteen minutes; unsending takes its content and pin away', async () => {
  const { ana, ben, id } = await pair();
  const late = await ana.send(id, roomContent('late'));
  // Exactly fifteen minutes is already too late; an edit has to come before that.
  await clock.advance(15 * MINUTE);
  await expect(ana.editText(id, late, 'too late', null)).rejects.toThrow('no longer be edited');
  const messageId = await ana.send(id, roomContent('0'));
  // The string is walked character by character, which makes five edits, and the sixth is refused.
  // Each passes the reply target along, so the reply survives the editing.
  for (const text of '12345') await ana.editText(id, messageId, text, late);
  await expect(ana.editText(id, messageId, '6', null)).rejects.toThrow('no longer be edited');
  expect(await last(ben, id)).toMatchObject({ id: messageId, editCount: 5 });
  expect(await lastOpened(ben, id)).toMatchObject({ body: '5', replyTo: late });

  ana.files.set('picked', utf8('picture'));
  const photo = await ana.sendPhoto(id, 'picked', 'image/png');
  await act(ben, id, { action: 'pin_message', messageId: photo });
  // Fetched before the unsending, so the old sealed body is still at hand. At the end it shows
  // that a device which kept that body can no longer get the picture either.
  const { pinnedMessage } = await ana.thread(id);
  await act(ana, id, { action: 'unsend', messageId: photo });
  expect((await ben.list())[0]).toMatchObject({ lastMessage: 'Message unsent', unreadCount: 0 });
  expect(await last(ben, id)).toMatchObject({ isUnsent: true, body: '' });
  expect((await ben.thread(id)).pinnedMessage).toBeNull();
  await expect(ben.decrypt(id, pinnedMessage!.body)).rejects.toThrow('no longer available');
});

test('a message that is unsent while it is still on its way does not arrive', async () => {
  const { ana, ben, id } = await pair();
  const send = (messageId: string) => ana.send(id, roomContent('Oops'), { id: messageId });
  // The first id is stored before it is unsent; the second is unsent before its message reaches
  // the server.
  const [early, late] = ['a'.repeat(32), 'b'.repeat(32)];
  await send(early);
  for (const messageId of [early, late]) {
    expect((await act(ana, id, { action: 'unsend', messageId })).status).toBe(200);
    // A rejection is turned into a value, so the check below holds whether the late send is
    // answered or refused.
    const outcome = await send(messageId).catch((failure) => failure);
    // Words that still stand in another tab would be forgotten there.
    expect(isGone(outcome)).toBe(false);
  }
  // Sending the early one again did not bring its words back, and the late one left no trace at
  // all.
  expect((await ben.thread(id)).messages).toMatchObject([{ id: early, isUnsent: true }]);
});

test('a reaction that its writer has thrown away after all is no message that was unsent', async () => {
  const { ana, ben, id } = await pair();
  const messageId = await ana.send(id, roomContent('Dinner at eight?'));
  const reaction = await ben.send(id, reactionContent('❤️', messageId));
  // The second try comes after a lost answer.
  for (const _ of [1, 2]) await act(ben, id, { action: 'unsend', messageId: reaction });
  // The list falls back to the question and does not show an unsent message, as it would after an
  // ordinary text was taken back.
  expect((await ana.list())[0]).toMatchObject({ lastMessageId: messageId });
  expect(await last(ana, id)).toMatchObject({ id: reaction, kind: 'reaction', isUnsent: true });
});

test('a live location that another device has unsent or cleared away takes no more positions, but its end; nor for a former friend', async () => {
  const { ana, ben, id } = await pair();
  const place = { lat: 1, lon: 2 };
  // Two ways to end it: unsending the location itself, or clearing the whole chat, which needs no
  // message id.
  const takeAway = [
    (messageId: string) => act(ana, id, { action: 'unsend', messageId }),
    () => ana.call(`DELETE ${at(id)}`),
  ];
  for (const end of takeAway) {
    const target = await ana.send(id, roomContent('Live location', 'live_location', { ...place, until: 0 }));
    const move = () => ana.send(id, roomContent('Location update', 'live_update', { ...place, target }));
    const standing = async () => (await ana.call(`GET ${at(id)}/messages/${target}`)).status;
    // Shows that a position is accepted and the location can be found while it stands. Without
    // this, the refusals afterwards would prove little.
    await move();
    expect(await standing()).toBe(200);
    await end(target);
    await expect(move()).rejects.toThrow();
    expect(await standing()).toBe(404);
    // The closing message still gets through after the location is gone, so ben's device learns of
    // the end.
    await ana.send(id, roomContent('Live location ended', 'live_stop', { target }));
    expect(await lastOpened(ben, id)).toMatchObject({ kind: 'live_stop' });
  }

  const target = await ana.send(id, roomContent('Live location', 'live_location', { ...place, until: 0 }));
  const move = () => ana.send(id, roomContent('Location update', 'live_update', { ...place, target }));
  const moved = [await move(), await move(), await move()];
  const shown = async (query?: string) => (await ben.thread(id, query)).messages.map((message) => message.id);
  // Of three positions only the newest is shown, directly after the location it belongs to.
  expect((await shown()).slice(-2)).toEqual([target, moved[2]]);
  // Whoever holds an older position still reads back from it.
  expect((await shown(`?beforeId=${moved[0]}`)).at(-1)).toBe(target);
  await clock.advance(MINUTE);
  await part(server.app.house.store, ana.userId, ben.userId);
  await expect(move()).rejects.toThrow();
});

test('an unsent message calls nobody, unless there is another to read', async () => {
  const { ana, ben, id } = await pair();
  const inbox = async () => (await ben.call('GET /api/mobile/notifications')).body.notifications.length;
  const [kept, taken] = [await ana.send(id, roomContent('one')), await ana.send(id, roomContent('two'))];
  const left = [];
  // The newer message goes first. One unread message remains, so the notification stays at 1; with
  // the second gone it drops to 0.
  for (const messageId of [taken, kept]) {
    await act(ana, id, { action: 'unsend', messageId });
    left.push(await inbox());
  }
  expect(left).toEqual([1, 0]);
});

test('the list shows the last words and counts what is unread; the newest page reads it; only a deletion takes one’s own copy away', async () => {
  const { ana, ben, id } = await pair();
  expect(await ben.list()).toEqual([]);
  const first = await ana.send(id, roomContent('one'));
  const second = await ana.send(id, roomContent('two'));
  await ana.send(id, reactionContent('👍', first));
  // Asks for a page older than the first message. Only the newest page counts as reading, so two
  // are still unread below.
  await ben.thread(id, `?beforeId=${first}`);
  // Three sends make a count of two, since the reaction is not counted. The content is null
  // because the server has no readable words to put there.
  const told = sql`SELECT userId, type, content, times FROM notification WHERE link = ${`/messages/${id}`}`;
  expect(await server.app.house.store.all(told)).toEqual([
    { userId: ben.userId, type: 'dm_message', content: null, times: 2 },
  ]);
  expect(await ben.list()).toMatchObject([
    { otherUserId: ana.userId, unreadCount: 2, lastMessageId: second, lastFromMe: false, isRequest: false },
  ]);
  expect((await ana.thread(id)).otherLastReadAt).toBeUndefined();
  // This fetch of the newest page is what marks the chat as read, up to the time of the last
  // message in it.
  const { createdAt } = await last(ben, id);
  expect((await ana.thread(id)).otherLastReadAt).toBe(createdAt);
  expect((await ben.list())[0].unreadCount).toBe(0);

  await act(ben, id, { action: 'hide' });
  expect(await ben.list()).toEqual([]);
  await ana.send(id, roomContent('back'));
  expect(await ben.list()).toMatchObject([{ unreadCount: 1 }]);
  // Hiding keeps the history: 'one', 'two', the reaction and 'back' are all there.
  expect(await ben.read(id)).toHaveLength(4);

  // Clearing a chat that is already cleared also succeeds, so a repeated request does no harm.
  for (const _again of [1, 2]) expect((await ben.call(`DELETE ${at(id)}`)).status).toBe(200);
  expect(await ben.list()).toEqual([]);
  await ana.send(id, roomContent('three'));
  expect(await ben.list()).toMatchObject([{ unreadCount: 1 }]);
  expect(await ben.read(id)).toEqual(['three']);
  // Ana still has all five, 'three' included, because ben's deletion touched only his own copy.
  expect(await ana.read(id)).toHaveLength(5);
});

test('what one device sends, pins or clears away, the lists of its person’s other devices show at once', async () => {
  const { ana, id } = await pair();
  // A second sign-in of the same person, which plays the part of her other device.
  const cookie = cookieOf(await ana.signIn());
  const heard: string[] = [];
  (await server.socket(NEWS_PATH, { cookie })).on('message', (data) => heard.push(String(data)));
  const deeds = [
    () => ana.send(id, roomContent('one')),
    () => act(ana, id, { action: 'pin', pinned: true }),
    () => ana.call(`DELETE ${at(id)}`),
  ];
  for (const [index, deed] of deeds.entries()) {
    await deed();
    // Waits for each deed's frame before the next deed starts. The exact comparison allows one
    // frame per deed, and that frame says only that the inbox changed.
    await expect.poll(() => heard).toEqual(Array(index + 1).fill('{"kind":"inbox"}'));
  }
});

test('a request betrays no reading, screenshot or visit until it is accepted; a block ends it', async () => {
  const { ana, ben } = await pair();
  const [stranger] = await friends(server, 1);
  const id = await stranger.openRoom(ben.userId);
  await stranger.send(id, roomContent('hello?'));
  expect(await ben.thread(id)).toMatchObject({ isRequest: true });
  await act(ben, id, { action: 'screenshot' });
  // The stranger sees just her own message: no screenshot line, no reading time, and nothing that
  // says her chat is a request.
  expect(await stranger.thread(id)).toMatchObject({ isRequest: false, messages: [{}] });
  expect((await stranger.thread(id)).otherLastReadAt).toBeUndefined();
  const postId = await addPost(server.app.house.store, {
    authorId: stranger.userId,
    kind: 'post',
    body: 'Hi',
    audience: 'everyone',
  });
  // Ben visits the stranger's profile and takes a screenshot of her post, then the stranger's own
  // view is returned: first her notifications, then who has seen the post.
  const visits = async (openingId: string) => {
    const profile = `/api/mobile/profiles/${stranger.userId}`;
    await ben.call(`GET ${profile}`);
    await ben.call(`POST ${profile}`, { action: 'visit', openingId });
    await ben.call(`POST /api/mobile/posts/${postId}/social`, { action: 'screenshot' });
    const { notifications } = (await stranger.call('GET /api/mobile/notifications')).body;
    const { seers } = (await stranger.call(`GET /api/mobile/posts/${postId}/seers`)).body;
    return [notifications, seers];
  };
  expect(await visits('first')).toEqual([[], []]);
  // Neither deleting the request nor hiding it later counts as accepting it, so the visits stay
  // untold in both cases.
  await ben.call(`DELETE ${at(id)}`);
  expect(await visits('deleted')).toEqual([[], []]);
  await stranger.send(id, roomContent('hello again'));
  await act(ben, id, { action: 'hide' });
  expect(await visits('hidden')).toEqual([[], []]);
  expect(await ben.thread(id)).toMatchObject({ isRequest: true });

  await act(ben, id, { action: 'accept_request' });
  // Exactly two notifications: what ben did before accepting is not told afterwards.
  expect(await visits('second')).toMatchObject([
    [{ type: 'post_screenshot' }, { type: 'profile_visit' }],
    [{ userId: ben.userId }],
  ]);
  // Two screenshots in a row leave a single line in the thread: two texts and one screenshot make
  // three messages.
  for (const _again of [1, 2]) await act(ben, id, { action: 'screenshot' });
  await ben.thread(id);
  expect(await stranger.thread(id)).toMatchObject({
    otherLastReadAt: expect.any(String),
    messages: [{}, {}, { kind: 'screenshot', senderId: ben.userId, encryption: 'none' }],
  });

  await act(ben, id, { action: 'report', reason: 'spam', followUp: 'block' });
  expect(await stranger.thread(id)).toMatchObject({ blocked: true, canSend: false });
  expect(await stranger.list()).toMatchObject([{ blocked: true }]);
  await expect(stranger.send(id, roomContent('please'))).rejects.toThrow('blocked');
  await part(server.app.house.store, ana.userId, stranger.userId, { block: true });
  await expect(stranger.openRoom(ana.userId)).rejects.toThrow('can’t message');
});

test('opening a stranger’s chat lets nobody in, and shows no screenshot; only writing does', async () => {
  // Two separate calls, so that ana and ben are not friends of each other.
  const [[ana], [ben]] = [await friends(server, 1), await friends(server, 1)];
  const id = await ana.openRoom(ben.userId);
  // The room belongs to the pair and not to whoever opened it first, so both get the same id.
  expect(await ben.openRoom(ana.userId)).toBe(id);
  for (const each of [ana, ben]) {
    await act(each, id, { action: 'screenshot' });
    expect(await each.thread(id)).toMatchObject({ isRequest: false, messages: [] });
    expect(await each.list()).toEqual([]);
  }

  await ben.send(id, roomContent('we met at the fair'));
  expect(await ana.thread(id)).toMatchObject({ isRequest: true, messages: [{}] });
  expect(await ana.list()).toMatchObject([{ isRequest: true }]);
  // Ana has just looked at the request, but ben is not told so until she answers.
  expect((await ben.thread(id)).otherLastReadAt).toBeUndefined();
  // Writing back accepts the request. It turns into a normal chat and her reading time becomes
  // visible.
  await ana.send(id, roomContent('I remember'));
  expect(await ana.thread(id)).toMatchObject({ isRequest: false });
  expect((await ben.thread(id)).otherLastReadAt).toBeDefined();
});

test('a request rings once until it is opened, leaves the inbox when it goes, and the folder with a block', async () => {
  const { store } = server.app.house;
  const [[ana], [ben]] = [await friends(server, 1), await friends(server, 1)];
  const device = {
    owner: ben.userId,
    installation: 'phone of ben',
    endpoint: 'e',
    p256dh: 'k',
    auth: 'secret',
  };
  expect((await ben.call('POST /api/mobile/android-push', device)).status).toBe(200);
  const id = await ana.openRoom(ben.userId);
  // Reads and empties the queue in one statement, so each call counts only what has been put there
  // since the last.
  const shown = () =>
    store.all(sql`DELETE FROM pushWaiting WHERE installation = 'phone of ben' RETURNING installation`);
  const inbox = async () =>
    (await ben.call('GET /api/mobile/notifications')).body.notifications.map(
      ({ read }: { read: boolean }) => read,
    );

  const rings = [];
  // The first message rings, the second does not because the request is still unopened, and the
  // third does because ben opens the chat just before it: 1, 0, 1.
  for (const text of ['hello?', 'are you there?', 'answer me']) {
    if (text === 'answer me') await ben.thread(id);
    await ana.send(id, roomContent(text));
    rings.push((await shown()).length);
  }
  expect(rings).toEqual([1, 0, 1]);
  // Three messages, but a single unread entry in the inbox.
  expect(await inbox()).toEqual([false]);
  await ben.thread(id);
  expect(await inbox()).toEqual([true]);
  await ben.call(`DELETE ${at(id)}`);
  expect(await inbox()).toEqual([]);

  // Deleting the chat accepted nothing, so the next message arrives as a request again.
  await ana.send(id, roomContent('so?'));
  expect(await ben.list()).toMatchObject([{ isRequest: true }]);
  await act(ben, id, { action: 'report', reason: 'spam', followUp: 'block' });
  // From another device, which still shows the request.
  expect((await act(ben, id, { action: 'accept_request' })).status).toBe(403);
  expect(await ben.list()).toEqual([]);
});

test('nobody is offered a new chat with a member who has died', async () => {
  const { ana, ben, cleo, id } = await pair();
  await ana.send(id, roomContent('hello'));
  for (const { userId } of [ben, cleo])
    await writeProfile(server.app.house.store, userId, sql`memorial = 'him'`);
  const { recipients, threads } = (await ana.call('GET /api/mobile/messages')).body;
  // Neither can be picked for a new chat, but the thread that already exists with ben stays in the
  // list.
  expect([recipients, threads]).toMatchObject([[], [{ id }]]);
  // The existing room still opens under its old id. Only the one with cleo would be new, and that
  // is refused.
  expect(await ana.openRoom(ben.userId)).toBe(id);
  await expect(ana.openRoom(cleo.userId)).rejects.toThrow('can’t message');
  const [dina] = await friends(server, 1);
  await server.befriend(ana.userId, dina.userId);
  // Dina alone could be asked into a group; one memorial member is enough to refuse it for all.
  const userIds = [dina.userId, cleo.userId];
  expect((await ana.call('POST /api/mobile/messages/groups', { userIds })).status).toBe(403);
});

test('pages follow each other without a gap, and what changes on an older one is told', async () => {
  const members = ['pager', 'paged', 'leaver'];
  for (const username of members) await server.person(username);
  const lines = Array.from({ length: 101 }, () => ({ by: 'pager', body: 'again' }));
  const id = await writeConversation(server.app.house, { members, lines });
  const reader = await startedDevice(server, 'paged');
  const pages = [await reader.thread(id)];
  // Walks backwards from the newest page and puts each older one in front, so pages ends up in
  // order of time with the oldest page first.
  while (pages[0].hasMoreMessages)
    pages.unshift(await reader.thread(id, `?beforeId=${pages[0].messages[0].id}`));
  const [{ id: oldest }] = pages[0].messages;
  const writer = await startedDevice(server, 'pager');
  await act(writer, id, { action: 'unsend', messageId: oldest });
  // A running count of the changes in this thread. Asking from one below it returns the latest
  // change, and asking from the count itself returns nothing.
  const { changes = 0 } = await reader.thread(id);
  const since = async (count: number) =>
    (await reader.call(`GET ${at(id)}/changes?since=${count}`)).body.messages;
  expect(await since(changes - 1)).toMatchObject([{ id: oldest, isUnsent: true }]);
  expect(await since(changes)).toEqual([]);
  // More of them than a page holds, all newer.
  for (const { id: messageId } of pages[1].messages) await act(writer, id, { action: 'unsend', messageId });
  expect(await since(changes - 1)).toContainEqual(expect.objectContaining({ id: oldest, isUnsent: true }));

  // Somebody leaving counts as a change too, but it arrives as a list of the remaining members and
  // not as a message.
  await server.app.house.store.run(sql`DELETE FROM user WHERE username = 'leaver'`);
  const { changes: now = 0 } = await reader.thread(id);
  const { body } = await reader.call(`GET ${at(id)}/changes?since=${now - 1}`);
  expect(body).toEqual({ messages: [], memberIds: expect.arrayContaining([reader.userId, writer.userId]) });
  expect(body.memberIds).toHaveLength(2);

  const times = pages.flatMap(({ messages }) => messages.map(({ createdAt }) => createdAt));
  expect(times).toHaveLength(101);
  // Removing duplicates and sorting must change nothing. A message repeated on two pages would
  // shorten the set, and a page out of place would break the order.
  expect(times).toEqual([...new Set(times)].sort());
});

test('a channel tells its members of changes, and admits nobody else', async () => {
  const { ana, ben, cleo, id } = await pair();
  // Port 0 lets the system pick a free port, and the address that comes back says which one it
  // was.
  const address = await server.app.listen({ port: 0, host: '127.0.0.1' });
  async function join(token: string) {
    const socket = new WebSocket(`${address}/realtime/v1/websocket`);
    const heard: string[] = [];
    socket.on('message', (data) => {
      // The fifth element of a frame is its payload. An answer to a join has a status there and a
      // broadcast has an event, so both end up in one list.
      const { status, event } = JSON.parse(String(data))[4];
      heard.push(status ?? event);
    });
    await once(socket, 'open');
    socket.send(JSON.stringify(['1', '1', `realtime:dm:${id}`, 'phx_join', { access_token: token }]));
    // The first frame is the answer to the join, whether ok or error. Waiting for it means that
    // the caller gets a settled connection.
    await once(socket, 'message');
    return heard;
  }
  const tokenOf = async (device: Device) => (await device.call('GET /api/auth/token')).body.token;
  // One token is genuine but belongs to somebody outside the chat, the other is made up. Both
  // joins are refused.
  const refused = [await join(await tokenOf(cleo)), await join('made.up.token')];
  const [token, own] = [await tokenOf(ben), await tokenOf(ana)];
  const [member, writer] = [await join(token), await join(own)];

  await ana.editText(id, await ana.send(id, roomContent('one')), 'two', null);
  await expect.poll(() => member).toEqual(['ok', 'message.new', 'message.changed']);

  const setClosed = (restricted: boolean) =>
    server.app.house.store.run(sql`UPDATE user SET restricted = ${restricted} WHERE id = ${ben.userId}`);
  await setClosed(true);
  await ana.send(id, roomContent('three'));
  // Ana's own connection shows when the broadcast has gone out: ok, new, changed, new makes four.
  // Only then does it mean something that ben's has stayed at three.
  await expect.poll(() => writer).toHaveLength(4);
  expect(member, 'whose account is closed').toHaveLength(3);

  // The account is opened again first, so that signing out is the only reason left for the silence
  // and the refused join that follow.
  await setClosed(false);
  await ben.call('POST /api/auth/sign-out', {});
  refused.push(await join(token));
  await ana.send(id, roomContent('four'));
  await expect.poll(() => writer).toHaveLength(5);
  expect(member, 'whoever has signed out').toHaveLength(3);
  expect(refused).toEqual([['error'], ['error'], ['error']]);
});

test('a newcomer opens every conversation of a demo person with the demo PIN', async () => {
  await seedDemo(server.app.house);
  const layla = await startedDevice(server, 'layla_n');
  // Passes false where the other tests, which set a PIN of their own, pass true: this one exists
  // already and is only being entered.
  await layla.pin(DEMO_PIN, false);
  const threads = await layla.list();
  expect(threads.filter(({ isGroup }) => isGroup)).toHaveLength(1);
  expect(threads.filter(({ isRequest }) => isRequest)).toHaveLength(1);

  const opened = [];
  // Opens every message of every thread. A single one that layla's device could not open would
  // reject and fail the test.
  for (const { id } of threads) {
    for (const { body } of (await layla.thread(id)).messages) opened.push(await layla.decrypt(id, body));
  }
  const card = opened.find(({ kind }) => kind === 'post')!.data!;
  const check = async (data: object) =>
    (await layla.call('POST /api/mobile/posts/rezemb-card', data)).body.genuine;
  // The card is genuine as it was sent. With its text changed and all else left alone, the server
  // no longer vouches for it.
  expect([await check(card), await check({ ...card, text: 'Never said' })]).toEqual([true, false]);
});
