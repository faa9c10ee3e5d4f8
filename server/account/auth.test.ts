/*
 * Plays sign-up, sign-in, mailed codes, second factors, password resets and sign-out through HTTP
 * calls against a running server. Most tests share that server, with its accounts, its outbox and
 * a clock that only moves forward, so they depend on their order: later ones meet the account
 * `salma_r` of the first, and the last one closes the shared server. Letters are not sent but read
 * from the outbox, which is where the codes and links come from. Tests that need other settings
 * start a server of their own and stop it themselves.
 */
import { createHmac } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { clock, DAY, HOUR } from '../base/clock';
import { sql } from '../base/sql';
import { base32, DEMO_PASSWORD, DEMO_TOTP_SECRET } from '../demo/people';
import { restrict } from '../people/friends';
import { type Call, cookieOf, startServer, type TestServer } from '../testing';
import { countTry } from './tries';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.stop());

const SESSION = 'GET /api/auth/get-session?disableCookieCache=true';
// As it comes out of an Arabic text.
const signUp = {
  email: '\u200eSalma@example.com',
  password: 'a-long-١۲٣',
  name: 'salma_r',
  username: 'salma_r',
};
/**
 * Without these headers a sign-up is refused with 'Please confirm your age first.' The gender is
 * stored from here too: the first test finds it answered before any profile is sent.
 */
const confirmed = { 'x-kdl-age-confirmed-13-plus': 'true', 'x-zemb-signup-gender': 'female' };
/**
 * The newest letter, whoever it went to, holding a code or a link. Read it before another call can
 * send one.
 */
const lastSecret = () => server.app.house.outbox.letters.at(-1)!.secret;
/**
 * Signs in anew with each call and takes the mark from the cookies of the answer; undefined if
 * none was set.
 */
const markOf = async (call: Call, username: string) => {
  const { raw } = await call('POST /api/auth/sign-in/username', { username, password: DEMO_PASSWORD });
  return raw.cookies.find(({ name }) => name === 'zemb_mark')?.value;
};

test('signing up, with every call repeated after a lost connection', async () => {
  // Each round is a client without cookies that sends the same details. The second must get a
  // session as well, and not hear that the address is taken.
  for (const _ of [1, 2]) {
    // The cookies were lost with the first answer.
    const device = server.client();
    expect(await device('POST /api/auth/sign-up/email', signUp, confirmed)).toMatchObject({ status: 200 });
    expect((await device(SESSION)).body).toMatchObject({ user: { emailVerified: false } });
  }
  const call = server.client();
  // Lower case, and without the invisible direction mark in front of the address in `signUp`: both
  // spellings have to lead to one account.
  const proof = { email: 'salma@example.com', otp: lastSecret() };
  // A computer has other digits than an Arabic keyboard.
  for (const password of [signUp.password, 'a-long-123']) {
    // The second round sends a code that has done its work already, and is still told 200.
    expect((await call('POST /api/auth/email-otp/verify-email', proof)).status).toBe(200);
    expect((await call('POST /api/auth/sign-in/email', { ...signUp, password })).status).toBe(200);
  }
  // Only the right code may be repeated. Another one is refused even though the address is
  // confirmed by now.
  expect((await call('POST /api/auth/email-otp/verify-email', { ...proof, otp: '000000' })).status).toBe(400);

  expect((await call(SESSION)).body).toMatchObject({
    user: { email: 'salma@example.com', emailVerified: true },
    session: { ipAddress: '', userAgent: '' },
  });
  // The gender came with the headers of the sign-up; the birthday has not been asked yet.
  expect((await call('GET /api/mobile/bootstrap')).body).toMatchObject({
    needsBirthDate: true,
    answered: { gender: true },
  });
  await call('POST /api/mobile/signup-profile', { locale: 'en', gender: 'female', birthDate: '1990-02-28' });
  expect((await call('GET /api/mobile/bootstrap')).body.needsBirthDate).toBe(false);

  // The form of the app checks the age; a call without the form is held to it as well.
  const young = { gender: 'female', birthDate: `${new Date().getFullYear() - 15}-01-01` };
  // Born on 1 January fifteen years ago, they are fifteen on whatever day the test runs. The
  // birthday accepted above does not help: a later one that is too young restricts the account all
  // the same.
  expect((await call('POST /api/mobile/signup-profile', young)).status).toBe(422);
  // The restriction has ended the session, and `salma_r` stays restricted for the rest of the
  // tests. Her name and address remain taken, which the next test builds on.
  expect((await call(SESSION)).body).toBeNull();
});

