/*
 * Tests how a live location is started, followed and ended, with location, message sending, news
 * and server faked. Each test begins signed in as `me` with no share held, and drives time by fake
 * timers. `sent` tells what was tried to be sent, and `shareOf('me')` what the device still holds;
 * most checks compare these two. `followShare` returns the function that stops following, which
 * the tests call themselves.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { setOffline } from '@/core/connection';
import { ApiError } from '@/core/failure';
import { fakeBrowser, fakeServer } from '@/core/fakes';
import * as location from '@/platform/sensors/location';
import { MessageCrypto } from '../state/messageCrypto';
import { endShareWith } from './ending';
import { shareOf } from './share';
import { followShare, startShare } from './sharing';

vi.mock('@/platform/sensors/location');
/**
 * `vi.mock` is lifted above the imports, so a set used by its factory has to be lifted too.
 */
const news = vi.hoisted(() => new Set<() => void>());
vi.mock('@/core/news/news', () => ({
  // Collects every listener whatever its kind, so that a test can ring them all by hand.
  onNews(_kind: string, refresh: () => void) {
    news.add(refresh);
    return () => news.delete(refresh);
  },
}));
vi.mock('../state/messageCrypto', () => ({ MessageCrypto: { send: vi.fn() } }));

const device = vi.mocked(location);
/**
 * A degree of latitude is about 111,320 metres, so north(30) lies 30 metres from north(0).
 */
const north = (metres: number) => ({ latitude: metres / 111_320, longitude: 0, accuracy: null });
/**
 * Gives lines such as “a live_stop”. Rejected calls are in it too, since the mock records a call
 * whatever comes of it.
 */
const sent = () =>
  vi
    .mocked(MessageCrypto.send)
    .mock.calls.map(([thread, content]) => `${thread} ${JSON.parse(content)['com.zemb.kind']}`);

/** The message with which it began, as the server has it. */
const MESSAGE = 'GET /api/mobile/messages/a/messages/the first';
let server: ReturnType<typeof fakeServer>;

beforeEach(() => {
  vi.useFakeTimers();
  server = fakeServer({ [MESSAGE]: { body: {} } });
  // Has to come before the answers below, which it would wipe out.
  vi.resetAllMocks();
  changeAccount('me');
  void shareOf('me').set(null);
  device.askForLocation.mockResolvedValue(true);
  device.locationAllowed.mockResolvedValue(true);
  vi.mocked(MessageCrypto.send).mockResolvedValue('the first');
  device.currentPosition.mockResolvedValue(north(0));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a second share ends the first; none starts without leave, or for an account that has left', async () => {
  // The browser's question may stay without an answer.
  device.askForLocation.mockReturnValueOnce(new Promise(() => {}));
  // Not awaited, as it would wait forever. The length is in seconds.
  void startShare('me', 'a', 900);
  await startShare('me', 'a', 900);
  await startShare('me', 'b', 3600);
  device.askForLocation.mockResolvedValueOnce(false);
  await expect(startShare('me', 'c', 900)).rejects.toThrow('Location access is needed');
  // The account changes while this start is still under way. It settles without an error, and no
  // line for d appears among the sent ones.
  const late = startShare('me', 'd', 900);
  changeAccount('other');
  await late;
  expect(sent()).toEqual(['a live_location', 'a live_stop', 'b live_location']);
});

test('a block ends a share, and the next one can begin elsewhere', async () => {
  await startShare('me', 'a', 900);
  // The rejected call is the `live_stop` to a, sent because b begins. `stopShare` lets a 403 pass
  // and clears the held share, which makes room for b.
  vi.mocked(MessageCrypto.send).mockRejectedValueOnce(new ApiError('This conversation is blocked.', 403));
  await startShare('me', 'b', 900);
  expect(shareOf('me').get()).toMatchObject({ thread: 'b' });
});

test('a share whose beginning may have arrived unheard is ended', async () => {
  // A lost connection leaves open whether the message got through, so the share stays held
  // although the start fails.
  vi.mocked(MessageCrypto.send).mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await expect(startShare('me', 'a', 900)).rejects.toThrow('Failed to fetch');
  const [[, , begun]] = vi.mocked(MessageCrypto.send).mock.calls;
  const end = followShare(shareOf('me').get()!);
  // Moves no time, but lets the waiting promises run.
  await vi.advanceTimersByTimeAsync(0);
  end();
  const [, [, stop]] = vi.mocked(MessageCrypto.send).mock.calls;
  // The stop names the id under which the beginning was sent, as no answer ever confirmed it.
  expect(JSON.parse(stop)).toMatchObject({
    'com.zemb.kind': 'live_stop',
    'com.zemb.data': { target: begun?.id },
  });
  expect(shareOf('me').get()).toBeNull();
});

