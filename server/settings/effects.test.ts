// What a setting changes away from the settings.
import { randomUUID } from 'node:crypto';
import { afterAll, expect, test } from 'vitest';
import { sql } from '../base/sql';
import { part } from '../people/friends';
import { type Call, startServer } from '../testing';
import { addPost } from '../timeline/posts';

/**
 * The tests below share this server and its store, so each one makes people under usernames of its
 * own, and what one test writes is still there for the next.
 */
const server = await startServer();
const { store } = server.app.house;
afterAll(() => server.stop());

/**
 * The answer's status is not checked here. A refused command shows up only in the expectations
 * that follow it.
 */
const send = (who: { call: Call }, command: object) => who.call('POST /api/mobile/settings', command);
const profile = (input: object) => ({ action: 'profile', input });
/**
 * Writes to the store directly, without the checks of the posting route.
 */
const postBy = ({ id }: { id: string }) =>
  addPost(store, { authorId: id, kind: 'post', body: 'Hi', audience: 'everyone' });

test('privacy, the hidden city and the bubble hold for posts from before', async () => {
  const [author, stranger] = [await server.person('an_author'), await server.person('a_stranger')];
  // The city is stored in the post itself, so hiding it later has to work when the post is read.
  const id = await addPost(store, {
    authorId: author.id,
    kind: 'post',
    body: 'Hi',
    audience: 'everyone',
    details: { originLabel: 'Abha' },
  });
  // The raw answer is kept because the body is searched as text, wherever in it the city or the
  // colour may stand.
  const seen = async () => (await stranger.call(`GET /api/mobile/posts/${id}`)).raw;
  expect((await seen()).body).toContain('Abha');
  await send(author, profile({ hideCity: true }));
  await send(author, { action: 'bubbleStyle', border: '#188cb5', glitter: false });
  expect((await seen()).body).toContain('#188cb5');
  expect((await seen()).body).not.toContain('Abha');
  // The stranger is no friend of the author, and is told that the post does not exist rather than
  // that it is closed.
  await send(author, { action: 'privacy', isPrivate: true });
  expect((await seen()).statusCode).toBe(404);
});

test('only their friends hear of the views, visits and screenshots of staff who hide them', async () => {
  const [author, staff] = [
    await server.person('watched'),
    await server.person('unseen', { role: 'management' }),
  ];
  const id = await postBy(author);
  // The view is put straight into the table, so what changes below is who is shown it and not
  // whether it was stored.
  await store.run(sql`INSERT INTO seen (postId, userId, at) VALUES (${id}, ${staff.id}, ${new Date()})`);
  // Calling this is itself a visit, with a new openingId each time. It returns the number of seers
  // of the post and the visit count that the author is told.
  const views = async () => {
    await staff.call('POST /api/mobile/profiles/watched', { action: 'visit', openingId: randomUUID() });
    const { seers } = (await author.call(`GET /api/mobile/posts/${id}/seers`)).body;
    const { notifications } = (await author.call('GET /api/mobile/notifications')).body;
    return [seers.length, notifications[0]?.visitCount];
  };
  expect(await views()).toEqual([1, 1]);
  await staff.call('POST /api/mobile/preferences', { settings: { hideViewsFromNonFriends: true } });
  await staff.call(`POST /api/mobile/posts/${id}/social`, { action: 'screenshot' });
  // The stored view disappears from the list, and the second visit leaves the count at 1. The
  // count is read from the first notification, so a notice of the screenshot in that place would
  // break this too.
  expect(await views()).toEqual([0, 1]);
  // Nor does a number tell of it.
  const later = await postBy(author);
  await staff.call(`GET /api/mobile/posts/${later}`);
  expect((await author.call(`GET /api/mobile/posts/${later}`)).body.post.seenCount).toBe(0);
  await server.befriend(author.id, staff.id);
  // The view is back for a friend. The count is 2 after three visits: the hidden one is not added
  // afterwards.
  expect(await views()).toEqual([1, 2]);
  // Whoever has left the staff is seen like anybody else.
  await part(store, author.id, staff.id);
  expect(await views()).toEqual([0, 2]);
  await store.run(sql`UPDATE user SET isAdmin = 0 WHERE id = ${staff.id}`);
  // The preference is still on, but it no longer hides anything once isAdmin is 0. Five visits
  // were made and three counted: the first, the one as a friend and this one.
  expect(await views()).toEqual([1, 3]);
});