test('sign-ups are refused in whole sentences', async () => {
  const call = server.client();
  const policy = async () => (await call('GET /api/mobile/auth-policy')).body;
  expect(await policy()).toEqual({ minimumSignupUsernameLength: 3, referralPrompt: 'hidden' });
  // A single invitation in the table is enough to make a code compulsory for everybody.
  await server.app.house.store.run(sql`INSERT INTO invitation VALUES ('garden', '2026-01-01')`);
  expect(await policy()).toMatchObject({ referralPrompt: 'required' });
  // Stored as 'garden' and sent in capitals: the case of a code does not count, as the sign-up at
  // the end of this test shows.
  const invited = { ...confirmed, 'x-kdl-referral-code': 'GARDEN' };
  // Each body is laid over `signUp`, so a row names only what differs. The empty one repeats her
  // address, and the second has a new address but still her username.
  const refusals: [body: object, headers: Record<string, string>, error: string][] = [
    [{}, invited, 'There is already an account with that email address.'],
    [{ email: 'b@example.com' }, invited, 'That username is taken. Please choose another.'],
    ...['zemb_support', 'moderator'].map((username): [object, Record<string, string>, string] => [
      { email: 'b@example.com', username },
      invited,
      'That username is taken. Please choose another.',
    ]),
    [
      { email: 'b@example.com', username: 'Bad Name' },
      confirmed,
      'Use 3–24 lowercase letters, numbers, or _.',
    ],
    [{ email: 'b@example', username: 'fine_name' }, invited, 'That is not an email address.'],
    [{ email: 'b@example.com', username: 'fine_name' }, {}, 'Please confirm your age first.'],
    [
      { email: 'b@example.com', username: 'fine_name' },
      confirmed,
      'An invitation code is required to join Zemb.',
    ],
    [
      { email: 'b@example.com', username: 'fine_name' },
      { ...confirmed, 'x-kdl-referral-code': 'NOPE' },
      'That invitation code is not valid.',
    ],
  ];
  for (const [body, headers, error] of refusals) {
    const answer = await call('POST /api/auth/sign-up/email', { ...signUp, ...body }, headers);
    expect(answer.body.error).toBe(error);
    expect(answer.status).toBeLessThan(500);
    expect(answer.status).not.toBe(401);
  }
  const guest = { ...signUp, email: 'b@example.com', username: 'fine_name' };
  // The refused rows used this very address and name, so a refusal must not have reserved either.
  expect((await call('POST /api/auth/sign-up/email', guest, invited)).status).toBe(200);
  // Otherwise the later tests, which sign up without a code, would be refused.
  await server.app.house.store.run(sql`DELETE FROM invitation`);
});

test('whoever mistyped their address signs up anew under the same name, and nobody else takes it', async () => {
  // A new client each time, so no cookie connects the tries: the device header alone tells who
  // comes back.
  const signUpAs = async (email: string, device: string) => {
    const details = { email, password: 'a-long-one', name: 'rana_s', username: 'rana_s' };
    const headers = { ...confirmed, 'x-zemb-signup-device': device };
    return (await server.client()('POST /api/auth/sign-up/email', details, headers)).status;
  };
  // The first try holds `rana_s` without confirming it. A stranger's device gets 422 for the name,
  // while the same device may take it along to the corrected address.
  const tries: [email: string, device: string, status: number][] = [
    ['rana@exmaple.com', 'her-phone', 200],
    ['other@example.com', 'a-stranger', 422],
    ['rana@example.com', 'her-phone', 200],
  ];
  for (const [email, device, status] of tries) expect(await signUpAs(email, device)).toBe(status);
  const proof = { email: 'rana@example.com', otp: lastSecret() };
  expect((await server.client()('POST /api/auth/email-otp/verify-email', proof)).status).toBe(200);
  // Once the address is confirmed the name is settled, and even her own device can no longer move
  // it.
  expect(await signUpAs('rana@another.example', 'her-phone')).toBe(422);
});

