/*
 * Runs the registration functions and the push panel against a fake browser, a fake server and a
 * socket that opens late. Time is faked, so a test moves the clock itself to let the channel
 * connect or a repeat fall due. The assertions read the requests that reached the server, and the
 * panel's store.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { fakeBrowser, fakeServer } from '@/core/fakes';
import { createPushPanel } from './pushPanel';
import { discardOtherPush, readPush, removeFcmPush, startPush, syncFcmPush, syncPush } from './registration';

const PUSH = '/api/mobile/android-push';
const DEVICES = '/api/mobile/push-devices';
const channel = 'https://push.example';

/** Reaches its server after a moment, which then says nothing. */
class SlowSocket {
  static OPEN = 1;
  onopen?: () => void;
  constructor() {
    // The delay leaves a span in which the channel is started but not ready: 100 ms in, a test
    // still sees it waiting, and 1000 ms in it is open.
    setTimeout(() => this.onopen?.(), 400);
  }
  close() {}
}

let server: ReturnType<typeof fakeServer>;
/**
 * Reads are left out because the panel fetches its configuration from the same path as the
 * registration.
 */
const sent = (path: string) =>
  server.calls.filter((call) => call.path === path && call.method !== 'GET').map((call) => call.method);

// Opted-out users are remembered for the run, so each test has a user of its own.
let user = '';
let users = 0;
beforeEach(() => {
  vi.useFakeTimers();
  fakeBrowser();
  vi.stubGlobal(
    'Notification',
    class {
      static requestPermission = async () => 'granted';
      close() {}
    },
  );
  vi.stubGlobal('WebSocket', SlowSocket);
  users += 1;
  user = `user-${users}`;
  changeAccount(user);
  server = fakeServer({
    [`GET ${PUSH}`]: { body: { config: { embedded: true, origin: channel } } },
    [`POST ${PUSH}`]: { body: {} },
    [`DELETE ${PUSH}`]: { body: {} },
    [`POST ${DEVICES}`]: { body: {} },
    [`DELETE ${DEVICES}`]: { body: {} },
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('channels are registered once a minute at most, and again for another value', async () => {
  await startPush(user, channel);
  // Without this the channel would not be ready, and syncPush would return without a request.
  await vi.advanceTimersByTimeAsync(1000);
  await syncPush(user);
  await syncPush(user);
  // startPush has already registered the token, so syncFcmPush answers true without a second
  // request, just as the second syncPush adds none.
  expect([await syncFcmPush(user), sent(PUSH), sent(DEVICES)]).toEqual([true, ['POST'], ['POST']]);
  // The limit is reached at exactly 60 000 ms, so the next sync sends again.
  await vi.advanceTimersByTimeAsync(60_000);
  await syncPush(user);
  expect(sent(PUSH)).toEqual(['POST', 'POST']);
});

test('turning notifications off wins over a registration under way, until they are turned on', async () => {
  // Left unawaited, so that the removal comes while the registration is still under way.
  const registering = syncFcmPush(user);
  await removeFcmPush(user);
  expect(await registering).toBe(false);
  expect(await syncFcmPush(user)).toBe(false);
  // Requests up to here include the removal; only what startPush adds is compared.
  const before = sent(DEVICES).length;
  await startPush(user, channel);
  expect(sent(DEVICES).slice(before)).toEqual(['POST']);
});

test("another user's channel is stopped", async () => {
  await startPush(user, channel);
  changeAccount('next');
  await discardOtherPush('next');
  expect((await readPush()).owner).toBeUndefined();
});

test('the panel says enabled only once the channel is registered', async () => {
  const panel = createPushPanel(user);
  await panel.check();
  expect(panel.store.get()).toMatchObject({ origin: channel, status: 'idle', busy: false, message: '' });
  // Left unawaited, so that the check below falls into the middle of it and has to give way.
  const enabling = panel.enable();
  // The system's question about notifications sends the app away and back.
  void panel.check();
  // Shorter than the socket's 400 ms, so nothing may be registered yet.
  await vi.advanceTimersByTimeAsync(100);
  expect([panel.store.get().status, sent(PUSH)]).toEqual(['waiting', []]);
  // Covers the socket's delay and the panel's waits of 500 ms between its looks at the channel.
  await vi.advanceTimersByTimeAsync(2000);
  await enabling;
  expect([panel.store.get().status, sent(PUSH)]).toEqual(['enabled', ['POST']]);
  // The server now refuses the removal, yet the device must still end up off, with a message that
  // says so.
  server.answers[`DELETE ${PUSH}`] = { status: 400, body: {} };
  await panel.turnOff();
  expect(panel.store.get()).toMatchObject({ status: 'idle', busy: false });
  expect(panel.store.get().message).toMatch(/^Notifications are off on this device/);
  // The origin outlasts turnOff, so enable gets as far as the question and fails on its answer.
  Notification.requestPermission = async () => 'denied';
  await panel.enable();
  expect(panel.store.get()).toMatchObject({
    status: 'idle',
    message: expect.stringMatching(/browser's settings/),
  });
});

test('whoever leaves the page while notifications are connecting gets them all the same', async () => {
  const panel = createPushPanel(user);
  await panel.check();
  const enabling = panel.enable();
  await vi.advanceTimersByTimeAsync(100);
  // Closing stops the panel from showing results; the loop that waits for the channel and
  // registers it runs on.
  panel.close();
  await vi.advanceTimersByTimeAsync(2000);
  await enabling;
  expect(sent(PUSH)).toEqual(['POST']);
});
