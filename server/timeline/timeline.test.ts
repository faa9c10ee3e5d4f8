/*
 * Tests the timeline through a running server: people post, read, react, search and delete over
 * its routes, and the answers are compared with what each of them should see. The database is
 * changed directly for states that are quicker to set than to reach, such as a closed account or a
 * missing birth date. Server, people and the counter of keys are shared, and the tests run in
 * order, so what one leaves behind is there for those after it. Some rely on that, so moving or
 * skipping a test can break another.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { THREAD_PART_LIMIT } from '@/composer/draft/postDraft';
import { KEY_HEADER } from '@/core/outgoing/key';
import type { NotificationItem } from '@/inbox/notification';
import { buildRow } from '@/timeline/buildRow';
import { heldRows } from '@/timeline/feed/heldRows';
import type { FeedPage, Post } from '@/timeline/post';
import { clock, HOUR } from '../base/clock';
import { sql } from '../base/sql';
import { part, restrict } from '../people/friends';
import { readyNames } from '../people/names';
import { localHour } from '../places/cities';
import { writeProfile } from '../profiles/settings';
import { switchFeature } from '../settings/settings';
import { type Call, startServer, type TestServer } from '../testing';
import { openOldJoinings } from './joining';
import { wakingWords } from './moments';
import { addPost, readyWords } from './posts';

/**
 * One server and one database for nearly all tests. Reem, for example, is renamed to 'Renée' by
 * the test of the search, and the composer's test near the end looks for her by that name.
 */
let server: TestServer;
type Person = { id: string; call: Call };
/** Ali and Badr are men, Reem and Sara women. All know Ali; Sara knows nobody else. */
let ali: Person;
let badr: Person;
let reem: Person;
let sara: Person;

// Sara is tied to Ali alone, while Badr and Reem know each other as well. So a post of Badr's for
// friends has both a reader beside Ali and somebody who must not see it.
beforeAll(async () => {
  server = await startServer();
  ali = await server.person('ali_first', { displayName: 'Ali', gender: 'male' });
  badr = await server.person('badr_two', { displayName: 'Badr', gender: 'male' });
  reem = await server.person('reem_three', { displayName: 'ريمة', gender: 'female' });
  sara = await server.person('sara_four', { displayName: 'Sara', gender: 'female' });
  for (const friend of [badr, reem, sara]) await server.befriend(ali.id, friend.id);
  await server.befriend(badr.id, reem.id);
});
afterAll(() => server.stop());

/**
 * Gives every post a key of its own. With a key used before, the server would answer with the
 * earlier post and make no new one.
 */
let keys = 0;
/**
 * For posts that should succeed: any other status fails the test and shows the server's own
 * message. `fields` is spread last and can replace every default, the key included. A refusal has
 * to be tested with a direct call.
 */
async function post({ call }: Person, fields: object = {}): Promise<string> {
  const body = {
    idempotencyKey: `android-${keys++}`,
    kind: 'post',
    audience: 'friends',
    body: 'Hello',
    ...fields,
  };
  const answer = await call('POST /api/mobile/posts', body);
  expect(answer.status, answer.body.error).toBe(200);
  return answer.body.postId;
}
/**
 * `query` is joined on as it is, so the caller encodes blanks, '#' and Arabic letters. The status
 * is not checked here: a refused request shows up later, as a missing list of posts.
 */
async function feed({ call }: Person, query = ''): Promise<FeedPage> {
  return (await call(`GET /api/mobile/feed?tab=friends&limit=30&type=&${query}`)).body;
}
/**
 * Looks through the first page alone, which holds up to 30 posts. A false can therefore also mean
 * that the post has moved further down, which matters when a test writes many.
 */
const sees = async (person: Person, id: string) => (await feed(person)).posts.some((each) => each.id === id);
/**
 * The `!` hides that nothing may be found. The undefined then fails at the comparison, or at the
 * first field that is read from it.
 */
const onlyPost = async (person: Person, id: string): Promise<Post> =>
  (await feed(person)).posts.find((each) => each.id === id)!;

test('an audience decides who reads a post, on every way to it', async () => {
  const { store } = server.app.house;
  // Badr is put into the circle on Ali's side alone. This stays so, and the test of re-posts makes
  // use of it.
  await store.run(
    sql`UPDATE friendship SET innerCircle = 1 WHERE userId = ${ali.id} AND friendId = ${badr.id}`,
  );
  // The author stands among the readers in every row. In the last one Sara is a woman but no
  // friend of Reem's: such an audience picks from among the friends and does not reach beyond
  // them. 'lock' without recipients is for the author alone.
  const cases: [fields: object, author: Person, readers: Person[], others: Person[]][] = [
    [{ audience: 'friends' }, badr, [badr, ali, reem], [sara]],
    [{ audience: 'inner_circle' }, ali, [ali, badr], [reem, sara]],
    [{ audience: 'lock' }, ali, [ali], [badr, reem, sara]],
    [{ audience: 'lock', recipientIds: [reem.id] }, ali, [ali, reem], [badr, sara]],
    [{ audience: 'men_only' }, ali, [ali, badr], [reem, sara]],
    [{ audience: 'girls_only' }, reem, [reem], [ali, badr, sara]],
  ];
  for (const [fields, author, readers, others] of cases) {
    const id = await post(author, fields);
    for (const reader of readers) expect(await sees(reader, id)).toBe(true);
    for (const other of others) {
      expect(await sees(other, id)).toBe(false);
      // Whoever may not read a post gets a 404 both for writing to it and for reading about it, so
      // the answer does not tell that there is such a post.
      for (const request of [`POST /api/mobile/posts/${id}/reactions`, `GET /api/mobile/posts/${id}/seers`]) {
        const body = request.startsWith('POST') ? { reaction: 'heart' } : undefined;
        expect((await other.call(request, body)).status).toBe(404);
      }
    }
  }
});

test('audiences that the app does not offer are refused for good, not for now', async () => {
  // Gives back the bare status. A fresh key each time keeps one refusal from being mistaken for
  // the repetition of another.
  const refused = async (person: Person, fields: object) =>
    (
      await person.call('POST /api/mobile/posts', {
        idempotencyKey: `r${keys++}`,
        kind: 'post',
        body: 'x',
        ...fields,
      })
    ).status;
  // Ali is a man, so he cannot address the women alone.
  expect(await refused(ali, { audience: 'girls_only' })).toBe(422);
  expect(await refused(ali, { audience: 'primes' })).toBe(422);
  // With a private profile nothing can go out to everyone. This is undone further down, as later
  // tests have Ali write again.
  await server.app.house.store.run(sql`UPDATE user SET isPrivate = 1 WHERE id = ${ali.id}`);
  expect(await refused(ali, { audience: 'everyone' })).toBe(422);
  // The blank is trimmed away, and `detailsOf` finds no content in the post: 422.
  expect(await refused(ali, { audience: 'friends', body: ' ' })).toBe(422);
  // One character over `LIMITS.text` fails in the schema already, hence 400 and not 422.
  expect(await refused(ali, { audience: 'friends', body: 'x'.repeat(1001) })).toBe(400);
  const photo = { audience: 'friends', kind: 'photo', imageUrl: '/uploads/demo/posts/cat.webp' };
  // 501 characters are fine for the schema, which allows 1000, and are refused afterwards as too
  // long a caption.
  expect(await refused(ali, { ...photo, body: 'x'.repeat(501) })).toBe(422);
  // Both times the app offers to share the words by themselves.
  expect(await refused(ali, { audience: 'friends', continuesPostId: 'gone' })).toBe(404);
  // `full` is itself the first part, so the loop starts at 2 and ends with the thread exactly at
  // its limit. The next part is one too many and gets the same 404 as one that continues a post
  // that is not there.
  const full = await post(ali);
  for (let part = 2; part <= THREAD_PART_LIMIT; part++) await post(ali, { continuesPostId: full });
  expect(await refused(ali, { audience: 'friends', continuesPostId: full })).toBe(404);
  await server.app.house.store.run(sql`UPDATE user SET isPrivate = 0 WHERE id = ${ali.id}`);
  // Of those picked earlier, somebody has to be a friend still.
  expect(await refused(badr, { audience: 'lock', recipientIds: [sara.id] })).toBe(422);
  // Sara is no friend of Badr's and alone is not enough. With Reem beside her one friend is left,
  // and the post is taken.
  expect(await refused(badr, { audience: 'lock', recipientIds: [sara.id, reem.id] })).toBe(200);
  const circle = { audience: 'inner_circle' };
  // Badr has nobody in his circle yet, so the post would reach no one. The same holds for moving
  // an existing post to that audience.
  expect(await refused(badr, circle)).toBe(422);
  expect((await badr.call(`PATCH /api/mobile/posts/${await post(badr)}`, circle)).status).toBe(422);
  // From here on Reem is in Badr's circle. The loop closes her account, which leaves the circle
  // empty again, and then opens it. It ends with false, as later tests need her account open.
  await badr.call('POST /api/mobile/friends', { action: 'star', userId: reem.id });
  for (const [isClosed, answer] of [
    [true, 422],
    [false, 200],
  ]) {
    await server.app.house.store.run(sql`UPDATE user SET restricted = ${isClosed} WHERE id = ${reem.id}`);
    expect(await refused(badr, circle)).toBe(answer);
  }
});

