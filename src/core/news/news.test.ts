/*
 * Runs the news watch against a fake socket, server, page and clock. Signals enter through the
 * handlers of a Line, gather for 250 ms, and then show up as calls to listeners or as requests,
 * which the tests count. Each test starts with a fresh watch for one account, whose socket exists
 * but has not opened until a test says so.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { setOffline } from '@/core/connection';
import { fakeBrowser, fakeServer } from '@/core/fakes';
import { NEWS_PATH, type NewsKind } from './frames';
import { newest, onNews, watchNews } from './news';

/**
 * Stands in for WebSocket. Each one built is added to `lines`, so the length of that array counts
 * the attempts to connect, and the tests fire its handlers by hand.
 */
class Line {
  static OPEN = 1;
  readyState = 0;
  onopen?: () => void;
  onclose?: (event: { code: number }) => void;
  onmessage?: (event: { data: string }) => void;
  constructor() {
    lines.push(this);
  }
  close() {
    this.readyState = 3;
  }
  tell = (kind: NewsKind) => this.onmessage?.({ data: JSON.stringify({ kind }) });
}

let lines: Line[] = [];
let browser: ReturnType<typeof fakeBrowser>;
let server: ReturnType<typeof fakeServer>;
let end: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', Line);
  lines = [];
  browser = fakeBrowser();
  server = fakeServer({ [`GET ${NEWS_PATH}`]: { body: { newest: 'n1' } } });
  changeAccount('noura');
  // Comes last: the watch opens its socket at once, so the stub, the empty list and the account
  // must be in place.
  end = watchNews();
});
afterEach(() => {
  // Ends before the real timers return, so that the clean-up clears the fake ones it had set.
  end();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const MINUTE = 60_000;
const pass = (time: number) => vi.advanceTimersByTimeAsync(time);
/**
 * Empties the list as it counts, so each call tells the requests since the one before.
 */
const asked = () => server.calls.splice(0).length;

test('news that comes faster than answers overtakes none: one more reading follows for all of it', async () => {
  // Holds the resolver of the latest refresh, which stays pending until a test calls it.
  let answer = () => {};
  const refresh = vi.fn(() => new Promise<void>((resolve) => (answer = resolve)));
  const stop = onNews('posts', refresh);
  const hear = async (kind: NewsKind = 'posts') => {
    lines[0].tell(kind);
    await pass(1000);
  };
  // Each round outlasts the gathering time, so three signals are passed on. The first starts a
  // refresh; the other two wait for it and share the single one that follows.
  for (let times = 0; times < 3; times++) await hear();
  expect(refresh).toHaveBeenCalledTimes(1);
  answer();
  await hear();
  expect(refresh).toHaveBeenCalledTimes(2);
  stop();
  answer();
  await pass(1000);
  expect(refresh).toHaveBeenCalledTimes(2);
  // Nor does the question whether anything is new.
  server.answers[`GET ${NEWS_PATH}`] = 'silence';
  for (let times = 0; times < 3; times++) await hear('inbox');
  expect(asked()).toBe(1);
});

test('while the line stands the server is asked only after a signal, and once for a burst', async () => {
  lines[0].onopen?.();
  await pass(0);
  expect(asked()).toBe(1);
  await pass(MINUTE);
  expect(asked()).toBe(0);
  // Twenty signals of one kind fall into one set and one timer, hence one request. "tables" below
  // reaches listeners but asks nothing, as "inbox" and "seen" alone lead to a request.
  for (let times = 0; times < 20; times++) lines[0].tell('inbox');
  await pass(1000);
  expect(asked()).toBe(1);
  lines[0].tell('tables');
  await pass(1000);
  expect(asked()).toBe(0);
});

test('a line that was not heard since the connection was lost is replaced as soon as that is back', async () => {
  const outage = async (isHeard: boolean) => {
    // This second sets the last frame apart from the moment of loss: "talk" from the first outage
    // is older than the second loss and cannot vouch for the line again.
    await pass(1000);
    setOffline(true);
    await pass(1000);
    if (isHeard) lines[0].tell('talk');
    setOffline(false);
    return lines.length;
  };
  lines[0].onopen?.();
  expect(await outage(true)).toBe(1);
  expect(await outage(false)).toBe(2);
});

test('an answer for the account before marks nothing for the next one', async () => {
  lines[0].onopen?.();
  await pass(0);
  expect(newest.get()).toBe('n1');
  lines[0].tell('inbox');
  // Just the gathering time, so the question goes out right before the account changes. The next
  // watch's line is not opened here, so a late "n1" could come from the old question alone.
  await pass(250);
  changeAccount('sami');
  end();
  end = watchNews();
  await pass(1000);
  expect(newest.get()).toBeNull();
});

test('without a line it is asked now and then, and behind another app not at all', async () => {
  lines[0].onclose?.({ code: 1006 });
  // Polls fall at 30 and 60 seconds; the extra second lets the latter finish.
  await pass(MINUTE + 1000);
  expect(asked()).toBe(2);
  Object.assign(browser.page, { visibilityState: 'hidden' });
  browser.comeBack();
  // The broken line may have been retried by now, so the count is taken here instead of assumed.
  const tries = lines.length;
  await pass(10 * MINUTE);
  expect([asked(), lines.length]).toEqual([0, tries]);
  Object.assign(browser.page, { visibilityState: 'visible' });
  browser.comeBack();
  expect(lines).toHaveLength(tries + 1);
});
