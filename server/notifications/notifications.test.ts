/*
 * Exercises the path of a notification end to end against a real test server: a deed goes in over
 * HTTP or through notify, and the results are read from the inbox, the news line of an open app
 * and the push channel of a device. The tests share one server and one counter, and make fresh
 * people for themselves so that their entries do not mix. Devices are played by two helpers: one
 * merely listens, the other acknowledges and keeps a shade as a phone would. Time moves by the
 * server's clock, so waits of a minute or a day cost nothing.
 */
import { once } from 'node:events';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { NEWS_PATH } from '@/core/news/frames';
import type { NotificationItem } from '@/inbox/notification';
import {
  CHANNEL_PATH,
  type DeviceFrame,
  type PushMessage,
  type ServerFrame,
  UNREGISTERED,
} from '@/platform/zembNative/pushFrames';
import { SUPPORT } from '@/support/threads/conversation';
import type { Post } from '@/timeline/post';
import { changeTable } from '../arcade/keeper';
import { cancel } from '../arcade/match';
import { stageTable } from '../arcade/staging';
import { clock, DAY, MINUTE, SECOND } from '../base/clock';
import { sql } from '../base/sql';
import { DEMO_PASSWORD } from '../demo/people';
import { changeProfile } from '../profiles/settings';
import { type Call, cookieOf, startServer, type TestServer } from '../testing';
import { notify, withdraw } from './notify';

type Member = { id: string; call: Call; name: string };

let server: TestServer;
/**
 * Feeds the names of members and staff, the idempotency keys of posts and one chat id. Because the
 * server is shared, a value used twice would make one test run into what another left behind.
 */
let made = 0;

/** A friend of nobody. */
let support: Member;

beforeAll(async () => {
  server = await startServer();
  support = await newcomer();
});
afterAll(() => server.stop());

/**
 * The counter is raised before the first await, so several calls running at once still get
 * different names.
 */
async function newcomer(): Promise<Member> {
  const name = `member_${++made}`;
  return { ...(await server.person(name)), name };
}

/** The first is a friend of all the others. */
async function circle(size: number): Promise<Member[]> {
  const people = await Promise.all(Array.from({ length: size }, newcomer));
  // Only the first person gets friends here; the others remain strangers to one another, which
  // matters wherever a post has the audience "friends".
  for (const { id } of people.slice(1)) await server.befriend(people[0].id, id);
  return people;
}

/**
 * Whatever is passed in "more" is spread last and so overrides the defaults, audience and key
 * included. The fresh idempotency key keeps two posts with the same words from being taken for one
 * repeated request.
 */
async function post(author: Member, more: object = {}): Promise<string> {
  const draft = {
    kind: 'post',
    body: 'Hello',
    audience: 'friends',
    idempotencyKey: `key-${++made}`,
    ...more,
  };
  return (await author.call('POST /api/mobile/posts', draft)).body.postId;
}
/**
 * Works as a switch: another kind replaces the person's earlier reaction, while the same kind sent
 * a second time takes it back. Several tests below undo a reaction this way.
 */
const react = (who: Member, postId: string, reaction: string) =>
  who.call(`POST /api/mobile/posts/${postId}/reactions`, { reaction });
/**
 * The action "follow" is a switch too, so an even number of calls leaves nobody followed and no
 * entry behind.
 */
const act = (who: Member, at: Member, action: string, more = {}) =>
  who.call(`POST /api/mobile/profiles/${at.id}`, { action, ...more });
/**
 * Gives the first page, newest entry first. Fetching it marks nothing as read, so a test may look
 * as often as it likes.
 */
const inbox = async (who: Member): Promise<NotificationItem[]> =>
  (await who.call('GET /api/mobile/notifications')).body.notifications;
const types = async (who: Member) => (await inbox(who)).map(({ type }) => type);

// Covers one reason for each person. The tagged one is also named and has asked for alerts, yet
// gets just the tag; the muted one switched alerts off in the settings; the one left out is
// tagged, named and subscribed, but is missing from the recipients of the locked post and so hears
// nothing.
test('a post is told once to each who is concerned and may see it, for as long as they may', async () => {
  const [author, tagged, named, waiting, muted, leftOut] = await circle(6);
  for (const who of [tagged, waiting, muted, leftOut]) await act(who, author, 'postAlert', { on: true });
  await changeProfile(server.app.house.store, muted.id, { postAlerts: false });
  // Thirty mentions of somebody else stand before the real ones, so these must still be found far
  // into the text. One name is in capitals, to show that case does not matter, and the author's
  // own name must not lead to an entry.
  const postId = await post(author, {
    body: `With ${'@somebody '.repeat(30)}, @${tagged.name}, @${named.name.toUpperCase()}, @${leftOut.name} and @${author.name}`,
    audience: 'lock',
    recipientIds: [tagged.id, named.id, waiting.id, muted.id],
    taggedUserIds: [tagged.id, leftOut.id],
  });
  // The order of the people here is the order of the expected lists below.
  const all = () => Promise.all([author, tagged, named, waiting, muted, leftOut].map(types));
  expect(await all()).toEqual([[], ['tag'], ['mention'], ['post_alert'], [], []]);
  expect(await inbox(named)).toMatchObject([
    { linkHref: `/post/${postId}`, content: expect.stringMatching(/^With/) },
  ]);
  // The entries hang on the post by a cascading foreign key, so deleting it must empty all six
  // inboxes.
  await author.call(`DELETE /api/mobile/posts/${postId}`);
  expect((await all()).flat()).toEqual([]);
});

