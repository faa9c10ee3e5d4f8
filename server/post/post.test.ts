/*
 * Checks the post area from outside, by requests to a running test server. One server and six
 * people in fixed roles serve all the tests, while posts are made afresh by small helpers that
 * return paths, so that a path can go straight into the next request. Helpers built on `done`
 * demand status 200; where a refusal is expected, a test uses `call` directly. Database, clock and
 * friendships carry over from test to test, so a test that ends a friendship or turns a setting on
 * for one of the six may have to undo it for those that follow.
 */
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { NEWS_PATH } from '@/core/news/frames';
import type { NotificationItem } from '@/inbox/notification';
import type { PostDetail } from '@/post/postDetail';
import type { Post } from '@/timeline/post';
import { clock, DAY, MINUTE } from '../base/clock';
import { sql } from '../base/sql';
import { DEMO_PASSWORD } from '../demo/people';
import { DEMO_PICTURES } from '../files/files';
import { part } from '../people/friends';
import { setPreferences } from '../settings/settings';
import { type Call, cookieOf, formWith, startServer, type TestServer } from '../testing';
import { postStatements } from '../timeline/posts';

/**
 * The order counts: the permission test joins the roles that succeeded in this order and compares
 * the text, so its table has to list them the same way.
 */
const ROLES = ['author', 'writer', 'friend', 'admin', 'stranger', 'blocked'] as const;
type Role = (typeof ROLES)[number];

const PHOTO = readFileSync(`${DEMO_PICTURES}/posts/cat.webp`);

let server: TestServer;
/** The author's friends are the writer of comments, a friend and an admin. */
const who = {} as Record<Role, { id: string; call: Call }>;

// The usernames come out as the_author, the_writer and so on, and tests below write them out in
// mentions and at sign-in. The stranger gets no tie to the author. In `part` the first person is
// the one who blocks, so here the author shuts out the blocked one.
beforeAll(async () => {
  server = await startServer();
  for (const role of ROLES)
    who[role] = await server.person(`the_${role}`, role === 'admin' ? { role: 'management' } : {});
  for (const role of ['writer', 'friend', 'admin'] as const)
    await server.befriend(who.author.id, who[role].id);
  await part(server.app.house.store, who.author.id, who.blocked.id, { block: true });
});
afterAll(() => server.stop());

/**
 * For requests that must succeed. The message carries the request and the server's error, so a
 * failure tells which of many calls it was.
 */
async function done(role: Role, request: string, body?: object) {
  const answer = await who[role].call(request, body);
  expect(answer.status, `${request}: ${answer.body.error}`).toBe(200);
  return answer.body;
}

/**
 * Shared by post keys, photo request ids and the names of extra people, so that none of them
 * repeats by accident.
 */
let keys = 0;
/** Answers the post's path. */
async function publish(fields: object = {}, role: Role = 'author'): Promise<string> {
  const post = {
    idempotencyKey: `key-${keys++}`,
    kind: 'post',
    audience: 'friends',
    body: 'Hello',
    ...fields,
  };
  return `/api/mobile/posts/${(await done(role, 'POST /api/mobile/posts', post)).postId}`;
}
/**
 * Works for a post's path and for a comment's, since both end in the id.
 */
const idOf = (path: string) => path.split('/').at(-1);
/**
 * Answers the comment's path, which lies below its post's: liking, editing, hiding and deleting
 * all go there.
 */
const say = async (role: Role, post: string, body: object): Promise<string> =>
  `${post}/comments/${(await done(role, `POST ${post}/comments`, body)).commentId}`;
/** As long as a text may be. */
const LOOK = 'Look\n'.repeat(200);
/**
 * The default is worked out anew at each call, so two plain calls make two comments. Passing the
 * same id twice imitates a repeated send. LOOK is 200 times 5, or 1000, characters long.
 */
const photoForm = (requestId = `photo-${keys++}`) => formWith(PHOTO, { body: LOOK, requestId });
const open = (role: Role, post: string): Promise<PostDetail> => done(role, `GET ${post}`);
/**
 * Undefined when the feed's answer does not hold the post, which is how tests see that it has left
 * a timeline.
 */
const inFeed = async (role: Role, post: string, query = ''): Promise<Post | undefined> =>
  (await done(role, `GET /api/mobile/feed?${query}`)).posts.find(({ id }: Post) => id === idOf(post));

const READERS = 'author writer friend admin';