test('a team member decides whether their replies lead to their profile', async () => {
  const [author, staff] = [
    await server.person('asking'),
    await server.person('helper', { role: 'management' }),
  ];
  await server.befriend(author.id, staff.id);
  const id = await postBy(author);
  await staff.call(`POST /api/mobile/posts/${id}/comments`, { body: 'Hello' });
  const seen = async () => (await author.call(`GET /api/mobile/posts/${id}`)).raw.body;
  const told = async () => (await author.call('GET /api/mobile/notifications')).body.notifications[0];
  // The comment is written before the setting changes, so the later expectations show that it
  // holds for old replies and old notifications too.
  expect(await seen()).toContain('"profileTappable":true');
  expect((await told()).actorUsername).toBe('helper');
  await send(staff, { action: 'teamReplyProfileTappable', tappable: false });
  expect(await seen()).toContain('"profileTappable":false');
  // Both checks are needed: the one above would also pass if a second place in the answer still
  // said true.
  expect(await seen()).not.toContain('"profileTappable":true');
  expect((await told()).actorUsername).toBeNull();
});

test('saved places name the tiles of a check-in until they are taken back', async () => {
  const member = await server.person('settled');
  await send(member, { action: 'presets', presets: { home: 'Palm Street 12' } });
  // The place repeats the saved text, and presetKey says which saved place it came from.
  const checkin = { place: 'Palm Street 12', presetKey: 'home' };
  const post = { kind: 'post', audience: 'friends', idempotencyKey: randomUUID(), checkin };
  expect((await member.call('POST /api/mobile/posts', post)).status).toBe(200);
  // The first round blanks home and adds gym, the second names work alone. The result below holds
  // all three, so a key that is not sent keeps its value, and an emptied one stays as ''.
  for (const presets of [{ home: '', gym: 'Iron' }, { work: 'Tower' }])
    await send(member, { action: 'presets', presets });
  expect((await member.call('GET /api/mobile/compose/place-presets')).body.presets).toEqual({
    home: '',
    gym: 'Iron',
    work: 'Tower',
  });
});

test('posts bear the travel city for as long as the travel mode is on', async () => {
  const member = await server.person('traveller', { homeCity: 'Abha' });
  async function cityOfNewPost(input: object) {
    // The setting is saved before the post is made, because the label is expected to follow the
    // mode at the time of posting.
    await send(member, profile(input));
    const post = { kind: 'post', body: 'Here', audience: 'everyone', idempotencyKey: randomUUID() };
    const { postId } = (await member.call('POST /api/mobile/posts', post)).body;
    return (await member.call(`GET /api/mobile/posts/${postId}`)).body.post.originLabel;
  }
  // Paris is saved while the mode is off, so the home city still counts. The next step turns the
  // mode on without naming a city, and the saved Paris is used.
  expect(await cityOfNewPost({ travelCity: 'Paris' })).toBe('Abha');
  expect(await cityOfNewPost({ travelMode: true })).toBe('Paris');
  expect(await cityOfNewPost({ travelMode: false })).toBe('Abha');
});

test('a mention by a former name reaches its owner', async () => {
  const [renamed, friend] = [await server.person('first_name'), await server.person('forgetful')];
  await server.befriend(renamed.id, friend.id);
  await send(renamed, { action: 'username', username: 'second_name' });
  // The old name is also written in other capitals, so the search has to ignore case. The post is
  // the friend's own, which leaves the mention as the one reason to notify the renamed person.
  await friend.call(`POST /api/mobile/posts/${await postBy(friend)}/comments`, { body: 'Look, @First_Name' });
  expect(await store.all(sql`SELECT type FROM notification WHERE userId = ${renamed.id}`)).toEqual([
    { type: 'mention' },
  ]);
});

test('a report and a wish to be deleted reach the staff, the wish again once it was answered', async () => {
  const [member, staff] = [
    await server.person('unhappy'),
    await server.person('on_duty', { role: 'management' }),
  ];
  const wish = { action: 'deleteAccount', confirmation: 'DELETE' };
  // The wish goes out twice in a row with no answer between, and the thread below holds it once.
  for (const command of [{ action: 'issue', input: { description: 'It hangs' } }, wish, wish])
    await send(member, command);
  // The notification's link leads to the support thread, where the issue and the wish stand
  // together.
  const told = await store.get<{ link: string }>(
    sql`SELECT link FROM notification WHERE userId = ${staff.id}`,
  );
  const thread = `/api/mobile${told!.link}`;
  const said = async () =>
    (await staff.call(`GET ${thread}`)).body.messages.map(({ body }: { body: string }) => body);
  expect(await said()).toEqual(['It hangs', 'Please delete my account.']);
  await staff.call(`POST ${thread}`, { action: 'send', body: 'Are you sure?' });
  await send(member, wish);
  // The issue, the first wish, the staff's question and the second wish: the answer in between
  // lets the wish through again.
  expect(await said()).toHaveLength(4);
});
