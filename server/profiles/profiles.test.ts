/*
 * Drives the routes for profiles, friends, settings and posts through one running test server, and
 * checks what each member then sees. Members act through their own call function, while some
 * states, such as a private account or a memorial, are written straight to the store and read back
 * through the API. The tests share the server and the clock, so time that one of them advances has
 * passed for the next; each therefore makes new members and compares times with clock.now()
 * instead of fixed dates.
 */
import sharp from 'sharp';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { KEY_HEADER } from '@/core/outgoing/key';
import { birthdayDetails } from '@/profile/birthday';
import { SUPPORT } from '@/support/threads/conversation';
import { SLEEP } from '@/timeline/shell/moments';
import { clock, DAY, HOUR } from '../base/clock';
import { sql } from '../base/sql';
import { type Call, formWith, startServer, type TestServer } from '../testing';
import { addPost } from '../timeline/posts';
import { changeProfile, writeProfile } from './settings';

type Member = { id: string; call: Call };

let server: TestServer;
/**
 * Counted up before the call to the server, so that members made in parallel still get different
 * names. The test of a reported passing reads it back as the number of the last member made.
 */
let made = 0;
const someone = () => server.person(`member_${++made}`);
const store = () => server.app.house.store;

beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.stop());

/**
 * Gives the body alone, where act gives the whole answer, because tests of actions mostly look at
 * the status. What stands in "below" is added to the path, as in "/preview".
 */
const look = async (who: Member, at: Member, below = '') =>
  (await who.call(`GET /api/mobile/profiles/${at.id}${below}`)).body;
const act = (who: Member, at: Member, action: string, more = {}) =>
  who.call(`POST /api/mobile/profiles/${at.id}`, { action, ...more });
/**
 * Seen from the side of "who": one request is pending_out for the asker and pending_in for the one
 * asked.
 */
const statusOf = async (who: Member, at: Member) => (await look(who, at)).profile.friendStatus;
const inbox = async (who: Member) => (await who.call('GET /api/mobile/notifications')).body.notifications;
/**
 * A post without words is told by its kind, so a new friendship reads as "friendship_started".
 */
const feed = async (who: Member) =>
  (await who.call('GET /api/mobile/feed')).body.posts.map(
    ({ body, kind }: Record<string, string>) => body || kind,
  );
const makePrivate = ({ id }: Member) => store().run(sql`UPDATE user SET isPrivate = 1 WHERE id = ${id}`);

test('who sees what of a private person, and who may do what', async () => {
  const [owner, friend, stranger, blocked] = await Promise.all([someone(), someone(), someone(), someone()]);
  await server.befriend(owner.id, friend.id);
  await act(owner, blocked, 'block');
  await makePrivate(owner);
  // The same word goes into the settings, the status and the post, so that one pattern finds a
  // leak from whichever of them it comes.
  await changeProfile(store(), owner.id, { bio: 'secret', consoles: ['secret'], flair: 'secret' });
  await owner.call('POST /api/mobile/profile/status', { mood: 'sad', text: 'secret', until: null });
  await addPost(store(), { authorId: owner.id, kind: 'post', body: 'secret' });

  const rights = async (who: Member) => {
    const reveals = async (below: string) =>
      /secret|1996|rank/.test(JSON.stringify(await look(who, owner, below)));
    // These are real actions and not dry checks: each one that succeeds changes what the later
    // ones meet. They are awaited in the order written, and the friend request comes last so that
    // it cannot colour the other answers.
    const may = async (action: string, more = {}) => (await act(who, owner, action, more)).status === 200;
    const answers = {
      profile: await reveals(''),
      posts: await reveals('/posts'),
      card: await reveals('/preview'),
      about: await reveals('/account-info'),
      stats: await reveals('/sections/badges'),
      activity: !(await look(who, owner, '/sections/activity')).locked,
      circles: !(await look(who, owner, '/sections/circles')).locked,
      bell: await may('postAlert', { on: true }),
      follow: await may('follow'),
      report: await may('report', { reason: 'spam' }),
      passing: await may('reportPassing'),
      pray: await may('pray', { card: 'forgive' }),
      ask: await may('friend'),
    };
    // Keeps the names of what was granted, in the order above, so that a failure shows a person's
    // rights as one readable line.
    return Object.entries(answers)
      .flatMap(([name, yes]) => (yes ? name : []))
      .join(' ');
  };
  // Following is missing from all four lines because a private account takes no followers, and
  // praying because this profile is no memorial.
  expect(await rights(owner)).toBe('profile posts card about stats activity circles bell');
  expect(await rights(friend)).toBe('profile posts card about stats bell report passing ask');
  expect(await rights(stranger)).toBe('report ask');
  expect(await rights(blocked)).toBe('report');
  // Both sides of a block see an obscured profile, but canUnblock is true just for the one who set
  // it.
  expect((await look(blocked, owner)).profile).toEqual({ id: owner.id, obscured: true, canUnblock: false });
  expect((await look(owner, blocked)).profile.canUnblock).toBe(true);
  // An unblock lifts the caller's own block, so this one leaves the owner's block standing.
  await act(blocked, owner, 'unblock');
  expect((await look(blocked, owner)).profile.obscured).toBe(true);
});