test('a share for somebody who cannot be written to yet leaves nothing that has to end', async () => {
  const keyless = new Error('Sami can’t get encrypted messages before opening Zemb.');
  // Unlike the lost connection above, this error means that nothing went out, so no share stays
  // behind.
  vi.mocked(MessageCrypto.send).mockRejectedValueOnce(keyless);
  await expect(startShare('me', 'a', 900)).rejects.toThrow(keyless);
  expect(shareOf('me').get()).toBeNull();
});

test('updates need time and movement, rest in the background, and end by themselves', async () => {
  const { page, comeBack } = fakeBrowser();
  const remove = vi.fn();
  device.watchPosition.mockResolvedValue(remove);
  await startShare('me', 'a', 900);
  const end = followShare(shareOf('me').get()!);

  async function isSent(secondsLater: number, metres: number) {
    // Time passes first, then the newest watcher is handed a position. The second advance, of 0
    // ms, lets a send begin before the calls are counted.
    await vi.advanceTimersByTimeAsync(secondsLater * 1000);
    const before = sent().length;
    device.watchPosition.mock.lastCall![2](north(metres));
    await vi.advanceTimersByTimeAsync(0);
    return sent().length > before;
  }
  // Each pair is the seconds since the last step and the metres from the start. At 10 s, 30 metres
  // are too early, at 20 s they are sent. At 50 s, 20 metres further is too little and 30 is
  // enough. Standing still, nothing goes out after 119 s, but an update does after 120.
  const walk = [
    [10, 30],
    [10, 30],
    [30, 50],
    [0, 60],
    [119, 60],
    [1, 60],
  ];
  const updates = [];
  for (const [seconds, metres] of walk) updates.push(await isSent(seconds, metres));
  expect(updates).toEqual([false, true, false, true, false, true]);

  page.visibilityState = 'hidden';
  comeBack();
  // Time and distance would both suffice here; being hidden is what holds it back.
  expect(await isSent(60, 500)).toBe(false);
  expect(remove).toHaveBeenCalledOnce();
  page.visibilityState = 'visible';
  comeBack();
  // No further second is needed, as the 60 in the background count.
  expect(await isSent(0, 500)).toBe(true);
  // A clock that was an hour fast is set right.
  vi.setSystemTime(Date.now() - 3_600_000);
  // By the corrected clock the last update lies an hour ahead, which must not hold back the next
  // one.
  expect(await isSent(0, 600)).toBe(true);

  // `Date.now()` is still before the agreed end, having gone back an hour, yet the share ends once
  // these 900 seconds have passed.
  await vi.advanceTimersByTimeAsync(900_000);
  expect([sent().at(-1), shareOf('me').get()]).toEqual(['a live_stop', null]);
  end();
});

test('whoever leaves the app just as it begins to follow them is followed again at their return', async () => {
  const { page, comeBack } = fakeBrowser();
  let begin = (_remove: () => void) => {};
  // The first watch stays pending until `begin` is called, so the app is hidden and shown again
  // before there is anything to remove.
  device.watchPosition.mockReturnValueOnce(
    new Promise((done) => {
      begin = done;
    }),
  );
  device.watchPosition.mockResolvedValue(vi.fn());
  await startShare('me', 'a', 900);
  const end = followShare(shareOf('me').get()!);
  await vi.advanceTimersByTimeAsync(0);
  for (const state of ['hidden', 'visible']) {
    page.visibilityState = state;
    comeBack();
  }
  await vi.advanceTimersByTimeAsync(0);
  begin(vi.fn());
  await vi.advanceTimersByTimeAsync(0);
  // The late first watch must not pass for a running one, so a second is asked for.
  expect(device.watchPosition).toHaveBeenCalledTimes(2);
  end();
});

test('a share that has run out while the device slept is over when its owner comes back', async () => {
  const { comeBack } = fakeBrowser();
  device.watchPosition.mockResolvedValue(vi.fn());
  await startShare('me', 'a', 900);
  const end = followShare(shareOf('me').get()!);
  // Setting the clock fires no timer, so the return alone has to notice the end.
  vi.setSystemTime(Date.now() + 3_600_000);
  comeBack();
  await vi.advanceTimersByTimeAsync(0);
  // No `live_stop` goes out: an hour is more than the 900 seconds and the minute after them within
  // which `stopShare` still tells the readers.
  expect([sent(), shareOf('me').get()]).toEqual([['a live_location'], null]);
  end();
});

