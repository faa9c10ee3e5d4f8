/*
 * Checks who can still reach a post after something about it, its author or a friendship has
 * changed. Tests make people with `someone` and posts with `write`, alter one thing through a
 * route, a server function or SQL, and look again over HTTP, often by way of `waysTo`. One server
 * and one store serve all tests here, so people are made anew for each case instead of the store
 * being emptied.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { PostAudience } from '@/timeline/post';
import { clock, DAY } from '../base/clock';
import { sql } from '../base/sql';
import { newId } from '../base/store';
import { part, restrict } from '../people/friends';
import { changeProfile } from '../profiles/settings';
import { type Call, startServer, type TestServer } from '../testing';
import { emptyDeleted } from './deletionRecord';
import { postPhotos } from './postFiles';
import { addPost, type NewPost } from './posts';

type Member = { id: string; call: Call };

let server: TestServer;
/**
 * Numbers the usernames, which must differ because all tests share one store.
 */
let made = 0;
/**
 * A function, because `server` is only assigned in `beforeAll`.
 */
const store = () => server.app.house.store;

beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.stop());

/**
 * Everybody is female, so that the audiences for girls admit them and friendship alone makes the
 * difference.
 */
const someone = async (friends: Member[] = []): Promise<Member> => {
  const member = await server.person(`reader_${++made}`, { gender: 'female' });
  for (const friend of friends) await server.befriend(member.id, friend.id);
  return member;
};
/**
 * Goes straight to `addPost`, past the route. The overrides come last, so a case can replace even
 * the kind or the body.
 */
const write = ({ id }: Member, post: Partial<NewPost> = {}) =>
  addPost(store(), { authorId: id, kind: 'post', body: 'Tea at the harbour', ...post });
const change = async ({ call }: Member, id: string, patch: object) =>
  (await call(`PATCH /api/mobile/posts/${id}`, patch)).status;
/**
 * A column name cannot be bound as a value, hence two whole statements. The flag is only ever set,
 * never cleared.
 */
const setUser = ({ id }: Member, flag: 'isPrivate' | 'isPrime') =>
  store().run(
    flag === 'isPrime'
      ? sql`UPDATE user SET isPrime = 1 WHERE id = ${id}`
      : sql`UPDATE user SET isPrivate = 1 WHERE id = ${id}`,
  );

/** On which ways somebody meets what a person posted: "all", "none", or their names. */
async function waysTo(reader: Member, author: Member, id: string): Promise<string> {
  // Plants a notification, so that the inbox can be tested whether or not the app would have sent
  // one. Its id is built from reader and post, and a second look at the same pair replaces the row
  // instead of failing.
  await store().run(sql`INSERT OR REPLACE INTO notification (id, userId, actorId, type, subject, postId, createdAt)
    VALUES (${`${reader.id}-${id}`}, ${reader.id}, ${author.id}, 'tag', ${id}, ${id}, '2026-01-01')`);
  const places = {
    screen: `posts/${id}`,
    profile: `profiles/${author.id}/posts`,
    inbox: 'notifications',
    menu: `posts/${id}/rezemb`,
    viewers: `posts/${id}/seers`,
  };
  const met: string[] = [];
  for (const [way, path] of Object.entries(places)) {
    const { status, body } = await reader.call(`GET /api/mobile/${path}`);
    // These two are lists, which can answer 200 and simply leave the post out, so the id is looked
    // for in the text. For the other three the status decides.
    const isList = way === 'profile' || way === 'inbox';
    if (isList ? JSON.stringify(body).includes(id) : status === 200) met.push(way);
  }
  // Anything between all five ways and none comes back by name, such as "screen menu", so a failed
  // check shows where the post leaks or is missing.
  if (met.length === Object.keys(places).length) return 'all';
  return met.join(' ') || 'none';
}