test('a request is answered once, by the one who was asked', async () => {
  const [one, other] = await Promise.all([someone(), someone()]);
  // Two requests sent at the same moment must leave a single notification; the rest of the list,
  // caught in "more", has to be empty.
  await Promise.all([act(one, other, 'friend'), act(one, other, 'friend')]);
  const [{ requestId: withdrawn }, ...more] = await inbox(other);
  expect(more).toEqual([]);
  // The id is right, but it comes from the asker, who cannot accept their own request.
  expect((await act(one, other, 'accept', { requestId: withdrawn })).status).toBe(400);
  await act(one, other, 'cancel');
  expect(await inbox(other)).toEqual([]);

  await act(one, other, 'friend');
  // The second request has an id of its own, so an answer to the withdrawn one must not accept it.
  expect((await act(other, one, 'accept', { requestId: withdrawn })).status).toBe(400);
  expect([await statusOf(one, other), await statusOf(other, one)]).toEqual(['pending_out', 'pending_in']);
  // Asking back is saying yes, and saying it again after a lost answer is no mistake.
  await act(other, one, 'friend');
  expect((await act(other, one, 'accept')).status).toBe(200);
  expect(await statusOf(one, other)).toBe('friends');
  // Both are told of the friendship, but for the one who said yes the notice counts as read
  // already.
  expect(await inbox(one)).toMatchObject([{ type: 'friend_accept', read: false }]);
  expect(await inbox(other)).toMatchObject([{ type: 'friend_accept', read: true }]);
  expect(await feed(one)).toEqual(['friendship_started']);

  // The unblock does not bring the friendship back: its notices and its post are gone for both.
  await act(one, other, 'block');
  await act(one, other, 'unblock');
  expect([await inbox(one), await inbox(other), await feed(other)]).toEqual([[], [], []]);
  // The history outlives the friendship and now has an end.
  expect((await look(other, one, '/preview')).friendshipHistory.endedAt).toBeDefined();
});

test('a new friendship is no news any more once one of the two has deleted their account', async () => {
  const [stays, leaves] = await Promise.all([someone(), someone()]);
  await act(leaves, stays, 'friend');
  await act(stays, leaves, 'friend');
  expect(await feed(stays)).toEqual(['friendship_started']);
  // The row goes by plain SQL and no route runs, so the feed and the count must come out right
  // without a handler that tidies up.
  await store().run(sql`DELETE FROM user WHERE id = ${leaves.id}`);
  expect(await feed(stays)).toEqual([]);
  expect((await look(stays, stays, '/preview')).postCount).toBe(0);
});

test('a profile counts the posts that its owner has written, and not the friends made', async () => {
  const [owner, friend] = [await someone(), await someone()];
  await act(friend, owner, 'friend');
  await act(owner, friend, 'friend');
  // The owner's view and the friend's view, in this order; the two must agree.
  const counts = async () => [
    (await look(owner, owner)).profile.postCount,
    (await look(friend, owner)).profile.postCount,
  ];
  // The friendship does stand in the feed, which shows that the zeros below come from the way of
  // counting and not from a missing post.
  expect(await feed(owner)).toEqual(['friendship_started']);
  expect(await counts()).toEqual([0, 0]);
  await addPost(store(), { authorId: owner.id, kind: 'post', body: 'Tea?' });
  expect(await counts()).toEqual([1, 1]);
});

