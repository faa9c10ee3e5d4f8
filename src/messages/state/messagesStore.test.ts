/*
 * Follows the messaging state of one sign-in through starts, failures, lost connections and
 * changes of account, with the engine replaced by mocks whose answers each test chooses. Accounts
 * and the connection are the real modules, so `changeAccount` and `setOffline` drive the store as
 * they do in the app. Fake timers hold back the start that `open` plans for a new device. The last
 * test leaves the store aside and checks what `openMessage` accepts from the engine.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { changeAccount } from '@/core/account';
import { setOffline } from '@/core/connection';
import { MessageCrypto } from './messageCrypto';
import { createMessaging } from './messagesStore';
import { openMessage } from './openMessage';

const stored = vi.hoisted(() => new Map<string, string>());
vi.mock('@/platform/storage/secureStore', () => ({
  getItem: async (key: string) => stored.get(key) ?? null,
  setItem: async (key: string, value: string) => void stored.set(key, value),
}));
vi.mock('@/platform/network/origin', () => ({ serverOrigin: 'http://localhost' }));
vi.mock('./messageCrypto', () => ({
  MessageCrypto: { configure: vi.fn(), close: vi.fn(), decrypt: vi.fn() },
  onPinState: () => () => {},
}));

const engine = vi.mocked(MessageCrypto);
const PIN = { pinProtected: false, needsPin: false, needsSetup: true };
/**
 * Each call is a sign-in of its own: the store counts as current while the account still has this
 * generation.
 */
const signIn = () => createMessaging('ab1', changeAccount('ab1'));

// Leaving the account comes before the resets, because it may close the engine for a sign-in that
// the last test left open, and that call must not be counted in the next.
beforeEach(() => {
  vi.useFakeTimers();
  stored.clear();
  changeAccount(null);
  engine.configure.mockReset().mockResolvedValue(JSON.stringify(PIN));
  engine.close.mockReset().mockResolvedValue();
});
afterEach(() => void vi.useRealTimers());

test('screens that open together share one start, and a failed one can be tried again', async () => {
  const { initialize, store } = signIn();
  engine.configure.mockRejectedValueOnce(new Error(''));
  // Both calls join one start, so the single rejection reaches both and the next `initialize`
  // makes only the second call of `configure`.
  await Promise.allSettled([initialize(), initialize()]);
  expect(store.get()).toEqual({ error: 'Could not open encrypted messages.' });
  await initialize();
  expect(store.get()).toEqual({ error: '', pin: PIN });
  expect(engine.configure).toHaveBeenCalledTimes(2);
});

const CUT = new Error('Cut off.');

test('what a start on a bad line has failed to read, or read of an old copy, is read with the connection', async () => {
  const { initialize, store, open } = signIn();
  const close = open();
  const reconnect = () => [true, false].forEach(setOffline);
  reconnect();
  // Nobody has asked for the engine yet, and a returning connection repeats a start but never
  // makes the first.
  expect(engine.configure).not.toHaveBeenCalled();

  engine.configure.mockRejectedValueOnce(CUT);
  await expect(initialize()).rejects.toThrow(CUT);
  engine.configure.mockResolvedValueOnce(JSON.stringify({ ...PIN, needsPin: true, waits: true }));
  reconnect();
  await vi.waitFor(() => expect(store.get().pin).toMatchObject({ waits: true }));
  // The connection may come back before the start has ended.
  engine.configure.mockRejectedValueOnce(CUT);
  // The pin is known by now. The connection returns while this start still runs, so joining it
  // would end in its failure; `afresh` has to read once more, which brings `PIN`.
  const starting = initialize();
  reconnect();
  await expect(starting).rejects.toThrow(CUT);
  await vi.waitFor(() => expect(store.get()).toEqual({ error: '', pin: PIN }));

  engine.configure.mockRejectedValueOnce(CUT);
  await expect(initialize()).rejects.toThrow(CUT);
  // A failure after the pin is known still rejects, but leaves the state as it was, without an
  // error.
  expect(store.get()).toEqual({ error: '', pin: PIN });
  close();
});

test('a start that outlives its account fails nobody, and none begins after it', async () => {
  const { initialize, store } = signIn();
  engine.configure.mockRejectedValueOnce(new Error('Cut off.'));
  const starting = initialize();
  // The account changes before the rejection is handled, so `initialize` swallows it and writes no
  // error. The next call returns before it reaches `configure`.
  changeAccount('other');
  await starting;
  await initialize();
  expect(store.get()).toEqual({ error: '' });
  expect(engine.configure).toHaveBeenCalledTimes(1);
});

test('the engine starts by itself only on a device where it never ran', async () => {
  // The first round finds no mark, starts the engine after 4000 ms and writes the mark. The second
  // is a new sign-in on the same storage, finds the mark and leaves the count at 1.
  for (const _signIn of [1, 2]) {
    const close = signIn().open();
    await vi.advanceTimersByTimeAsync(4000);
    close();
    expect(engine.configure).toHaveBeenCalledTimes(1);
  }
  expect(stored.get('zemb.messages.setup.616231')).toBe('1');
});

test('the end of a sign-in closes the engine, and neither a start of the app nor the end of its window does', () => {
  createMessaging(null, changeAccount(null)).open()();
  // Ending the window stops the timer and the listeners but not the wait for the end of the
  // sign-in, which is why `changeAccount(null)` can still close the engine afterwards.
  signIn().open()();
  expect(engine.close).not.toHaveBeenCalled();
  changeAccount(null);
  expect(engine.close).toHaveBeenCalledTimes(1);
});

test('a row opens only under the sender and id that it was sealed with, and loads no foreign picture', async () => {
  const song = { kind: 'music', body: 'Song', data: { title: 'Song' } };
  // The sealed row carries a picture address that the sender chose. `openMessage` has to drop it,
  // and the result then equals `song`, also without the sender and id that served for the
  // comparison.
  const data = { ...song.data, artwork: 'https://spy.example/a.png' };
  engine.decrypt.mockResolvedValue(JSON.stringify({ ...song, data, senderId: 'ana', messageId: 'm1' }));
  expect(await openMessage('t', { id: 'm1', senderId: 'ana', body: '' })).toEqual(song);
  await expect(openMessage('t', { id: 'm1', senderId: 'ben', body: '' })).rejects.toThrow();
  await expect(openMessage('t', { id: 'm2', senderId: 'ana', body: '' })).rejects.toThrow();
});