test('a kind that is switched off is neither offered nor taken', async () => {
  // Switched off for Sara alone, as the last line shows: Badr sends the very same check-in and it
  // is taken. Her other kinds stay on offer. Nothing switches it on again afterwards.
  await switchFeature(server.app.house.store, 'place_checkin', false, sara.id);
  expect((await sara.call('GET /api/features/compose')).body).toMatchObject({
    place_checkin: false,
    photo_posts: true,
  });
  const checkin = { idempotencyKey: 'off', kind: 'post', audience: 'lock', checkin: { place: 'The pier' } };
  expect((await sara.call('POST /api/mobile/posts', checkin)).status).toBe(422);
  expect((await badr.call('POST /api/mobile/posts', checkin)).status).toBe(200);
});

test('whoever deletes the post of her joining is still found by her name, and there alone', async () => {
  const [seeker, shy] = [await server.person('seeks_lulwa'), await server.person('lulwa_s')];
  // The post of a joining is made when the profile is completed for the first time. Without a
  // birth date the account counts as not complete, and the request below makes that post.
  await server.app.house.store.run(sql`UPDATE user SET birthDate = NULL WHERE id = ${shy.id}`);
  await shy.call('POST /api/mobile/signup-profile', { gender: 'female', birthDate: '1990-01-01' });
  const found = async () => (await feed(seeker, 'q=lulwa_s')).posts.map(({ id }) => id);
  const [joined] = await found();
  expect((await shy.call(`DELETE /api/mobile/posts/${joined}`)).status).toBe(200);
  // Exactly one result, whose id is not that of the deleted post. So the search still leads to
  // her, while her own feed stays empty and her profile counts no post.
  expect(await found()).toEqual([expect.not.stringMatching(joined)]);
  expect((await feed(shy)).posts).toEqual([]);
  expect((await seeker.call(`GET /api/mobile/profiles/${shy.id}`)).body.profile).toMatchObject({
    postCount: 0,
  });
});

test('people find each other by the beginning of a name or of one of its words, in a search alone', async () => {
  // The seeker is nobody's friend here, so whatever is found is found by a stranger.
  const { store } = server.app.house;
  const seeker = await server.person('new_seeker');
  const people = ['dalia', 'dalia_b', 'dalal_m', 'sara_al', 'shy_dalia'];
  // Sara_al's whole name is two letters long. The other one mixes a sign, a hyphen and a second
  // script, so that each of its words can be looked for by itself.
  const displayNames: Record<string, string> = { sara_al: 'دا', shy_dalia: '🌙 Hessa Al-Dalia العتيبي' };
  const found = async (q: string) =>
    (await feed(seeker, `q=${encodeURIComponent(q)}`)).posts.map(({ username }) => username).sort();
  for (const username of people) {
    const { id, call } = await server.person(username, { displayName: displayNames[username] });
    await store.run(sql`UPDATE user SET birthDate = NULL WHERE id = ${id}`);
    await call('POST /api/mobile/signup-profile', { gender: 'female', birthDate: '1990-01-01' });
    // Every one of them also writes a post for friends with 'Dalia' in it. Were it shown to the
    // stranger, a username would turn up twice, or one that does not belong in the list.
    await post({ id, call }, { body: 'Dalia, for friends' });
  }
  await store.run(sql`UPDATE user SET isPrivate = 1 WHERE username = 'dalal_m'`);
  expect(await found('Dalia')).toEqual(['dalia', 'dalia_b', 'shy_dalia']);
  expect(await found('@dal')).toEqual(['dalia', 'dalia_b', 'shy_dalia']);
  expect([await found('shy'), await found('@Dalal_m')]).toEqual([['shy_dalia'], ['dalal_m']]);
  expect(await found('دا')).toEqual(['sara_al']);
  const [arrival] = (await feed(seeker, 'q=dalal_m')).posts;
  expect(arrival.isBroadcast).toBe(true);
  // Being found opens nothing further: the arrival can be read by the stranger but not commented
  // on.
  expect((await seeker.call(`POST /api/mobile/posts/${arrival.id}/comments`, { body: 'Hi' })).status).toBe(
    404,
  );
  // Case, hyphens, double blanks and the Arabic article make no difference to a name.
  for (const name of ['hessa', 'Hessa Al Dalia', 'hessa  al-dalia', 'عتيبي'])
    expect(await found(name)).toEqual(['shy_dalia']);
  // 'da' is too little of a longer name, 'essa' begins in the middle of a word, and 'dalia for'
  // would fit the posts for friends. 'joined' is the kind of the post and nobody's name.
  for (const nobody of ['', 'da', '@', 'joined', 'dalia for', 'essa'])
    expect(await found(nobody)).toEqual([]);
  // The seeker's own post is the newest, yet it stands behind the people whose names fit.
  const question = await post(seeker, { body: 'Where is Dalia?' });
  const inOrder = (await feed(seeker, 'q=dalia')).posts.map(({ username }) => username);
  expect(inOrder).toEqual(['dalia', 'dalia_b', 'shy_dalia', 'new_seeker']);
  await seeker.call(`DELETE /api/mobile/posts/${question}`);

  // From before strangers could see them; what somebody has narrowed since stays so.
  await store.batch([
    sql`UPDATE post SET audience = 'friends' WHERE kind = 'joined'`,
    sql`DELETE FROM once WHERE action = 'join' AND userId = (SELECT id FROM user WHERE username = 'dalia')`,
  ]);
  // Opens the joinings that have no 'join' entry in `once`. Dalia's was removed above, so she is
  // found again. The others have kept theirs, so their narrowed audience counts as chosen and
  // shy_dalia stays hidden.
  await openOldJoinings(store);
  expect([await found('dalia'), await found('shy_dalia')]).toEqual([['dalia'], []]);
});

test('strangers find somebody, and nobody who has welcomed them', async () => {
  const host = await server.person('found_one');
  const friend = await server.person('their_friend');
  const stranger = await server.person('found_by');
  await server.befriend(host.id, friend.id);
  const { store } = server.app.house;
  await store.run(sql`UPDATE user SET birthDate = NULL WHERE id = ${host.id}`);
  await host.call('POST /api/mobile/signup-profile', { gender: 'female', birthDate: '1990-01-01' });
  // The host's joining is the newest thing in the friend's feed, so it is the first post there.
  const [{ id }] = (await feed(friend, '')).posts;
  // The stranger is named in the comment on purpose: a mention would be one more way for the
  // friend's name to reach somebody who may not see it.
  await friend.call(`POST /api/mobile/posts/${id}/comments`, {
    body: 'Welcome! Look, @found_by',
    requestId: 'welcome',
  });
  await friend.call(`POST /api/mobile/posts/${id}/reactions`, { reaction: 'heart' });
  // Looks for the friend's username anywhere in four whole answers, so that it is noticed in
  // whichever field it might appear.
  const tells = async (reader: Person) => {
    const requests = ['feed?q=found_one', `posts/${id}`, `posts/${id}/seers`, 'notifications'];
    const answers = await Promise.all(requests.map((path) => reader.call(`GET /api/mobile/${path}`)));
    return answers.map(({ body }) => JSON.stringify(body).includes('their_friend'));
  };
  // The stranger is shown the post before the host asks who has seen it. The list names the friend
  // alone, so finding somebody by a search leaves no trace there.
  await feed(stranger, 'q=found_one');
  const { seers } = (await host.call(`GET /api/mobile/posts/${id}/seers`)).body;
  expect(seers).toMatchObject([{ username: 'their_friend' }]);
  expect(await tells(host)).toEqual([true, true, true, true]);
  expect(await tells(stranger)).toEqual([false, false, false, false]);
  // What she answers them is for friends alone once her profile is.
  await host.call(`POST /api/mobile/posts/${id}/comments`, { body: 'See you at mine' });
  // The friend's welcome is not counted for the stranger, but the host's own answer is: 1. Once
  // the host's profile is private, that one goes too: 0.
  const commentCount = async () => (await feed(stranger, 'q=found_one')).posts[0].commentCount;
  expect(await commentCount()).toBe(1);
  await store.run(sql`UPDATE user SET isPrivate = 1 WHERE id = ${host.id}`);
  expect(await commentCount()).toBe(0);
});