// An empty last column means that the request is refused for everybody. Option 2 is one, because
// the poll has two options, numbered 0 and 1. So are votes on this 'friends' post, whereas the
// 'everyone' post in a later test takes them.
test.each<[request: string, body: object | undefined, allowed: string]>([
  ['GET {post}', undefined, READERS],
  ['GET {post}/social', undefined, READERS],
  ['GET {post}/rezemb', undefined, READERS],
  ['GET /api/mobile/place-detail?name=Park&postId={id}', undefined, READERS],
  ['POST {post}/social', { action: 'vote', optionIndex: 1 }, READERS],
  ['POST {post}/social', { action: 'vote', optionIndex: 2 }, ''],
  ['POST {post}/social', { action: 'report', reason: 'spam' }, 'writer friend admin'],
  ['POST {post}/votes', { value: 1 }, ''],
  ['PATCH {post}', { body: 'Changed' }, 'author'],
  ['PATCH {post}', { audience: 'lock' }, 'author'],
  ['PATCH {post}', { audience: 'men_only' }, ''],
  ['PATCH {post}', { hidden: true }, 'author'],
  ['PATCH {post}', { commentsDisabled: true }, 'author'],
  ['PATCH {post}', { profilePinned: true }, 'author'],
  ['PATCH {post}', { timelinePinned: false }, 'admin'],
  ['PATCH {post}', { hidden: true, timelinePinned: true }, ''],
  ['PATCH {post}', { timelinePinHidden: true }, READERS],
  ['DELETE {post}', undefined, 'author admin'],
  ['POST {post}/comments', { body: 'Hi' }, READERS],
  ['POST {post}/comments', { body: ' ' }, ''],
  ['POST {post}/comments', { gifUrl: 'https://elsewhere.example/spy.gif' }, ''],
  ['GET {comment}/photo', undefined, READERS],
  ['POST {comment}', { action: 'like' }, READERS],
  ['POST {comment}', { action: 'edit', body: 'Changed' }, 'writer'],
  ['POST {comment}', { action: 'edit', body: '' }, ''],
  ['POST {comment}', { action: 'hide' }, 'author admin'],
  ['POST {comment}', { reason: 'spam' }, 'author friend admin'],
  ['DELETE {comment}', undefined, 'writer admin'],
])('%s %j is for: %s', async (request, body, allowed) => {
  const able: Role[] = [];
  // Every role gets a post of its own, because many requests change it: once the author had
  // deleted a shared one, the admin's attempt would fail for the wrong reason.
  for (const role of ROLES) {
    const post = await publish({ pollOptions: ['Tea', 'Coffee'] });
    // The photo route needs a comment that has a photo; for the others a line of text will do.
    const comment = request.includes('{comment}')
      ? await say('writer', post, request.endsWith('photo') ? photoForm() : { body: 'First' })
      : '';
    const asked = request
      .replace('{post}', post)
      .replace('{comment}', comment)
      .replace('{id}', `${idOf(post)}`);
    // Not through `done`, since being refused is a valid outcome here.
    const { status } = await who[role].call(asked, body);
    if (status === 200) able.push(role);
    // Those outside learn nothing, not even that there is such a post.
    if (role === 'stranger' || role === 'blocked') expect(status).toBe(404);
    // A refusal has to be a deliberate answer, not a crash that happens to keep the role out.
    expect(status).toBeLessThan(500);
  }
  expect(able.join(' ')).toBe(allowed);
});