test('whoever stands right behind an Arabic "and" is named as well', async () => {
  const [author, first, second] = await circle(3);
  await post(author, { body: `شكراً @${first.name} و@${second.name}` });
  expect([await types(first), await types(second)]).toEqual([['mention'], ['mention']]);
});

// The entry itself still arrives, since the person was named; its content is null instead of an
// excerpt.
test('a spoiler is told of without its words', async () => {
  const [author, named] = await circle(2);
  await post(author, { body: `@${named.name} the keeper did it`, spoiler: true });
  expect(await inbox(named)).toMatchObject([{ type: 'mention', content: null }]);
});

test('reactions to a post are one entry, which follows changes, withdrawals and blocks', async () => {
  const [author, first, second, third] = await circle(4);
  const postId = await post(author);
  for (const who of [first, second, third]) await react(who, postId, 'smile');
  // The change from smile to heart replaces the third person's entry with a new one, which makes
  // that person the newest. Three people reacted, so the group shows the third, names the second
  // and counts 2 others.
  await react(third, postId, 'heart');
  expect(await inbox(author)).toMatchObject([
    { actorId: third.id, content: 'heart', otherCount: 2, secondActorName: second.name },
  ]);
  // A repeated heart is a withdrawal, and the block then hides the second person. Of three only
  // the first is left, so the count of others is absent rather than 0.
  await react(third, postId, 'heart');
  await act(author, second, 'block');
  const [entry, ...more] = await inbox(author);
  expect([entry.actorId, entry.otherCount, more]).toEqual([first.id, undefined, []]);
});

test('a visit counts once for each opening, and a capture once', async () => {
  const [owner, guest] = await circle(2);
  // The repeated opening "a" adds nothing, so three calls give a count of 2.
  for (const openingId of ['a', 'a', 'b']) await act(guest, owner, 'visit', { openingId });
  expect(await inbox(owner)).toMatchObject([{ type: 'profile_visit', visitCount: 2, read: false }]);
  const capture = `POST /api/mobile/posts/${await post(owner)}/social`;
  await guest.call(capture, { action: 'screenshot' });
  await owner.call('POST /api/mobile/notifications', { action: 'read' });
  // Comes after the inbox was read. If a repeated capture made a new entry, that one would be
  // unread, and the expectation below would fail.
  await guest.call(capture, { action: 'screenshot' });
  expect(await inbox(owner)).toMatchObject([{ type: 'post_screenshot', read: true }, { read: true }]);
});

test('whoever has a post open has met what was told of it, but for what the post does not show', async () => {
  const [author, friend] = await circle(2);
  const [opened, other] = [await post(author), await post(author)];
  await react(friend, opened, 'heart');
  await react(friend, other, 'smile');
  await friend.call(`POST /api/mobile/posts/${opened}/social`, { action: 'screenshot' });
  // Posting to the news path with a post id says that this post is open on the screen. That marks
  // as read what was told of it, while the reaction to the other post stays unread.
  await author.call(`POST ${NEWS_PATH}`, { postId: opened });
  const met = (await inbox(author)).filter(({ read }) => read);
  // The screenshot belongs to the opened post as well but stays unread, because looking at the
  // post does not reveal it. So one of three entries is met.
  expect(met).toMatchObject([{ type: 'reaction', content: 'heart' }]);
  expect(await inbox(author)).toHaveLength(3);

  // The words of a thread's other parts stand there too, but not what was said of them.
  const later = await post(author, { continuesPostId: opened, body: `@${friend.name}` });
  // This comment names the friend beneath the later part. Opening the first part shows the later
  // part's own words but not its comments, so the list, newest first, reads unread for the comment
  // and read for the mention in the post.
  await author.call(`POST /api/mobile/posts/${later}/comments`, { body: `And you, @${friend.name}?` });
  await friend.call(`POST ${NEWS_PATH}`, { postId: opened });
  expect((await inbox(friend)).map(({ read }) => read)).toEqual([false, true]);
});

