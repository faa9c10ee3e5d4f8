/*
 * Drives one room connection by hand, with a fake microphone, fake links and a fake socket. Frames
 * go in through the socket's `onmessage`; what they cause is read from `phone`, which the fakes
 * share with the test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createConnection } from './voiceRoom';

/**
 * Hoisted, because the `vi.mock` factories that use it run before the imports.
 */
const phone = vi.hoisted(() => ({
  call: (_taken: boolean) => {},
  microphone: { enabled: true, stop() {}, onended() {} },
  audible: [] as boolean[],
}));
vi.mock('./rtc', () => ({
  openMicrophone: async () => ({ getAudioTracks: () => [phone.microphone] }),
  onPhoneCall(listener: typeof phone.call) {
    phone.call = listener;
    return () => {};
  },
}));
vi.mock('./peerLink', () => ({
  peerLink() {
    // Each link owns the slot it pushed: 'sami' gets 0 and 'rude' 1, in the order of the welcome.
    const own = phone.audible.push(true) - 1;
    const setAudible = (audible: boolean) => void phone.audible.splice(own, 1, audible);
    return { setAudible, call: async () => {}, level: async () => 0, close() {} };
  },
}));

afterEach(() => vi.unstubAllGlobals());

test('a phone call and the room do not hear each other; without a microphone nobody stays there', async () => {
  const line: { close(): void; onmessage?(event: { data: string }): void } = { close() {} };
  vi.stubGlobal('WebSocket', function socket() {
    return line;
  });
  const onDisconnected = vi.fn();
  const room = createConnection({ onSpeakers() {}, onDisconnected });
  const connecting = room.connect('ws://voice', 'token');
  // `connect` sets `onmessage` only after awaiting the microphone.
  await vi.waitFor(() => expect(line.onmessage).toBeDefined());
  const members = [{ identity: 'sami' }, { identity: 'rude', muted: true }];
  for (const frame of [
    { t: 'welcome', others: ['sami', 'rude'], iceServers: [] },
    { t: 'members', members },
  ]) {
    line.onmessage?.({ data: JSON.stringify(frame) });
  }
  await connecting;
  await room.setMicrophone(true);
  const now = () => [phone.microphone.enabled, ...phone.audible];
  // Frames are handled in a chain of promises, so the muted member's false comes a little later.
  await vi.waitFor(() => expect(now()).toEqual([true, true, false]));
  phone.call(true);
  expect(now()).toEqual([false, false, false]);
  phone.call(false);
  expect(now()).toEqual([true, true, false]);
  expect(onDisconnected).not.toHaveBeenCalled();
  // The room has been admitted by now, so losing the microphone ends it and is reported.
  phone.microphone.onended();
  expect(onDisconnected).toHaveBeenCalledOnce();
});
