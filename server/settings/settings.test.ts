/*
 * Tests the settings through real requests to one started server. The tests share its store,
 * outbox and clock, so letters pile up and time moved forward in one test stays so for the next.
 * Most therefore create members of their own, and those that read codes from the outbox depend on
 * the order in which letters were sent. The two tables at the top cover commands that are stored
 * and commands that are refused; the longer tests follow sign-ins, addresses, usernames and the
 * export over several steps.
 */
import { strFromU8, unzipSync } from 'fflate';
import { afterAll, expect, test, vi } from 'vitest';
import { KEY_HEADER } from '@/core/outgoing/key';
import { LOUNGE } from '@/lounge/loungeTypes';
import { TRIES_A_MINUTE } from '../account/tries';
import { clock, DAY, MINUTE } from '../base/clock';
import { DEMO_PASSWORD } from '../demo/people';
import { type Call, startServer } from '../testing';
import { addPost } from '../timeline/posts';
import { switchFeature } from './settings';

const server = await startServer();
const { store, outbox } = server.app.house;
afterAll(() => server.stop());

const send = (who: { call: Call }, command: object) => who.call('POST /api/mobile/settings', command);
const settingsOf = async (who: { call: Call }) => (await who.call('GET /api/mobile/settings')).body;
const profile = (input: object) => ({ action: 'profile', input });

const plain = await server.person('plain_one');
const limited = await server.person('limited_one');
// These three rights default to true in `rightsOf`, so they must be switched off for the refusals
// below. The team limit needs no switch, for an account that is no supporter has a limit of 1.
for (const name of ['public_profile', 'travel_mode', 'username_change'])
  await switchFeature(store, name, false, limited.id);

// Some rows send what is stored differently. In the second phone number the invisible direction
// marks vanish and the no-break space becomes a plain one, while the special hyphens stay. A name
// made of nothing but invisible characters ends up empty, and a birth date in Arabic digits is
// read back as 1990-02-03.
test.each<[object, object]>([
  [
    profile({ displayName: 'Noura', phoneNumber: '+966 55 123 4567' }),
    { profile: { displayName: 'Noura', phoneNumber: '+966 55 123 4567' } },
  ],
  [
    profile({ phoneNumber: '\u202a+966\u00a055\u2011123\u20114567\u202c' }),
    { profile: { phoneNumber: '+966 55\u2011123\u20114567' } },
  ],
  [profile({ displayName: '\u202eNou\nra\u2066' }), { profile: { displayName: 'Nou ra' } }],
  [profile({ displayName: '\u3164\u200b' }), { profile: { displayName: '' } }],
  [
    profile({ birthDate: '١٩٩٠-٠٢-٠٣', soccerTeam: 'Club 1905' }),
    { extras: { birthDate: '1990-02-03', soccerTeam: 'Club 1905' } },
  ],
  [profile({ travelMode: true, travelCity: 'Paris' }), { extras: { travelMode: true, travelCity: 'Paris' } }],
  [{ action: 'presets', presets: { gym: 'Iron' } }, { extras: { locationPresets: { gym: 'Iron' } } }],
  [
    { action: 'bubbleStyle', border: '#188cb5', glitter: true },
    { privacy: { bubbleBorder: '#188cb5', bubbleGlitter: true } },
  ],
  [{ action: 'genres', movie: [3, 1], tv: [] }, { extras: { preferredMovieGenreIds: [3, 1] } }],
  [{ action: 'favorite', kind: 'movie', id: 101 }, { extras: { favoriteMovie: { id: '101' } } }],
  [{ action: 'detectCity', latitude: 21.5, longitude: 39.2 }, { extras: { homeCity: 'Jeddah' } }],
  [{ action: 'privacy', isPrivate: true }, { privacy: { isPrivate: true } }],
  [{ action: 'shareCardUsername', show: false }, { privacy: { shareCardUsername: false } }],
  [{ action: 'allowRezemb', allow: false }, { privacy: { allowRezemb: false } }],
  [{ action: 'allowFriendRequests', allow: false }, { privacy: { allowFriendRequests: false } }],
  [{ action: 'showCircleAdds', show: true }, { privacy: { showCircleAdds: true } }],
  [{ action: 'postAlerts', on: false }, { profile: { postAlerts: false } }],
])('%j is read back', async (command, shown) => {
  expect((await send(plain, command)).status).toBe(200);
  // Compares only the parts that a row names, because the rows share one member and the choices of
  // earlier rows are still there.
  expect(await settingsOf(plain)).toMatchObject(shown);
});