test('a re-post for more than friends stands only while its original is for everyone', async () => {
  const narrowed = (author: Member, id: string) => change(author, id, { audience: 'friends' });
  const withdrawn = (author: Member) => setUser(author, 'isPrivate');
  // A row holds the audience of the re-post, what happens to the original, and what a friend of
  // the sharer and a stranger meet afterwards.
  const cases: [audience: PostAudience, change: typeof narrowed, friend: string, stranger: string][] = [
    ['everyone', narrowed, 'none', 'none'],
    ['primes', narrowed, 'none', 'none'],
    ['girls_only_public', narrowed, 'none', 'none'],
    ['everyone', withdrawn, 'none', 'none'],
    ['friends', narrowed, 'all', 'none'],
    ['friends', withdrawn, 'all', 'none'],
  ];
  for (const [audience, changed, friendAfter, strangerAfter] of cases) {
    const author = await someone();
    const sharer = await someone([author]);
    // The friend knows only the sharer and not the author, so nothing but the re-post can lead
    // there.
    const [friend, stranger] = [await someone([sharer]), await someone()];
    // Makes even the stranger a prime, who would otherwise not see the re-post for primes before
    // the change.
    for (const each of [sharer, friend, stranger]) await setUser(each, 'isPrime');
    const original = await write(author, { audience: 'everyone' });
    const { postId } = (await sharer.call(`POST /api/mobile/posts/${original}/rezemb`)).body;
    // Widening works here because the original is still for everyone; the same request is refused
    // with 422 at the end of the loop.
    expect(await change(sharer, postId, { audience })).toBe(200);
    expect(await waysTo(friend, sharer, postId)).toBe('all');
    expect(await waysTo(stranger, sharer, postId)).toBe(audience === 'friends' ? 'none' : 'all');
    await changed(author, original);
    expect([
      audience,
      await waysTo(friend, sharer, postId),
      await waysTo(stranger, sharer, postId),
      // Whoever made it can still narrow it, or take it back.
      await waysTo(sharer, sharer, postId),
    ]).toEqual([audience, friendAfter, strangerAfter, 'all']);
    // The audience that the re-post has already is left out: for "friends" all three are tried,
    // for the others the remaining two.
    for (const wide of ['everyone', 'primes', 'girls_only_public'].filter((each) => each !== audience))
      expect(await change(sharer, postId, { audience: wide })).toBe(422);
  }
});

test('a re-post stands while whoever made it may read its original', async () => {
  // A row holds the audience of the original, whether its author also blocks the sharer, and who
  // meets the re-post then. Losing the friendship ends it only if the original was for friends; a
  // block ends it even if it was for everyone.
  const cases: [audience: PostAudience, block: boolean, after: string][] = [
    ['friends', false, 'none'],
    ['everyone', false, 'all'],
    ['everyone', true, 'none'],
  ];
  for (const [audience, block, after] of cases) {
    const author = await someone();
    const sharer = await someone([author]);
    const reader = await someone([sharer]);
    const original = await write(author, { audience });
    const { postId } = (await sharer.call(`POST /api/mobile/posts/${original}/rezemb`)).body;
    const ways = async () => [await waysTo(sharer, sharer, postId), await waysTo(reader, sharer, postId)];
    expect(await ways()).toEqual(['all', 'all']);
    await part(store(), author.id, sharer.id, { block });
    // New words after the parting, so that the search below can tell the present text of the
    // original from the one that was shared.
    await change(author, original, { body: 'Said among friends' });
    expect([audience, block, ...(await ways())]).toEqual([audience, block, after, after]);
    for (const { call } of [sharer, reader]) {
      // Search is a way to a post too: where the re-post is closed it must find nothing, not even
      // for the sharer.
      const { posts } = (await call('GET /api/mobile/feed?q=said%20among')).body;
      expect(posts).toHaveLength(after === 'all' ? 1 : 0);
    }
  }
});