test('whoever has a post open hears of what shows on it, and of nothing else that others do there', async () => {
  const post = await publish({ pollOptions: ['Tea', 'Coffee'] });
  const comment = await say('writer', post, { body: 'First' });
  // The friend has to open the post first: what is tested is the news that goes to those who have
  // it open.
  await open('friend', post);
  const account = { username: 'the_friend', password: DEMO_PASSWORD };
  // The socket is opened with a cookie, so the friend signs in once more to get one.
  const cookie = cookieOf(await server.client()('POST /api/auth/sign-in/username', account));
  const heard: string[] = [];
  const socket = await server.socket(NEWS_PATH, { cookie });
  socket.on('message', (data) => heard.push(JSON.parse(String(data)).kind));

  for (const action of ['mute', 'screenshot', 'report'])
    await done('writer', `POST ${post}/social`, { action, reason: 'spam' });
  await done('writer', `PATCH ${post}`, { timelinePinHidden: true });
  await done('admin', `POST ${comment}`, { reason: 'spam' });
  // This sees just what has arrived so far. The exact list of three further down would also show a
  // message that came late.
  expect(heard).toEqual([]);
  // A poll answer, an edited comment and a new part of the chain: three changes that show, hence
  // three times 'posts'.
  await done('writer', `POST ${post}/social`, { action: 'vote', optionIndex: 1 });
  await done('writer', `POST ${comment}`, { action: 'edit', body: 'Second' });
  await publish({ continuesPostId: idOf(post) });
  await vi.waitFor(() => expect(heard).toEqual(['posts', 'posts', 'posts']));

  // Staff who look unseen hear what is answered to them.
  const { store } = server.app.house;
  // Hiding one's views and being an admin together make the friend a reader who leaves no trace.
  // The flag is set straight in the database and taken back below, because later tests need a
  // plain friend.
  await setPreferences(store, who.friend.id, { hideViewsFromNonFriends: true });
  await store.run(sql`UPDATE user SET isAdmin = 1 WHERE id = ${who.friend.id}`);
  const foreign = await publish({ audience: 'everyone' }, 'stranger');
  await open('friend', foreign);
  await say('friend', foreign, { body: 'Hello' });
  await say('stranger', foreign, { body: 'Hello to you' });
  // Three from before and two more from here make five. Other kinds of news may arrive in between,
  // so they are filtered out.
  await vi.waitFor(() => expect(heard.filter((kind) => kind === 'posts')).toHaveLength(5));
  await store.run(sql`UPDATE user SET isAdmin = 0 WHERE id = ${who.friend.id}`);

  // Who is no friend any more hears of changes alone: one of them may have shut them out.
  await part(store, who.author.id, who.friend.id);
  // Empties the same array that the socket's listener pushes to; a new array would stay empty.
  heard.length = 0;
  await say('writer', post, { body: 'Between friends' });
  // The comment before this must stay unheard and the edit must be heard, so exactly one 'posts'
  // is expected. A second one would mean that the comment got through.
  await done('author', `PATCH ${post}`, { body: 'Hello again' });
  await done('friend', `POST ${NEWS_PATH}`);
  // Sorted, because the test does not depend on which of the two arrives first.
  await vi.waitFor(() => expect(heard.toSorted()).toEqual(['posts', 'seen']));
  // Later tests count on this friendship again.
  await server.befriend(who.author.id, who.friend.id);
  socket.close();
});

test('a comment is reached only through its own post', async () => {
  // The stranger may not see this post, but may do as they like under their own. Putting the
  // secret comment's id behind the path of their own post must not open it, neither to fetch its
  // photo nor to answer it.
  const secret = await say('author', await publish({ audience: 'lock' }), photoForm());
  const own = await publish({}, 'stranger');
  const { call } = who.stranger;
  expect((await call(`GET ${own}/comments/${idOf(secret)}/photo`)).status).toBe(404);
  expect((await call(`POST ${own}/comments`, { body: 'Hi', parentCommentId: idOf(secret) })).status).toBe(
    404,
  );
});

test('a narrower audience takes the whole chain, its photo and its comments’ photos from those left out', async () => {
  const { url } = await done('author', 'POST /api/upload', formWith(PHOTO));
  const first = await publish({
    kind: 'photo',
    imageUrl: url,
    audience: 'lock',
    recipientIds: [who.friend.id],
  });
  const second = await publish({ continuesPostId: idOf(first) });
  // Sent to the second part, yet it also opens the first: the writer, who was not among the
  // recipients, can comment on that one in the next step.
  await done('author', `PATCH ${second}`, { audience: 'friends' });
  await say('writer', first, photoForm());
  // The friend's picture addresses are taken while access is still granted, and the very same ones
  // are tried again after it is withdrawn. An address once handed out must not outlive the right
  // to see the post.
  const { post, comments, thread } = await open('friend', first);
  expect(thread).toHaveLength(2);
  const statuses = (role: Role) =>
    Promise.all(
      [first, second, post.imageUrl, comments[0].photoUrl].map(
        async (path) => (await who[role].call(`GET ${path}`)).status,
      ),
    );
  expect(await statuses('friend')).toEqual([200, 200, 200, 200]);

  // No recipients are named this time, so the friend loses access too, although the first version
  // was addressed to them.
  await done('author', `PATCH ${first}`, { audience: 'lock' });
  expect(await statuses('friend')).toEqual([404, 404, 404, 404]);
  // The author's address comes from a fresh answer, and `done` checks that the picture itself is
  // still there.
  await done('author', `GET ${(await open('author', first)).post.imageUrl}`);
});