test('the same key is the same post, also when both arrive at once or it was deleted', async () => {
  const body = { idempotencyKey: 'android-once', kind: 'post', audience: 'friends', body: 'Only once' };
  // Sent at the same moment, so that none can rely on another being finished. All three have to
  // answer with one id, and one post may come of them.
  const answers = await Promise.all([1, 2, 3].map(() => ali.call('POST /api/mobile/posts', body)));
  const [{ postId }] = answers.map((answer) => answer.body);
  expect(answers.map((answer) => answer.body)).toEqual([{ postId }, { postId }, { postId }]);
  expect((await feed(ali, 'q=only%20once')).posts).toHaveLength(1);
  await ali.call(`DELETE /api/mobile/posts/${postId}`);
  // Sent again after the deletion, the request still gets the old id as its answer, but it does
  // not bring the post back.
  expect((await ali.call('POST /api/mobile/posts', body)).body).toEqual({ postId });
  expect((await feed(ali, 'q=only%20once')).posts).toHaveLength(0);
});

test('a thread shows its first part, and later parts stay with its readers', async () => {
  // `post` sends 'friends' as the audience of the later parts, yet they remain with the readers of
  // the first, which is for Badr alone. The third part continues the second and still belongs to
  // the same thread.
  const first = await post(ali, { audience: 'lock', recipientIds: [badr.id], body: 'A secret' });
  const second = await post(ali, { continuesPostId: first, body: 'More of it' });
  const third = await post(ali, { continuesPostId: second, body: 'The end of it' });
  const hide = (part: string, hidden: boolean) => ali.call(`PATCH /api/mobile/posts/${part}`, { hidden });
  // `chainCount` counts the parts beyond the first. With the third one hidden Ali, its author,
  // still counts 2, and Badr counts 1.
  await hide(third, true);
  expect([await onlyPost(ali, first), await onlyPost(badr, first)]).toMatchObject([
    { chainCount: 2 },
    { chainCount: 1 },
  ]);
  // Its author looks for it to show it again.
  const found = (reader: typeof ali) => feed(reader, 'q=end%20of%20it').then(({ posts }) => posts.length);
  expect([await found(ali), await found(badr)]).toEqual([1, 0]);
  await hide(third, false);
  expect(await onlyPost(badr, first)).toMatchObject({ chainCount: 2, audience: 'lock' });
  // A later part is no row of its own in the feed, but whoever may read the thread can open it.
  // For Reem it does not exist.
  expect(await sees(badr, second)).toBe(false);
  expect((await badr.call(`GET /api/mobile/posts/${second}/seers`)).status).toBe(200);
  expect((await reem.call(`GET /api/mobile/posts/${second}/seers`)).status).toBe(404);

  // Without its first part the thread goes on for the same people: for nobody, while that was hidden.
  const open = async () => (await badr.call(`GET /api/mobile/posts/${second}`)).status === 200;
  // Badr loses the second part together with the hidden first, and deleting the first does not
  // give it back. Not until Ali shows the second part does it head the thread, with one part
  // behind it.
  await hide(first, true);
  expect(await open()).toBe(false);
  await ali.call(`DELETE /api/mobile/posts/${first}`);
  expect(await open()).toBe(false);
  await hide(second, false);
  expect(await onlyPost(badr, second)).toMatchObject({ chainCount: 1, body: 'More of it' });
  expect(await sees(reem, second)).toBe(false);
  // Whoever was still writing for it goes on in it.
  await post(ali, { continuesPostId: first, body: 'After all' });
  // 'After all' names the deleted first part and lands in what is left of its thread: the second
  // part leads, and two follow.
  expect(await onlyPost(badr, second)).toMatchObject({ chainCount: 2, audience: 'lock' });
  // With `thread=1` the whole thread goes, so its last part is not found either.
  await ali.call(`DELETE /api/mobile/posts/${second}?thread=1`);
  expect((await feed(badr, 'q=end%20of%20it')).posts).toEqual([]);

  const entries = ['One', 'Two', 'Three'];
  const thread = { idempotencyKey: 'thread-1', audience: 'friends', taggedUserIds: [], entries };
  const { postId } = (await ali.call('POST /api/mobile/posts/thread', thread)).body;
  expect((await ali.call('POST /api/mobile/posts/thread', thread)).body).toEqual({ postId });
  expect(await onlyPost(badr, postId)).toMatchObject({ body: 'One', chainCount: 2 });
  // The two words stand in different parts. The thread is found as one and shown by its first
  // part.
  expect((await feed(badr, 'q=one%20three')).posts).toMatchObject([{ id: postId }]);

  // Two deletions that a dead line held back come at the same moment.
  const parts: Post[] = (await ali.call(`GET /api/mobile/posts/${postId}`)).body.thread;
  // Either deletion may want to hand the lead to the other part just as that one goes. The third
  // has to end up in front whichever is done first.
  await Promise.all(parts.slice(0, 2).map(({ id }) => ali.call(`DELETE /api/mobile/posts/${id}`)));
  expect(await onlyPost(badr, parts[2].id)).toMatchObject({ body: 'Three' });
});

test('a thread can be deleted by a post that went before, as when nobody heard of its deletion', async () => {
  // 'Alone' lies between the parts in time but belongs to no thread. It shows at the end that
  // deleting a thread takes nothing else with it.
  const [first, second] = [await post(ali, { body: 'Gone' }), await post(ali, { body: 'Alone' })];
  const third = await post(ali, { continuesPostId: first, body: 'Going' });
  await post(ali, { continuesPostId: third, body: 'Going too' });
  const remove = async (by: Person, path: string) =>
    (await by.call(`DELETE /api/mobile/posts/${path}`)).status;
  // The first part leaves, then the one that took its place.
  expect([await remove(ali, first), await remove(ali, third)]).toEqual([200, 200]);
  // The id of a part long gone still leads to its thread, but for its author alone. Badr gets a
  // 404 and the last part stays. Ali's request removes it, and his second one finds nothing more
  // to delete.
  expect(await remove(badr, `${first}?thread=1`)).toBe(404);
  expect((await feed(badr, 'q=going')).posts).toHaveLength(1);
  expect(await remove(ali, `${first}?thread=1`)).toBe(200);
  expect((await feed(badr, 'q=going')).posts).toEqual([]);
  expect(await remove(ali, `${first}?thread=1`)).toBe(404);
  expect(await sees(badr, second)).toBe(true);
});

test('a friend who is named twice is tagged once', async () => {
  const id = await post(ali, { taggedUserIds: [badr.id, badr.id] });
  expect((await onlyPost(ali, id)).taggedFriends).toHaveLength(1);
});

