/*
 * Runs `request` against a fake server on a fake clock, and checks its retries, time limits,
 * account changes, offline flag and error messages. Most tests pass a call through `outcome`,
 * which moves the clock on and reports how and when the call ended. The offline flag, the account
 * and the `accessLost` handler are module state, so the flag and the handler are set back around
 * each test. The last test checks how picture addresses are built.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { accountScope, changeAccount } from './account';
import { accessLost, type RequestOptions, request } from './api';
import { isOffline, setOffline } from './connection';
import { ApiError, connectivityError } from './failure';
import { fakeServer, noConnection } from './fakes';
import { mediaUrl, ORIGIN, posterUrl, sizedImage } from './mediaUrls';
import { KEY_HEADER } from './outgoing/key';

beforeEach(() => {
  vi.useFakeTimers();
  setOffline(false);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  // The handler is shared by the whole module, so one left in place would go on collecting codes
  // from later tests.
  accessLost.handler = () => {};
});

/** How a call ends: its answer or its failure, and after how long. */
async function outcome(call: Promise<unknown>) {
  const started = Date.now();
  // Both handlers are attached before the clock moves, so a rejection on the way is already
  // handled, and `after` is taken when the call settles rather than after the full 20 seconds.
  const done = call.then(
    (value) => ({ value, after: Date.now() - started }),
    (error) => ({ error, after: Date.now() - started }),
  );
  // Longer than anything a call here waits for: a read ends at 8 seconds, and a silent write is
  // given up at 13 seconds and sent again half a second later.
  await vi.advanceTimersByTimeAsync(20_000);
  return done as Promise<{ value?: unknown; error?: ApiError; after: number }>;
}

describe('reads', () => {
  test('are tried three times with growing waits', async () => {
    // The first call uses up three statuses and waits 500 and then 1000 ms, hence 1500. The second
    // gets 503 three times and gives up, which makes six calls in all.
    const statuses = [503, 502, 200, 503, 503, 503];
    const server = fakeServer({ 'GET /api/a': () => ({ status: statuses.shift(), body: { fine: true } }) });
    expect(await outcome(request('/api/a'))).toEqual({ value: { fine: true }, after: 1500 });
    expect((await outcome(request('/api/a'))).error).toMatchObject({ status: 503 });
    expect(server.calls).toHaveLength(6);
  });

  test('are tried again where the answer breaks off', async () => {
    const server = fakeServer({ 'GET /api/a': { body: 'whole' } });
    // The answer arrives but reading its text fails. `exchange` covers sending and reading with
    // one `try`, so this counts as a failed attempt and the read is sent again.
    const text = vi.spyOn(Response.prototype, 'text').mockRejectedValueOnce(new TypeError('network error'));
    expect((await outcome(request('/api/a'))).value).toBe('whole');
    text.mockRestore();
    expect(server.calls).toHaveLength(2);
  });

  test('end after eight seconds without an answer, tries and waits included', async () => {
    let calls = 0;
    // The first try fails at once and the second begins after 500 ms and hangs. One deadline spans
    // the whole loop, so the end comes at 8000 and not at 8500.
    fakeServer({ 'GET /api/a': () => (++calls === 1 ? noConnection : 'silence') });
    const { error, after } = await outcome(request('/api/a'));
    expect(error!.message).toBe('Zemb is taking too long to answer. Check your connection and try again.');
    expect([connectivityError(error), after, isOffline()]).toEqual([true, 8000, true]);
  });

  test('end with their account, and writes go on', async () => {
    const server = fakeServer({ 'GET /api/a': 'silence', 'POST /api/a': { body: 'kept' } });
    changeAccount('one');
    const scope = accountScope('one')!;
    const read = outcome(request('/api/a'));
    const write = outcome(request('/api/a', { method: 'POST', body: {} }));
    // Fires the account's signal, which only reads are bound to. The read fails with the abort
    // itself, not an `ApiError`, and leaves the offline flag alone; the write has no signal and
    // finishes.
    changeAccount('two');
    expect((await read).error).not.toBeInstanceOf(ApiError);
    expect((await write).value).toBe('kept');
    expect([scope.signal.aborted, accountScope('one'), isOffline()]).toEqual([true, undefined, false]);
    expect(server.calls).toHaveLength(2);
  });

  test("a caller's abort during a wait comes out unchanged", async () => {
    fakeServer({ 'GET /api/a': { status: 503 } });
    const caller = new AbortController();
    const call = outcome(request('/api/a', { signal: caller.signal }));
    await vi.advanceTimersByTimeAsync(100);
    // The abort cuts `retryDelay` short, and the check at the start of the next try stops it
    // before anything is sent. `request` then throws the caller's own reason in place of the 503.
    caller.abort(new Error('left the screen'));
    expect(await call).toMatchObject({ error: { message: 'left the screen' } });
  });
});