test('a photo comment that is sent again is one comment; none comes once they are turned off', async () => {
  const post = await publish();
  // Both sends carry the request id 'again', so the second must answer the path of the first.
  expect(await say('writer', post, photoForm('again'))).toBe(await say('writer', post, photoForm('again')));
  await done('author', `PATCH ${post}`, { commentsDisabled: true });
  // Checked for a photo form and for plain text. Someone who can see the post gets 403, not the
  // 404 that outsiders get.
  for (const body of [photoForm(), { body: 'Late' }])
    expect((await who.writer.call(`POST ${post}/comments`, body)).status).toBe(403);
  expect((await open('friend', post)).comments).toHaveLength(1);
});

test('nobody can bury a post, or the disk, under what a program writes', async () => {
  const post = await publish();
  await say('writer', post, { body: 'First' });
  const { store } = server.app.house;
  // An UPDATE changes just rows that exist, which is why the writer comments once before it. After
  // it one more comment fits, and the next is refused.
  await store.run(sql`UPDATE uploadDay SET bytes = 2998500000 WHERE userId = ${who.writer.id}`);
  await say('writer', post, { body: 'The last of today' });
  // One body serves both routes. Both answer 413, so comments and posts draw on the same count.
  const more = { idempotencyKey: 'more', kind: 'post', audience: 'friends', body: 'More' };
  for (const path of [`${post}/comments`, '/api/mobile/posts'])
    expect((await who.writer.call(`POST ${path}`, more)).status, path).toBe(413);
  // The next day starts a new count. The clock is not set back, so later tests run at the later
  // time.
  await clock.advance(DAY);
  await say('writer', post, { body: 'Good morning' });
});

test('a comment that is sent again answers whom its writer chose last, and never itself', async () => {
  const post = await publish();
  const first = idOf(await say('friend', post, { body: 'First' }));
  // Always the same request id, so what differs is the text and the comment that is answered.
  const send = async (body: string, parentCommentId?: string) =>
    idOf(await say('writer', post, { body, parentCommentId, requestId: 'again' }));
  const lost = await send('Yes');
  // The same words with another parent: no new comment, but the stored one now answers `first`.
  expect(await send('Yes', first)).toBe(lost);
  // Here the parent is the very comment that the request id stands for. Changing it would make it
  // answer itself, so a separate comment is made, and `lost` keeps its words and its parent.
  const other = await send('Yes, really', lost);
  expect((await open('writer', post)).comments).toMatchObject([
    { id: first },
    { id: lost, body: 'Yes', replyToCommentId: first },
    { id: other, body: 'Yes, really', replyToCommentId: lost },
  ]);
});

test('a comment tells the author, whoever it answers and whoever it names, each once and only while it stands', async () => {
  const post = await publish();
  const first = await say('writer', post, { body: 'First' });
  // Three names, two entries: the author is told once although also named, the writer as the one
  // answered, and the stranger not at all, since they cannot see the post.
  const answer = await say('friend', post, {
    body: '@the_author @the_writer @the_stranger',
    parentCommentId: idOf(first),
  });
  // Read from the table and sorted by username, so that the lists below have a fixed order.
  const told = async () => {
    const entries = await server.app.house.store.all<{
      entry: string;
    }>(sql`SELECT username || ' ' || type AS entry
      FROM notification JOIN user ON user.id = userId WHERE commentId = ${idOf(answer)} ORDER BY username`);
    return entries.map(({ entry }) => entry);
  };
  expect(await told()).toEqual(['the_author comment', 'the_writer comment']);
  // An edit adds an entry for a newly named person and none for the author, who has one. The
  // writer keeps theirs without being named, because it comes from being answered.
  await done('friend', `POST ${answer}`, { action: 'edit', body: '@the_author and @the_admin' });
  expect(await told()).toEqual(['the_admin mention', 'the_author comment', 'the_writer comment']);
  // With the name gone from the text, the admin's mention is withdrawn.
  await done('friend', `POST ${answer}`, { action: 'edit', body: '@the_author alone' });
  expect(await told()).toEqual(['the_author comment', 'the_writer comment']);

  // After a quarter of an hour the writer can no longer edit, but can still delete, and that
  // withdraws what everybody was told.
  await clock.advance(15 * MINUTE);
  expect((await who.friend.call(`POST ${answer}`, { action: 'edit', body: 'Too late' })).status).toBe(403);
  await done('friend', `DELETE ${answer}`);
  expect(await told()).toEqual([]);
});