test('a sign-up that is never confirmed gives its name and address back', async () => {
  // The password differs between the tries on purpose: the same details sent again would pass as a
  // repeated call, as in the first test.
  const signUpWith = async (password: string) => {
    const details = { ...signUp, email: 'wanted@example.com', username: 'wanted_one', password };
    return (await server.client()('POST /api/auth/sign-up/email', details, confirmed)).status;
  };
  expect(await signUpWith('of a stranger')).toBe(200);
  // After two days the unconfirmed sign-up still holds the name, and after four it does not: the
  // limit lies in between.
  await clock.advance(2 * DAY);
  expect(await signUpWith('of a friend')).toBe(422);
  await clock.advance(2 * DAY);
  expect(await signUpWith('of a friend')).toBe(200);
});

test('whoever confirms a sign-up by a sign-in code hears that its password is gone, and has the link to a new one', async () => {
  const call = server.client();
  const email = 'left_early@example.com';
  await call('POST /api/auth/sign-up/email', { ...signUp, email, username: 'left_early' }, confirmed);
  // Asks for a code, reads it from the newest letter and signs in with it at once.
  const enterByCode = async () => {
    await call('POST /api/auth/email-otp/send-verification-otp', { email, type: 'sign-in' });
    return (await call('POST /api/auth/sign-in/email-otp', { email, otp: lastSecret() })).body;
  };
  expect(await enterByCode()).toMatchObject({ needsPassword: true });
  // The sign-in itself has sent another letter, so the newest secret is no longer the code but the
  // link to a new password.
  const link = new URL(lastSecret());
  // The token is the last part of the link's path.
  const token = link.pathname.split('/').at(-1);
  // The second time as after a lost answer.
  for (const _ of [1, 2]) {
    const answer = await call('POST /api/auth/reset-password', { newPassword: 'brand-new-one', token });
    expect(answer.status).toBe(200);
  }
  const signIn = { email, password: 'brand-new-one' };
  expect((await call('POST /api/auth/sign-in/email', signIn)).status).toBe(200);
  // With a password set, a code signs in without the hint.
  expect(await enterByCode()).not.toHaveProperty('needsPassword');
});

test.each([
  ['sign-in/email', 'email'],
  ['sign-in/username', 'username'],
  ['sign-in/email-otp', 'email'],
  ['email-otp/send-verification-otp', 'email'],
])('%s refuses a name that nobody can have', async (path, field) => {
  // One body serves all four paths: each takes the fields it knows. At about 900 kB it stays below
  // Fastify's usual limit of 1 MiB, so the refusal is the route's own 400 and not a 413 for the
  // size.
  const body = {
    [field]: `${'a'.repeat(900_000)}@example.com`,
    password: 'guess',
    otp: '1',
    type: 'sign-in',
  };
  expect((await server.client()(`POST /api/auth/${path}`, body)).status).toBe(400);
});

test('an unverified account gets a session and a code', async () => {
  const { call } = await server.person('not_yet', { note: 'unverified' });
  expect((await call(SESSION)).body.user).toMatchObject({ emailVerified: false });
  // The session exists, but the app's own routes stay shut until the address is confirmed. The
  // same call passes two lines further down.
  expect((await call('GET /api/mobile/bootstrap')).status).toBe(403);
  await call('POST /api/auth/email-otp/verify-email', { email: 'not_yet@demo.example', otp: lastSecret() });
  expect((await call('GET /api/mobile/bootstrap')).status).toBe(200);
});

test('who asks for a new password by their username hears what is missing', async () => {
  const asked = await server.client()('POST /api/auth/request-password-reset', { email: 'salma_r' });
  expect(asked.body.error).toBe('That is not an email address.');
});