test('a re-post that is deleted while its original is closed stays deleted once that opens again', async () => {
  const author = await someone();
  const sharer = await someone([author]);
  const reader = await someone([sharer]);
  const original = await write(author);
  const { postId } = (await sharer.call(`POST /api/mobile/posts/${original}/rezemb`)).body;
  await change(author, original, { hidden: true });
  // The reader does not own the re-post, so this must not delete it; the refusal is a 404.
  expect((await reader.call(`DELETE /api/mobile/posts/${postId}`)).status).toBe(404);
  // The sharer deletes while the original is hidden. Showing the original again may lift only what
  // hiding it did, not this deletion.
  await sharer.call(`DELETE /api/mobile/posts/${postId}`);
  await change(author, original, { hidden: false });
  expect(await waysTo(reader, sharer, postId)).toBe('none');
});

test('a hidden city finds no sleep post either', async () => {
  const sleeper = await someone();
  const friend = await someone([sleeper]);
  await store().run(sql`UPDATE user SET homeCity = 'Riyadh' WHERE id = ${sleeper.id}`);
  await sleeper.call('POST /api/mobile/sleep', { asleep: true });
  const found = async () => {
    // The second term is "#riyadh". It finds nothing even while the city is shown, so a city does
    // not count as a hashtag.
    const answers = await Promise.all(
      ['Riyadh', '%23riyadh', 'sleep'].map((q) => friend.call(`GET /api/mobile/feed?q=${q}`)),
    );
    return answers.map(({ body }) => body.posts.length);
  };
  expect(await found()).toEqual([1, 0, 1]);
  await changeProfile(store(), sleeper.id, { hideCity: true });
  // Only the search by city loses the post. The one for "sleep" still finds it, so the post itself
  // is not hidden.
  expect(await found()).toEqual([0, 0, 1]);
});

test('who sleeps is known to those who may read of it, and so is their waking up', async () => {
  // `narrow` is done to the sleep post, not to the profile. The first row leaves it alone and
  // takes the default, that the friend knows.
  const cases: [who: string, narrow?: object, friendKnows?: boolean][] = [
    ['friends'],
    ['nobody', { audience: 'lock' }, false],
    ['nobody while it is hidden', { hidden: true }, false],
  ];
  for (const [who, narrow, friendKnows = true] of cases) {
    const sleeper = await someone();
    const [friend, stranger] = [await someone([sleeper]), await someone()];
    await sleeper.call('POST /api/mobile/sleep', { asleep: true });
    // The sleeper is new and has no friends but this one, who wrote nothing, so the first post of
    // the feed is the one about sleeping.
    const [{ id }] = (await sleeper.call('GET /api/mobile/feed')).body.posts;
    if (narrow) expect(await change(sleeper, id, narrow)).toBe(200);
    const asleep = async ({ call }: Member) =>
      (await call(`GET /api/mobile/profiles/${sleeper.id}`)).body.profile.asleep;
    expect([who, await asleep(sleeper), await asleep(friend), await asleep(stranger)]).toEqual([
      who,
      true,
      friendKnows,
      false,
    ]);
    await sleeper.call('POST /api/mobile/sleep', { asleep: false });
    const { posts } = (await friend.call('GET /api/mobile/feed')).body;
    // Two posts, falling asleep and waking up, or none at all: had the waking post not followed
    // the narrowed one, the count would be 1.
    expect([who, posts.length]).toEqual([who, friendKnows ? 2 : 0]);
  }
});

test('to strangers a profile looks the same whatever its owner writes for nobody, and day and night', async () => {
  const [owner, stranger] = [await someone(), await someone()];
  const sight = async () => (await stranger.call(`GET /api/mobile/profiles/${owner.id}`)).body.profile;
  const before = await sight();
  await write(owner, { audience: 'lock' });
  for (const asleep of [true, false]) await owner.call('POST /api/mobile/sleep', { asleep });
  // Compares the whole profile, so a counter or a time that moved because of the private post or
  // the sleep would show up.
  expect(await sight()).toEqual(before);
});

