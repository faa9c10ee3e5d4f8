/*
 * Runs the refresh module against a scripted network, a disk held in memory and a fake clock. A
 * test queues replies or fills the disk, calls refreshDesign or restoreDesign, and reads the
 * outcome from the store, the recorded requests and the kept copy. The modules keep state between
 * calls, so they are loaded anew before each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DEFAULT_REMOTE_CONFIG, type RemotePublication } from './schema';

/**
 * Vitest moves vi.mock above the imports, so the values its factories use have to be hoisted as
 * well.
 */
const { send, disk } = vi.hoisted(() => ({ send: vi.fn(), disk: new Map<string, string>() }));

vi.mock('@/platform/network/http', () => ({ send }));
vi.mock('@/platform/system/appVersion', () => ({ appVersion: '1.5.0' }));
vi.mock('@/platform/storage/files', () => ({
  files: {
    documents: 'docs/',
    exists: (uri: string) => disk.has(uri),
    readText: async (uri: string) => disk.get(uri),
    write: async (uri: string, text: string) => void disk.set(uri, text),
  },
}));

const CACHE = 'docs/zemb-design-publication-v1.json';
const revision = (number: number): RemotePublication => ({ ...DEFAULT_REMOTE_CONFIG, revision: number });

function answers(status: number, body?: unknown, etag: string | null = null) {
  send.mockResolvedValueOnce({
    ok: status === 200,
    status,
    headers: { get: () => etag },
    // A string is sent as it stands, which lets a test reply with broken JSON; other bodies are
    // serialised.
    text: async () => (typeof body === 'string' ? body : JSON.stringify(body)),
  });
}

const sentTag = () => send.mock.lastCall?.[1].headers['If-None-Match'];

let refresh: typeof import('./refresh');
let store: typeof import('./store');

beforeEach(async () => {
  // The module starts with its last check at 0. A clock at 1,000,000 ms is well past the quiet
  // 30,000 ms, so the first call sends a request; a clock at 0 would suppress it.
  vi.useFakeTimers({ now: 1_000_000 });
  vi.resetModules();
  send.mockReset();
  disk.clear();
  refresh = await import('./refresh');
  store = await import('./store');
});

afterEach(() => vi.useRealTimers());

it('asks again at once after a failure, and after half a minute once an answer was good', async () => {
  const { refreshDesign } = refresh;
  send.mockRejectedValueOnce(new TypeError('Network request failed'));
  await refreshDesign();
  answers(500);
  await refreshDesign();
  answers(200, '{"not json');
  await refreshDesign();
  answers(200, { ...revision(7), minimumClientVersion: '9.0' });
  await refreshDesign();
  // The clock has not moved during these four failures, so the next request shows that none of
  // them began a quiet period.
  expect(store.designRevision()).toBe(0);

  answers(200, revision(7), '"seven"');
  await refreshDesign();
  expect(send).toHaveBeenCalledTimes(5);
  expect(sentTag()).toBeUndefined();
  expect(store.publication().revision).toBe(7);
  expect(JSON.parse(disk.get(CACHE)!)).toEqual({ config: revision(7), etag: '"seven"' });

  vi.advanceTimersByTime(10_000);
  await refreshDesign();
  expect(send).toHaveBeenCalledTimes(5);

  answers(304);
  await refreshDesign(true);
  expect(sentTag()).toBe('"seven"');
  // The 304 arrived at 1,010,000 ms and restarted the quiet period. At 1,039,999 it still holds,
  // and one millisecond later a request goes out.
  vi.advanceTimersByTime(29_999);
  await refreshDesign();
  expect(send).toHaveBeenCalledTimes(6);

  answers(200, revision(7));
  vi.advanceTimersByTime(1);
  await refreshDesign();
  // Receiving revision 7 again leaves the count at 1, yet the kept tag follows the latest reply,
  // which had none.
  expect(store.designRevision()).toBe(1);
  expect(JSON.parse(disk.get(CACHE)!).etag).toBeNull();
});

it('sends one request for calls that overlap, and gives it up after 12 seconds', async () => {
  send.mockImplementationOnce(
    (_: string, { signal }: { signal: AbortSignal }) =>
      new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(signal.reason))),
  );
  const both = Promise.all([refresh.refreshDesign(), refresh.refreshDesign(true)]);
  // The async variant lets promise callbacks run between timers, so the abort can settle both
  // calls.
  await vi.advanceTimersByTimeAsync(12_000);
  await both;
  expect(send).toHaveBeenCalledTimes(1);
  expect(send.mock.lastCall?.[0]).toMatch(/\/api\/client-config\?surface=android&clientVersion=1\.5\.0$/);
});

it('starts from the kept publication and its tag', async () => {
  disk.set(CACHE, JSON.stringify({ config: revision(3), etag: '"three"' }));
  await refresh.restoreDesign();
  expect(store.publication().revision).toBe(3);
  answers(304);
  await refresh.refreshDesign(true);
  expect(sentTag()).toBe('"three"');
});

it.each([
  ['unreadable', '{'],
  [
    'for another version',
    JSON.stringify({ config: { ...revision(3), maximumClientVersion: '1.0' }, etag: 'x' }),
  ],
])('leaves a kept publication that is %s', async (_, text) => {
  disk.set(CACHE, text);
  await refresh.restoreDesign();
  expect(store.designRevision()).toBe(0);
  answers(304);
  await refresh.refreshDesign(true);
  // The tag of a refused copy must not be sent: a 304 would confirm a publication that the app
  // does not hold.
  expect(sentTag()).toBeUndefined();
});
