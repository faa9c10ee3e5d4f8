/*
 * Checks how the browser's `send` and `sendForm` end on a line that breaks or falls silent. Time
 * is faked, and the request object and `fetch` are stubs, so minutes pass at once. Each failure
 * has to come out in the same words, `Network request failed`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { send, sendForm } from './http.web';

/** Those on their way. */
let calls: { upload: { onprogress?(): void } }[];

beforeEach(() => {
  vi.useFakeTimers();
  calls = [];
  // Never answers by itself. Its `abort` calls the handlers that `exchange` has put in place of
  // these empty ones.
  class Upload {
    upload = {};
    onabort = () => {};
    onloadend = () => {};
    open() {}
    send() {
      calls.push(this);
    }
    abort() {
      this.onabort();
      this.onloadend();
    }
  }
  vi.stubGlobal('XMLHttpRequest', Upload);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('an upload takes as long as it moves, and ends two minutes after its line has died', async () => {
  const ended = vi.fn();
  sendForm('/api/upload', [], {}).catch(ended);
  await vi.advanceTimersByTimeAsync(100_000);
  // Starts the two minutes anew at 100 seconds: the call is still alive at 219 and ends at 220.
  calls[0].upload.onprogress?.();
  await vi.advanceTimersByTimeAsync(119_000);
  expect(ended).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(ended).toHaveBeenCalledWith(new TypeError('Network request failed'));
});

test('a file that breaks off on its way is a lost connection', async () => {
  const broken = new Response('half');
  vi.spyOn(broken, 'blob').mockRejectedValue(new TypeError('network error'));
  vi.stubGlobal('fetch', async () => broken);
  const answer = await send('/uploads/1.webp', {});
  await expect(answer.blob()).rejects.toThrow('Network request failed');
});

test('a file that does not begin to come within a minute is a lost connection', async () => {
  // Settles only through the signal it is given, which `send` has joined from the caller's and its
  // own time limit.
  const silence = (_url: string, { signal }: { signal: AbortSignal }) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
  vi.stubGlobal('fetch', silence);
  const ended = vi.fn();
  send('/uploads/1.webp', { signal: new AbortController().signal }).catch(ended);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ended).toHaveBeenCalledWith(new TypeError('Network request failed'));
});