test('a public figure is asked with the code of the day only; some take no requests', async () => {
  const [figure, fan, shy] = await Promise.all([someone(), someone(), someone()]);
  // Having a friend code is what makes somebody a public figure.
  await writeProfile(store(), figure.id, sql`friendCode = 'ZEMB-AAAA-BBBB'`);
  await changeProfile(store(), shy.id, { allowFriendRequests: false });
  expect((await act(fan, shy, 'friend')).status).toBe(422);
  // The code must not leak through the profile, or a fan could read there what they are meant to
  // be given.
  expect(JSON.stringify(await look(fan, figure))).not.toContain('AAAA');
  // The fan has no code, so the update matches no row and is refused.
  expect((await fan.call('POST /api/mobile/friends', { action: 'rotateFriendCode' })).status).toBe(422);

  await figure.call('POST /api/mobile/friends', { action: 'rotateFriendCode' });
  const { friendCode } = (await figure.call('GET /api/mobile/friends')).body;
  expect(friendCode).toMatch(/^ZEMB-\w{4}-\w{4}$/);
  // First no code at all, then the one that the rotation has replaced.
  for (const wrong of [undefined, 'ZEMB-AAAA-BBBB']) {
    expect((await act(fan, figure, 'friend', { friendCode: wrong })).status).toBe(422);
  }
  // Types the code as a phone set to Arabic might: small letters, Arabic-Indic digits, long dashes
  // and an invisible right-to-left mark in front. "ZEMB-A1B2-C3D4" would become "zemb–a١b٢–c٣d٤"
  // after the mark, and the server has to read both as the same.
  const typed = friendCode.toLowerCase().replace(/\d/g, (digit: string) => '٠١٢٣٤٥٦٧٨٩'[Number(digit)]);
  await act(fan, figure, 'friend', { friendCode: `\u200f${typed.replaceAll('-', '–')}` });
  expect(await statusOf(fan, figure)).toBe('pending_out');
});

test('a follower gets the public posts, and no others', async () => {
  const [author, fan] = await Promise.all([someone(), someone()]);
  await addPost(store(), { authorId: author.id, kind: 'post', body: 'for all', audience: 'everyone' });
  await addPost(store(), { authorId: author.id, kind: 'post', body: 'for friends' });
  // With a value the action sets the state, so sending it twice still leaves the fan following.
  for (const value of [true, true]) await act(fan, author, 'follow', { value });
  expect(await feed(fan)).toEqual(['for all']);
  // Without a value it turns the state round, which here ends the following.
  await act(fan, author, 'follow');
  expect([await feed(fan), await inbox(author)]).toEqual([[], []]);
});

test('whom a private person follows is told to no stranger, by the other side either', async () => {
  const [author, fan, friend, stranger] = await Promise.all([someone(), someone(), someone(), someone()]);
  await server.befriend(fan.id, friend.id);
  await act(fan, author, 'follow', { value: true });
  // The ids of those shown, then the number of those held back: [fan.id, 0] names the fan, while
  // [1] says that there is one follower and not who.
  const followers = async (who: Member) => {
    const { people, hidden } = await look(who, author, '/sections/followers');
    return [...people.map(({ id }: Member) => id), hidden];
  };
  expect(await followers(stranger)).toEqual([fan.id, 0]);
  await makePrivate(fan);
  // The followed author, the fan and the fan's friend go on seeing the name after the account
  // turns private.
  for (const who of [author, fan, friend]) expect(await followers(who)).toEqual([fan.id, 0]);
  expect(await followers(stranger)).toEqual([1]);
});