test('pages follow one another without a gap or a repeat', async () => {
  const [reader, actor] = await circle(2);
  // All 45 entries share one moment, so the time alone cannot order them or mark where a page
  // ends. A cursor that held just the time would skip or repeat entries at the border.
  const at = new Date();
  for (let index = 0; index < 45; index++) {
    // Each round needs its own "about": with the same actor, type and subject, notify would
    // replace the earlier entry, and one would be left instead of 45.
    await notify(server.app.house, {
      type: 'boof_reply',
      actorId: actor.id,
      to: reader.id,
      about: `${index}`,
      content: `${index}`,
      at,
    });
  }
  const first = (await reader.call('GET /api/mobile/notifications')).body;
  const older = (
    await reader.call(`GET /api/mobile/notifications?before=${encodeURIComponent(first.nextCursor)}`)
  ).body;
  // An empty cursor marks the last page, so the 45 entries must fit in exactly two. Joined, they
  // have to count down from 44 to 0.
  expect(older.nextCursor).toBeNull();
  expect([...first.notifications, ...older.notifications].map(({ content }) => Number(content))).toEqual(
    Array.from({ length: 45 }, (_, index) => 44 - index),
  );
});

/**
 * Signs in anew to obtain a cookie, since the socket is opened with that cookie and not through
 * the member's own call helper.
 */
async function openApp(who: Member) {
  const account = { username: who.name, password: DEMO_PASSWORD };
  const cookie = cookieOf(await who.call('POST /api/auth/sign-in/username', account));
  return server.socket(NEWS_PATH, { cookie });
}

test('open apps hear of news, which ends when it is read or seen on any device', async () => {
  const [reader, actor] = await circle(2);
  // Without a cookie the line is refused during the handshake, so the promise rejects and no
  // socket comes into being.
  await expect(server.socket(NEWS_PATH)).rejects.toThrow('401');
  const socket = await openApp(reader);
  const heard: string[] = [];
  // Keeps just the kind of each frame, in order of arrival; the test later compares the whole
  // sequence.
  socket.on('message', (data) => heard.push(JSON.parse(String(data)).kind));
  const newest = async () => (await reader.call(`GET ${NEWS_PATH}`)).body.newest;
  const message = () =>
    notify(server.app.house, { type: 'dm_message', actorId: actor.id, to: reader.id, about: 'chat' });

  expect(await newest()).toBeNull();
  await message();
  expect(await newest()).toBe((await inbox(reader))[0].id);
  await reader.call('POST /api/mobile/notifications', { action: 'read' });
  expect(await newest()).toBeNull();

  await message();
  await reader.call(`POST ${NEWS_PATH}`);
  // Seen and read are two things: a look at the inbox ends the news, yet the entry itself stays
  // unread.
  expect([await newest(), (await inbox(reader))[0].read]).toEqual([null, false]);
  // What comes in the same millisecond as a look counts as seen.
  await clock.advance(1);
  await act(actor, reader, 'follow');
  expect(await newest()).not.toBeNull();
  // The second follow takes back the first. Its entry disappears, and with it the news.
  await act(actor, reader, 'follow');
  expect(await newest()).toBeNull();
  // The six frames, in order: the first message, its reading, the second message, the look that
  // gives "seen", the follow and its withdrawal. Waiting for the full list also makes sure that
  // nothing is still on its way before the sign-out.
  await vi.waitFor(() => expect(heard).toEqual(['inbox', 'inbox', 'inbox', 'seen', 'inbox', 'inbox']));

  await reader.call('POST /api/auth/sign-out', {});
  await message();
  await once(socket, 'close');
  // A message was sent after the sign-out, so a seventh frame would mean that the line had
  // outlived its session.
  expect(heard).toHaveLength(6);
});

test('a request answered on a profile is no news on any device, nor is what somebody did who is blocked', async () => {
  const [reader, actor] = await circle(2);
  // A circle begins with friendships, and a friend request needs two people who are not friends
  // yet.
  await act(reader, actor, 'unfriend');
  const heard: string[] = [];
  (await openApp(reader)).on('message', (data) => String(data).includes('inbox') && heard.push(String(data)));
  // Each key is what the actor does and each value how the reader answers it on the profile. The
  // order counts, because the block has to come last.
  const answers = { friend: 'accept', follow: 'block' };
  for (const [index, [deed, answer]] of Object.entries(answers).entries()) {
    await act(actor, reader, deed);
    // The signals add up over both rounds: the first expects 1 after the deed and 2 after the
    // answer, the second 3 and 4. Waiting for each number keeps the answer from overtaking the
    // signal of the deed.
    await vi.waitFor(() => expect(heard).toHaveLength(2 * index + 1));
    await act(reader, actor, answer);
    await vi.waitFor(() => expect(heard).toHaveLength(2 * index + 2));
    expect((await reader.call(`GET ${NEWS_PATH}`)).body.newest).toBeNull();
  }
});