test('a hidden comment stays for its writer and the author, and leaves the timeline', async () => {
  const post = await publish();
  // Kept in a variable because the same request id is sent again below, while the comment is
  // hidden.
  const sent = { sticker: { kind: 'pack', id: 'tent' }, requestId: 'hidden' };
  const comment = await say('writer', post, sent);
  expect((await inFeed('friend', post))?.latestComment?.stickerUrl).toBe('/stickers/tent.webp');
  // Without a value this hides a visible comment. The repeat names the value it wants, and so must
  // not turn it visible again.
  await done('author', `POST ${comment}`, { action: 'hide' });
  // As after a lost answer.
  await done('author', `POST ${comment}`, { action: 'hide', value: true });
  expect((await open('author', post)).comments).toMatchObject([
    { isHidden: true, canHide: true, stickerPackId: 'desert' },
  ]);
  expect((await open('writer', post)).comments).toMatchObject([{ isHidden: true, canHide: false }]);
  expect((await open('friend', post)).comments).toEqual([]);
  expect(await inFeed('friend', post)).toMatchObject({ commentCount: 0, latestComment: null });
  // The repeat brings a mention with it. It has to answer the same comment, still hidden, and must
  // tell nobody yet.
  expect(await say('writer', post, { ...sent, body: 'Look, @the_friend' })).toBe(comment);
  const told = async (role: Role) => {
    const { notifications } = await done(role, 'GET /api/mobile/notifications');
    const about = notifications.filter(({ linkHref }: NotificationItem) =>
      linkHref?.endsWith(`${idOf(comment)}`),
    );
    return about.map(({ type }: NotificationItem) => type);
  };
  expect([await told('author'), await told('friend')]).toEqual([[], []]);
  await done('author', `POST ${comment}`, { action: 'hide', value: false });
  // Showing the comment brings both entries: the author's, and that of the friend who was named
  // while it was hidden.
  expect([await told('author'), await told('friend')]).toEqual([['comment'], ['mention']]);
});

test('nobody leaves words under a post that its author can neither read nor hide', async () => {
  const { store } = server.app.house;
  const { author } = who;
  // Whichever side blocks, the outcome must be the same. Each round takes a new person, so the
  // block does not touch the six that the other tests share.
  for (const blocks of ['the writer', 'the author']) {
    const parting = await server.person(`parting_${keys++}`);
    await server.befriend(author.id, parting.id);
    const post = await publish({ pollOptions: ['Tea', 'Coffee'] });
    const { body } = await parting.call(`POST ${post}/comments`, { body: 'The last word, @the_writer' });
    await parting.call(`POST ${post}/reactions`, { reaction: 'laugh' });
    await parting.call(`POST ${post}/social`, { action: 'vote', optionIndex: 1 });
    const polled = async () => (await done('friend', `GET ${post}/social`)).poll.options[1].count;
    expect(await polled()).toBe(1);
    const told = () => store.all(sql`SELECT 1 FROM notification WHERE commentId = ${body.commentId}`);
    // One comment, and two people told of it: the author and the writer who is named in it.
    expect([(await open('friend', post)).comments.length, (await told()).length]).toEqual([1, 2]);
    const pair = [parting.id, author.id] as const;
    // The first of the two does the blocking, so the pair is turned round when it is the author's
    // turn.
    const [one, other] = blocks === 'the writer' ? pair : pair.toReversed();
    await part(store, one, other, { block: true });
    expect([(await open('friend', post)).comments, await told()], blocks).toEqual([[], []]);
    expect(await polled(), blocks).toBe(0);
    // A third person's view is checked: the comment, the reaction and the poll answer are gone for
    // the friend too, not just between the two who parted.
    const left = { commentCount: 0, latestComment: null, reactions: [] };
    expect(await inFeed('friend', post), blocks).toMatchObject(left);
  }
});