test('a hidden age, a birthday, an ended status and a quiet inner circle stay on the server', async () => {
  const [owner, open, quiet] = await Promise.all([someone(), someone(), someone()]);
  await changeProfile(store(), owner.id, { hideAge: true });
  await changeProfile(store(), open.id, { showCircleAdds: true });
  // They are not friends yet, so there is no friendship row to star.
  expect((await open.call('POST /api/mobile/friends', { action: 'star', userId: owner.id })).status).toBe(
    422,
  );
  for (const keeper of [open, quiet]) {
    await server.befriend(owner.id, keeper.id);
    await keeper.call('POST /api/mobile/friends', { action: 'star', userId: owner.id });
  }
  // Both keepers have starred the owner. The one who shows circle adds is named, the quiet one is
  // just counted.
  expect(await look(owner, owner, '/sections/circles')).toMatchObject({
    people: [{ id: open.id }],
    hidden: 1,
  });

  // The spaces around the text are there to be trimmed, as the expected "Out" shows.
  const until = new Date(clock.now() + HOUR).toISOString();
  await owner.call('POST /api/mobile/profile/status', { mood: 'smile', text: ' Out ', until });
  expect((await look(open, owner)).profile).toMatchObject({
    birthDate: expect.stringMatching(/^2000-/),
    statusText: 'Out',
  });
  await clock.advance(HOUR);
  // The field is absent once the hour is over; a null would fail here.
  expect((await look(open, owner)).profile.statusText).toBeUndefined();

  const born = '1996-03-02';
  await store().run(sql`UPDATE user SET birthDate = ${born} WHERE id = ${owner.id}`);
  await changeProfile(store(), owner.id, { hideAge: false });
  const [own, theirs] = await Promise.all([owner, open].map((who) => look(who, owner)));
  expect(own.profile.birthDate).toBe(born);
  // With the age shown again, a friend still does not get the day itself. The date sent in its
  // place must give the same birthday details as the real one at this moment, or the app would
  // show them wrongly.
  expect(theirs.profile.birthDate).not.toContain('03-02');
  expect(birthdayDetails(theirs.profile.birthDate, clock.now())).toEqual(birthdayDetails(born, clock.now()));
});

test('pages of posts have no gap and no repeat, and points follow the deeds', async () => {
  const author = await someone();
  const ids: string[] = [];
  // Puts each new post in front, so that ids runs from newest to oldest like the pages it is
  // compared with.
  for (let index = 0; index < 45; index++)
    ids.unshift(await addPost(store(), { authorId: author.id, kind: 'post' }));
  // Index 30 lies deep in the list, so paging has to lift this post to the top and also leave it
  // out where it would have come by age.
  await store().run(sql`UPDATE post SET profilePinned = 1 WHERE id = ${ids[30]}`);
  let page = await look(author, author);
  const shown = [...page.posts];
  while (page.nextCursor) {
    page = await look(author, author, `/posts?cursor=${encodeURIComponent(page.nextCursor)}`);
    shown.push(...page.posts);
  }
  // The pinned post once at the start, then the other 44 in order: a gap or a repeat at a page's
  // edge would break the equality.
  expect(shown.map(({ id }) => id)).toEqual([ids[30], ...ids.toSpliced(30, 1)]);

  await author.call(`DELETE /api/mobile/posts/${ids[0]}`);
  // What nobody else may read.
  await addPost(store(), { authorId: author.id, kind: 'post', audience: 'lock' });
  // Of 45 posts one was deleted, and the locked one has no recipients and does not count, which
  // leaves 44 posts at 5 points, or 220.
  const { rank, badges } = await look(author, author, '/sections/badges');
  expect(rank).toEqual({ rank: 1, points: 44 * 5 });
  expect(badges.slice(0, 2)).toMatchObject([
    { earnedAt: expect.any(String) },
    { progress: 44, threshold: 50 },
  ]);
  // Checked apart, because toMatchObject passes over fields that it was not asked about.
  expect(badges[1].earnedAt).toBeUndefined();
});