test.each<[object, number]>([
  [profile({ bio: 'New', birthDate: '1990-0' }), 400],
  [profile({ bio: 'New', phoneNumber: '05' }), 400],
  [{ action: 'bubbleStyle', border: '#ff', glitter: true }, 400],
  [profile({ soccerTeams: ['Club 1905', 'Oasis Rovers'] }), 403],
  [profile({ travelMode: true }), 403],
  [{ action: 'privacy', isPrivate: false }, 403],
  [{ action: 'teamReplyProfileTappable', tappable: false }, 403],
  [{ action: 'username', username: 'other_name' }, 403],
  [{ action: 'emailRequest', email: 'a@gmial.com' }, 422],
  [{ action: 'emailConfirm', code: '000000' }, 422],
  [{ action: 'password', currentPassword: 'wrong', newPassword: 'long enough' }, 422],
])('%j is refused with a sentence and stores nothing', async (command, status) => {
  // The first two rows pair a valid bio with a half-written field. Equal settings before and after
  // prove that the valid part was not stored by itself.
  const before = await settingsOf(limited);
  expect(await send(limited, command)).toMatchObject({
    status,
    body: { error: expect.stringMatching(/\.$/) },
  });
  expect(await settingsOf(limited)).toEqual(before);
});

test('the rights beside the commands are asked too', async () => {
  // His gender bars him from the filter, and he is neither staff, as the note and the hidden views
  // demand, nor allowed the export of photos.
  const { call } = await server.person('some_man', { gender: 'male' });
  const answers = await Promise.all([
    call('POST /api/mobile/end-notes', { main: 'a', sub: 'b' }),
    call('POST /api/mobile/settings/girls-only-access', { enabled: true }),
    call('POST /api/mobile/preferences', { settings: { hideViewsFromNonFriends: true } }),
    call('GET /api/export/photos'),
  ]);
  expect(answers.map(({ status }) => status)).toEqual([403, 403, 403, 403]);
});

test('a new password and a new address each end the other sign-ins', async () => {
  const owner = await server.person('careful');
  const elsewhere = server.client();
  const signIn = (password: string) =>
    elsewhere('POST /api/auth/sign-in/username', { username: 'careful', password });
  // Opens the session that the change of password has to end.
  await signIn(DEMO_PASSWORD);
  const change = { action: 'password', currentPassword: DEMO_PASSWORD, newPassword: 'another one' };
  // While the old one is found right, which takes a while, it is changed.
  const { password } = await server.app.house.auth.$context;
  // Taken before the spy is set, so that the mock below can still call the real check.
  const { verify } = password;
  // Replaces one call only; later checks run the real function again. The change is made after the
  // old password was found right but before the sign-in hears of it.
  vi.spyOn(password, 'verify').mockImplementationOnce(async (typed) => {
    const isRight = await verify(typed);
    expect((await send(owner, change)).status).toBe(200);
    return isRight;
  });
  // The check itself answered yes, yet the sign-in must fail, as the password changed in the
  // meantime.
  expect((await signIn(DEMO_PASSWORD)).status).toBe(401);
  // Once more, as after a lost answer.
  expect((await send(owner, change)).status).toBe(200);
  // The session from before the change is gone. The next sign-in opens a fresh one, which the new
  // address has to end in its turn.
  expect((await elsewhere('GET /api/mobile/settings')).status).toBe(401);
  expect((await signIn('another one')).status).toBe(200);

  // Sent twice by a phone whose line has died.
  const move = { action: 'emailRequest', email: ' New@mail.example ' };
  // Both requests bear the same key, so the second must not send another letter; the list of
  // exactly two recipients below would show it.
  for (let tries = 0; tries < 2; tries += 1)
    await owner.call('POST /api/mobile/settings', move, { [KEY_HEADER]: 'one-move' });
  const confirm = async (code: string) => (await send(owner, { action: 'emailConfirm', code })).body;
  // Searches the outbox of the whole file, so a letter about an address sent by an earlier test
  // would shift the positions used here.
  const letters = () => outbox.letters.filter(({ subject }) => /email address/.test(subject));
  // A mistyped one counts once, however often it comes.
  for (let tries = 0; tries < 11; tries += 1) expect((await confirm('1')).error).toContain('not right');
  // Each code as after a lost answer, too.
  for (let tries = 0; tries < 2; tries += 1) {
    // The first code went to the old address. Accepting it sends the second code to the new one,
    // which is stored trimmed and in small letters.
    expect(await confirm(letters()[0].secret)).toEqual({ ok: true, codeSentTo: 'new@mail.example' });
  }
  expect(letters().map(({ to }) => to)).toEqual(['careful@demo.example', 'new@mail.example']);
  // One code is not enough: the address stays until the second is confirmed too.
  expect((await settingsOf(owner)).user.email).toBe('careful@demo.example');
  for (let tries = 0; tries < 2; tries += 1) expect(await confirm(letters()[1].secret)).toEqual({ ok: true });
  expect((await settingsOf(owner)).user.email).toBe('new@mail.example');
  expect((await elsewhere('GET /api/mobile/settings')).status).toBe(401);
});