test('each person has one vote, one like and one answer to a poll', async () => {
  const post = await publish({ audience: 'everyone', pollOptions: ['Tea', 'Coffee'] });
  const comment = await say('writer', post, { body: 'Tea!' });
  // The stranger acts twice and the friend once. The stranger's second vote replaces the first, so
  // the score is -1 plus -1, or -2. The poll ends at 0 and 2 for the same reason.
  for (const [role, value] of [
    ['stranger', 1],
    ['stranger', -1],
    ['friend', -1],
  ] as const) {
    await done(role, `POST ${post}/votes`, { value });
    await done(role, `POST ${post}/social`, { action: 'vote', optionIndex: value > 0 ? 0 : 1 });
    await done(role, `POST ${comment}`, { action: 'like' });
  }
  // The viewer did not take part in this vote, so for the stranger it shows as score 1 and mine 0.
  await done('friend', `POST ${post}/votes`, { value: 1, commentId: idOf(comment) });
  const { votes, comments } = await open('stranger', post);
  expect(votes).toEqual({
    post: { score: -2, mine: -1 },
    comments: { [comments[0].id]: { score: 1, mine: 0 } },
  });
  // The stranger's second like took back the first, which leaves the friend's.
  expect(comments).toMatchObject([{ likeCount: 1, likedByViewer: false }]);
  expect((await done('stranger', `GET ${post}/social`)).poll).toMatchObject({
    options: [{ count: 0 }, { count: 2 }],
    myVote: 1,
  });
  // Once hidden, the comment is no longer among those the stranger gets, so its votes must not
  // show either.
  await done('author', `POST ${comment}`, { action: 'hide' });
  expect((await open('stranger', post)).votes?.comments).toEqual({});
});

test('a comment that is sent again with other words shows it once people have read it', async () => {
  const post = await publish();
  // Sends under one request id and answers what the friend then sees: the words, and whether they
  // are marked as edited.
  const send = async (body: string) => {
    await say('writer', post, { body, requestId: 'changed' });
    const [comment] = (await open('friend', post)).comments;
    return [comment.body, !!comment.editedAt];
  };
  await send('Frist');
  // Corrected at once, the words change without a mark. A quarter of an hour later the same words
  // still leave none; other words do.
  expect(await send('First')).toEqual(['First', false]);
  await clock.advance(15 * MINUTE);
  expect(await send('First')).toEqual(['First', false]);
  expect(await send('Last')).toEqual(['Last', true]);
});

test('an edited post is found by its new words; a muted one leaves one timeline only', async () => {
  const post = await publish();
  await done('author', `PATCH ${post}`, { body: 'Pomegranates' });
  // Capital in the post, small letters in the query: the search has to find the new words all the
  // same.
  expect((await inFeed('friend', post, 'q=pomegranates'))?.editedAt).toBeTruthy();
  await done('friend', `POST ${post}/social`, { action: 'mute' });
  // The friend's feed loses the post, the writer's keeps it.
  expect([await inFeed('friend', post), await inFeed('writer', post)].map(Boolean)).toEqual([false, true]);
});

test('a card is signed only for what may be passed on, and a re-post stays among friends and can be undone', async () => {
  const post = await publish();
  // This postId is the re-post's own id, which is why it equals the rezembId that the original
  // reports next.
  const { postId } = await done('friend', `POST ${post}/rezemb`);
  const { card, rezembId } = await done('friend', `GET ${post}/rezemb`);
  expect([rezembId, (await done('stranger', 'POST /api/mobile/posts/rezemb-card', card)).genuine]).toEqual([
    postId,
    true,
  ]);
  // A re-post cannot be opened to everyone, even by the person who made it.
  expect((await who.friend.call(`PATCH /api/mobile/posts/${postId}`, { audience: 'everyone' })).status).toBe(
    422,
  );
  await done('friend', `DELETE ${post}/rezemb`);
  expect((await done('friend', `GET ${post}/rezemb`)).rezembId).toBeUndefined();
  const { card: own } = await done('author', `GET ${post}/rezemb`);
  // Three cases: a stranger with the friend's card, the author with that same card, and a stranger
  // with the author's card.
  const checks = [
    [who.stranger, card],
    [who.author, card],
    [who.stranger, own],
  ] as const;
  const checked = () =>
    Promise.all(
      checks.map(async ([{ call }, sent]) => (await call('POST /api/mobile/posts/rezemb-card', sent)).status),
    );
  expect(await checked()).toEqual([200, 200, 200]);
  await done('author', `PATCH ${post}`, { audience: 'lock' });
  // Locking the post ends the friend's card for the stranger. The author still sees the post, and
  // a card that the author signed still holds. Deleting the post ends all three.
  expect(await checked()).toEqual([404, 200, 200]);
  await done('author', `DELETE ${post}`);
  expect(await checked()).toEqual([404, 404, 404]);

  // The friend can read this post but may not pass it on. There is no card and no re-post, so
  // nothing else is in the answer.
  const forOne = await publish({ audience: 'lock', recipientIds: [who.friend.id] });
  expect(await done('friend', `GET ${forOne}/rezemb`)).toEqual({ canShare: false });
});