test('every kind of post comes back with what its card needs', async () => {
  // Neither of the two is a friend of Ali's. One has a post for everyone and the other has written
  // nothing, which decides in the last case who can be tagged.
  const writer = await server.person('open_writer');
  const silent = await server.person('silent_one');
  await post(writer, { audience: 'everyone' });
  // On the left what the app sends, on the right the part of the answer that matters. 4199.7 ms
  // come back as 4200, a full address of artwork as its path, and the unknown id 'stranger' drops
  // out of the tags without failing the post.
  const cases: [sent: object, shown: Partial<Post>][] = [
    [
      {
        kind: 'photo',
        imageUrl: '/uploads/demo/posts/cat.webp',
        extraImageUrls: ['/uploads/demo/posts/sea.webp'],
        body: '',
      },
      { imageUrl: '/uploads/demo/posts/cat.webp', extraImageUrls: ['/uploads/demo/posts/sea.webp'] },
    ],
    [
      {
        kind: 'video',
        imageUrl: '/uploads/demo/posts/cat.webp',
        video: { url: '/uploads/demo/clips/voyage.mp4', durationMs: 9000 },
      },
      { videoUrl: '/uploads/demo/clips/voyage.mp4', videoDurationMs: 9000 },
    ],
    [
      { kind: 'voice_note', voiceNote: { url: '/uploads/demo/clips/hum.m4a', durationMs: 4199.7 }, body: '' },
      { voiceNoteUrl: '/uploads/demo/clips/hum.m4a', voiceNoteDurationMs: 4200 },
    ],
    [
      { kind: 'sticker', sticker: { kind: 'pack', id: 'coffee' }, body: '' },
      { imageUrl: '/stickers/coffee.webp' },
    ],
    [
      {
        kind: 'character_quote',
        body: 'Hold on!',
        characterName: 'Pip',
        targetType: 'movie',
        targetId: '101',
      },
      { characterName: 'Pip', targetTitle: 'The Last Lighthouse', targetReleaseDate: '2021' },
    ],
    [
      { targetType: 'show', targetId: '201', seasonNumber: 2, body: '' },
      { targetTitle: 'House of Kites', showId: '201', seasonNumber: 2, targetPosterPath: '/201.webp' },
    ],
    [
      {
        targetType: 'track',
        trackId: 'seawindow02',
        track: {
          title: 'Sea Window',
          artist: 'Nadim Harbour',
          artworkUrl: 'http://localhost:80/uploads/demo/sea.webp',
        },
      },
      { targetTitle: 'Sea Window', targetArtist: 'Nadim Harbour', targetCoverUrl: '/uploads/demo/sea.webp' },
    ],
    [
      { targetType: 'book', bookId: 'slowrivers1', bookStatus: 'finished', book: { title: 'Slow Rivers' } },
      { targetTitle: 'Slow Rivers', bookStatus: 'finished' },
    ],
    [
      { checkin: { place: 'Old harbour' }, body: '' },
      { location: 'Old harbour', locationIsCheckin: true },
    ],
    [
      { taggedUserIds: [badr.id, 'stranger'] },
      { taggedFriends: [expect.objectContaining({ name: 'Badr' })] },
    ],
    [
      {
        kind: 'photo',
        title: 'rezemb',
        imageUrl: '/uploads/demo/posts/city.webp',
        taggedUserIds: [writer.id, silent.id],
      },
      { taggedFriends: [expect.objectContaining({ username: 'open_writer' })] },
    ],
  ];
  // One after the other, and read by Reem and not by Ali, so that the cards are those a friend
  // gets.
  for (const [sent, shown] of cases) expect(await onlyPost(reem, await post(ali, sent))).toMatchObject(shown);
});

test('photos for a small circle are handed out one reader at a time', async () => {
  const form = new FormData();
  // Sent under the name photo.webp although it is a GIF. It is served as image/gif below, so the
  // type does not follow the name.
  const gif = Buffer.from('R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==', 'base64');
  form.append('file', new Blob([gif]), 'photo.webp');
  const { url } = (await ali.call('POST /api/upload', form)).body;
  const id = await post(ali, { kind: 'photo', imageUrl: url, audience: 'lock', recipientIds: [badr.id] });
  const { imageUrl } = await onlyPost(badr, id);
  // Badr is given an address that belongs to the post and not that of the upload. So every request
  // for the photo can be checked against the audience; the 0 is its place among the photos.
  expect(imageUrl).toBe(`/api/mobile/posts/${id}/photos/0`);
  const photo = await badr.call(`GET ${imageUrl}?variant=preview`);
  // The photo is handed out in the reader's name and may not be kept by a cache, which could
  // otherwise give it to somebody else.
  expect(photo.raw.headers).toMatchObject({ 'x-zemb-viewer': 'badr_two', 'cache-control': 'no-store' });
  expect(photo.raw.headers['content-type']).toBe('image/gif');
  expect((await reem.call(`GET ${imageUrl}`)).status).toBe(404);
  // A photo that the post does not have gets the same answer as a post that Reem may not read.
  expect((await badr.call(`GET /api/mobile/posts/${id}/photos/7`)).status).toBe(404);
});

test('pages follow one another without a gap or a repeat, pinned posts first', async () => {
  const author = await server.person('busy_writer');
  // Sara has written nothing by now. A post of hers would appear among the pages and upset the
  // exact order below.
  await server.befriend(author.id, sara.id);
  const ids: string[] = [];
  // `unshift` puts the newest in front, so `ids` has the order of the feed. `ids[44]` is the
  // oldest, 'Note 0', and that one is pinned.
  for (let index = 0; index < 45; index++) ids.unshift(await post(author, { body: `Note ${index} #sea` }));
  await post(author, { body: 'A #season later' });
  await server.app.house.store.run(sql`UPDATE post SET timelinePinned = 1 WHERE id = ${ids[44]}`);
  const seen: string[] = [];
  let cursor = '';
  // The first round sends no cursor, as the empty string cuts the `&&` short. The loop ends on the
  // page that names no further one.
  do {
    const page = await feed(author, cursor && `cursor=${encodeURIComponent(cursor)}`);
    expect(page.posts.length).toBeLessThanOrEqual(30);
    expect(page.pinned).toEqual({ body: 'Note 0 #sea' });
    seen.push(...page.posts.map(({ id }) => id));
    cursor = page.nextCursor ?? '';
  } while (cursor);
  // 46 posts are read over two pages or more. The pinned one is first and 'A #season later', the
  // newest, second; after them come the other 44 in order. Were the pinned one repeated at its own
  // place in time, there would be one too many at the end.
  expect(seen[0]).toBe(ids[44]);
  expect(seen.slice(2)).toEqual(ids.slice(0, 44));

  const tagged = await feed(author, 'q=%23sea');
  // A tag is looked for as a whole, so '#sea' does not find '#season'. 45 notes would fit, and the
  // page stops at 30.
  expect(tagged.posts.every(({ body }) => body.includes('#sea') && !body.includes('#season'))).toBe(true);
  expect(tagged.posts).toHaveLength(30);
});

test('a page stands though the author of one of its posts is deleted while it is read', async () => {
  const leaver = await server.person('leaver');
  await server.befriend(leaver.id, badr.id);
  const [staying, leaving] = [await post(ali), await post(leaver)];
  const { store } = server.app.house;
  // Bound before the spy takes its place, so that the replacement can still do the real reading.
  const read = store.all.bind(store) as typeof store.all<{ id?: string }>;
  // Waits for the read that brings the leaving post, then deletes its author before the rows are
  // handed on. The feed goes on working with a row whose author no longer exists. The spy is
  // removed first, so that this happens once and later reads run as usual.
  const reading = vi.spyOn(store, 'all').mockImplementation(async (query) => {
    const rows = await read(query);
    if (rows.some(({ id }) => id === leaving)) {
      reading.mockRestore();
      await store.run(sql`DELETE FROM user WHERE id = ${leaver.id}`);
    }
    return rows;
  });
  const shown = (await feed(badr)).posts.map(({ id }) => id);
  expect(shown).toContain(staying);
  expect(shown).not.toContain(leaving);
});

