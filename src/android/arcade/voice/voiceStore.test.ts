import { beforeEach, expect, test, vi } from 'vitest';
import type { VoiceEvents } from '@/platform/voice/voiceRoom';
import { tableVoice, voiceAt } from './voiceStore';

/**
 * Vitest lifts the vi.mock calls above the imports, so what their factories use has to be hoisted
 * as well.
 */
const phone = vi.hoisted(() => ({
  /** All that the voice client was asked to do. */
  steps: [] as string[],
  /** Runs while the step of that name is under way. */
  during: {} as Record<string, () => unknown>,
  allowed: true as boolean | Promise<boolean>,
  grant: {} as object,
  events: undefined as VoiceEvents | undefined,
}));

vi.mock('@/core/api', () => ({ request: async () => phone.grant }));
vi.mock('@/platform/audio/recorder', () => ({ askForMicrophone: async () => phone.allowed }));
vi.mock('@/platform/voice/voiceRoom', () => {
  // The name is noted before the hook runs, so a step that fails is still in the list.
  async function step(name: string) {
    phone.steps.push(name);
    await phone.during[name]?.();
  }
  return {
    startCallAudio: () => step('start'),
    stopCallAudio: () => step('stop'),
    createConnection(events: VoiceEvents) {
      phone.events = events;
      return {
        connect: () => step('connect'),
        setMicrophone: (on: boolean) => step(on ? 'mic on' : 'mic off'),
        disconnect: () => step('disconnect'),
      };
    },
  };
});

const grant = { configured: true, url: 'ws://voice', token: 't', roomName: 'all' };
const inRoom = (roomName: string, voiceModMuted = false) => ({ roomName, voiceModMuted });
let voice: ReturnType<typeof tableVoice>;

// The steps get a new array and the hooks a new object, so nothing a test has set carries over.
// The copy function returns the English text, which is what the errors are compared with.
beforeEach(() => {
  Object.assign(phone, { steps: [], during: {}, allowed: true, grant });
  voice = tableVoice('table', (en) => en);
  voice.follow(inRoom('all'));
});

test('two presses join once; a dropped line frees the call audio, and the microphone wish outlives it', async () => {
  // The browser's question may stay without an answer.
  phone.allowed = new Promise(() => {});
  // This join hangs on the question for good. The next two may start because the question is still
  // open, and the last of them supersedes the others, so start and connect appear once.
  void voice.join();
  phone.allowed = true;
  await Promise.all([voice.join(), voice.join()]);
  voice.toggleMic();
  // Calls the handler that the store gave to the connection, as a lost line would. The stop it
  // queues must come before the start of the next join.
  phone.events?.onDisconnected();
  expect(voice.held.get()).toMatchObject({ status: 'off', error: null });
  await voice.join();
  expect(phone.steps.join()).toBe('start,connect,mic on,mic off,disconnect,stop,start,connect,mic off');
});

test('whoever opens another table is no longer heard at the one before', async () => {
  await voice.join();
  const next = tableVoice('next table', (en) => en);
  next.show();
  expect(voice.held.get().status).toBe('off');
  await next.join();
  expect(phone.steps.join()).toBe('start,connect,mic on,disconnect,stop,start,connect,mic on');
  next.leave();
  // Back at the first.
  await voice.join();
  // The first table was the last to join, so showing the other one ends its voice even though that
  // other one has already left.
  next.show();
  expect(voice.held.get().status).toBe('off');
});

test('a table that is opened anew above its own screen has the same voice, until the last of the two closes', async () => {
  voice.open();
  const again = voiceAt('table', (en) => en);
  // Both names hold the same store, so its count of screens is now 2. The first close brings it to
  // 1 and changes nothing; the second reaches 0, leaves, and forgets the store.
  again.open();
  await again.join();
  again.close();
  expect(voice.held.get().status).toBe('on');
  expect(phone.steps.join()).toBe('start,connect,mic on');
  voice.close();
  expect(voice.held.get().status).toBe('off');
  expect(voiceAt('table', (en) => en)).not.toBe(voice);
});

test('leaving while it connects releases everything, and its failure is not shown', async () => {
  // The leave drops the join and queues one stop; the error then sends the join through its own
  // cleanup, which makes the other. The queued one may run after join has returned, hence the wait
  // below.
  phone.during.connect = () => {
    voice.leave();
    throw new Error('Closed.');
  };
  await voice.join();
  expect(voice.held.get()).toMatchObject({ status: 'off', error: null });
  await vi.waitFor(() => expect(phone.steps.slice(-2)).toEqual(['stop', 'stop']));
  expect(phone.steps).not.toContain('mic on');
});

test("a moderator's mute holds from the middle of a join until it is lifted", async () => {
  // The hook clears itself first, or the following microphone steps could run it again. The status
  // is still connecting here, so it is the loop in connect that notices the change and switches
  // the microphone off.
  phone.during['mic on'] = () => {
    phone.during = {};
    voice.follow(inRoom('all', true));
  };
  await voice.join();
  voice.toggleMic();
  expect(voice.held.get()).toMatchObject({ status: 'on', micOn: false });
  voice.follow(inRoom('all'));
  // The toggle in between adds no step and leaves the wish alone, so lifting the mute turns the
  // microphone on again.
  expect(phone.steps.slice(2)).toEqual(['mic on', 'mic off', 'mic on']);
});

test('a new voice room is joined once, even when the grant names none', async () => {
  phone.grant = { ...grant, roomName: undefined };
  await voice.join();
  // Starts a leave and a join without returning a promise, so the test polls for the result. The
  // same name a second time is already followed and must not reconnect.
  voice.follow(inRoom('team'));
  await vi.waitFor(() => expect(voice.held.get().status).toBe('on'));
  voice.follow(inRoom('team'));
  expect(voice.held.get().status).toBe('on');
  expect(phone.steps.filter((step) => step === 'connect')).toHaveLength(2);
});

// The first two fail before the call audio is touched, so no steps are expected. The third fails
// after the start and has to undo it.
test.each([
  [{ allowed: false }, 'Allow the microphone in Settings to use voice.', []],
  [{ grant: { configured: false } }, "Voice isn't available at this table.", []],
  [
    { during: { connect: () => Promise.reject(new Error()) } },
    'Please try again.',
    ['start', 'connect', 'disconnect', 'stop'],
  ],
])('a join that fails says why: %#', async (trouble, error, steps) => {
  Object.assign(phone, trouble);
  await voice.join();
  expect(voice.held.get()).toMatchObject({ status: 'off', error });
  expect(phone.steps).toEqual(steps);
});

test('back from the booth the microphone is off until its owner switches it on', async () => {
  await voice.join();
  voice.follow({ ...inRoom('all'), hushed: true });
  expect(voice.held.get().micOn).toBe(false);
  // A tap while hushed sets the wish to on instead of flipping it; flipping would turn the
  // standing wish off.
  voice.toggleMic();
  expect(voice.held.get().micOn).toBe(true);
});