test('a write is sent once, and only a missing connection sets the offline flag', async () => {
  const server = fakeServer({ 'POST /api/a': noConnection, 'POST /api/b': { status: 500, body: [] } });
  const lost = await outcome(request('/api/a', { method: 'POST' }));
  expect(lost.error!.message).toBe("Couldn't reach Zemb. Check your connection and try again.");
  expect(isOffline()).toBe(true);
  const broken = await outcome(request('/api/b', { method: 'POST' }));
  expect(broken.error!.message).toBe('The request failed (500). Please try again.');
  // The 500 has a JSON body, which proves that the server was reached, so the flag is cleared
  // although the call failed.
  expect(isOffline()).toBe(false);
  expect(server.calls).toHaveLength(2);
});

test.each([
  [502, '<h1>Bad gateway</h1>'],
  [200, '<h1>Log in to this network</h1>'],
])(
  'behind a page with %i the app has no connection until the server itself answers',
  async (status, text) => {
    const server = fakeServer({ 'GET /api/a': { status, text } });
    expect((await outcome(request('/api/a'))).error).toMatchObject({ status });
    expect(isOffline()).toBe(true);
    // A page never clears the flag, whatever its status, because its text does not parse as JSON.
    // The refusal in JSON further down does clear it, though that call fails too.
    server.answers['GET /api/a'] = { status: 404, text: '<h1>Not here</h1>' };
    await outcome(request('/api/a'));
    expect(isOffline()).toBe(true);
    server.answers['GET /api/a'] = { status: 404, body: { error: 'Not here.' } };
    await outcome(request('/api/a'));
    expect(isOffline()).toBe(false);
  },
);

test.each([
  ['its gateway gave up waiting', { status: 504, text: '<h1>Time-out</h1>' }],
  ['a network asks for a sign-in', { status: 200, text: '<h1>Log in to this network</h1>' }],
  ['nobody answers', 'silence' as const],
])('a write that may come again does so where %s', async (_what, first) => {
  // Only the first call gets the bad answer. With `silence` the try is cut off after 13 seconds
  // and repeated at 13.5, still inside the 20 seconds in which a write may go out again.
  const server = fakeServer({ 'POST /api/a': () => (server.calls.length === 1 ? first : { body: 'held' }) });
  expect((await outcome(request('/api/a', { method: 'POST', again: true }))).value).toBe('held');
});

test('a write that may come again does so after a lost answer, but neither after a refusal, for another account nor hours later', async () => {
  const server = fakeServer({
    'POST /api/a': () => (server.calls.length === 1 ? noConnection : { body: 'held' }),
    'POST /api/b': { status: 503, body: { error: 'Busy.' } },
    'POST /api/c': () => {
      // Fires during the 500 ms before the second try. The account is checked after that wait, so
      // the write is not sent under the next one.
      setTimeout(changeAccount, 100, 'next');
      return noConnection;
    },
    'POST /api/d': () => {
      // Moves the clock by three hours without firing timers, as when a device has slept. The wait
      // still ends, but more than 20 seconds have passed, so the first failure is thrown.
      vi.setSystemTime(Date.now() + 3 * 60 * 60_000);
      return noConnection;
    },
  });
  const send = (path: string) => outcome(request(path, { method: 'POST', again: true }));
  const fetched = vi.spyOn(globalThis, 'fetch');
  expect((await send('/api/a')).value).toBe('held');
  // Read before the other paths are called, so these are the two tries for `/api/a`. The key is
  // made once per `request`, outside the retry loop, which is why both carry the same one.
  const [first, second] = fetched.mock.calls.map(([, init]) => new Headers(init?.headers).get(KEY_HEADER));
  expect(first, 'its key').toBeTruthy();
  expect(second).toBe(first);
  expect((await send('/api/b')).error).toMatchObject({ status: 503 });
  expect((await send('/api/c')).error).toMatchObject({ status: 0 });
  expect((await send('/api/d')).error).toMatchObject({ status: 0 });
  // Two for `/api/a` and one for each of the other three.
  expect(server.calls).toHaveLength(5);
});