test('search finds words, people and kinds, however they are written', async () => {
  // Holds vowel signs, Arabic digits, letters of other keyboards, curly quotes, a film and a poll.
  // None of this is written in the queries below as it stands here.
  const id = await post(reem, {
    body: 'قهوةٌ في المَقهى، ٱلساعة ٩ یوم الاثنين عبد الله Don’t “say it” again',
    targetType: 'movie',
    targetId: '102',
    pollOptions: ['Pizza', 'سوشي'],
  });
  // Each of these has to lead to the same post: by an answer of its poll, by the film or its kind,
  // by its author, or by its words in another spelling. The last one mixes the author's username
  // with a word that comes from the film.
  for (const q of [
    'pizza',
    'قهوه',
    'القهوة',
    'الساعه 9 يوم',
    '\u2067قهوة\u2069',
    'ريمة',
    'lemons',
    "don't",
    '"it again"',
    'films',
    'أفلام',
    'reem_three lemons',
  ]) {
    expect((await feed(ali, `q=${encodeURIComponent(q)}`)).posts.map((each) => each.id)).toContain(id);
  }
  // All words have to fit, so one that is nowhere leaves the page empty.
  expect((await feed(ali, 'q=lemons%20nowhere')).posts).toEqual([]);
  // 280 characters, and still an empty page instead of a failed request.
  expect((await feed(ali, `q=${'nowhere'.repeat(40)}`)).posts).toEqual([]);
  const original = await post(reem, { body: 'Quince jam #pantry' });
  // The re-post has no words of its own and is found by those of its original, tags included. It
  // is the newer one and stands first.
  const { postId } = (await ali.call(`POST /api/mobile/posts/${original}/rezemb`)).body;
  for (const q of ['quince', '%23pantry']) {
    expect((await feed(ali, `q=${q}`)).posts.map((each) => each.id)).toEqual([postId, original]);
  }
  // A long search is read no further than the server can look for everybody at once.
  const eightWords = 'l e m o n s r t';
  // These are 17 words, of which the last fits nothing. That there are results shows that it was
  // no longer looked at.
  expect(
    (await feed(ali, `q=${encodeURIComponent(`${eightWords} ${eightWords} nowhere`)}`)).posts,
  ).not.toHaveLength(0);

  // 'lemons' ties the search to Reem's post, so the answer depends on whether her present name
  // fits the rest.
  const finds = async (q: string) =>
    (await feed(ali, `q=${encodeURIComponent(`${q} lemons`)}`)).posts.length === 1;
  const rename = async (displayName: string) => {
    const change = { action: 'profile', input: { displayName } };
    expect((await reem.call('POST /api/mobile/settings', change)).status).toBe(200);
  };
  await rename('سعيد');
  // 'العيد' shares its last letters with the name and still may not find it.
  expect([await finds('سعيد'), await finds('العيد')]).toEqual([true, false]);
  // A name written in one word or in two is found by either spelling.
  for (const name of ['عبد الرحمن', 'عبدالرحمن']) {
    await rename(name);
    expect([name, await finds('عبدالرحمن'), await finds('عبد الرحمن')]).toEqual([name, true, true]);
  }
  await rename('Renée');
  // The accent does not matter, and the name before the last changes no longer finds her. She
  // keeps the name 'Renée' after this test.
  expect([await finds('renee'), await finds('ريمه')]).toEqual([true, false]);
  const { store } = server.app.house;
  // As with people who were there before names were prepared for the search. `readyNames` fills
  // them in again, and 'renee' fits once more.
  await store.run(sql`UPDATE user SET searchName = NULL`);
  // This name consists of a character that shows nothing. It comes back as an empty one, and
  // preparing the names has to cope with it as well.
  const nameless = await server.person('shows_nothing', { displayName: '\u3164' });
  await readyNames(store);
  expect(await finds('renee')).toBe(true);
  expect((await feed(nameless)).profile.displayName).toBe('');
  // Every pair holds a word as it is now prepared and as it was stored earlier. Putting the
  // earlier one back makes the search miss the post, and `readyWords` has to mend it. The form
  // stands in the comparison too, so that a failure names it.
  for (const [form, earlier] of [
    ['عبدالله', 'عبد الله'],
    ['9', '٩'],
    ['films', 'film'],
    ['dont', "don't"],
  ]) {
    await store.run(sql`UPDATE post SET words = replace(words, ${form}, ${earlier}) WHERE id = ${id}`);
    expect([form, await finds(form)]).toEqual([form, false]);
    await readyWords(store);
    expect([form, await finds(form)]).toEqual([form, true]);
  }
});

test('a sleep by day is a nap, by the clock of the sleeper’s city', () => {
  // 19:00 UTC in June is 12 in Los Angeles, 22 in Riyadh and 4 the next morning in Tokyo. A blank,
  // small letters or the Arabic name of a city do not matter.
  const noonInCalifornia = new Date('2026-06-01T19:00:00Z');
  const hours = ['Los Angeles', ' riyadh', 'Tokyo', 'طوكيو'].map((city) => localHour(city, noonInCalifornia));
  expect(hours).toEqual([12, 22, 4, 4]);
});

test('a reaction is taken back by giving it again and replaced by another', async () => {
  const id = await post(ali);
  // Without `value` a reaction switches, so the same one again takes it back. With `value` it
  // states what should be, and sending it twice does no harm.
  const react = async (reaction: string, value?: boolean) =>
    (await badr.call(`POST /api/mobile/posts/${id}/reactions`, { reaction, value })).body.reaction;
  expect([await react('heart'), await react('laugh')]).toEqual(['heart', 'laugh']);
  // The laugh has taken the place of the heart, so one reaction is counted and not two.
  expect(await onlyPost(badr, id)).toMatchObject({
    viewerReaction: 'laugh',
    reactions: [{ count: 1 }],
    topReactors: [{ name: 'Badr', emoji: 'laugh' }],
  });
  // Said in so many words, the same twice is the same once.
  expect([await react('laugh', true), await react('heart', false)]).toEqual(['laugh', 'laugh']);
  expect([await react('laugh', false), await react('laugh', false)]).toEqual([null, null]);
  await react('laugh');
  expect(await react('laugh')).toBeNull();
  // Sheep are for sleepers, not for a plain post.
  expect((await badr.call(`POST /api/mobile/posts/${id}/reactions`, { reaction: 'sheep' })).status).toBe(422);
  await ali.call(`POST /api/mobile/posts/${id}/social`, { action: 'screenshot' });
  const { seers } = (await ali.call(`GET /api/mobile/posts/${id}/seers`)).body;
  // Badr has taken his reaction back and still counts as somebody who saw the post, now without an
  // emoji. Ali's screenshot of his own post does not put him on the list.
  expect(seers).toEqual([expect.objectContaining({ userId: badr.id, emoji: null })]);
});

test('re-posts: once, with a card, and only where the author allows them', async () => {
  const id = await post(ali, { body: 'Pass it on' });
  const share = (person: Person, postId: string) => person.call(`POST /api/mobile/posts/${postId}/rezemb`);
  const { postId } = (await share(badr, id)).body;
  // Sharing a second time answers with the first re-post and makes no other.
  expect((await share(badr, id)).body.postId).toBe(postId);
  expect(await onlyPost(reem, postId)).toMatchObject({
    rezembOf: id,
    rezemb: { name: 'Ali', username: 'ali_first', text: 'Pass it on' },
  });
  await ali.call('POST /api/mobile/settings', { action: 'shareCardUsername', show: false });
  const { card } = (await badr.call(`GET /api/mobile/posts/${id}/rezemb`)).body;
  // The setting works on a re-post that already exists. Its card leaves the username out, and the
  // card that is offered for sharing has an empty one.
  expect([(await onlyPost(reem, postId)).rezemb?.username, card.username]).toEqual([undefined, '']);
  // Refused are one's own post, a re-post of a re-post, and a post for the inner circle. Badr has
  // been in Ali's circle since the first test, so he can read the last one and gets a 422 and not
  // a 404.
  expect((await share(ali, id)).status).toBe(422);
  expect((await share(reem, postId)).status).toBe(422);
  expect((await share(badr, await post(ali, { audience: 'inner_circle' }))).status).toBe(422);

  const isTold = async () =>
    (await ali.call('GET /api/mobile/notifications')).body.notifications.some(
      ({ type }: { type: string }) => type === 'post_rezemb',
    );
  expect(await isTold()).toBe(true);
  await badr.call(`DELETE /api/mobile/posts/${postId}`);
  // Deleting the re-post takes back the notice that Ali had of it.
  expect(await isTold()).toBe(false);

  const allow = (allow: boolean) => ali.call('POST /api/mobile/settings', { action: 'allowRezemb', allow });
  await allow(false);
  expect((await share(reem, id)).status).toBe(422);
  const kept = await post(ali, { body: 'Between us' });
  await allow(true);
  // What was written while re-posts were off stays closed after they are allowed again. The older
  // post can be shared once more.
  expect([(await share(reem, id)).status, (await share(reem, kept)).status]).toEqual([200, 422]);
});