test('a code by mail signs in, also in Arabic digits, and tells nobody who has an account', async () => {
  await server.person('coded_in');
  const call = server.client();
  const ask = (email: string) =>
    call('POST /api/auth/email-otp/send-verification-otp', { email, type: 'sign-in' });
  const known = await ask('coded_in@demo.example');
  const otp = lastSecret();
  // The answer is the same for an address without an account, and the next line shows that no
  // letter went out for it.
  expect((await ask('nobody@demo.example')).body).toEqual(known.body);
  expect(lastSecret()).toBe(otp);
  // Each digit picks the Arabic one at its own index, so 407 becomes ٤٠٧.
  const typed = otp.replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'[Number(digit)]);
  const enter = () =>
    call('POST /api/auth/sign-in/email-otp', { email: 'coded_in@demo.example', otp: typed });
  await enter();
  // The session proves that the code was accepted in Arabic digits.
  expect((await call(SESSION)).body.user.username).toBe('coded_in');
  // As after a lost answer: it opens nothing more, but it was no wrong one either.
  expect((await enter()).body.error).toBe('That code has expired. Please ask for a new one.');
});

test('two factors: the password alone signs nobody in', async () => {
  const { call } = await server.person('two_keys', { note: 'two-factor' });
  expect((await call(SESSION)).body).toBeNull();
  // The message is about the code and not about a lacking sign-in: the server remembers that the
  // password was right.
  expect((await call('POST /api/auth/two-factor/verify-totp', { code: '000000' })).body.error).toBe(
    'That code is not right. Please try the next one.',
  );
  const email = 'two_keys@demo.example';
  await call('POST /api/auth/email-otp/send-verification-otp', { email, type: 'sign-in' });
  // A code by mail does not replace the authenticator, even when it is correct.
  expect((await call('POST /api/auth/sign-in/email-otp', { email, otp: lastSecret() })).status).toBe(403);
  // Begins again with the password, as the authenticator's code completes a sign-in by password.
  await call('POST /api/auth/sign-in/username', { username: 'two_keys', password: DEMO_PASSWORD });

  // What an authenticator app computes (TOTP): the number of 30-second steps since 1970, as eight
  // bytes with the highest first, signed with the shared secret.
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(Math.floor(Date.now() / 30_000)));
  const digest = createHmac('sha1', DEMO_TOTP_SECRET).update(counter).digest();
  // The last four bits of the 20-byte digest say where to read four bytes. At most that is 15, so
  // bytes 15 to 18, still inside. The top bit is dropped to keep the number positive, and the last
  // six decimal digits are the code: 1 234 005 678 gives 005678, which needs the padding.
  const code = String((digest.readUInt32BE(digest[19] & 15) & 0x7fffffff) % 1_000_000).padStart(6, '0');
  // Apps show the code in two groups, and people type the gap as well.
  const asShown = `${code.slice(0, 3)} ${code.slice(3)}`;
  expect((await call('POST /api/auth/two-factor/verify-totp', { code: asShown })).status).toBe(200);
  expect((await call(SESSION)).body).toMatchObject({
    user: { username: 'two_keys' },
    session: { withCode: true },
  });

  // Somebody who knows the password and has read the code off the screen comes too late: each code
  // opens one sign-in, even while its time still runs.
  const onlooker = server.client();
  await onlooker('POST /api/auth/sign-in/username', { username: 'two_keys', password: DEMO_PASSWORD });
  expect((await onlooker('POST /api/auth/two-factor/verify-totp', { code })).body.error).toBe(
    'That code was used already. Please wait for the next one.',
  );
  // Six bytes are 48 bits, which make ten letters of five bits, the last filled up with two zero
  // bits. The '=' signs that the standard allows at the end are left out.
  expect(base32('foobar')).toBe('MZXW6YTBOI');
});

test('wrong codes of an authenticator end the sign-in, and then lock it for a while', async () => {
  const { call } = await server.person('slow_clock', { note: 'two-factor' });
  // Begins with the password, sends `tries` different codes one after the other, and returns what
  // the last of them was told.
  const saidOf = async (tries: number) => {
    await call('POST /api/auth/sign-in/username', { username: 'slow_clock', password: DEMO_PASSWORD });
    let said = '';
    for (let code = 100_000; code < 100_000 + tries; code++)
      said = (await call('POST /api/auth/two-factor/verify-totp', { code: `${code}` })).body.error;
    return said;
  };
  // The sixth code ends this sign-in, but the password may start another. The second round of six
  // leads to the lock.
  expect(await saidOf(6)).toBe('Too many wrong codes. Please enter your password again.');
  expect(await saidOf(6)).toBe('Too many wrong codes. Please try again in 15 minutes.');
});