test('a place counts the check-ins that the viewer may see, near by, in either language, and never tells a position', async () => {
  // Longitude stays the same, so distance comes from latitude alone; `more` can replace the name
  // or add a preset key.
  const at = (lat: number, more = {}) => ({ checkin: { place: 'Palm Café', lat, lng: 46.71234, ...more } });
  // Of these four check-ins two count: this one and the next, which is near by under the Arabic
  // name. The third is locked away from the friend, and the fourth, at 21.5, is too far off.
  const shown = await publish(at(24.71234));
  await publish(at(24.713, { place: 'مقهى النخلة' }));
  await publish({ ...at(24.71234), audience: 'lock' });
  await publish(at(21.5));
  const place = (post: string) =>
    done('friend', `GET /api/mobile/place-detail?name=Palm%20Caf%C3%A9&postId=${idOf(post)}`);
  const detail = await place(shown);
  expect(detail).toMatchObject({
    visitCount: 2,
    viewerVisited: false,
    regular: { name: 'the_author', visitCount: 2 },
  });
  expect(JSON.stringify(detail)).not.toContain('24.71');
  // A preset key makes a place known by name alone, so it is matched by author and not by
  // distance.
  const home = await publish(at(24.7, { presetKey: 'home' }));
  const details = { location: 'Palm Café', locationIsCheckin: true, place: { presetKey: 'home' } };
  const { store } = server.app.house;
  // As many as the place page reads at most, and newer than the author's check-ins. Were the query
  // not narrowed to one author, they would push those out.
  const otherHomes = Array.from({ length: 500 }, () =>
    postStatements({ authorId: who.friend.id, kind: 'post', details }),
  );
  await store.batch(otherHomes.flat());
  // The author's four that the friend may see: both near ones, the far one and this home. Distance
  // no longer matters, and the friend's 500 do not count.
  expect(await place(home)).toMatchObject({ place: { name: 'Palm Café' }, visitCount: 4 });
  await store.run(sql`DELETE FROM post WHERE details ->> '$.place.presetKey' = 'home'`);

  // A hidden city is not told by the place, nor by who else was there.
  const friends = await publish(at(24.71234), 'friend');
  const hide = (hideCity: boolean) =>
    done('author', 'POST /api/mobile/settings', { action: 'profile', input: { hideCity } });
  expect((await place(shown)).place.address).toBe('Riyadh');
  await hide(true);
  expect((await place(shown)).place).toEqual({ name: 'Palm Café' });
  // Asked from the friend's own check-in, so the city shows. The author's visits drop out of the
  // count, because listing them there would give their city away.
  expect(await place(friends)).toMatchObject({ place: { address: 'Riyadh' }, visitCount: 1 });
  // The tests after this one need the author's position to count again.
  await hide(false);
});

test('no number of check-ins around a place tells where exactly somebody else stood', async () => {
  const answersAround = async (place: string, lat: number) => {
    const at = (lat: number) => ({ checkin: { place, lat, lng: 46.7 } });
    await publish(at(lat));
    const answers: number[] = [];
    // 21 probes from latitude 24.69 to 24.73. Each asks from its own position whether the author
    // counts as near.
    for (let step = -10; step <= 10; step++) {
      const probe = idOf(await publish(at(24.71 + step * 0.002), 'friend'));
      const detail = await done('friend', `GET /api/mobile/place-detail?name=${place}&postId=${probe}`);
      answers.push(detail.friendsVisited.length);
    }
    return answers;
  };
  const answers = await answersAround('Hideout', 24.7061);
  // Both outcomes must occur. Were the answers all alike, the comparison below would hold without
  // proving anything.
  expect(new Set(answers)).toEqual(new Set([0, 1]));
  // Both positions round to 24.71, so the walk past them must give the same answers, although they
  // lie 0.0078 degrees apart. The other name keeps the first round's check-ins out of this one.
  expect(await answersAround('Den', 24.7139)).toEqual(answers);
});