test('the end of a friendship reaches what either has open, and takes the news of its beginning along', async () => {
  // These two must start as strangers, since the friendship is to arise through a request and its
  // acceptance, which is what leaves the entries examined here.
  const [one, other] = [await newcomer(), await newcomer()];
  const apps = await Promise.all([one, other].map(openApp));
  const befriend = async () => {
    await act(one, other, 'friend');
    await act(other, one, 'accept');
  };
  await befriend();
  const heard = apps.map((app) => {
    const kinds = new Set<string>();
    app.on('message', (data) => kinds.add(JSON.parse(String(data)).kind));
    return kinds;
  });
  await act(other, one, 'unfriend');
  for (const kinds of heard) await vi.waitFor(() => expect([...kinds]).toContain('posts'));
  expect([await types(one), await types(other)]).toEqual([[], []]);
  await befriend();
  // After the acceptance both sides hold the same type of entry; the request no longer stands in
  // the inbox of the one who accepted it.
  expect([await types(one), await types(other)]).toEqual([['friend_accept'], ['friend_accept']]);
});

/**
 * Plays a device that never acknowledges anything, so what it was sent keeps waiting and comes
 * again on the next connection. The default secret is the one that register stores, and another
 * value stands for a wrong one.
 */
async function listen(installation: string, auth = 'secret') {
  const socket = await server.socket(CHANNEL_PATH);
  const heard: PushMessage[] = [];
  socket.on('message', (data) => heard.push(JSON.parse(String(data)).message));
  socket.send(JSON.stringify({ kind: 'listen', installation, auth }));
  // Compares everything heard since the connection began, so a later call must repeat the earlier
  // bodies. That is also how it proves that nothing else came in between.
  const hears = (...bodies: string[]) =>
    vi.waitFor(() => expect(heard.map(({ body }) => body)).toEqual(bodies));
  return { socket, heard, hears };
}

const register = (who: Member, installation: string) =>
  who.call('POST /api/mobile/android-push', {
    owner: who.id,
    installation,
    endpoint: 'e',
    p256dh: 'k',
    auth: 'secret',
  });

test('the channel brings what was committed, and after a reconnect what was not acknowledged', async () => {
  const { house } = server.app;
  const [reader, actor] = await circle(2);
  await register(reader, 'phone');
  const first = await listen('phone');
  const news = { actorId: actor.id, to: reader.id };
  // notify joins this transaction, so the error rolls its entry back. A follow that had rung all
  // the same would show up as a third body in the list below.
  const undone = house.store.transaction(async () => {
    await notify(house, { ...news, type: 'follow' });
    throw new Error('undone');
  });
  await expect(undone).rejects.toThrow();
  await react(actor, await post(reader), 'heart');
  // The content is given on purpose: notify stores null for a direct message, so these words must
  // not reach the phone, which gets a general sentence.
  await notify(house, {
    ...news,
    type: 'dm_message',
    about: 'chat',
    content: 'my secret',
    link: '/messages/chat',
  });
  await first.hears('loved your thought', 'sent you a message');
  expect(first.heard[1]).toMatchObject({
    title: actor.name,
    subject: { owner: reader.id, linkHref: '/messages/chat' },
  });

  const { id } = first.heard[0];
  first.socket.send(JSON.stringify({ kind: 'shown', id }));
  const waiting = () => house.store.get(sql`SELECT 1 FROM pushWaiting WHERE notificationId = ${id}`);
  // The connection may be cut only once the server has handled the acknowledgement. Otherwise the
  // first message could still be waiting and would come again.
  await expect.poll(waiting).toBeUndefined();
  first.socket.terminate();
  const gone = await post(reader);
  await react(actor, gone, 'sad');
  // Deleting the post removes the entry of the sad reaction, so the returning phone must not be
  // told of it.
  await reader.call(`DELETE /api/mobile/posts/${gone}`);
  const table = await stageTable(house, { game: 'ludo', players: [reader.name, actor.name] });
  await notify(house, { ...news, type: 'table_nudge', about: table.id });
  await (await listen('phone')).hears('sent you a message', 'is waiting for you at the table');
  // The nudge reached the phone but is missing here, because it has no place in the inbox.
  expect(await types(reader)).toEqual(['dm_message', 'reaction']);
});

