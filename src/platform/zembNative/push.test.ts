/*
 * Runs the push client against a fake socket, with storage, other tabs, notifications and the
 * system's service mocked. Each test begins with 'noura' registered and listening on `sockets[0]`,
 * and time moves only when `pass` or the test itself moves it. The mocks save the client's
 * callbacks, so a test can play the other tab or the system. `stored`, `shown` and `dismissed`
 * carry over between tests, which is why several empty them first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { longestSilence } from '../network/beat';
import { pushHush, pushResume, pushStart, pushState, pushStop } from './push';
import { UNREGISTERED } from './pushFrames';

/**
 * Vitest moves `vi.mock` above the imports, so what the factories use has to be hoisted with them.
 */
const { stored, shown, dismissed, otherTab, service, STANDING_BEAT } = vi.hoisted(() => ({
  stored: new Map<string, string>(),
  shown: [] as string[],
  dismissed: [] as string[],
  otherTab: { changes: () => {} },
  service: { runs: false, roused: 0, rouse: async (_mayHaveSlept: boolean) => {} },
  STANDING_BEAT: 240_000,
}));
vi.mock('../system/staying', () => ({
  STANDING_BEAT,
  // `roused` counts these calls, so a test can tell a renewed request from a service that merely
  // still runs.
  stayRunning: async () => void Object.assign(service, { runs: true, roused: service.roused + 1 }),
  stopRunning: async () => void Object.assign(service, { runs: false }),
  whenRoused: (rouse: typeof service.rouse) => void Object.assign(service, { rouse }),
}));
const LONGEST_SILENCE = longestSilence(STANDING_BEAT);
vi.mock('../storage/secureStore', () => ({
  getItem: async (key: string) => stored.get(key) ?? null,
  setItem: async (key: string, value: string) => void stored.set(key, value),
  deleteItem: async (key: string) => void stored.delete(key),
}));
vi.mock('../storage/otherTabs', () => ({
  onItemChangedElsewhere: (_key: string, changes: () => void) => void Object.assign(otherTab, { changes }),
}));
vi.mock('../system/notifications', () => ({
  showNotification: async ({ id }: { id: string }) => void shown.push(id),
  dismissNotifications: async (slot: string) => void dismissed.push(slot),
  isInShade: async (slot: string) => slot !== 'swiped away',
}));

let sockets: Socket[] = [];

class Socket {
  static OPEN = 1;
  readyState = 0;
  sent: string[] = [];
  onopen?: () => void;
  onclose?: (event: { code: number }) => void;
  onmessage?: (event: { data: string }) => void;
  constructor() {
    sockets.push(this);
    // Opens one timer step later, which leaves the client time to set its handlers on the new
    // socket.
    setTimeout(() => {
      this.readyState = Socket.OPEN;
      this.onopen?.();
    });
  }
  send(text: string) {
    this.sent.push(JSON.parse(text).kind);
  }
  /**
   * Unlike a browser's socket this raises no `onclose`; a test that wants a broken line calls the
   * handler itself.
   */
  close() {
    this.readyState = 3;
  }
  bring(id: string, slot = id, quiet = false) {
    this.onmessage?.({ data: JSON.stringify({ kind: 'message', message: { id, slot, quiet } }) });
  }
  take(slot: string) {
    this.onmessage?.({ data: JSON.stringify({ kind: 'gone', slot }) });
  }
}

/**
 * The async variant also lets pending promises go on between the timers.
 */
const pass = (time = 1) => vi.advanceTimersByTimeAsync(time);

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', Socket);
  sockets = [];
  await pushStart('noura', '', 'http://push.example');
  await pass();
  await pushResume('noura');
});
afterEach(async () => {
  await pushStop('noura');
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a cut or silent line comes back, and what is sent again shows once', async () => {
  sockets[0].bring('first');
  await pass();
  sockets[0].onclose?.({ code: 1006 });
  await pass(1100);
  sockets[1].bring('first');
  sockets[1].bring('second');
  await pass();
  expect(shown).toEqual(['first', 'second']);
  // The repeated 'first' is not shown again, yet it is answered with 'shown' like the new one.
  expect(sockets[1].sent).toEqual(['listen', 'shown', 'shown']);

  // No beat ever arrives here, so the silence runs out, and about a second later the third socket
  // opens.
  await pass(LONGEST_SILENCE + 1100);
  expect(sockets[2].sent).toEqual(['listen']);
  await pushStop('noura');
  await pass(10 * LONGEST_SILENCE);
  // Still three sockets after ten more silences: a stopped channel does not reconnect.
  expect(sockets.map(({ readyState }) => readyState)).toEqual([3, 3, 3]);
});

test('a reaction that is taken back leaves the words for the others, unless they were swiped away', async () => {
  shown.length = 0;
  for (const slot of ['in the shade', 'swiped away']) {
    sockets[0].bring(`one ${slot}`, slot);
    sockets[0].bring(`other ${slot}`, slot, true);
    sockets[0].bring(`one ${slot}`, slot, true);
  }
  await pass();
  // The third message repeats the id of the first. In the shade it is shown again, which makes
  // three entries; once swiped away it is not, which leaves two. Five letters are enough to tell
  // 'one i' from 'one s'.
  expect(shown.map((id) => id.slice(0, 5))).toEqual(['one i', 'other', 'one i', 'one s', 'other']);
});