test('an address that is only asked for keeps nobody from it, nor does a sign-up that only names it', async () => {
  const [owner, stranger] = [await server.person('moving_in'), await server.person('wrong_letter')];
  const email = 'sought@mail.example';
  const ask = (who: { call: Call }) => send(who, { action: 'emailRequest', email });
  // Takes the newest letter, whoever it was for, so each confirmation has to follow directly on
  // the step that sent its code.
  const confirm = (who: { call: Call }) =>
    send(who, { action: 'emailConfirm', code: outbox.letters.at(-1)!.secret });
  await ask(stranger);
  // The stranger confirms only the code sent to their old address and never the one sent to the
  // address sought, so their move stays unfinished.
  await confirm(stranger);
  const details = { email, username: 'only_named', name: 'only_named', password: 'a-long-one' };
  const headers = { 'x-kdl-age-confirmed-13-plus': 'true' };
  // This sign-up names the same address but never confirms it.
  expect((await server.client()('POST /api/auth/sign-up/email', details, headers)).status).toBe(200);
  await ask(owner);
  // The first call proves the old mailbox, the second the new one, and only then does the address
  // move.
  await confirm(owner);
  await confirm(owner);
  expect((await settingsOf(owner)).user.email).toBe(email);
  // Now that the owner has confirmed the address, it is taken, and even asking for it is refused.
  expect((await ask(stranger)).status).toBe(409);
});

test('who has lost the old mailbox confirms by the new one alone, once the support allows it', async () => {
  const owner = await server.person('lost_box');
  await switchFeature(store, 'email_code_to_new_address', true, owner.id);
  await send(owner, { action: 'emailRequest', email: 'found@mail.example' });
  const { to, secret } = outbox.letters.at(-1)!;
  // The only letter goes straight to the new address, and the answer to its code names no further
  // mailbox, unlike in the ordinary move.
  expect(to).toBe('found@mail.example');
  expect((await send(owner, { action: 'emailConfirm', code: secret })).body).toEqual({ ok: true });
  expect((await settingsOf(owner)).user.email).toBe(to);
});

test('guesses at the password are counted together, here and in the lounge', async () => {
  const thief = await server.person('a_thief');
  const login = { action: 'login', username: 'a_thief', password: 'wrong' };
  // Uses up the whole minute's tries in the lounge, with wrong passwords.
  await Promise.all(Array.from({ length: TRIES_A_MINUTE }, () => thief.call(`POST ${LOUNGE}`, login)));
  const change = { action: 'password', currentPassword: DEMO_PASSWORD, newPassword: 'another one' };
  // The password sent here is right, so the 429 can only come from the tries counted in the
  // lounge.
  expect((await send(thief, change)).status).toBe(429);
  // The same request passes once the minute is over.
  await clock.advance(MINUTE);
  expect((await send(thief, change)).status).toBe(200);
});