test("no stranger learns by somebody's points when they wake up, and no friend that there is more for others", async () => {
  const [sleeper, friend, onlooker] = [await someone(), await someone(), await someone()];
  await server.befriend(sleeper.id, friend.id);
  const stats = async (who: Member, at = sleeper) => (await look(who, at, '/sections/badges')).rank.points;
  // The rest of the day: six hours at 18:00 UTC. Exactly at midnight it is a whole day, so a call
  // always reaches a new one.
  const toMidnight = () => clock.advance(DAY - (clock.now() % DAY));
  await toMidnight();
  for (const asleep of [true, false]) await sleeper.call(`POST ${SLEEP}`, { asleep });
  // The sleeper's points as seen by themselves, by the friend and by the onlooker.
  const all = () => Promise.all([sleeper, friend, onlooker].map((who) => stats(who)));
  // A friendship has earned its points the day before.
  expect(await all()).toEqual([4, 4, 3]);
  // The onlooker's 3 becomes 4 only now: the point for the night's sleep reaches strangers a day
  // late, when it no longer tells the hour.
  await toMidnight();
  expect(await all()).toEqual([4, 4, 4]);
  const recipient = await someone();
  await server.befriend(sleeper.id, recipient.id);
  const recipientIds = [recipient.id];
  const locked = await addPost(store(), {
    authorId: sleeper.id,
    kind: 'post',
    audience: 'lock',
    recipientIds,
  });
  await toMidnight();
  // From 4, the new friendship adds 3 for everybody, which makes 7. The locked post adds 5 more
  // for its author and its recipient, which makes 12; the old friend must not notice the
  // difference.
  expect([...(await all()), await stats(recipient)]).toEqual([12, 7, 7, 12]);
  const post = `POST /api/mobile/posts/${locked}`;
  await sleeper.call(`${post}/comments`, { body: 'Between us', requestId: 'between us' });
  await recipient.call(`${post}/reactions`, { reaction: 'heart' });
  await toMidnight();
  // The comment and the reaction bring the sleeper 2 points, 12 to 14, visible to the two who can
  // read the post.
  expect([...(await all()), await stats(recipient)]).toEqual([14, 7, 7, 14]);
  // The recipient has 3 for the friendship and 1 from the locked post, and the onlooker is shown
  // the 3 alone.
  expect([await stats(sleeper, recipient), await stats(onlooker, recipient)]).toEqual([4, 3]);
});

test("a portrait is one's own upload, and anybody can load it", async () => {
  const [owner, thief] = await Promise.all([someone(), someone()]);
  const upload = async (background: string): Promise<string> => {
    // Each colour makes a different picture, and so a different upload to tell apart.
    const picture = sharp({ create: { width: 8, height: 8, channels: 3, background } }).png();
    return (await owner.call('POST /api/upload', formWith(await picture.toBuffer()))).body.url;
  };
  const url = await upload('red');
  const use = (who: Member, address = url) =>
    who.call('POST /api/mobile/settings', { action: 'avatar', url: address });
  // The address is well formed but the upload is somebody else's, hence 422; the outside address
  // below fails the schema, which wants a leading slash, hence 400.
  expect((await use(thief)).status).toBe(422);
  expect((await use(owner, 'https://elsewhere.example/me.png')).status).toBe(400);
  await use(owner);
  // The second time the column holds this address already, so nothing is updated and no second
  // post is made.
  await use(owner);
  expect(await feed(owner)).toEqual(['avatar_changed']);
  // Loaded by a client that belongs to neither member, since portraits are there for anybody.
  expect((await server.client()(`GET ${(await look(thief, owner)).profile.avatarUrl}`)).status).toBe(200);

  // One taken by mistake stays nowhere; what has stood for longer is told as it was.
  const told = async () =>
    (await owner.call('GET /api/mobile/feed')).body.posts.map((post: { imageUrl: string }) =>
      post.imageUrl.replace(/\?.*/, ''),
    );
  // The second follows within the hour and takes over the post of the first. The third comes two
  // hours later, past that limit, and gets a post of its own.
  const [second, third] = [await upload('blue'), await upload('green')];
  await use(owner, second);
  expect(await told()).toEqual([second]);
  await clock.advance(2 * HOUR);
  await use(owner, third);
  expect(await told()).toEqual([third, second]);
});