/** A phone as the app makes it: what rang, and what lies in its shade. */
async function phoneOf(owner: Member) {
  // The name follows a fixed pattern. A test can register a phone under it beforehand, let news
  // pile up, and then switch the phone on with this helper.
  const installation = `phone of ${owner.name}`;
  await register(owner, installation);
  const socket = await server.socket(CHANNEL_PATH);
  const [rings, shade] = [[] as string[], new Map<string, string>()];
  const say = (frame: DeviceFrame) => socket.send(JSON.stringify(frame));
  socket.on('message', (data) => {
    const frame: ServerFrame = JSON.parse(String(data));
    if (frame.kind === 'gone') {
      shade.delete(frame.slot);
      // Sends the same frame back as the confirmation that the slot was cleared.
      say(frame);
    } else if (frame.kind === 'message') {
      const { id, slot, title, body, quiet } = frame.message;
      // A quiet message changes the shade without ringing, so the two records can differ.
      if (!quiet) rings.push(body);
      // A new message in a slot that is already filled replaces the text and keeps its position. A
      // slot that was cleared and filled again moves to the end, which matters to tests that
      // compare the order.
      shade.set(slot, `${title} ${body}`);
      say({ kind: 'shown', id });
    }
  });
  say({ kind: 'listen', installation, auth: 'secret' });
  return {
    shade: () => [...shade.values()],
    /** What has rung since the last time. */
    async rings() {
      // Support rings each time, after all that came before it.
      const answer = { type: 'support_reply', about: 'end', link: '/support/end' } as const;
      await notify(server.app.house, { ...answer, actorId: support.id, to: owner.id });
      // The support's ring serves as an end mark: once it is here, whatever was sent before it has
      // arrived too. So an empty result really means silence and not that the test looked too
      // early.
      await vi.waitFor(() => expect(rings).toContain('answered you in Support'));
      shade.delete('/support/end');
      // Empties the list for the next call and drops the end mark. Its entry stays in the inbox,
      // which is why some tests expect a support_reply there; a further call replaces that entry
      // instead of adding one.
      return rings.splice(0).slice(0, -1);
    },
  };
}

test('whatever people do, each rings once a minute, and a stranger once until the inbox was opened', async () => {
  const [reader, friend] = await circle(2);
  const stranger = await newcomer();
  const phone = await phoneOf(reader);
  let openings = 0;
  // Follows four times in all, on, off, on and off, so no follow remains in the inbox. The visits
  // get a new opening id each time, so that they count as separate ones.
  const doAll = async (who: Member) => {
    for (const _ of [1, 2, 3]) await act(who, reader, 'follow');
    for (const _ of [1, 2, 3]) await act(who, reader, 'visit', { openingId: `${++openings}` });
    for (const _ of [1, 2, 3]) await post(who, { body: `@${reader.name}` });
    await act(who, reader, 'follow');
  };
  for (const who of [friend, stranger]) await doAll(who);
  expect(await phone.rings()).toEqual(['followed you', 'followed you']);
  // All of it stands in the inbox.
  expect((await types(reader)).sort()).toEqual([
    ...Array(3).fill('mention'),
    'profile_visit',
    'profile_visit',
    'support_reply',
  ]);

  await clock.advance(MINUTE);
  for (const who of [friend, stranger]) await doAll(who);
  // After the minute only the friend rings again. The stranger stays silent until the reader has
  // looked at the inbox, which the next lines do before trying once more.
  expect(await phone.rings()).toEqual(['followed you']);
  await reader.call(`POST ${NEWS_PATH}`);
  await clock.advance(MINUTE);
  await doAll(stranger);
  expect(await phone.rings()).toEqual(['followed you']);
});

test('a muted post rings nobody, and its news stand in the inbox', async () => {
  const [reader, friend] = await circle(2);
  const phone = await phoneOf(reader);
  const id = await post(friend);
  const answer = () => friend.call(`POST /api/mobile/posts/${id}/comments`, { body: `@${reader.name}` });
  await answer();
  expect(await phone.rings()).toHaveLength(1);
  // Without this step the silence that follows could come from the limit of one ring a minute and
  // would say nothing about muting.
  await clock.advance(MINUTE);
  await reader.call(`POST /api/mobile/posts/${id}/social`, { action: 'mute' });
  await answer();
  expect(await phone.rings()).toEqual([]);
  expect(await types(reader)).toEqual(['support_reply', 'mention', 'mention']);
});

test('a phone that was off rings once for all that it has missed', async () => {
  const [reader, ...friends] = await circle(4);
  // Registers the phone without connecting it, under the name that phoneOf uses later, so that
  // what happens meanwhile is kept for it.
  await register(reader, `phone of ${reader.name}`);
  for (const friend of friends) await act(friend, reader, 'follow');
  // By then it is no longer "today".
  await notify(server.app.house, { type: 'birthday', actorId: support.id, to: reader.id });
  await clock.advance(DAY);
  const phone = await phoneOf(reader);
  // Four things were told, but the birthday has lapsed after a day, which leaves the three
  // follows. Waiting for them first shows that all of them arrived, though just one rang.
  await vi.waitFor(() => expect(phone.shade()).toHaveLength(3));
  expect(await phone.rings()).toEqual(['followed you']);
});

