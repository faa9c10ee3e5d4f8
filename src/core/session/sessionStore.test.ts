import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { accountGeneration } from '../account';
import { accessLost } from '../api';
import { clearOffline } from '../data/offlineCache';
import { fakeBrowser, fakeServer, listenFor, noConnection } from '../fakes';
import { createSession, type Session } from './sessionStore';

vi.mock('../data/offlineCache', async (original) => ({
  ...(await original<typeof import('../data/offlineCache')>()),
  clearOffline: vi.fn(),
}));

const VERIFIED = 'zemb.session.verified';
const member = { body: { user: { id: 'mona', email: 'mona@example.com', emailVerified: true } } };
const nobody = { body: null };
const done = { body: {} };

let browser: ReturnType<typeof fakeBrowser>;
let close: (() => void) | undefined;

beforeEach(() => {
  vi.useFakeTimers();
  browser = fakeBrowser('zemb_mark=first');
});
afterEach(() => {
  close?.();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const settle = () => vi.advanceTimersByTimeAsync(20_000);

function start(): Session {
  close?.();
  const session = createSession();
  close = session.open();
  return session;
}

async function signedIn(answers: Parameters<typeof fakeServer>[0]) {
  const server = fakeServer({
    'GET /api/auth/get-session': member,
    'DELETE /api/mobile/push-devices': done,
    ...answers,
  });
  const session = start();
  await settle();
  expect(session.store.get().userId).toBe('mona');
  return { server, session };
}

test('a remembered user shows before the server answers, and only with the same cookie session', async () => {
  browser.held.set(VERIFIED, JSON.stringify({ userId: 'mona', session: 'first' }));
  fakeServer({ 'GET /api/auth/get-session': noConnection });
  const session = start();
  await vi.advanceTimersByTimeAsync(1);
  expect(session.store.get()).toMatchObject({ checked: true, userId: 'mona' });
  await settle();
  expect(session.store.get()).toMatchObject({ userId: 'mona', restoreError: null });

  browser.page.cookie = 'zemb_mark=second';
  const other = start();
  await vi.advanceTimersByTimeAsync(1);
  expect(other.store.get()).toMatchObject({ checked: false, userId: null });
  await settle();
  expect(other.store.get().restoreError).toMatch(/^Couldn't reach Zemb/);
});

test.each([
  ['401 signs out silently', { status: 401, body: { error: 'Over.' } }, null],
  ['a restriction signs out and says why', { status: 403, body: { error: 'Restricted.' } }, 'Restricted.'],
])('%s', async (_name, answer, restoreError) => {
  const { server, session } = await signedIn({});
  server.answers['GET /api/auth/get-session'] = answer;
  await session.operations.refreshSession();
  expect(session.store.get()).toMatchObject({ checked: true, userId: null, restoreError });
  expect(browser.held.has(VERIFIED)).toBe(false);
});

test.each([
  [200, '<h1>Blocked</h1>'],
  [200, ''],
  [401, '<h1>Blocked</h1>'],
  [403, ''],
])('a page, or nothing, that a network answers with %i signs nobody out', async (status, text) => {
  const { server, session } = await signedIn({});
  server.answers['GET /api/auth/get-session'] = { status, text };
  await session.operations.refreshSession();
  expect(session.store.get()).toMatchObject({ userId: 'mona', restoreError: null });
  expect(browser.held.has(VERIFIED)).toBe(true);
});

test.each([
  ['a lost connection', noConnection],
  ["a network's page in place of the server's answer", { text: '<h1>Log in to this network</h1>' }],
])('%s leaves the shown sign-in forms standing', async (_name, answer) => {
  const unverified = { body: { user: { id: 'mona', email: 'mona@example.com', emailVerified: false } } };
  const server = fakeServer({ 'GET /api/auth/get-session': unverified });
  const session = start();
  await settle();
  server.answers['GET /api/auth/get-session'] = answer;
  void session.operations.refreshSession();
  await settle();
  expect(session.store.get()).toMatchObject({
    userId: null,
    restoreError: null,
    verificationEmail: 'mona@example.com',
  });
});

test('whoever is in by a code, but was not heard of again, is led on and needs no other one', async () => {
  const server = fakeServer({
    'GET /api/auth/get-session': nobody,
    'POST /api/auth/sign-in/email-otp': done,
  });
  const session = start();
  await settle();
  server.answers['GET /api/auth/get-session'] = noConnection;
  void session.operations.signInWithCode('12345678');
  await settle();
  expect(session.store.get()).toMatchObject({
    loading: false,
    restoreError: expect.stringMatching(/^Couldn't reach Zemb/),
  });
  server.answers['GET /api/auth/get-session'] = member;
  await session.operations.refreshSession();
  expect(session.store.get()).toMatchObject({ userId: 'mona', restoreError: null });
});

test('signing in by name, with a second factor, and by a code', async () => {
  const server = fakeServer({
    'GET /api/auth/get-session': nobody,
    'POST /api/auth/sign-in/username': { body: { twoFactorRedirect: true } },
    'POST /api/auth/two-factor/verify-totp': done,
  });
  const session = start();
  await settle();
  await session.operations.signIn(' mona ', ' secret ');
  expect(server.calls.at(-1)!.body).toEqual({ username: 'mona', password: ' secret ' });
  expect(session.store.get().needsTwoFactor).toBe(true);
  server.answers['GET /api/auth/get-session'] = member;
  await session.operations.verifyTwoFactor('123456');
  expect(session.store.get()).toMatchObject({ userId: 'mona', needsTwoFactor: false, loading: false });
  const sent = server.calls.length;
  expect(await session.operations.sendCode('mona')).toBe(false);
  expect(server.calls).toHaveLength(sent);
});

test('a sign-out that the server did not hear is repeated until it succeeds', async () => {
  const { server, session } = await signedIn({ 'POST /api/auth/sign-out': noConnection });
  const once = session.operations.signOut();
  void session.operations.signOut();
  expect(session.store.get().userId).toBeNull();
  await settle();
  await once;
  expect(session.store.get().error).toMatch(/^Couldn't reach Zemb/);
  expect(server.paths().filter((path) => path.endsWith('sign-out'))).toHaveLength(1);

  // The server still answers with the old user, to this run of the app and to the next.
  await session.operations.refreshSession();
  expect(session.store.get().userId).toBeNull();
  server.answers['POST /api/auth/sign-out'] = done;
  const next = start();
  await settle();
  expect(next.store.get()).toMatchObject({ checked: true, userId: null, restoreError: null });
  expect(server.paths().filter((path) => path.endsWith('sign-out'))).toHaveLength(3);
  await next.operations.refreshSession();
  expect(next.store.get().userId).toBe('mona');
});

test('a sign-out that the server did not hear holds where the device writes nothing down', async () => {
  const { session } = await signedIn({ 'POST /api/auth/sign-out': noConnection });
  localStorage.setItem = () => {
    throw new DOMException('No room', 'QuotaExceededError');
  };
  void session.operations.signOut();
  await settle();
  await session.operations.refreshSession();
  expect(session.store.get().userId).toBeNull();
});

test('whoever logs in where cookies are blocked reads why nothing comes of it', async () => {
  browser.page.cookie = '';
  fakeServer({ 'GET /api/auth/get-session': nobody, 'POST /api/auth/sign-in/username': done });
  const session = start();
  await settle();
  await session.operations.signIn('mona', 'secret');
  expect(session.store.get()).toMatchObject({ userId: null, error: expect.stringMatching(/cookies/) });
});

test('a new sign-in replaces an owed sign-out', async () => {
  const { session, server } = await signedIn({ 'POST /api/auth/sign-out': { status: 500, body: {} } });
  void session.operations.signOut();
  await settle();
  // Signing up sets the cookie without the session's own flows.
  browser.page.cookie = 'zemb_mark=second';
  const before = server.calls.length;
  await session.operations.refreshSession();
  expect(session.store.get().userId).toBe('mona');
  expect(server.paths().slice(before)).toEqual(['GET /api/auth/get-session']);
});

test('whoever signs in after a sign-out that was not heard has what it was to delete deleted', async () => {
  const { session, server } = await signedIn({
    'POST /api/auth/sign-out': noConnection,
    'POST /api/auth/sign-in/username': done,
  });
  for (const id of ['mona', 'sami']) {
    void session.operations.signOut();
    await settle();
    vi.mocked(clearOffline).mockClear();
    server.answers['GET /api/auth/get-session'] = { body: { user: { id, emailVerified: true } } };
    await session.operations.signIn(id, 'secret');
    expect(session.store.get().userId).toBe(id);
    expect(vi.mocked(clearOffline).mock.calls).toEqual([['mona', true]]);
  }
});

test('a sign-out without any answer ends after seconds', async () => {
  const { session } = await signedIn({
    'DELETE /api/mobile/push-devices': 'silence',
    'POST /api/auth/sign-out': 'silence',
  });
  void session.operations.signOut();
  await vi.advanceTimersByTimeAsync(12_500);
  expect(session.store.get()).toMatchObject({ userId: null, loading: false });
  expect(session.store.get().error).toMatch(/taking too long/);
});

test('lost access signs out at once and sends nothing', async () => {
  const { server, session } = await signedIn({});
  const before = { sent: server.calls.length, generation: session.store.get().sessionGeneration };
  accessLost.handler('SESSION_EXPIRED');
  expect(session.store.get().userId).toBeNull();
  expect(session.store.get().sessionGeneration).toBeGreaterThan(before.generation);
  await settle();
  expect(server.calls).toHaveLength(before.sent);
  expect(browser.held.has(VERIFIED)).toBe(false);
});

test("a phone's next window may come before the last one has gone, and hears the sign-in end all the same", async () => {
  await signedIn({});
  const closeLast = close!;
  const next = createSession();
  close = next.open();
  await settle();
  closeLast();
  accessLost.handler('SESSION_EXPIRED');
  expect(next.store.get()).toMatchObject({ checked: true, userId: null });
});

test("what the last window signed in to while the next one was there counts as that one's sign-in too", async () => {
  const server = fakeServer({ 'GET /api/auth/get-session': nobody });
  const last = start();
  await settle();
  const next = createSession();
  server.answers['GET /api/auth/get-session'] = member;
  await last.operations.refreshSession();
  await next.operations.refreshSession();
  expect(next.store.get()).toMatchObject({ userId: 'mona', sessionGeneration: accountGeneration() });
});

test('whose account is closed while signed in reads why', async () => {
  const { session } = await signedIn({});
  accessLost.handler('ACCOUNT_RESTRICTED', 'This account is restricted.');
  expect(session.store.get()).toMatchObject({ userId: null, error: 'This account is restricted.' });
});

test('coming back to the front notices that somebody else has signed in, and asks nothing otherwise', async () => {
  const { server, session } = await signedIn({});
  const comeBack = () => {
    browser.comeBack();
    return settle();
  };
  server.answers['GET /api/auth/get-session'] = { body: { user: { id: 'omar', emailVerified: true } } };
  await comeBack();
  expect(session.store.get().userId).toBe('mona');
  browser.page.cookie = 'zemb_mark=second';
  await comeBack();
  expect(session.store.get().userId).toBe('omar');
});

test('an app that stays open for months has its sign-in prolonged once a day, as its reader comes back', async () => {
  const { server } = await signedIn({});
  const asked = async (hoursLater: number) => {
    const before = server.paths().length;
    vi.setSystemTime(Date.now() + hoursLater * 3_600_000);
    browser.comeBack();
    await settle();
    return server.paths().slice(before);
  };
  expect(await asked(23)).toEqual([]);
  expect(await asked(2)).toEqual(['GET /api/auth/get-session']);
  expect(await asked(2)).toEqual([]);
});

test('a page that slept while somebody else signed in is theirs, though the server cannot be asked', async () => {
  const { server, session } = await signedIn({});
  browser.page.cookie = 'zemb_mark=second';
  browser.held.set(VERIFIED, JSON.stringify({ userId: 'omar', session: 'second' }));
  server.answers['GET /api/auth/get-session'] = { status: 502, text: '<h1>Bad gateway</h1>' };
  browser.comeBack();
  await settle();
  expect(session.store.get()).toMatchObject({ userId: 'omar', restoreError: null });
});

test('a page that Back brings up again after a sign-out shows nobody, though the server has not heard of that', async () => {
  const comeBack = listenFor('pageshow');
  const { server, session } = await signedIn({});
  server.answers['GET /api/auth/get-session'] = noConnection;
  browser.held.delete(VERIFIED);
  browser.held.set('zemb.session.sign-out-owed', JSON.stringify({ userId: 'mona', session: 'first' }));
  comeBack({ persisted: true });
  await vi.advanceTimersByTimeAsync(0);
  expect(session.store.get().userId).toBeNull();
});

test.each([
  ['cleared storage leaves the account, for its cookie is still there', 'zemb_mark=first', 'mona'],
  ['a sign-out is heard without a connection, and after its own tab has forgotten it', '', null],
])('in another tab, %s', async (_name, cookie, userId) => {
  const hear = listenFor('storage');
  const { server, session } = await signedIn({});
  server.answers['GET /api/auth/get-session'] = noConnection;
  browser.held.clear();
  browser.page.cookie = cookie;
  hear({ key: null });
  await settle();
  expect(session.store.get()).toMatchObject({ userId, restoreError: null });
});

test('a sign-out in another tab holds against the answer to a check that was under way', async () => {
  browser.held.set(VERIFIED, JSON.stringify({ userId: 'mona', session: 'first' }));
  fakeServer({
    'GET /api/auth/get-session': () => {
      browser.held.set('zemb.session.sign-out-owed', JSON.stringify({ userId: 'mona', session: 'first' }));
      browser.held.delete(VERIFIED);
      return member;
    },
  });
  const session = start();
  await settle();
  expect(session.store.get()).toMatchObject({ checked: true, userId: null });
  expect(browser.held.has(VERIFIED)).toBe(false);
});
