/*
 * Starts whole servers and checks what they answer to strangers, forged or ended sessions, unknown
 * hosts, full disks, rival writers and floods of socket frames. Most requests are injected without
 * a network; where the line itself matters, a real socket or port is used. One server is shared
 * from the first test to the last, and tests that need people on it make them under separate names
 * or reset it to the demo. A test that breaks the storage, needs other options or adds its own
 * talking sockets starts another server and stops it at the end.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, truncateSync } from 'node:fs';
import { type AddressInfo, connect } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { gunzipSync } from 'node:zlib';
import Sqlite from 'libsql';
import { SMTPServer } from 'smtp-server';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { clock, DAY, HOUR, MINUTE } from './base/clock';
import { databaseIn } from './base/folder';
import { networkOf, PUBLIC } from './base/gate';
import { hearInOrder } from './base/hearing';
import { bySmtp } from './base/mail';
import { named, sql } from './base/sql';
import { SESSION_COOKIE } from './base/viewer';
import { DEMO_PASSWORD, DEMO_PEOPLE } from './demo/people';
import { restrict } from './people/friends';
import { formWith, startServer, type TestServer } from './testing';

let server: TestServer;
beforeAll(async () => {
  server = await startServer({ testDoor: true, publicOrigin: 'https://zemb.example' });
  // Neither route carries a mark such as `PUBLIC`, so they show what the server does by default
  // when a route says nothing about who may call it.
  server.app.get('/api/unmarked', async ({ viewer }) => ({ username: viewer.username }));
  server.app.get('/api/unmarked-socket', { websocket: true }, (socket) => socket.close());
});
afterAll(() => server.stop());

async function cookieOf(username: string): Promise<string> {
  const { raw } = await server.client()('POST /api/auth/sign-in/username', {
    username,
    password: DEMO_PASSWORD,
  });
  // The value is encoded again for the request header, since the signature in it may hold
  // characters that a cookie cannot carry as they are.
  return `${SESSION_COOKIE}=${encodeURIComponent(raw.cookies.find(({ name }) => name === SESSION_COOKIE)!.value)}`;
}

test('a route without a mark refuses strangers, forged cookies and ended sessions', async () => {
  const { id } = await server.person('gate_keeper');
  const ask = (cookie: string) => server.client()('GET /api/unmarked', undefined, { cookie });
  // Two sign-ins give two sessions: one is signed out below, while the other must go on holding.
  const [cookie, second] = [await cookieOf('gate_keeper'), await cookieOf('gate_keeper')];
  const { body, raw } = await ask(cookie);
  expect(body).toEqual({ username: 'gate_keeper' });
  expect(raw.headers['cache-control'], 'no browser or proxy keeps it').toBe('no-store');
  // Cuts from the last dot, which leaves the token without its signature: `name=token.mark`
  // becomes `name=token`. The third forgery puts the signature of the second session behind the
  // token of the first, so each half is genuine and only the pair is wrong.
  const unsigned = cookie.replace(/\.[^.]*$/, '');
  for (const forged of ['', unsigned, `${unsigned}.${second.split('.').at(-1)}`]) {
    expect(await ask(forged)).toMatchObject({ status: 401, body: { error: 'Please sign in again.' } });
  }

  await server.client()('POST /api/auth/sign-out', {}, { cookie });
  expect([(await ask(cookie)).status, (await ask(second)).status]).toEqual([401, 200]);
  const { store } = server.app.house;
  // This session must exist before the update, which dates all sessions of the person a minute
  // into the past. It is first used after `restrict`, and even then the answer has to name the
  // restriction instead of only asking for a new sign-in.
  const third = await cookieOf('gate_keeper');
  await store.run(sql`UPDATE session SET expiresAt = ${new Date(Date.now() - MINUTE)} WHERE userId = ${id}`);
  expect((await ask(second)).status).toBe(401);
  await restrict(store, id);
  expect((await ask(third)).body).toMatchObject({
    code: 'ACCOUNT_RESTRICTED',
    error: expect.stringMatching(/^This account is restricted/),
  });
});

test('a socket opens neither to strangers nor to another site', async () => {
  await server.person('on_the_line');
  const cookie = await cookieOf('on_the_line');
  const open = (headers: Record<string, string>) => server.socket('/api/unmarked-socket', headers);
  await expect(open({})).rejects.toThrow('401');
  // The cookie is a good one here, so the foreign origin alone is what brings the 403; the last
  // call differs only in its origin and opens.
  await expect(open({ cookie, origin: 'https://evil.example' })).rejects.toThrow('403');
  (await open({ cookie, origin: 'http://localhost' })).terminate();
});

// An IPv6 address is counted by its first four groups, with `::` written out first: `2001:db8::1`
// becomes `2001:db8:0:0`. An IPv4 address inside IPv6 stays whole, because its first four groups
// are all zero and would throw every such stranger into one count.
test.each([
  ['203.0.113.7', '203.0.113.7'],
  ['::ffff:203.0.113.7', '::ffff:203.0.113.7'],
  ['2001:db8:1:2:aaaa::1', '2001:db8:1:2'],
  ['2001:db8::1', '2001:db8:0:0'],
  ['::1', '0:0:0:0'],
])('strangers at %s are counted as %s', (address, network) => expect(networkOf(address)).toBe(network));

test('only known names are answered, and a letter links to the public one', async () => {
  await server.person('lost_key');
  const ask = async (headers: Record<string, string>) =>
    (
      await server.client()(
        'POST /api/auth/request-password-reset',
        { email: 'lost_key@demo.example' },
        headers,
      )
    ).status;
  // Each entry tries another way to slip in a name: text before an `@` that a URL reads as a user,
  // a port above 65535, a space, or a forwarded header beside a host that would pass alone.
  const unknown: Record<string, string>[] = [
    { host: 'evil.example' },
    { host: 'localhost:80@evil.example' },
    { host: 'localhost:99999' },
    { host: 'no name' },
    { 'x-forwarded-host': 'evil.example' },
    { host: 'evil.example', 'x-forwarded-host': 'localhost' },
    { 'x-forwarded-proto': 'https://evil.example/?' },
  ];
  for (const headers of unknown) expect(await ask(headers), JSON.stringify(headers)).toBe(421);
  // These hosts are all answered, yet the link in the letter must carry the public origin and not
  // the host that was asked.
  for (const host of ['zemb.example', '10.0.2.2:4600', '[::1]:4600']) {
    expect(await ask({ host })).toBe(200);
    expect(server.app.house.outbox.letters.at(-1)!.secret).toMatch(/^https:\/\/zemb\.example\/api\/auth\//);
  }
  for (const method of ['HEAD', 'TRACE', 'PUT']) {
    expect((await server.client()(`${method} /api/auth/get-session`)).status).toBe(404);
  }
});

test('a proxy on another machine is believed once it is named', async () => {
  const behind = await startServer({ publicOrigin: 'https://zemb.example', trustedProxies: '10.0.0.0/8' });
  const signIn = async (remoteAddress: string) =>
    (
      await behind.app.inject({
        method: 'POST',
        url: '/api/auth/sign-in/username',
        payload: { username: 'nobody_yet', password: DEMO_PASSWORD },
        headers: {
          host: 'zemb.example',
          origin: 'https://zemb.example',
          'x-forwarded-proto': 'https',
          'x-forwarded-for': '203.0.113.9',
        },
        remoteAddress,
      })
    ).json().error;
  expect(await signIn('10.1.2.3')).toMatch(/password/i);
  expect(await signIn('172.16.0.2')).toBe('This request came from another site.');
  await behind.stop();
});

test('a long answer is short on the line, for whoever can unpack it', async () => {
  await server.person('slow_line');
  const cookie = await cookieOf('slow_line');
  const ask = (headers: object) =>
    server.app.inject({ url: '/api/mobile/settings', headers: { cookie, ...headers } });
  const [plain, packed] = [await ask({}), await ask({ 'accept-encoding': 'gzip' })];
  // Raw bytes are compared, as they would travel. The first answer was asked for without
  // `accept-encoding` and must come unpacked, so it also serves as the text that the unpacked one
  // has to equal.
  expect(packed.rawPayload.length).toBeLessThan(plain.rawPayload.length / 2);
  expect(`${gunzipSync(packed.rawPayload)}`).toBe(plain.payload);
});

test('on a full disk people stay signed in, and can read', async () => {
  const full = await startServer();
  const { store } = full.app.house;
  const [reader, writer] = [await full.person('still_reads'), await full.person('wrote_before')];
  await full.befriend(reader.id, writer.id);
  const post = { idempotencyKey: 'k', kind: 'post', audience: 'friends', body: 'Hello' };
  const { postId } = (await writer.call('POST /api/mobile/posts', post)).body;
  // The key that signs tokens is made for the first one.
  await reader.call('GET /api/auth/token');
  // A sign-in is prolonged a day after the last time.
  await store.run(sql`UPDATE session SET expiresAt = ${new Date(Date.now() + 30 * DAY)}`);
  const refuse = () => Promise.reject(Object.assign(new Error('disk is full'), { code: 'SQLITE_FULL' }));
  // From here on the store can neither begin a transaction nor write, so whatever needs a row must
  // be made above. `Reflect.get` reaches the database without the type checker's say.
  Object.assign(Reflect.get(store, 'database'), { begin: refuse, write: refuse });
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const places = [
    'auth/get-session',
    'auth/token',
    'mobile/feed',
    `mobile/posts/${postId}`,
    'mobile/messages',
  ];
  for (const place of [...places, 'mobile/profiles/wrote_before', 'mobile/notifications'])
    expect([place, (await reader.call(`GET /api/${place}`)).status]).toEqual([place, 200]);
  // A new key makes this a new post; under the old key it could pass for a repeat of the first
  // one, which needs no write.
  expect((await writer.call('POST /api/mobile/posts', { ...post, idempotencyKey: 'l' })).status).toBe(500);
  // The session still holds, so nobody is told that it has ended.
  expect((await reader.call('POST /api/auth/sign-out', {})).status).toBe(500);
  log.mockRestore();
  await full.stop();
});

test('where a power cut has left the secret empty, people sign in anew and everything answers them', async () => {
  const dataDir = mkdtempSync(path.join(tmpdir(), 'zemb-'));
  const before = await startServer({ dataDir });
  const { call } = await before.person('was_here');
  // A token is asked for before the restart so that a signing key from the time of the old secret
  // is already stored when the secret is lost.
  expect((await call('GET /api/auth/token')).status).toBe(200);
  await before.stop();
  // The file stays but holds nothing, which is a different case from a missing one. The first
  // server has to be stopped by then, and the second gets the same folder.
  truncateSync(path.join(dataDir, 'secret'));

  const after = await startServer({ dataDir });
  const again = after.client();
  await again('POST /api/auth/sign-in/username', { username: 'was_here', password: DEMO_PASSWORD });
  for (const place of ['mobile/feed', 'auth/token'])
    expect([place, (await again(`GET /api/${place}`)).status]).toEqual([place, 200]);
  await after.stop();
  rmSync(dataDir, { recursive: true });
});

test('the sign-in library waits its turn among other writers', async () => {
  await server.person('in_the_queue');
  const { store } = server.app.house;
  const signIn = { username: 'in_the_queue', password: DEMO_PASSWORD };
  let isBusy = true;
  // Transactions follow one another without a gap, each held open for a turn of the event loop, so
  // the sign-in has to find its place between them. `isBusy` must be false before `others` is
  // awaited, or the loop would never end.
  const others = (async () => {
    while (isBusy) await store.transaction(() => new Promise((resolve) => setImmediate(resolve)));
  })();
  const answer = await server.client()('POST /api/auth/sign-in/username', signIn);
  isBusy = false;
  await others;
  expect(answer.status).toBe(200);
});

test('the door moves the clock, and its reset stops and starts the timers', async () => {
  const { house } = server.app;
  const call = server.client();
  const heard: string[] = [];
  const timed = { start: () => clock.every(HOUR, () => heard.push('an hour')) };
  // The added area takes part from the next reset on, which is why one comes before the clock is
  // first moved.
  house.areas = [...house.areas, timed];
  await call('POST /test/reset', {});
  await call('POST /test/clock', { advanceMs: 40 * MINUTE });
  await call('POST /test/reset', {});
  await call('POST /test/clock', { advanceMs: 40 * MINUTE });
  // Eighty minutes have passed in all, but only forty since the second reset. A timer that had
  // outlived the reset would have been heard at sixty.
  expect(heard).toEqual([]);
  await call('POST /test/clock', { advanceMs: 40 * MINUTE });
  // Now it is eighty minutes since that reset, so the hour has struck exactly once; two timers
  // running side by side would give two entries.
  expect(heard).toEqual(['an hour']);
  await call('POST /test/reset', {});
  expect(clock.now()).toBeLessThan(Date.now() + MINUTE);
});

test('everybody of the demo is still there on the next day', async () => {
  const { store } = server.app.house;
  await server.client()('POST /test/reset', { seed: 'demo' });
  await clock.advance(DAY);
  const people = await store.all<{ username: string }>(sql`SELECT username FROM user`);
  const names = people.map(({ username }) => username);
  // The missing people are listed rather than counted, so a failure names who was swept away.
  expect(DEMO_PEOPLE.filter(({ username }) => !names.includes(username))).toEqual([]);
});

test('a deleted person leaves no row, in any area', async () => {
  const { store } = server.app.house;
  await server.client()('POST /test/reset', { seed: 'demo' });
  // Only the session that this leaves in the tables matters here; the cookie itself is not used.
  await cookieOf('layla_n');
  // Under a post of somebody else, where the report has no other tie to them than the comment.
  await store.run(sql`INSERT INTO postReport (postId, subjectId, reporterId, reason, words, createdAt)
    SELECT post.id, comment.id, authorId, 'spam', comment.body, comment.createdAt FROM comment
      JOIN user ON user.id = userId JOIN post ON post.id = postId WHERE username = 'layla_n' AND authorId != userId`);
  // Proves that the insert found a fitting comment. Had it chosen no row, the check for an empty
  // table at the end would pass without showing anything.
  expect(await store.get(sql`SELECT 1 FROM postReport`)).toBeDefined();
  const { id } = (await store.get<{ id: string }>(
    sql`DELETE FROM user WHERE username = 'layla_n' RETURNING id`,
  ))!;
  // Their name goes from the tables at the next look.
  await clock.advance(MINUTE);
  // Pairs each table with each of its columns as the database itself lists them, so a table added
  // later is searched without a change here. Only a column whose whole value is the id is found,
  // not an id within longer text.
  const columns = await store.all<{ owner: string; name: string }>(
    sql`SELECT each.name AS owner, info.name FROM sqlite_master AS each, pragma_table_info(each.name) AS info
      WHERE each.type = 'table'`,
  );
  const left: string[] = [];
  for (const { owner, name } of columns) {
    if (await store.get(sql`SELECT 1 FROM ${named(owner)} WHERE ${named(name)} = ${id}`))
      left.push(`${owner}.${name}`);
  }
  expect(left).toEqual([]);
  expect(await store.get(sql`SELECT 1 FROM postReport`)).toBeUndefined();
  // Other people's posts must survive, or a deletion that emptied everything would pass as well.
  expect(await store.get(sql`SELECT 1 FROM post`)).toBeDefined();
});

test.skipIf(process.platform === 'win32')('nobody else on the computer reads the data', async () => {
  const dataDir = mkdtempSync(path.join(tmpdir(), 'zemb-open-'));
  // The folder stands there beforehand with rights for everybody, so the server has to narrow what
  // it finds and not only what it makes.
  mkdirSync(path.join(dataDir, 'uploads'), { mode: 0o755 });
  const own = await startServer({ dataDir });
  const sender = await own.person('the_sender');
  await sender.call('POST /api/voice-notes/upload', formWith('ID3 and what a recording holds'));
  // Keeps the names that give the group or others any right: 0o755 & 0o077 is 0o055 and is listed,
  // while 0o700 gives 0 and is not.
  const open = readdirSync(dataDir, { recursive: true })
    .map(String)
    .filter((name) => statSync(path.join(dataDir, name)).mode & 0o077);
  expect(open).toEqual([]);
  await own.stop();
  rmSync(dataDir, { recursive: true });
});

test('a socket that talks faster than it is heard keeps the rest on its own side', async () => {
  const heard: unknown[] = [];
  let arrived = 0;
  let hearNext = () => {};
  const talked = await startServer();
  talked.app.get('/talk', { ...PUBLIC, websocket: true }, (socket, request) => {
    socket.on('message', () => arrived++);
    hearInOrder(socket, request, async (frame) => {
      // The first frame is held until `hearNext` is called, and `heard` stays empty meanwhile. The
      // listener above counts what the socket hands over, whether or not it has been heard.
      if (heard.length === 0) await new Promise<void>((done) => (hearNext = done));
      heard.push(frame);
    });
  });
  const socket = await talked.socket('/talk');
  // Each frame is 5002 characters with its quotes, about 2.5 million in all, and the number at its
  // end shows the order.
  const frames = Array.from({ length: 500 }, (_, index) => JSON.stringify(`${index}`.padStart(5000)));
  for (const frame of frames) socket.send(frame);
  await vi.waitFor(() => expect(arrived).toBeGreaterThan(0));
  // Gives the other frames ample time to come in, so that a low count means they were held back
  // and not merely late.
  for (let turn = 0; turn < 1000; turn++) await new Promise(setImmediate);
  expect(arrived).toBeLessThan(50);
  hearNext();
  await vi.waitFor(() => expect(heard).toEqual(frames.map((frame) => JSON.parse(frame))));
  socket.terminate();
  await talked.stop();
});

test('people read on while another program writes, and what they have seen is noted afterwards', async () => {
  const read = await startServer();
  const [author, reader] = [await read.person('the_author'), await read.person('the_reader')];
  await read.befriend(author.id, reader.id);
  const post = { idempotencyKey: 'k', kind: 'post', audience: 'friends', body: 'Hello' };
  const { postId } = (await author.call('POST /api/mobile/posts', post)).body;
  const other = new Sqlite(databaseIn(read.dataDir));
  // A second connection takes the write lock at once and keeps it until the commit, so the reads
  // below must be answered without waiting for a write.
  other.exec('BEGIN IMMEDIATE');
  for (const address of ['feed', `posts/${postId}`, `profiles/${author.id}/posts`])
    expect((await reader.call(`GET /api/mobile/${address}`)).status).toBe(200);
  other.exec('COMMIT');
  other.close();
  const seen = () => read.app.house.store.get(sql`SELECT 1 FROM seen WHERE userId = ${reader.id}`);
  // The note may come some time after the commit, so it is asked for again until it is there.
  await vi.waitFor(async () => expect(await seen()).toBeDefined());
  await read.stop();
});

test('a stranger with a hundred sockets is heard no more often than with one', async () => {
  const flooded = await startServer();
  let heard = 0;
  flooded.app.get('/talk', { ...PUBLIC, websocket: true }, (socket, request) =>
    hearInOrder(socket, request, async () => heard++),
  );
  const sockets = await Promise.all(Array.from({ length: 100 }, () => flooded.socket('/talk')));
  for (const socket of sockets) for (let frame = 0; frame < 5; frame++) socket.send('1');
  const most = { inOneTurn: 0 };
  // Ends once all 500 frames, five from each of the 100 sockets, are heard. The highest count
  // between two turns of the event loop is kept, and it may be two at most.
  while (heard < 500) {
    const before = heard;
    await new Promise(setImmediate);
    most.inOneTurn = Math.max(most.inOneTurn, heard - before);
  }
  expect(most.inOneTurn).toBeLessThan(3);
  for (const socket of sockets) socket.terminate();
  await flooded.stop();
});

test('neither a stalled request nor a silent socket keeps the server from ending', async () => {
  const ending = await startServer();
  ending.app.get('/silent', { ...PUBLIC, websocket: true }, () => {});
  const { port } = new URL(await ending.app.listen({ host: '127.0.0.1', port: 0 }));
  const send = async (request: string, headers: string[]) => {
    // The server may break the connection when it ends; without a listener that error would bring
    // down the test.
    const line = connect(Number(port), '127.0.0.1').on('error', () => {});
    line.write([`${request} HTTP/1.1`, 'host: localhost', ...headers, '', ''].join('\r\n'));
    // The first bytes back, a `100 Continue` or the answer to the upgrade, prove that the server
    // holds the request before it is told to stop. The 99 bytes promised by the first request are
    // never sent.
    await once(line, 'data');
    return line.resume();
  };
  const lines = [
    await send('POST /api/appeals', [
      'content-type: application/json',
      'content-length: 99',
      'expect: 100-continue',
    ]),
    await send('GET /silent', [
      'connection: upgrade',
      'upgrade: websocket',
      'sec-websocket-version: 13',
      `sec-websocket-key: ${'A'.repeat(22)}==`,
    ]),
  ];
  // The listeners are set before `stop` is called, as a line that closed earlier would never
  // report it again.
  const closed = lines.map((line) => new Promise((resolve) => line.on('close', resolve)));
  await Promise.all([ending.stop(), ...closed]);
}, 20_000);

test('with a mail server named, letters are really sent', async () => {
  const postOffice = new SMTPServer({
    authOptional: true,
    disabledCommands: ['STARTTLS'],
    disableReverseLookup: true,
  });
  const arrived = new Promise<string>((resolve) => {
    // The letter is read to its end before `done` accepts it, since the mail server needs the
    // stream used up first.
    postOffice.onData = (letter, _session, done) =>
      void text(letter)
        .then(resolve)
        .then(() => done());
  });
  await once(postOffice.listen(0, '127.0.0.1'), 'listening');
  const { port } = postOffice.server.address() as AddressInfo;
  const sending = await startServer({ onMail: bySmtp(`smtp://127.0.0.1:${port}`, 'no-reply@zemb.example') });
  // An unconfirmed person is enough to have a letter sent. What arrives over SMTP must hold the
  // same secret that the outbox has kept.
  await sending.person('not_verified', { note: 'unverified' });

  const letter = await arrived;
  expect(letter).toContain('To: not_verified@demo.example');
  expect(letter).toContain(sending.app.house.outbox.letters[0].secret);
  await sending.stop();
  await new Promise<void>((resolve) => postOffice.close(resolve));
});