test('while another device is off nobody rings this one again and again, and that one rings once it is on', async () => {
  const [reader, friend] = await circle(2);
  const stranger = await newcomer();
  await register(reader, `old phone of ${reader.name}`);
  const phone = await phoneOf(reader);
  const awaited = (device: string) =>
    server.app.house.store.all(sql`SELECT 1 FROM pushWaiting WHERE installation = ${device}`);
  const chat = {
    type: 'dm_message',
    about: `chat ${made}`,
    link: '/messages/chat',
    ringsOnce: true,
  } as const;
  for (const openingId of ['a', 'b', 'c']) {
    await notify(server.app.house, { ...chat, actorId: stranger.id, to: reader.id });
    await act(friend, reader, 'visit', { openingId });
    // Waits until this phone has confirmed the round, so that only the old phone is still behind
    // when the next deed comes.
    await expect.poll(() => awaited(`phone of ${reader.name}`)).toEqual([]);
  }
  expect(await phone.rings()).toEqual(['sent you a message', 'visited your profile']);
  expect(phone.shade()).toHaveLength(2);
  const oldPhone = await listen(`old phone of ${reader.name}`);
  await vi.waitFor(() => expect(oldPhone.heard).toHaveLength(3), 5000);
  // The old phone gets one message for each matter instead of one for each deed. The three unread
  // visits were counted up in their entry, hence "3 times".
  expect(oldPhone.heard.map(({ body }) => body)).toEqual([
    'sent you a message',
    'visited your profile 3 times',
    'answered you in Support',
  ]);
});

test('a clock that ran ahead silences nobody once it is right', async () => {
  const [reader, friend] = await circle(2);
  const phone = await phoneOf(reader);
  await clock.advance(DAY);
  await act(friend, reader, 'follow');
  // Both the friend's ring and the reader's look are now recorded a day ahead of the true time.
  // After the reset, neither of these dates may hold back what follows.
  await reader.call(`POST ${NEWS_PATH}`);
  clock.reset();
  await post(friend, { body: `@${reader.name}` });
  expect(await phone.rings()).toHaveLength(2);
  expect((await reader.call(`GET ${NEWS_PATH}`)).body.newest).not.toBeNull();
});

test('reactions to a post ring once and grow in one place; sheep wake nobody', async () => {
  const [author, ...friends] = await circle(5);
  const postId = await post(author);
  await author.call('POST /api/mobile/sleep', {});
  const { posts } = (await friends[0].call('GET /api/mobile/feed')).body;
  // The post of the sleep is created by the server, so its id has to be looked up in a friend's
  // feed.
  const asleep = posts.find(({ kind }: Post) => kind === 'sleep_start').id;
  const phone = await phoneOf(author);
  for (const who of friends) {
    await react(who, asleep, 'sheep');
    await react(who, postId, 'heart');
    // Lets each heart arrive before the next person reacts, so the order of the names is certain.
    // The first line of the shade is the post's, as the sheep do not appear there.
    await vi.waitFor(() => expect(phone.shade()[0]).toContain(who.name));
  }
  // Turns one of four sheep into a heart. The sleep post then has two entries, a heart alone and a
  // sheep with 2 others, while the four hearts on the thought make one person and 3 others.
  await react(friends[0], asleep, 'heart');
  expect((await inbox(author)).map(({ content, otherCount }) => [content, otherCount])).toEqual([
    ['heart', undefined],
    ['heart', 3],
    ['sheep', 2],
  ]);
  expect(await phone.rings()).toEqual(['loved your thought']);
  expect(phone.shade()).toEqual([
    `${friends[3].name}, ${friends[2].name} and 2 others reacted to your thought`,
  ]);
  // Whoever takes theirs back does not take those of the others along.
  await react(friends[3], postId, 'heart');
  await vi.waitFor(() =>
    expect(phone.shade()[0]).toMatch(`${friends[2].name}, ${friends[1].name} and 1 other`),
  );
  expect(await phone.rings()).toEqual([]);
});

test('who does something slight and then more rings once; both lie in the shade, with what is corrected there', async () => {
  const [author, friend] = await circle(2);
  const postId = await post(author);
  const phone = await phoneOf(author);
  await react(friend, postId, 'heart');
  const comments = `POST /api/mobile/posts/${postId}/comments`;
  const first = await friend.call(comments, { body: 'Where is **this**?', requestId: 'once' });
  // Falls within the same minute as the first comment and leaves the shade as it was: the first
  // comment is still the one shown there.
  await friend.call(comments, { body: 'And when?' });
  expect(await phone.rings()).toEqual(['loved your thought']);
  const shown = (body: string) => [`${friend.name} loved your thought`, `${friend.name} commented: ${body}`];
  expect(phone.shade()).toEqual(shown('Where is this?'));
  await friend.call(`${comments}/${first.body.commentId}`, { action: 'edit', body: 'Where was it?' });
  expect(await phone.rings()).toEqual([]);
  expect(phone.shade()).toEqual(shown('Where was it?'));
  // Changed and sent again after a lost answer.
  await friend.call(comments, { body: 'Where?', requestId: 'once' });
  expect(await phone.rings()).toEqual([]);
  expect(phone.shade()).toEqual(shown('Where?'));

  const stranger = await newcomer();
  await act(stranger, author, 'visit', { openingId: 'a' });
  for (const action of ['follow', 'friend']) await act(stranger, author, action);
  // Three deeds of a stranger give one ring, for the first of them. The request to be friends is
  // added quietly, and the follow gets no line of its own.
  expect(await phone.rings()).toEqual(['visited your profile']);
  expect(phone.shade().slice(2)).toEqual([
    `${stranger.name} visited your profile`,
    `${stranger.name} wants to be friends`,
  ]);
});