test('strangers do not learn from a post who the friends of its author are', async () => {
  const author = await someone();
  const [quiet, fond, stranger] = [await someone([author]), await someone([author]), await someone()];
  const id = await write(author, { audience: 'everyone' });
  // The seers are listed in the order of these visits, which the comparison below relies on.
  for (const { call } of [quiet, fond, stranger]) await call(`GET /api/mobile/posts/${id}`);
  await fond.call(`POST /api/mobile/posts/${id}/reactions`, { reaction: 'heart' });
  const named = async ({ call }: Member) => {
    const { seers } = (await call(`GET /api/mobile/posts/${id}/seers?all=1`)).body;
    // Who saw the post is told, but not when, and that holds for the author as well.
    expect(seers[0]).not.toHaveProperty('at');
    return seers.map(({ userId }: { userId: string }) => userId);
  };
  const all = [quiet.id, fond.id, stranger.id];
  // `all.slice(1)` leaves out quiet, who only looked. Fond left a heart, which shows below the
  // post anyway, and the stranger finds themselves.
  expect([await named(author), await named(quiet), await named(stranger)]).toEqual([all, all, all.slice(1)]);
  // The number still counts all three, so it gives away that somebody is missing but not who.
  expect((await stranger.call(`GET /api/mobile/posts/${id}`)).body.post.seenCount).toBe(3);
  // Whoever its author has blocked since is no longer named below the post, and so not here.
  await part(store(), author.id, fond.id, { block: true });
  expect(await named(stranger)).toEqual([stranger.id]);
});

test('no stranger reads in a public post whom of the private friends its author is with', async () => {
  const author = await someone();
  const [shy, other, stranger] = [await someone([author]), await someone([author]), await someone()];
  const tagging = { details: { taggedUserIds: [shy.id] } };
  const open = await write(author, { ...tagging, audience: 'everyone' });
  const among = await write(author, tagging);
  const named = async ({ call }: Member, id: string) =>
    (await call(`GET /api/mobile/posts/${id}`)).body.post.taggedFriends.length;
  expect(await named(stranger, open)).toBe(1);
  await setUser(shy, 'isPrivate');
  // Once shy is private, the tag is gone for strangers but stays for the author and for shy.
  expect([await named(stranger, open), await named(author, open), await named(shy, open)]).toEqual([0, 1, 1]);
  // This post is not public, so another friend of the author still reads the tag.
  expect(await named(other, among)).toBe(1);
});

test('"Only me" shuts out the friends for whom a post was picked', async () => {
  const author = await someone();
  const friend = await someone([author]);
  const id = await write(author, { audience: 'lock', recipientIds: [friend.id] });
  expect(await waysTo(friend, author, id)).toBe('all');
  // Sends the audience that the post has already, but names nobody. That must clear the picked
  // friends, or "Only me" would still include them.
  expect(await change(author, id, { audience: 'lock' })).toBe(200);
  expect(await waysTo(friend, author, id)).toBe('none');
});

test('what was deleted is not kept for good', async () => {
  const author = await someone();
  const friend = await someone([author]);
  const [gone, stays] = [await write(author), await write(author)];
  const sticker = await write(author, { kind: 'sticker', details: { imageUrl: '/stickers/coffee.webp' } });
  await author.call(`DELETE /api/mobile/posts/${sticker}`);
  // One comment goes under the post to be deleted and two under the other. Each has a new request
  // id, so the second equal text is not taken for a repeat.
  for (const id of [gone, stays, stays])
    await friend.call(`POST /api/mobile/posts/${id}/comments`, {
      body: 'Secret harbour',
      requestId: newId(),
    });
  const [{ id: comment }] = (await friend.call(`GET /api/mobile/posts/${stays}`)).body.comments;
  await friend.call(`DELETE /api/mobile/posts/${stays}/comments/${comment}`);
  const picture = await write(friend, { pictureOf: gone });
  // `lasts` yields an SQL condition, which is put here to a single id. The picture belongs to
  // `gone`, and its own post is never deleted, so the answer can only change with `gone`.
  const isKept = async () => !!(await store().get(sql`SELECT 1 WHERE ${postPhotos.lasts(sql`${picture}`)}`));
  expect(await isKept()).toBe(true);
  await author.call(`DELETE /api/mobile/posts/${gone}`);
  const left = async () => {
    await emptyDeleted(store());
    const rows = await store().all<{ text: string }>(sql`SELECT body || words AS text FROM post
      WHERE authorId = ${author.id} UNION ALL SELECT body FROM comment WHERE userId = ${friend.id}`);
    return rows.filter(({ text }) => text).length;
  };
  expect(await isKept()).toBe(false);
  // Three posts and three comments still have their text, although two posts and one comment are
  // deleted.
  expect(await left()).toBe(6);
  await clock.advance(31 * DAY);
  // Left are the post that stays and the one comment below it that nobody deleted. The comment
  // under the deleted post was emptied along with it.
  expect(await left()).toBe(2);
  expect((await author.call('GET /api/stickers/catalog')).status).toBe(200);
  // The clock is shared by all tests of this file and nothing else here puts it back.
  clock.reset();
});