test('a sign-out in another tab takes what this one has shown', async () => {
  dismissed.length = 0;
  otherTab.changes();
  await pass();
  // The registration is still stored, so a change elsewhere alone neither closes the line nor
  // dismisses anything.
  expect([sockets[0].readyState, dismissed]).toEqual([Socket.OPEN, []]);
  stored.clear();
  otherTab.changes();
  await pass();
  // A dismissal that names no slot is recorded as undefined.
  expect([sockets[0].readyState, dismissed]).toEqual([3, [undefined]]);
});

test('a chat that shows in two places rings again only once both are gone', async () => {
  shown.length = 0;
  // Each call gives its own ending. After the first one the other still hushes the chat, so 'after
  // 1' stays silent.
  const endings = [pushHush('chat'), pushHush('chat')];
  for (const [index, end] of endings.entries()) {
    end();
    await pass();
    sockets[0].bring(`after ${index + 1}`, 'chat');
    await pass();
  }
  expect(shown).toEqual(['after 2']);
});

test('nothing rings for the post that one is reading, and what is gone leaves the shade', async () => {
  shown.length = 0;
  const end = pushHush('/post/1');
  sockets[0].bring('comment', '/post/1?comment');
  sockets[0].bring('elsewhere', '/post/12?elsewhere');
  sockets[0].take('/post/12?elsewhere');
  await pass();
  // The hush for '/post/1' covers '/post/1?comment' but not '/post/12?elsewhere', so comparing
  // only the beginnings of the slots would not do.
  expect([shown, dismissed.at(-1)]).toEqual([['elsewhere'], '/post/12?elsewhere']);
  // The hushed comment is answered with 'shown' too, though nothing appeared.
  expect(sockets[0].sent).toEqual(['listen', 'shown', 'shown', 'gone']);
  end();
});

test('a channel that the server does not know says so and rests, and takes its notifications away', async () => {
  dismissed.length = 0;
  sockets[0].onclose?.({ code: UNREGISTERED });
  await pass(10 * LONGEST_SILENCE);
  // Other closings bring a new socket after about a second; this code brings none, even after ten
  // silences.
  expect([JSON.parse(await pushState()).status, sockets.length]).toEqual(['unregistered', 1]);
  expect(dismissed).toEqual([undefined]);
});

test('a phone whose timers stand still is roused when its line breaks, and finds out in its sleep that it is dead', async () => {
  const before = service.roused;
  sockets[0].onclose?.({ code: 1006 });
  expect(service.roused).toBe(before + 1);
  // The service lets the timers run until the line is up.
  let isUp = false;
  void service.rouse(false).then(() => {
    isUp = true;
  });
  // The new line comes between 900 and 1100 milliseconds after the break, and the rousing stays
  // pending until then.
  await pass(900);
  expect([sockets.length, isUp]).toEqual([1, false]);
  await pass(200);
  expect([sockets.length, isUp]).toEqual([2, true]);

  // One beat is missing.
  vi.setSystemTime(Date.now() + STANDING_BEAT + 20_000);
  // The clock went ahead by 260 seconds without running a timer, as in sleep. Only a rousing that
  // says the phone may have slept takes the silence for a dead line.
  await service.rouse(false);
  expect(sockets.length).toBe(2);
  void service.rouse(true);
  await pass();
  expect(sockets[2].sent).toEqual(['listen']);

  // A clock set back by a day must not make the line look fresh: it is replaced as well.
  vi.setSystemTime(Date.now() - 24 * 60 * 60_000);
  void service.rouse(true);
  await pass();
  expect(sockets[3].sent).toEqual(['listen']);
});

test('when the system brings back the service alone, it listens again, and rests once nothing is registered', async () => {
  // A freshly loaded module has lost its memory but finds the same `stored`, as after a restart of
  // the app's code.
  vi.resetModules();
  const anew = await import('./push');
  const listening = service.rouse(true);
  await pass();
  await listening;
  expect(sockets.map(({ sent }) => sent)).toEqual([['listen'], ['listen']]);

  await anew.pushStop('noura');
  // Set by hand, so that the false below can come only from the rousing.
  service.runs = true;
  await service.rouse(true);
  expect(service.runs).toBe(false);
});

test('a channel that the server is yet to know asks for nothing when it is roused, also after a restart', async () => {
  await pushStop('noura');
  const restarted = async () => {
    vi.resetModules();
    return import('./push');
  };
  await (await restarted()).pushStart('noura', '', 'http://push.example');
  await pass();
  void service.rouse(true);
  await pass();
  const anew = await restarted();
  void service.rouse(true);
  await pass();
  // Both sockets opened but sent nothing: that the channel waits for `pushResume` outlasts the
  // restart.
  expect(sockets.slice(1).map(({ sent }) => sent)).toEqual([[], []]);
  await anew.pushResume('noura');
  expect(sockets[2].sent).toEqual(['listen']);
  await anew.pushStop('noura');
});