test('what was undone, or read elsewhere, leaves the shade', async () => {
  const [reader, ...friends] = await circle(5);
  const liked = await post(reader);
  const phone = await phoneOf(reader);
  // Expects exactly these lines in this order, so a line that should have gone fails the check as
  // much as a missing one. Without words it demands an empty shade.
  const holds = (...words: string[]) =>
    vi.waitFor(() => expect(phone.shade()).toEqual(words.map((word) => expect.stringContaining(word))));
  await react(friends[0], liked, 'heart');
  for (const openingId of ['a', 'b']) await act(friends[1], reader, 'visit', { openingId });
  const naming = await post(friends[2], { body: `@${reader.name}` });
  const chat = { type: 'dm_message', about: 'chat', link: '/messages/chat' } as const;
  const words = friends.map(({ name }) => `${name} sent you a message`);
  await notify(server.app.house, { ...chat, actorId: friends[3].id, to: reader.id });
  await holds('loved', 'visited', 'mentioned', words[3]);

  // In a group, whoever takes theirs back leaves those of the others.
  await notify(server.app.house, { ...chat, actorId: friends[2].id, to: reader.id });
  await holds('loved', 'visited', 'mentioned', words[2]);
  await phone.rings();
  // The newer message is taken back, so the line returns to the other sender's, which is still
  // there. It does so without ringing.
  await withdraw(server.app.house, { ...chat, actorId: friends[2].id });
  await holds('loved', 'visited', 'mentioned', words[3]);
  expect(await phone.rings()).toEqual([]);

  await react(friends[0], liked, 'heart');
  await holds('visited', 'mentioned', 'message');
  await friends[2].call(`PATCH /api/mobile/posts/${naming}`, { body: `At 9, @${reader.name}` });
  await holds('visited', 'At 9', 'message');
  await friends[2].call(`DELETE /api/mobile/posts/${naming}`);
  await holds('visited', 'message');
  // A look at the inbox clears the visit but not the message, which stays until it has been read.
  await reader.call(`POST ${NEWS_PATH}`);
  await holds('message');
  // By now another tab of the same browser is the one that rings.
  await (await phoneOf(reader)).rings();
  await reader.call('POST /api/mobile/notifications', { action: 'read' });
  await holds();
});

test('what is read at once in the app that is open at a computer rings no phone beside it', async () => {
  const [reader, friend] = await circle(2);
  await register(reader, 'beside it');
  const { hears } = await listen('beside it');
  const write = () =>
    notify(server.app.house, { type: 'dm_message', about: 'chat', actorId: friend.id, to: reader.id });
  await write();
  await hears('sent you a message');
  // From here on an app is open, which notify passes on when it rings. The same message that
  // reached the phone at once before can now be read before the phone is bothered.
  await openApp(reader);
  await write();
  await reader.call('POST /api/mobile/notifications', { action: 'read' });
  // Moves time on to give the phone its chance to ring for the message. The full list below holds
  // that sentence once, so the second message never arrived, while the unread follow did.
  await clock.advance(2 * SECOND);
  await act(friend, reader, 'follow');
  await clock.advance(2 * SECOND);
  await hears('sent you a message', 'followed you');
});

test('whoever asked for alerts hears once of parts added together, and of later ones anew', async () => {
  const [author, reader] = await circle(2);
  await act(reader, author, 'postAlert', { on: true });
  const phone = await phoneOf(reader);
  const continuesPostId = await post(author, { body: 'One' });
  for (const body of ['Two', 'Three']) {
    // The second and third parts come 10 and 20 minutes after the first and ring nobody. The
    // fourth comes a day after the third and rings again.
    await clock.advance(10 * MINUTE);
    await post(author, { body, continuesPostId });
  }
  await clock.advance(DAY);
  await post(author, { body: 'Four', continuesPostId });
  expect(await phone.rings()).toEqual(['shared a new moment: One', 'shared a new moment: Four']);
});