test('a re-post shows its original as it is now, and no city that its author hides', async () => {
  const author = await someone();
  const sharer = await someone([author]);
  const reader = await someone([sharer]);
  const original = await write(author, { details: { originLabel: 'Muscat', spoiler: true } });
  const { postId } = (await sharer.call(`POST /api/mobile/posts/${original}/rezemb`)).body;
  const shown = async () => (await reader.call(`GET /api/mobile/posts/${postId}`)).body.post;
  // The spoiler mark counts for the re-post itself, while the city is part of the original shown
  // inside it.
  expect(await shown()).toMatchObject({ spoiler: true, rezemb: { originLabel: 'Muscat' } });
  await change(author, original, { body: 'Coffee, in fact' });
  await changeProfile(store(), author.id, { hideCity: true });
  const post = await shown();
  expect(post.rezemb).toMatchObject({ text: 'Coffee, in fact', originLabel: null });
  // Searches the whole answer for the old city and the first word of the old text, so a copy left
  // in another field would be found. The word boundaries keep longer words that contain "Tea" from
  // matching.
  expect(JSON.stringify(post)).not.toMatch(/\b(Muscat|Tea)\b/);
});

test('what a post keeps to itself reaches nobody, whichever version stored it', async () => {
  const author = await someone();
  const id = await write(author);
  const shown = { location: 'Old harbour', locationIsCheckin: true };
  const kept = { place: { lat: 21.5 }, pollOptions: ['Coffee'], isUnlisted: true, oldNote: 'For the server' };
  // Written past `addPost`, as a row may look that was stored under other rules. `oldNote` stands
  // for a name that no present code knows, so hiding only the known private names would not be
  // enough.
  await store().run(sql`UPDATE post SET details = ${JSON.stringify({ ...kept, ...shown })} WHERE id = ${id}`);
  const { post } = (await author.call(`GET /api/mobile/posts/${id}`)).body;
  expect(post).toMatchObject(shown);
  for (const name of Object.keys(kept)) expect(post).not.toHaveProperty(name);
});

test('what ends a right to a post ends it on every way', async () => {
  const unfriend = (one: Member, other: Member) => part(store(), one.id, other.id);
  const block = (one: Member, other: Member) => part(store(), one.id, other.id, { block: true });
  const closed = ({ id }: Member) => restrict(store(), id);
  type Change = (author: Member, reader: Member, third: Member) => Promise<void>;
  // In the last four rows the reader stays a friend of the author. What ends the right is
  // something about the third person, whose friendship the post announces.
  const cases: [what: string, post: Partial<NewPost>, change: Change][] = [
    ['a selected friend who is none any more', { audience: 'lock' }, unfriend],
    ['a closed account', { audience: 'everyone' }, closed],
    [
      'the new friend is none any more',
      { kind: 'friendship_started' },
      (author, _reader, third) => unfriend(author, third),
    ],
    [
      'the reader blocked the new friend',
      { kind: 'friendship_started' },
      (_, reader, third) => block(reader, third),
    ],
    [
      'the new friend blocked the reader',
      { kind: 'friendship_started' },
      (_, reader, third) => block(third, reader),
    ],
    [
      'the new friend’s account is closed',
      { kind: 'friendship_started' },
      (_, _reader, third) => closed(third),
    ],
  ];
  for (const [what, post, changed] of cases) {
    const author = await someone();
    const [reader, third] = [await someone([author]), await someone([author])];
    const id = await write(author, {
      ...post,
      recipientIds: [reader.id],
      details: { friendId: third.id },
    });
    // Seen on all ways first, so that "none" afterwards can only come from the change.
    expect([what, await waysTo(reader, author, id)]).toEqual([what, 'all']);
    await changed(author, reader, third);
    expect([what, await waysTo(reader, author, id)]).toEqual([what, 'none']);
  }
});