test('a re-post goes with its original, and a block holds for all that shows the other', async () => {
  const [author, sharer, reader] = await Promise.all(
    ['first_say', 'passes_on', 'reads_on'].map((name) => server.person(name)),
  );
  // The sharer stands between two people who do not know each other. Whatever the reader sees of
  // the author comes by way of the sharer.
  for (const other of [author, reader]) await server.befriend(sharer.id, other.id);
  const { store } = server.app.house;
  const passOn = async (id: string) => (await sharer.call(`POST /api/mobile/posts/${id}/rezemb`)).body.postId;
  const [kept, regretted] = [await post(author), await post(author)];
  const [keptCopy, regrettedCopy] = [await passOn(kept), await passOn(regretted)];
  // A picture of somebody's post is sent as a photo, and `pictureOf` says which post it shows.
  // That link is what lets it go when the post goes.
  const picture = { kind: 'photo', title: 'rezemb', imageUrl: '/uploads/demo/posts/cat.webp' };
  const regrettedPicture = await post(sharer, { ...picture, pictureOf: regretted });
  expect(await sees(reader, regrettedPicture)).toBe(true);
  const forAll = { idempotencyKey: 'all', audience: 'everyone', ...picture, pictureOf: regretted };
  // The original is for friends, so a picture of it cannot go to everyone.
  expect((await sharer.call('POST /api/mobile/posts', forAll)).status).toBe(422);
  const goneOn = await post(sharer, { ...picture, pictureOf: regretted });
  const later = await post(sharer, { body: 'My own words', continuesPostId: goneOn });
  // `later` has words of its own, but its thread begins with the picture, which would be opened
  // along with it. Once the picture is gone, the same change is accepted further down.
  expect((await sharer.call(`PATCH /api/mobile/posts/${later}`, { audience: 'everyone' })).status).toBe(422);
  // A caption added afterwards has to count like one that was sent with the picture: the words
  // keep the post when the picture goes.
  const captioned = await post(sharer, { ...picture, pictureOf: regretted });
  await sharer.call(`PATCH /api/mobile/posts/${captioned}`, { body: 'So true' });
  const about = {
    ...picture,
    audience: 'friends',
    title: undefined,
    pictureOf: regretted,
    body: 'What a day',
  };
  const worded = await post(sharer, about);
  const read = async (id: string): Promise<Post> =>
    (await reader.call(`GET /api/mobile/posts/${id}`)).body.post;
  expect(await read(worded)).toMatchObject({ imageUrl: expect.anything() });
  await reader.call(`POST /api/mobile/posts/${worded}/reactions`, { reaction: 'heart' });
  // Tells for every notice of the sharer whether it shows a picture. The heart on `worded` brings
  // one that does, and it has to lose it with the original.
  const pictured = async () =>
    (await sharer.call('GET /api/mobile/notifications')).body.notifications.map(
      ({ postImageUrl }: NotificationItem) => !!postImageUrl,
    );
  expect(await pictured()).toContain(true);
  // A picture of a post that itself shows the regretted one, and then a picture of that picture.
  // Both depend on the first author through one or two others.
  const pictureOfPicture = await post(reader, { ...picture, pictureOf: worded });
  const third = await post(sharer, { ...picture, pictureOf: pictureOfPicture });
  expect([await sees(sharer, pictureOfPicture), await sees(reader, third)]).toEqual([true, true]);
  await author.call(`DELETE /api/mobile/posts/${regretted}`);
  // Made after the deletion, so it shows the words of `worded` alone, and there is nothing left in
  // it to take away.
  const pictureOfWords = await post(reader, { ...picture, pictureOf: worded });
  const wordsAgain = await post(reader, { ...picture, pictureOf: pictureOfWords });
  const ended = [regrettedCopy, regrettedPicture, pictureOfPicture, third];
  const shared = [keptCopy, pictureOfWords, wordsAgain, ...ended];
  // The copy of the post that was kept and the two pictures of the words stay. Everything that
  // showed the deleted post goes, however many steps lie between.
  expect(await Promise.all(shared.map((id) => sees(reader, id)))).toEqual([
    ...[true, true, true],
    ...ended.map(() => false),
  ]);
  // What somebody has written there stays, without the picture, and may then go to everyone.
  expect(await read(worded)).toMatchObject({ body: 'What a day' });
  expect((await sharer.call(`PATCH /api/mobile/posts/${later}`, { audience: 'everyone' })).status).toBe(200);
  for (const id of [worded, goneOn, captioned]) expect(await read(id)).not.toHaveProperty('imageUrl');
  expect(await pictured()).not.toContain(true);
  // From a post that is already deleted no new picture can be made.
  expect((await sharer.call('POST /api/mobile/posts', { ...about, idempotencyKey: 'late' })).status).toBe(
    422,
  );

  // A picture that shows both rests while the first author's account is closed.
  const below = await post(sharer, { ...about, pictureOf: kept });
  // Shows a post of the sharer's and, within it, one of the author's, so it depends on both
  // people.
  const withBoth = await post(reader, { ...picture, pictureOf: below });
  const onceMore = await post(sharer, { ...picture, pictureOf: below });
  expect((await sharer.call('POST /api/mobile/posts', { ...forAll, pictureOf: below })).status).toBe(422);
  // Open, closed and open again: the pictures of `below` go with the author's account and come
  // back with it. `below` itself has the sharer's own words and is seen throughout.
  for (const isClosed of [false, true, false]) {
    await store.run(sql`UPDATE user SET restricted = ${isClosed} WHERE id = ${author.id}`);
    const seen = [withBoth, onceMore, below].map((id) => sees(sharer, id));
    expect(await Promise.all(seen)).toEqual([!isClosed, !isClosed, true]);
  }

  // Both have reacted to and commented on a third person's post, so that the block can be checked
  // on what they left there too.
  const meeting = await post(sharer);
  for (const { id, call } of [author, reader]) {
    await call(`POST /api/mobile/posts/${meeting}/reactions`, { reaction: 'heart' });
    await store.run(sql`INSERT INTO comment (id, postId, userId, body, createdAt)
      VALUES (${`by-${id}`}, ${meeting}, ${id}, 'Hello', ${new Date()})`);
  }
  await part(store, author.id, reader.id, { block: true });
  const afterBlock = [
    sees(reader, keptCopy),
    sees(sharer, keptCopy),
    sees(reader, withBoth),
    sees(sharer, withBoth),
  ];
  // The reader loses the re-post of the author's words, and the sharer, who is blocked by nobody,
  // keeps it. The picture that the reader made of both is gone even for the sharer.
  expect(await Promise.all(afterBlock)).toEqual([false, true, false, false]);
  // Under the shared post each of the two finds just their own comment and reaction, in the
  // numbers as well as in the names. The sharer still counts two of each.
  for (const [person, username] of [
    [author, 'first_say'],
    [reader, 'reads_on'],
  ] as const) {
    const only = [{ username }];
    expect(await onlyPost(person, meeting)).toMatchObject({
      commentCount: 1,
      recentComments: only,
      topReactors: only,
    });
    expect((await person.call(`GET /api/mobile/posts/${meeting}/seers`)).body.seers).toMatchObject(only);
  }
  expect(await onlyPost(sharer, meeting)).toMatchObject({ commentCount: 2, reactions: [{ count: 2 }] });

  // Nor does a picture come back with the deletion of the account. One of the words alone stays, and can be made.
  await store.run(sql`DELETE FROM user WHERE id = ${author.id}`);
  const ofWords = await post(reader, { ...picture, pictureOf: below });
  const pictures = [pictureOfPicture, withBoth, pictureOfWords, ofWords];
  // With the account the block is gone as well, and still the pictures that show the author do not
  // return. Those that show words of the sharer's alone are there.
  expect(await Promise.all(pictures.map((id) => sees(sharer, id)))).toEqual([false, false, true, true]);
});