test('a share whose phone was allowed to look only for a while asks for that anew, and ends if it is refused', async () => {
  const { page, comeBack: turn } = fakeBrowser();
  device.watchPosition.mockResolvedValue(vi.fn());
  await startShare('me', 'a', 900);
  // Forgets the question asked by `startShare` but keeps its answer, so the counts below start at
  // 0.
  device.askForLocation.mockClear();
  const end = followShare(shareOf('me').get()!);
  // Leaves and returns with the permission as given, then tells how many questions there have been
  // and what was sent last.
  async function comeBack(allowed: boolean) {
    device.locationAllowed.mockResolvedValue(allowed);
    for (const state of ['hidden', 'visible']) {
      page.visibilityState = state;
      turn();
      await vi.advanceTimersByTimeAsync(0);
    }
    return [device.askForLocation.mock.calls.length, sent().at(-1)];
  }
  // Each round loses the permission once and adds one question; the return with permission adds
  // none.
  for (const times of [1, 2]) {
    expect(await comeBack(false)).toEqual([times, 'a live_location']);
    // The question had left the app.
    expect(await comeBack(true)).toEqual([times, 'a live_location']);
  }

  // Some browsers allow it to one tab alone.
  device.locationAllowed.mockResolvedValue(false);
  const endInAnotherTab = followShare(shareOf('me').get()!);
  await vi.advanceTimersByTimeAsync(0);
  endInAnotherTab();
  // Still the two from the rounds above: following in a second tab without permission asks
  // nothing.
  expect(device.askForLocation).toHaveBeenCalledTimes(2);

  device.askForLocation.mockResolvedValue(false);
  expect(await comeBack(false)).toEqual([3, 'a live_stop']);
  end();
});

test('a share ends with its message and its conversation, and its reader is told once there is a connection', async () => {
  await startShare('me', 'a', 900);
  // Another conversation's end leaves the share alone.
  await endShareWith('me', { thread: 'b' });
  expect(sent()).toEqual(['a live_location']);

  setOffline(true);
  vi.mocked(MessageCrypto.send).mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await endShareWith('me', { thread: 'a' });
  const left = shareOf('me').get()!;
  // `stopShare` stores the ending before it sends, so it outlasts the failed send that
  // `endShareWith` swallows.
  expect(left.ending).toBeTruthy();
  vi.mocked(MessageCrypto.send).mockClear().mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const end = followShare(left);
  await vi.advanceTimersByTimeAsync(0);
  setOffline(false);
  await vi.advanceTimersByTimeAsync(0);
  end();
  // The failed attempt and the one after it carry the same stored id, not a new one each.
  expect(vi.mocked(MessageCrypto.send).mock.calls.map(([, , attempt]) => attempt?.id)).toEqual([
    left.ending,
    left.ending,
  ]);
  expect(shareOf('me').get()).toBeNull();
  // A share that is due to end no longer looks for positions.
  expect(device.watchPosition).not.toHaveBeenCalled();
});

test.each(['news', 'a position'])(
  'what another device took away ends with %s that tells so',
  async (told) => {
    fakeBrowser();
    const remove = vi.fn();
    device.watchPosition.mockResolvedValue(remove);
    await startShare('me', 'a', 900);
    // Two tabs, of which one reads the position.
    const ends = [followShare(shareOf('me').get()!), followShare(shareOf('me').get()!)];
    // Long enough for the 30 metres below to be sent, as in the walk above.
    await vi.advanceTimersByTimeAsync(20_000);
    // Two followers, but one watch.
    expect([device.watchPosition.mock.calls.length, shareOf('me').get()?.ending]).toEqual([1, undefined]);

    if (told === 'news') {
      server.answers[MESSAGE] = { status: 404, body: { error: 'This message was unsent.' } };
      for (const refresh of news) refresh();
    } else {
      // Meets the position update; the `live_stop` after it succeeds by the default answer.
      vi.mocked(MessageCrypto.send).mockRejectedValueOnce(new ApiError('This message was unsent.', 404));
      device.watchPosition.mock.lastCall![2](north(30));
    }
    await vi.advanceTimersByTimeAsync(0);
    expect([sent().at(-1), shareOf('me').get()]).toEqual(['a live_stop', null]);
    for (const end of ends) end();
    await vi.advanceTimersByTimeAsync(0);
    expect(remove).toHaveBeenCalledOnce();
  },
);