test('a former username leads to its owner, signs them in, and is kept for 30 days', async () => {
  const [owner, other] = [await server.person('old_name'), await server.person('envious')];
  // The phone asks again, for it had no answer.
  const change = { action: 'username', username: '\u200eNew_Name' };
  // The key is the same each time, so a repeat gets its answer without counting as another change.
  // Otherwise fewer changes would be left below.
  const ask = () => owner.call('POST /api/mobile/settings', change, { [KEY_HEADER]: 'one-change' });
  expect([(await ask()).status, (await ask()).status]).toEqual([200, 200]);
  expect((await settingsOf(owner)).usernameChange).toMatchObject({
    changesLeft: 2,
    held: [{ username: 'old_name' }],
  });
  // Refused although two changes are left, so that number is not the only condition.
  expect((await send(owner, { action: 'username', username: 'third_name' })).status).toBe(403);
  // Somebody else who asks for the former name is led to the new one.
  expect((await other.call('GET /api/mobile/profiles/old_name')).raw.body).toContain('new_name');
  const account = { username: 'Old_name', password: DEMO_PASSWORD };
  const signedIn = async () =>
    (await server.client()('POST /api/auth/sign-in/username', account)).body.user?.id;
  expect(await signedIn()).toBe(owner.id);
  // For as long as the name is held, nobody else can take it.
  expect((await send(other, { action: 'username', username: 'old_name' })).status).toBe(409);
  // One day past the 30 for which a former name is kept.
  await clock.advance(31 * DAY);
  expect((await send(other, { action: 'username', username: 'old_name' })).status).toBe(200);
  // Both members have the same password, so it is the username alone that decides who is signed
  // in.
  expect(await signedIn()).toBe(other.id);
});

const unzip = (zip: Buffer): Record<string, string> =>
  Object.fromEntries(Object.entries(unzipSync(zip)).map(([name, bytes]) => [name, strFromU8(bytes)]));

test("an export holds the person's posts and photos, nothing of others and no secret", async () => {
  const owner = await server.person('exporter', { image: '/uploads/demo/people/layla_n.webp' });
  const friend = await server.person('a_friend');
  await server.befriend(owner.id, friend.id);
  // The owner's text must turn up in the export. What the friend writes or receives contains the
  // word Their, which the check at the end searches for.
  const id = await addPost(store, { authorId: owner.id, kind: 'post', body: 'كلامي' });
  await addPost(store, { authorId: friend.id, kind: 'post', body: 'Their post' });
  expect((await friend.call(`POST /api/mobile/posts/${id}/comments`, { body: 'Their comment' })).status).toBe(
    200,
  );

  const staff = await server.person('the_staff', { role: 'management' });
  for (const [member, body] of [
    [owner, 'For you'],
    [friend, 'Their answer'],
  ] as const) {
    // The member opens the thread first, for the staff need its id to answer. Both threads get an
    // answer, but only the owner's may be exported.
    const { threadId } = (await member.call('POST /api/mobile/support', { action: 'open' })).body;
    await staff.call(`POST /api/mobile/support/${threadId}`, { action: 'send', body });
  }

  await owner.call('POST /api/mobile/titles/movie/107', { action: 'rating', score: 8 });

  const files = unzip((await owner.call('GET /api/export')).raw.rawPayload);
  expect(JSON.parse(files['data/post.json'])).toMatchObject([{ body: 'كلامي' }]);
  expect(JSON.parse(files['data/tracking.json'])).toMatchObject([{ title: 'Midnight Tram', rating: 8 }]);
  expect(JSON.parse(files['data/supportMessage.json'])).toMatchObject([{ body: 'For you' }]);
  // A WebP file bears these letters in its header, so they show that the picture itself was packed
  // and not just its name.
  expect(files['photos/people/layla_n.webp']).toContain('WEBP');
  // Looks at the names of the files, whereas the next line searches their contents.
  expect(Object.keys(files).join()).not.toMatch(/session|account/);
  expect(Object.values(files).join()).not.toMatch(/Their|a_friend/);

  // The export of photos alone needs this right, which an ordinary account lacks.
  await switchFeature(store, 'bulk_photos', true, owner.id);
  const photos = unzip((await owner.call('GET /api/export/photos')).raw.rawPayload);
  // An exact comparison, so this archive holds the photo and no data files.
  expect(Object.keys(photos)).toEqual(['photos/people/layla_n.webp']);
});