test('a reader learns what became of the rows held for a while, and of nothing else', async () => {
  const [author, other, reader] = await Promise.all(
    ['writes_much', 'writes_first', 'scrolls_far'].map((name) => server.person(name)),
  );
  // The reader is a friend of the author and not of `other`, so the original itself is not in the
  // feed, while its re-post is.
  for (const { id } of [other, reader]) await server.befriend(author.id, id);
  const original = await post(other, { body: 'Passed on' });
  const { postId: passedOn } = (await author.call(`POST /api/mobile/posts/${original}/rezemb`)).body;
  // One post for each thing that can happen below. The names say what becomes of them.
  const [deleted, narrowed, corrected, closed, muted, liked, answered, reworded, replaced] = [
    await post(author),
    await post(author),
    await post(author),
    await post(author),
    await post(author),
    await post(author),
    await post(author),
    await post(author),
    await post(author),
  ];
  const comment = async (id: string, body: string): Promise<string> =>
    (await other.call(`POST /api/mobile/posts/${id}/comments`, { body })).body.commentId;
  await comment(answered, 'First');
  const misspelt = await comment(reworded, 'Tee');
  const regretted = await comment(replaced, 'A secret');
  await post(author);
  // With the nine above, the re-post and the post that nothing happens to, this makes 12 rows.
  await addPost(server.app.house.store, { authorId: author.id, kind: 'birthday' });
  const { posts, ties } = await feed(reader);
  // Built as the app builds them, since the app asks with marks that it took from its own rows.
  const rows = posts.map((each) => buildRow(each, clock.now()));
  // Both lists are sorted, as their order is not what is tested. What was gone and what has
  // changed come apart from each other.
  const news = async (held = heldRows(rows)) => {
    const { gone, changed } = (await reader.call('POST /api/mobile/feed/held?tab=friends', held)).body;
    return [gone.sort(), changed.map(({ id }: Post) => id).sort()];
  };
  expect(posts).toHaveLength(12);
  // Nothing has happened yet, so nothing may be reported. Otherwise the app would fetch rows that
  // it already has.
  expect(await news()).toEqual([[], []]);
  // As older apps ask.
  expect(await news({ rows: heldRows(rows).rows.map(([id, mark]) => [id, mark]) })).toEqual([[], []]);
  await author.call(`DELETE /api/mobile/posts/${deleted}`);
  await author.call(`PATCH /api/mobile/posts/${narrowed}`, { audience: 'lock' });
  await author.call(`PATCH /api/mobile/posts/${corrected}`, { body: 'Corrected' });
  await other.call(`PATCH /api/mobile/posts/${original}`, { body: 'Corrected too' });
  await author.call(`PATCH /api/mobile/posts/${closed}`, { commentsDisabled: true });
  // Muting is the reader's own doing and touches no post, yet the row has to go.
  await reader.call(`POST /api/mobile/posts/${muted}/social`, { action: 'mute' });
  await other.call(`POST /api/mobile/posts/${liked}/reactions`, { reaction: 'heart' });
  await comment(answered, 'Second');
  await other.call(`POST /api/mobile/posts/${reworded}/comments/${misspelt}`, {
    action: 'edit',
    body: 'Tea',
  });
  await other.call(`DELETE /api/mobile/posts/${replaced}/comments/${regretted}`);
  // One comment fewer and one reaction more on the same post: the two together are as many as
  // before, and the change still has to be noticed.
  await other.call(`POST /api/mobile/posts/${replaced}/reactions`, { reaction: 'heart' });
  // The re-post counts as changed because its original was corrected; nobody touched the re-post
  // itself. The birthday and the plain post appear in neither list.
  const changed = [corrected, passedOn, closed, liked, answered, reworded, replaced].sort();
  const gone = [deleted, narrowed, muted].sort();
  expect(await news()).toEqual([gone, changed]);
  // Asked like this, every row that still stands comes back, changed or not.
  expect(await news(heldRows(rows, [], true))).toEqual([
    gone,
    posts
      .map(({ id }) => id)
      .filter((id) => !gone.includes(id))
      .sort(),
  ]);
  const thread = { idempotencyKey: 'loses-its-first', audience: 'friends', entries: ['First', 'Second'] };
  const { postId: first } = (await author.call('POST /api/mobile/posts/thread', thread)).body;
  const [row] = (await feed(reader)).posts.map((each) => buildRow(each, clock.now()));
  await author.call(`DELETE /api/mobile/posts/${first}`);
  const [{ id: second }] = (await feed(reader)).posts;
  const { body } = await reader.call('POST /api/mobile/feed/held?tab=friends', heldRows([row]));
  // The second part now leads the thread. `heirs` names the row whose place it takes, so that the
  // app can put it there instead of treating it as a new one.
  expect(body).toMatchObject({ gone: [first], changed: [{ id: second }], heirs: { [second]: first } });
  // These are not told of: the app reads anew what it holds.
  await server.befriend(reader.id, other.id);
  const { ties: withFriend } = await feed(reader);
  await other.call('POST /api/mobile/friends', { action: 'star', userId: reader.id });
  // `ties` differs before the new friendship, after it, and after the reader was starred by the
  // other. Three different values tell the app that what it holds is out of date.
  expect(new Set([ties, withFriend, (await feed(reader)).ties]).size).toBe(3);
});

test('a post carries no foreign picture, no endless address, and comes from nobody without a birthday', async () => {
  // The song is posted, and the address of the foreign picture is dropped from it without a word.
  const track = { title: 'Bait', artworkUrl: 'https://watcher.example/pixel.gif' };
  expect(await onlyPost(ali, await post(ali, { targetType: 'track', track }))).not.toHaveProperty(
    'targetCoverUrl',
  );

  const { id, call } = await server.person('no_birthday');
  const sent = { idempotencyKey: 'k', kind: 'post', audience: 'friends', body: 'Hello' };
  const endless = { ...sent, imageUrl: `/uploads/${'a'.repeat(900_000)}.webp` };
  // The address is far over the 200 characters of an upload and is refused by the schema with a
  // 400. The birth date is still there at this point, so it cannot be the reason.
  expect((await call('POST /api/mobile/posts', endless)).status).toBe(400);
  // Without a birth date neither a post nor going to sleep is accepted, though the requests
  // themselves are in order.
  await server.app.house.store.run(sql`UPDATE user SET birthDate = NULL WHERE id = ${id}`);
  expect((await call('POST /api/mobile/posts', sent)).status).toBe(422);
  expect((await call('POST /api/mobile/sleep', {})).status).toBe(422);
});

test('a thread stands where its newest part belongs, and its parts are told of together', async () => {
  const [author, friend] = [await server.person('writes_on'), await server.person('wants_alerts')];
  await server.befriend(author.id, friend.id);
  await friend.call(`POST /api/mobile/profiles/${author.id}`, { action: 'postAlert', on: true });
  // Reads two pages of a small size, so that a thread that changes its place also has to be right
  // across the border between pages.
  const order = async () => {
    const first = await feed(friend, 'limit=6');
    const rest = first.nextCursor ? await feed(friend, `limit=6&cursor=${first.nextCursor}`) : { posts: [] };
    return [...first.posts, ...rest.posts].map(({ body }) => body);
  };
  const alerts = async () =>
    (await friend.call('GET /api/mobile/notifications')).body.notifications.map(
      ({ content }: { content: string }) => content,
    );
  const thread = { idempotencyKey: 'at-once', audience: 'friends', entries: ['Thread', 'Second', 'Third'] };
  const { postId } = (await author.call('POST /api/mobile/posts/thread', thread)).body;
  // Three parts sent together bring one notice, with the words of the first.
  expect(await alerts()).toEqual(['Thread']);
  // Moves the server's clock, so that the posts lie hours apart without any waiting.
  await clock.advance(2 * HOUR);
  const later = ['1', '2', '3', '4', '5', '6', '7'];
  for (const body of later) await post(author, { body });
  const newestFirst = [...later].reverse();
  expect(await order()).toEqual([...newestFirst, 'Thread']);
  await clock.advance(2 * HOUR);
  const parts = [];
  for (const body of ['Fourth', 'Fifth']) parts.push(await post(author, { body, continuesPostId: postId }));
  expect(await order()).toEqual(['Thread', ...newestFirst]);
  // The thread has risen to the top, still shown by its first part. Of the two new parts 'Fourth'
  // is told of and 'Fifth' is not, and the notice of 'Thread' has made way.
  expect(await alerts()).toEqual(['Fourth', ...newestFirst]);
  for (const id of parts) await author.call(`DELETE /api/mobile/posts/${id}`);
  // With the new parts deleted the thread sinks back to where its remaining parts belong.
  expect(await order()).toEqual([...newestFirst, 'Thread']);
  // Whoever was told of what has gone is told of what comes in its place.
  await post(author, { body: 'Fourth, corrected', continuesPostId: postId });
  expect(await alerts()).toEqual(['Fourth, corrected', ...newestFirst]);
  // The clock is shared, and later tests count on the real time.
  clock.reset();
});

test('only its author deletes a post', async () => {
  const id = await post(ali);
  // Badr can read this post, so he learns that it is not his to delete: 403, and not the 404 of a
  // post that is hidden from him.
  expect((await badr.call(`DELETE /api/mobile/posts/${id}`)).status).toBe(403);
  expect((await ali.call(`DELETE /api/mobile/posts/${id}`)).status).toBe(200);
  expect(await sees(badr, id)).toBe(false);
});

