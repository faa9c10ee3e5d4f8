/*
 * Checks on fake timers what the browser sounds do when the mixer may start only a minute after
 * they were asked for. A short sound is dropped by then, while a loop still starts.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { loadLoop, loadSound } from './sounds.web';

/** What could be heard, by its loudness. */
let heard: number[] = [];
let allow = () => {};

class Node {
  constructor(
    _: unknown,
    readonly options: { gain?: number },
  ) {}
  connect(next: Node) {
    // Only a gain node has a loudness to note; the mixer here has no destination, so next can be
    // undefined.
    if (next?.options?.gain !== undefined) heard.push(next.options.gain);
    return next;
  }
  start() {}
  stop() {}
}

class Mixer {
  resume = () =>
    new Promise<void>((resolve) => {
      // Each call replaces the last, so allow settles the newest resume, the one awaited after
      // decoding.
      allow = resolve;
    });
  decodeAudioData = async () => ({});
}

beforeEach(() => {
  heard = [];
  vi.useFakeTimers();
  vi.stubGlobal('AudioContext', Mixer);
  vi.stubGlobal('AudioBufferSourceNode', Node);
  vi.stubGlobal('GainNode', Node);
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('navigator', {});
  vi.stubGlobal('fetch', async () => new Response('sound'));
});

it('what the browser holds back until the next touch is not heard then, but music is, and as loud as it is meant', async () => {
  loadSound('message.mp3')();
  await vi.advanceTimersByTimeAsync(60_000);
  allow();
  await vi.advanceTimersByTimeAsync(0);
  expect(heard).toEqual([]);

  void loadLoop('plains.mp3', 0.12).start();
  await vi.advanceTimersByTimeAsync(60_000);
  allow();
  await vi.advanceTimersByTimeAsync(0);
  expect(heard).toEqual([0.12]);
});