test('a closed account is gone from under the posts of others', async () => {
  const host = await someone();
  const [reader, guest] = [await someone([host]), await someone([host])];
  // The guest is tagged here and then leaves a view, a heart and a comment, so one post names them
  // in several places at once.
  const id = await write(host, { details: { taggedUserIds: [guest.id] } });
  const tie = await write(host, { kind: 'friendship_started', details: { friendId: guest.id } });
  await guest.call(`GET /api/mobile/posts/${id}`);
  await guest.call(`POST /api/mobile/posts/${id}/reactions`, { reaction: 'heart' });
  await guest.call(`POST /api/mobile/posts/${id}/comments`, { body: 'Yes' });
  const naming = async () => {
    const places = ['feed', `posts/${id}`, `posts/${id}/seers`];
    const answers = await Promise.all(places.map((place) => reader.call(`GET /api/mobile/${place}`)));
    // Looks for the id anywhere in the answer, whatever field it stands in.
    return answers.map(({ body }) => JSON.stringify(body).includes(guest.id));
  };
  expect(await naming()).toEqual([true, true, true]);
  await restrict(store(), guest.id);
  expect(await naming()).toEqual([false, false, false]);
  const { post } = (await host.call(`GET /api/mobile/posts/${id}`)).body;
  // The reader opened the post as well while looking. Of two views and two friends, one each
  // remains without the guest.
  expect(post).toMatchObject({ seenCount: 1, audienceCount: 1 });
  // A post about a friendship has no point without the friend, so even its author no longer
  // reaches it.
  expect((await host.call(`GET /api/mobile/posts/${tie}`)).status).toBe(404);
});

test('a post counts those viewers for whom it is', async () => {
  const cases: [audience: PostAudience, seen: number, of: number][] = [
    ['friends', 1, 1],
    ['inner_circle', 1, 1],
    ['lock', 1, 1],
    ['girls_only', 1, 1],
    // How many friends its author has is nobody's business there.
    ['everyone', 2, 0],
    ['primes', 2, 0],
  ];
  for (const [audience, seen, of] of cases) {
    const author = await someone();
    const [stays, leaves] = [await someone([author]), await someone([author])];
    for (const reader of [stays, leaves]) await setUser(reader, 'isPrime');
    // Both friends are put in the inner circle, as the author sees it; without this the post for
    // it would be closed to them.
    await store().run(sql`UPDATE friendship SET innerCircle = 1 WHERE userId = ${author.id}`);
    const id = await write(author, { audience, recipientIds: [stays.id, leaves.id] });
    for (const { call } of [stays, leaves])
      expect((await call(`GET /api/mobile/posts/${id}`)).status).toBe(200);
    await part(store(), author.id, leaves.id);
    const { seenCount, audienceCount } = (await author.call(`GET /api/mobile/posts/${id}`)).body.post;
    // Both had read the post and one is no friend any more. For "friends" that leaves 1 of 1, as
    // the one who left drops out of both numbers. For "everyone" both views stay, and the size of
    // the audience is given as 0.
    expect([audience, seenCount, audienceCount]).toEqual([audience, seen, of]);
    const { seers } = (await author.call(`GET /api/mobile/posts/${id}/seers`)).body;
    // The list of names must agree with the number shown on the post.
    expect([audience, seers.length]).toEqual([audience, seen]);
  }
});