test('the readable mark changes with every sign-in, and lasts and goes with the session', async () => {
  const { call } = await server.person('marked_one');
  const first = await markOf(call, 'marked_one');
  const second = await markOf(call, 'marked_one');
  expect(first).toMatch(/^[\w-]{16}$/);
  expect(second).not.toBe(first);
  // The session is prolonged once a day.
  await server.app.house.store.run(sql`UPDATE session SET expiresAt = ${new Date(Date.now() + 50 * DAY)}`);
  // A link in a post, once it is tapped.
  await call('GET /api/auth/sign-out');
  // The expiry set above makes the session due for prolonging, so this answer carries the mark's
  // cookie again. It must hold the same value, or what the page has read would no longer fit. That
  // there is a session at all shows that the mere link signed nobody out.
  const { raw } = await call(SESSION);
  expect(raw.cookies.find(({ name }) => name === 'zemb_mark')?.value).toBe(second);
  const out = await call('POST /api/auth/sign-out', {});
  // An emptied cookie takes the mark away together with the session.
  expect(out.raw.cookies.find(({ name }) => name === 'zemb_mark')?.value).toBe('');
  expect((await call(SESSION)).body).toBeNull();
  // Signing out without a session is no error, so a repeated call does no harm.
  expect((await call('POST /api/auth/sign-out', {})).status).toBe(200);
});

test('cookies of a secure connection stay on secure connections', async () => {
  await server.person('behind_tls');
  const signIn = { username: 'behind_tls', password: DEMO_PASSWORD };
  // The server learns of the secure connection from the header that a proxy in front of it sets. A
  // flag that a cookie lacks comes as undefined, hence the defaults.
  const flags = async (protocol: string) => {
    const headers = { 'x-forwarded-proto': protocol };
    const { raw } = await server.client()('POST /api/auth/sign-in/username', signIn, headers);
    return raw.cookies.map(({ name, secure = false, httpOnly = false }) => ({ name, secure, httpOnly }));
  };
  // Only `secure` follows the connection. `zemb_mark` is without `httpOnly` in both cases, as
  // scripts in the page read it.
  for (const secure of [true, false]) {
    expect(await flags(secure ? 'https' : 'http')).toEqual([
      { name: 'zemb.session_token', secure, httpOnly: true },
      { name: 'zemb_mark', secure, httpOnly: false },
      { name: 'zemb_known', secure, httpOnly: true },
    ]);
  }
});

test('one network has many tries a minute, and one too many uses up no mailed code', async () => {
  // A server of its own, because here the limit on tries has to be in force.
  const guarded = await startServer({ unlimitedTries: false });
  const { house } = guarded.app;
  await guarded.person('classmate');
  const email = 'classmate@demo.example';
  const call = guarded.client();
  await call('POST /api/auth/email-otp/send-verification-otp', { email, type: 'sign-in' });
  const enter = () =>
    call('POST /api/auth/sign-in/email-otp', { email, otp: house.outbox.letters.at(-1)!.secret });

  // Uses up the minute directly in the counter, under the address and path that the sign-in below
  // is counted by, instead of sending a hundred calls.
  const others = Array.from({ length: 100 }, () =>
    countTry(house, '127.0.0.1 /sign-in/email-otp', 'signInCall'),
  );
  expect(await enter()).toMatchObject({
    status: 429,
    body: { error: 'Too many tries. Please wait a minute.' },
  });
  // `countTry` returns a function that takes its try back. With one place free the same code
  // works, so the refused call had not spent it.
  others[0]();
  expect((await enter()).status).toBe(200);
  await guarded.stop();
});