test('of the keys of requests, only those of visits and of marked titles are forgotten', async () => {
  const [guest, owner] = [await someone(), await someone()];
  await act(guest, owner, 'visit', { openingId: 'a' });
  const post = { idempotencyKey: 'k', kind: 'post', audience: 'friends', body: 'Hello' };
  await guest.call('POST /api/mobile/posts', post);
  // The same key as the post's, sent in a header this time; the two are held side by side because
  // their actions differ.
  await guest.call('POST /api/mobile/titles/movie/101', { action: 'clearRating' }, { [KEY_HEADER]: 'k' });
  const keys = async () => {
    const held = await store().all<{ action: string }>(
      sql`SELECT action FROM once WHERE userId = ${guest.id}`,
    );
    return held.map(({ action }) => action).sort();
  };
  expect(await keys()).toEqual(['post', 'title', 'visit']);
  // Long enough for the hourly clean-up to find the visit and the title more than a day old. The
  // key of the post is as old and has to stay.
  await clock.advance(2 * DAY);
  expect(await keys()).toEqual(['post']);
});

test('a reported passing reaches the support, once', async () => {
  const [mourner, friend] = [await someone(), await someone()];
  await server.befriend(mourner.id, friend.id);
  await act(mourner, friend, 'reportPassing');
  await act(mourner, friend, 'reportPassing');
  const { threadId } = (await mourner.call(`POST ${SUPPORT}`, { action: 'open' })).body;
  // An array in toMatchObject must match in length too, so a second report in the thread would
  // fail here.
  expect((await mourner.call(`GET ${SUPPORT}/${threadId}`)).body.messages).toMatchObject([
    { body: `I am reporting the passing of @member_${made}` },
  ]);
});

test('somebody blocked is gone from under the post of a common friend, on both sides', async () => {
  const [host, one, other] = [await someone(), await someone(), await someone()];
  // Tagging both guests gives each a further place in the post where a name could be left behind.
  const details = { taggedUserIds: [one.id, other.id], pollOptions: ['Yes', 'No'] };
  const path = `/api/mobile/posts/${await addPost(store(), { authorId: host.id, kind: 'post', body: 'Tea?', details })}`;
  for (const guest of [one, other]) {
    await server.befriend(host.id, guest.id);
    // Opening the post puts the guest among its seers, one of the places searched below.
    await guest.call(`GET ${path}`);
    await guest.call(`POST ${path}/reactions`, { reaction: 'heart' });
    await guest.call(`POST ${path}/comments`, { body: 'Yes' });
    await guest.call(`POST ${path}/social`, { action: 'vote', optionIndex: 0 });
  }
  // Counts in how many of the four answers the person's username occurs. The quotes around it keep
  // "member_1" from being found inside "member_12".
  async function naming(reader: Member, person: Member) {
    const { username } = (await look(person, person)).profile;
    const places = ['/api/mobile/feed', path, `${path}/seers`, `${path}/social`];
    const answers = await Promise.all(places.map((place) => reader.call(`GET ${place}`)));
    return answers.filter(({ body }) => JSON.stringify(body).includes(`"${username}"`)).length;
  }
  // All four places name the other before the block, so the zeros after it mean something.
  expect(await naming(one, other)).toBe(4);
  await act(one, other, 'block');
  expect([await naming(one, other), await naming(other, one)]).toEqual([0, 0]);
});

test('a memorial profile shows neither status nor sleep, and nobody is asked to send sheep', async () => {
  const [late, friend] = [await server.person('late_sleeper'), await server.person('who_mourns')];
  await server.befriend(late.id, friend.id);
  const { store } = server.app.house;
  await writeProfile(store, late.id, sql`statusText = 'See you tomorrow', statusMood = 'happy'`);
  await late.call('POST /api/mobile/sleep', { asleep: true });
  const look = async () => {
    const { profile, posts } = (await friend.call(`GET /api/mobile/profiles/${late.id}`)).body;
    const { asleep, statusText, statusMood } = profile;
    const card = (await friend.call(`GET /api/mobile/profiles/${late.id}/preview`)).body;
    // The mourning mark is read from two places, the post's author and the preview card, which
    // must agree.
    return { asleep, statusText, statusMood, mourned: [posts[0].authorMourned, card.mourned] };
  };
  // First the same profile without a memorial, to show that status and sleep were there to be
  // hidden.
  expect(await look()).toEqual({
    asleep: true,
    statusText: 'See you tomorrow',
    statusMood: 'happy',
    mourned: [false, false],
  });
  await writeProfile(store, late.id, sql`memorial = 'her'`);
  // The status fields come back undefined, which toEqual treats like the absent ones here.
  expect(await look()).toEqual({ asleep: false, mourned: [true, true] });
});