test('what its writer sends again themselves does so by itself only after a long silence', async () => {
  // With `late`, a lost answer is asked for again only if at least 12 seconds had passed when it
  // failed: 0 stays at one call, 13000 leads to a second.
  for (const [silence, calls] of [
    [0, 1],
    [13_000, 2],
  ]) {
    const server = fakeServer({
      'POST /api/a': () => {
        if (server.calls.length > 1) return { body: 'held' };
        vi.setSystemTime(Date.now() + silence);
        return noConnection;
      },
    });
    await outcome(request('/api/a', { method: 'POST', again: 'late' }));
    expect(server.calls).toHaveLength(calls);
  }
});

const POST = { method: 'POST' };

// The last column lists the codes `accessLost` hears. A 401 counts only with a JSON object as its
// body and is reported as `SESSION_EXPIRED` when it names no code; `ACCOUNT_RESTRICTED` counts by
// its code. An empty 200 is accepted only for a write whose answer carries the server's time.
test.each<[string, number, unknown, RequestOptions, string, string[]]>([
  ['a dead session', 401, { error: 'Sign in again.' }, {}, 'Sign in again.', ['SESSION_EXPIRED']],
  ['a page', 401, '<html>', {}, 'The request failed (401). Please try again.', []],
  ['a restriction', 403, { code: 'ACCOUNT_RESTRICTED', message: 'No.' }, {}, 'No.', ['ACCOUNT_RESTRICTED']],
  ['an unreported one', 401, { error: 'No.' }, { reportAccessLost: false }, 'No.', []],
  ['a refusal with 200', 200, { ok: false, error: '' }, {}, 'This action could not be completed.', []],
  ['a page with 200', 200, '<html>', {}, 'Zemb returned an unreadable response. Please try again.', []],
  ['nothing with 200', 200, '', POST, 'Zemb returned an unreadable response. Please try again.', []],
])('%s', async (_name, status, body, options, message, reported) => {
  const heard: string[] = [];
  accessLost.handler = (code) => heard.push(code);
  fakeServer({
    [`${options.method ?? 'GET'} /api/a`]:
      typeof body === 'string' ? { status, text: body } : { status, body },
  });
  expect((await outcome(request('/api/a', options))).error).toMatchObject({ message, status });
  expect(heard).toEqual(reported);
});

test('addresses of pictures', () => {
  expect(mediaUrl('/tv/uploads/a.webp')).toBe(`${ORIGIN}/uploads/a.webp`);
  expect(mediaUrl('uploads/a.webp')).toBeUndefined();
  const photo = `${ORIGIN}/uploads/a-1.webp`;
  // The width in the address is larger than the one asked for: 100 becomes 192 and 40 becomes 96.
  // A width of 2000 and a picture under `/uploads/demo/` leave the address unchanged, and a query
  // already there is kept behind the width.
  for (const [url, width, sized] of [
    [photo, 100, `${photo}?width=192`],
    [`${photo}?pass=me.x`, 40, `${photo}?width=96&pass=me.x`],
    [photo, 2000, photo],
    [`${ORIGIN}/uploads/demo/a.webp`, 100, `${ORIGIN}/uploads/demo/a.webp`],
  ] as const) {
    expect(sizedImage(url, width)).toBe(sized);
  }
  expect(posterUrl('/p.jpg', 100, 3)).toMatch(/\/t\/p\/w342\/p\.jpg$/);
  expect(posterUrl('/p.jpg', 400, 3)).toContain('/w780/');
});