// The index is the last number of the address, so `times` must stay within 256.
describe('strangers with many addresses', () => {
  /** Each call comes from another network address. */
  const fromEverywhere = (times: number, request: string, body: (index: number) => object) =>
    Promise.all(
      Array.from({ length: times }, (_, index) =>
        server.client()(request, body(index), { 'x-forwarded-for': `203.0.113.${index}` }),
      ),
    );
  const passwordOf = (username: string, password = DEMO_PASSWORD) => ({ username, password });

  test('guess no code, fill no inbox and keep nobody out', async () => {
    await server.person('sought_one');
    const email = 'sought_one@demo.example';
    const { house } = server.app;
    const ask = 'POST /api/auth/email-otp/send-verification-otp';
    const enter = 'POST /api/auth/sign-in/email-otp';
    // Only the letters to this address, oldest first, as the outbox holds those of other tests
    // too.
    const codes = () => house.outbox.letters.filter(({ to }) => to === email).map(({ secret }) => secret);

    await server.client()(ask, { email, type: 'sign-in' });
    const [own] = codes();
    expect(own).toMatch(/^\d{8}$/);
    await fromEverywhere(40, ask, () => ({ email, type: 'sign-in' }));
    // The owner's letter and seven more: of the forty requests most are answered without sending
    // anything.
    expect(codes()).toHaveLength(8);
    // The table must not hold the code in readable form.
    expect(JSON.stringify(await house.store.all(sql`SELECT * FROM mailedCode`))).not.toContain(own);

    // All of these have eight digits like a real code, so they fail for being wrong and not for
    // their shape.
    const guesses = await fromEverywhere(200, enter, (index) => ({ email, otp: String(10_000_000 + index) }));
    // Each of those that asked for a code has ten tries, as have all others together.
    expect(guesses.filter(({ status }) => status === 400).length).toBeLessThan(20);
    expect(guesses.at(-1)!.body.error).toBe('Too many tries. Please ask for a new code.');
    // A mistyped one counts once, however often a bad line brings it.
    for (let tries = 0; tries < 11; tries += 1) await server.client()(enter, { email, otp: '12345678' });
    // Her first code survives the letters sent after it, two hundred guesses from elsewhere and
    // her own mistyped one. Had each of the eleven repeats counted, her ten tries would be gone.
    expect((await server.client()(enter, { email, otp: own })).status).toBe(200);

    // From somewhere else, too: what the letters bring now needs no count.
    const elsewhere = { 'x-forwarded-for': '198.51.100.7' };
    await server.client()(ask, { email, type: 'sign-in' }, elsewhere);
    const later = codes().at(-1)!;
    // After so many wrong guesses the code has sixteen digits instead of eight.
    expect(later).toMatch(/^\d{16}$/);
    // Starts at the smallest number of sixteen digits, so that each guess has the right length.
    await fromEverywhere(40, enter, (index) => ({ email, otp: String(10n ** 15n + BigInt(index)) }));
    expect((await server.client()(enter, { email, otp: later }, elsewhere)).status).toBe(200);
  });

  test('use up the letters of a day, and its owner gets in by the last one', async () => {
    await server.person('full_box');
    const email = 'full_box@demo.example';
    const letters = () => server.app.house.outbox.letters.filter(({ to }) => to === email);
    const ask = () =>
      fromEverywhere(9, 'POST /api/auth/email-otp/send-verification-otp', () => ({ email, type: 'sign-in' }));
    await ask();
    // Still within the day: these nine requests add nothing to the eight letters of the first
    // nine.
    await clock.advance(20 * HOUR);
    await ask();
    expect(letters()).toHaveLength(8);
    // The eighth and last letter, by now twenty hours old, must still open the account.
    const proof = { email, otp: letters()[7].secret };
    expect((await server.client()('POST /api/auth/sign-in/email-otp', proof)).status).toBe(200);
    // No time has passed since the sign-in, so it is the sign-in that makes room for eight more
    // letters.
    await ask();
    expect(letters()).toHaveLength(16);
  });

  test('guess no password, and its owner gets in on a known device or with a code', async () => {
    const { call } = await server.person('guarded_one');
    const signIn = 'POST /api/auth/sign-in/username';
    const guesses = await fromEverywhere(80, signIn, (index) => ({
      ...passwordOf('guarded_one', `guess-${index}`),
      // Ignored by a sign-in with a username, so it must not say whose tries these are.
      email: `${index}@elsewhere.example`,
    }));
    // Fifty wrong passwords are heard and the other thirty are turned away, although no two come
    // from the same address.
    expect(guesses.filter(({ status }) => status === 401)).toHaveLength(50);
    // Even the right password is refused now on a device that the account does not know.
    const stranger = await server.client()(signIn, passwordOf('guarded_one'));
    expect(stranger).toMatchObject({
      status: 429,
      body: { error: 'Too many wrong passwords for this account. Please log in with an email code.' },
    });
    // This client has signed in to the account before, and signing out does not make it a
    // stranger: its password still counts.
    await call('POST /api/auth/sign-out', {});
    expect((await call(signIn, passwordOf('guarded_one'))).status).toBe(200);
  });
});