test('a call to a table leaves the shade with the match, and rings no phone that comes later', async () => {
  const { house } = server.app;
  const [reader, host] = await circle(2);
  const { id } = await stageTable(house, { game: 'ludo', players: [host.name, reader.name] });
  const phone = await phoneOf(reader);
  const nudge = { type: 'table_nudge', actorId: host.id, to: reader.id, about: id } as const;
  await notify(house, { ...nudge, link: `/arcade/room/${id}` });
  expect(await phone.rings()).toEqual(['is waiting for you at the table']);
  // This device joins after the first nudge and never connects before the match is cancelled, so
  // the second nudge is the one that could be waiting for it.
  await register(reader, 'switched off');
  await notify(house, { ...nudge, link: `/arcade/room/${id}` });
  await changeTable(house, id, (table) => cancel(house.store, table));
  await clock.advance(MINUTE);
  await vi.waitFor(() => expect(phone.shade()).toEqual([]));
  await notify(house, { type: 'follow', actorId: host.id, to: reader.id });
  // The follow gives the late device something to hear. Had the nudge been kept, it would stand
  // before it in the list.
  await (await listen('switched off')).hears('followed you');
});

test('every answer of the support rings, in one place, until it is read there', async () => {
  const [reader] = await circle(1);
  const staff = await server.person(`staff_${made}`, { role: 'management' });
  await register(reader, 'laptop');
  const { heard, hears } = await listen('laptop');
  const { threadId } = (await reader.call(`POST ${SUPPORT}`, { action: 'open' })).body;
  for (const body of ['Hello', 'Did that help?'])
    await staff.call(`POST ${SUPPORT}/${threadId}`, { action: 'send', body });
  // The same person answers twice within a minute and both ring, unlike what friends or strangers
  // do. The equal slots below show that the second takes the place of the first.
  await hears('answered you in Support', 'answered you in Support');
  expect(heard.map(({ slot }) => slot)).toEqual(Array(2).fill(`/support/${threadId}`));
  await staff.call(`POST /api/mobile/profiles/${reader.id}`, { action: 'follow' });
  // Names a link instead of a post, so just the entry leading to that thread is read. The follow
  // by the same staff member remains unread.
  await reader.call(`POST ${NEWS_PATH}`, { link: `/support/${threadId}` });
  expect(await inbox(reader)).toMatchObject([
    { type: 'follow', read: false },
    { type: 'support_reply', read: true },
  ]);
});

test('a sign-in that has expired hears nothing more', async () => {
  const [reader, actor] = await circle(2);
  await register(reader, 'old phone');
  const { heard, hears } = await listen('old phone');
  // Has to be written while the reader's session is still valid, since the reaction to it comes
  // after the expiry.
  const liked = await post(reader);
  await act(actor, reader, 'follow');
  await hears('followed you');
  await server.app.house.store.run(
    sql`UPDATE session SET expiresAt = ${new Date(0)} WHERE userId = ${reader.id}`,
  );
  await react(actor, liked, 'heart');
  // The first value of the close event is the code, which tells the device that its registration
  // is gone. The earlier connection must not have heard the heart either, so its count stays at 1.
  expect((await once((await listen('old phone')).socket, 'close'))[0]).toBe(UNREGISTERED);
  expect(heard).toHaveLength(1);
});

test('of more devices than anybody has, those go that were in use the longest time ago', async () => {
  const [reader] = await circle(1);
  // These are 20 devices, registered one moment apart so that their ages differ. The kept phone is
  // the second oldest until it registers again; the new phone is then the 21st, and the lost phone
  // has to go.
  for (const name of [
    'lost phone',
    'kept phone',
    ...Array.from({ length: 18 }, (_, index) => `tab ${index}`),
  ]) {
    await register(reader, name);
    await clock.advance(1);
  }
  await register(reader, 'kept phone');
  await clock.advance(1);
  await register(reader, 'new phone');
  expect((await once((await listen('lost phone')).socket, 'close'))[0]).toBe(UNREGISTERED);
  const { hears } = await listen('kept phone');
  const answer = { type: 'support_reply', about: 'end' } as const;
  await notify(server.app.house, { ...answer, actorId: support.id, to: reader.id });
  await hears('answered you in Support');
});

test('a channel opens to its own secret, and ends with its sign-in, as does the line of an open page', async () => {
  const [reader, other] = await circle(2);
  const refusal = async (auth?: string) => (await once((await listen('tablet', auth)).socket, 'close'))[0];
  // Starts waiting for the close before the sign-out happens, so that the event cannot be missed.
  // The channel opened further down is handled in the same way.
  const page = once(await openApp(reader), 'close');
  await register(reader, 'tablet');
  // An installation belongs to the person who registered it first; somebody else's attempt is
  // answered with a conflict and does not take it over.
  expect((await register(other, 'tablet')).status).toBe(409);
  expect(await refusal('guess')).toBe(UNREGISTERED);
  const open = once((await listen('tablet')).socket, 'close');
  await reader.call('POST /api/auth/sign-out', {});
  expect(await refusal()).toBe(UNREGISTERED);
  // A new connection is refused right after the sign-out, whereas the channel already open is
  // given a minute on the clock to be closed.
  await clock.advance(MINUTE);
  expect((await open)[0]).toBe(UNREGISTERED);
  await page;
});