test('sleepers collect sheep until they wake', async () => {
  // By day it would be a nap, for which there are none.
  const isDay = Math.abs(clock.date().getUTCHours() - 14) < 5;
  // The sign is reversed in these names: `Etc/GMT-12` is twelve hours ahead of UTC. At 14:00 UTC
  // it is 2 at night there, so the sleep is no nap at whatever hour the test runs.
  await reem.call('POST /api/mobile/sleep', { timeZone: isDay ? 'Etc/GMT-12' : 'UTC' });
  // As after a lost answer.
  await reem.call('POST /api/mobile/sleep', { asleep: true });
  // The repeated request said `asleep: true` and did not switch, so she sleeps on.
  expect((await reem.call('GET /api/mobile/sleep')).body).toEqual({ asleep: true });
  const asleep = (await feed(ali)).posts.find(({ kind }) => kind === 'sleep_start')!;
  const send = (person: Person) =>
    person.call(`POST /api/mobile/posts/${asleep.id}/reactions`, { reaction: 'sheep' });
  await send(ali);
  expect((await onlyPost(ali, asleep.id)).sheepBlack).toHaveLength(1);
  // Without `asleep` the request switches, and she wakes up.
  await reem.call('POST /api/mobile/sleep', {});
  expect((await feed(ali)).posts[0]).toMatchObject({
    kind: 'sleep_end',
    body: 'Woke up after 0m — got 1 sheep',
  });
  // After waking the sleep takes no more sheep. The answer says so instead of failing, as Badr may
  // have had the post before him still.
  expect((await send(badr)).body).toEqual({ reaction: null, sheepClosed: true });
  // The start of a sleep cannot be deleted, not even by the sleeper.
  expect((await reem.call(`DELETE /api/mobile/posts/${asleep.id}`)).status).toBe(403);
  expect(wakingWords(45, null)).toBe('Woke up after 45m');
  // 450 minutes are 7 hours and 30 minutes. Below an hour the hours are left out, and the 245
  // minutes of a nap, 4h 5m, get words of their own.
  expect(wakingWords(450, '12 sheep')).toBe('Woke up after 7h 30m — got 12 sheep');
  expect(wakingWords(245, null, true)).toBe('That nap got out of hand: up after 4h 5m');
});

test('taps that arrive at the same moment are one change, however far away the database is', async () => {
  // A server of its own, since its store is slowed down for good and everybody on it loses their
  // birth date.
  const remote = await startServer();
  const { store } = remote.app.house;
  const away = await remote.person('far_away');
  const friend = await remote.person('far_friend');
  await remote.befriend(away.id, friend.id);
  const id = await post(friend, { body: 'Pass it on' });
  await store.run(sql`UPDATE user SET birthDate = NULL`);
  // Every call to the database now waits 2 ms first, so two requests sent together take turns
  // between their steps. With answers at once, the first might be through before the second began,
  // and the test would show nothing.
  for (const step of ['get', 'all', 'run', 'batch'] as const) {
    const near = store[step] as (query: never) => Promise<unknown>;
    Object.assign(store, {
      [step]: (query: never) =>
        new Promise((answer) => setTimeout(answer, 2)).then(() => near.call(store, query)),
    });
  }
  const twice = (request: string, body?: object) =>
    Promise.all([away.call(request, body), away.call(request, body)]);
  await twice('POST /api/mobile/signup-profile', { gender: 'male', birthDate: '1990-01-01' });
  await twice('POST /api/mobile/sleep', {});
  await twice(`POST /api/mobile/posts/${id}/rezemb`);
  const own = (await feed(away)).posts.filter(({ authorId }) => authorId === away.id);
  // Everything was sent twice and is there once, newest first. Had the second request for sleep
  // been taken as a switch, a waking would stand here too.
  expect(own.map(({ kind }) => kind)).toEqual(['post', 'sleep_start', 'joined']);

  // A re-post that was deleted can be made again.
  await away.call(`DELETE /api/mobile/posts/${own[0].id}`);
  // The limit of one re-post holds for those that exist. After the deletion a new one is made,
  // again once for two requests.
  const [again] = await twice(`POST /api/mobile/posts/${id}/rezemb`);
  expect(await sees(away, again.body.postId)).toBe(true);

  // A try that was stuck on its way does not bring back what was undone since.
  const share = () => away.call(`POST /api/mobile/posts/${id}/rezemb`, undefined, { [KEY_HEADER]: 'share' });
  await share();
  await away.call(`DELETE /api/mobile/posts/${id}/rezemb`);
  await share();
  expect((await away.call(`GET /api/mobile/posts/${id}/rezemb`)).body.rezembId).toBeUndefined();
  await remote.stop();
});

test('one game is played at a time', async () => {
  const playing = { targetType: 'game', body: '' };
  const first = await post(badr, { ...playing, targetId: '301' });
  const second = await post(badr, { ...playing, targetId: '302' });
  // Starting the second game ended the first, after no whole minute.
  expect(await onlyPost(badr, first)).toMatchObject({ playSessionActive: false, playSessionMinutes: 0 });
  expect(await onlyPost(badr, second)).toMatchObject({ playSessionActive: true });
  expect((await badr.call('GET /api/mobile/playing')).body).toEqual({ playing: true });
  const yesterday = new Date(clock.now() - 24 * HOUR);
  await server.app.house.store.run(sql`UPDATE post SET createdAt = ${yesterday} WHERE id = ${second}`);
  const forgotten = (await badr.call(`GET /api/mobile/posts/${second}`)).body.post;
  // A session that nobody ended does not run on for a day: it counts as over, with 720 minutes,
  // which is 12 hours.
  expect(forgotten).toMatchObject({ playSessionActive: false, playSessionMinutes: 720 });
  expect((await badr.call('GET /api/mobile/playing')).body).toEqual({ playing: false });
  // There is no session left to end, and the request does not start one either.
  await badr.call('POST /api/mobile/playing', {});
  expect((await badr.call('GET /api/mobile/playing')).body).toEqual({ playing: false });
});

test('blocks work in both directions, and a restricted reader is out', async () => {
  const open = await post(badr, { audience: 'everyone' });
  const other = await server.person('passer_by');
  expect((await other.call(`GET /api/mobile/posts/${open}/seers`)).status).toBe(200);
  const { store } = server.app.house;
  // Badr has blocked the passer-by and not the other way round. The post is for everyone and was
  // open to the same person just before.
  await store.run(sql`INSERT INTO block (userId, blockedId) VALUES (${badr.id}, ${other.id})`);
  expect((await other.call(`GET /api/mobile/posts/${open}/seers`)).status).toBe(404);
  await restrict(store, other.id);
  // A closed account is turned away from the feed as a whole, with a 403 and not with an empty
  // page.
  expect((await other.call('GET /api/mobile/feed')).status).toBe(403);
});

test('the composer offers no friend who has died or whose account is closed', async () => {
  const people = await Promise.all(['late_one', 'late_two', 'late_three'].map((name) => server.person(name)));
  const { store } = server.app.house;
  for (const { id } of people) await server.befriend(ali.id, id);
  // One has died, one has a closed account, and the third is an ordinary friend. All three names
  // begin alike, so the search for 'late' would offer them all if nobody were left out.
  await writeProfile(store, people[0].id, sql`memorial = 'her'`);
  await restrict(store, people[1].id);
  const offered = async (path: string) => (await ali.call(`GET /api/mobile/compose/${path}`)).body;
  expect(await offered('mentions?q=late')).toMatchObject([{ username: 'late_three' }]);
  const ids = (await offered('friends')).map(({ id }: { id: string }) => id);
  expect(people.map(({ id }) => ids.includes(id))).toEqual([false, false, true]);
});

test('the composer finds titles, places and stickers', async () => {
  const get = async (path: string) => (await ali.call(`GET /api/${path}`)).body;
  expect(await get('mobile/compose/candidates?kind=watching&source=show&q=kites')).toMatchObject([
    { targetType: 'show', targetId: '201', posterPath: '/201.webp' },
  ]);
  // With nothing typed the list is cut at `TITLES_SHOWN`, and films and shows both count for a
  // quote.
  expect(await get('mobile/compose/candidates?kind=quote&q=')).toHaveLength(20);
  // Finds Reem by the name she was given in the test of the search, typed without its accent.
  expect(await get('mobile/compose/mentions?q=renee')).toMatchObject([{ username: 'reem_three' }]);

  // Without a position there is nothing to search around, and the answer asks for one.
  expect(await get('place-search?q=cafe&lang=en')).toMatchObject({ needsLocation: true });
  // The name is found without its accent, and the distance is there because a position was sent.
  const [cafe] = (await get('place-search?q=palm+cafe&lat=24.71&lng=46.68&lang=en')).results;
  expect(cafe).toMatchObject({ name: 'Palm Café', distance: expect.any(Number) });

  await ali.call('POST /api/mobile/sticker-packs', { packId: 'desert' });
  const { packs } = await get('stickers/catalog');
  // Both packs of the catalogue count as added, though Ali asked for one: the other was his
  // already.
  expect(packs.map(({ added }: { added: boolean }) => added)).toEqual([true, true]);
});