test('restricting an account ends its sessions and closes every way in', async () => {
  const { id, call } = await server.person('shut_out');
  await restrict(server.app.house.store, id);
  // The call itself succeeds: an ended session is an empty answer and not an error.
  expect(await call(SESSION)).toMatchObject({ status: 200, body: null });
  const again = await call('POST /api/auth/sign-in/username', {
    username: 'shut_out',
    password: DEMO_PASSWORD,
  });
  // The password is right, and the code in the body lets the app tell a restriction from a wrong
  // password.
  expect(again).toMatchObject({ status: 403, body: { code: 'ACCOUNT_RESTRICTED' } });
});

test('a new password comes by a link of this address only', async () => {
  const { call } = await server.person('forgot_it');
  const ask = (redirectTo: string) =>
    call('POST /api/auth/request-password-reset', { email: 'forgot_it@demo.example', redirectTo });
  // An address of another site is refused at the request, before any letter could carry it.
  expect((await ask('https://elsewhere.example/reset-password')).status).toBe(403);
  expect((await ask('http://localhost:80/reset-password')).status).toBe(200);
  const link = new URL(lastSecret());
  // Opening the link answers with a redirect to the page of the app, and the token is in the query
  // of that address.
  const page = await call(`GET ${link.pathname}${link.search}`);
  const token = new URL(String(page.raw.headers.location)).searchParams.get('token');
  await ask('http://localhost:80/reset-password');
  // Taken from the path this time, as this second link is never opened.
  const unused = new URL(lastSecret()).pathname.split('/').at(-1);
  await call('POST /api/auth/reset-password', { newPassword: 'brand-new-one', token });
  const second = await call('POST /api/auth/reset-password', { newPassword: 'of-a-stranger', token: unused });
  // Setting a password voids the other links that are still under way, and the next line shows
  // that it ends the open sessions too.
  expect(second.body.error).toBe('This link has expired. Please ask for a new one.');
  expect((await call(SESSION)).body).toBeNull();
  const signIn = { username: 'forgot_it', password: 'brand-new-one' };
  expect((await server.client()('POST /api/auth/sign-in/username', signIn)).status).toBe(200);
});

test('a link to a new password opens on any device, though it was asked for under a name of this computer', async () => {
  const known = await startServer({ publicOrigin: 'http://zemb.example:4600' });
  const { call } = await known.person('at_home');
  const redirectTo = 'http://localhost:80/reset-password';
  await call('POST /api/auth/request-password-reset', { email: 'at_home@demo.example', redirectTo });
  const { host, pathname, search } = new URL(known.app.house.outbox.letters.at(-1)!.secret);
  // Sent with the host that stands in the letter, as a browser on another device would.
  const page = await known.client()(`GET ${pathname}${search}`, undefined, { host });
  // Asked for under localhost, which another device would take for itself, the redirect names the
  // public origin instead.
  expect(page.raw.headers.location).toMatch('http://zemb.example:4600/reset-password?token=');
  await known.stop();
});

test('another site cannot write here, and sessions outlive a restart', async () => {
  const { call } = await server.person('kept_here');
  const settings = { settings: { textSize: 1.2 } };
  // The client is signed in, so the foreign origin alone is what causes the 403. The same call
  // without it follows.
  const foreign = await call('POST /api/mobile/preferences', settings, { origin: 'https://evil.example' });
  expect(foreign.status).toBe(403);
  await call('POST /api/mobile/preferences', settings);
  const account = { username: 'kept_here', password: DEMO_PASSWORD };
  const cookie = cookieOf(await call('POST /api/auth/sign-in/username', account));
  // Closes the shared server, so no test that uses it may come after this one.
  await server.app.close();
  // The same data directory under a new server. The client below signs in nowhere and brings only
  // the old cookie, so both the session and the settings must have come from the disk.
  const second = await startServer({ dataDir: server.dataDir });
  const kept = await second.client()('GET /api/mobile/preferences', undefined, { cookie });
  expect(kept.body.settings).toEqual({ textSize: 1.2 });
  await second.stop();
});
