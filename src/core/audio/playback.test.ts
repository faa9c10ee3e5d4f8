/*
 * Checks the shared playback logic with a fake player that logs the commands it gets, and then the
 * helpers for voice notes. The tests change the fake's `status` by hand to play the part of a
 * sound that ended or failed, and compare the commands that the next toggle sends.
 */
import { expect, test } from 'vitest';
import type { AudioPlayer } from '@/platform/audio/audio';
import { createPlayback } from './playbackStore';
import { formatPlaybackRate, formatVoiceDuration, nextPlaybackRate, voiceWaveformBars } from './voice';

function fakePlayer() {
  const log: string[] = [];
  const status = { playing: false, seconds: 0, duration: 10, finished: false, failed: false };
  const player: AudioPlayer = {
    // Hands out a copy, so what the playback holds does not change when a test alters `status`.
    status: () => ({ ...status }),
    replace: (source) => void log.push(`load ${source}`),
    play() {
      log.push('play');
      status.playing = true;
    },
    // Not logged, unlike `rest`, so a pause shows only in `status.playing`.
    pause() {
      status.playing = false;
    },
    rest() {
      log.push('rest');
      status.playing = false;
    },
    seek: (seconds) => void log.push(`seek ${seconds}`),
    setRate: (rate) => void log.push(`rate ${rate}`),
    // Never reports anything: a change made by hand is noticed only when the playback asks for the
    // status itself.
    onStatus: () => () => {},
    release: () => {},
  };
  // `take` empties the log as it returns it, so an expectation covers just the commands since the
  // last `take`.
  return { player, status, take: () => log.splice(0) };
}

test('one sound at a time: pause, resume, start anew, change over', () => {
  const { player, status, take } = fakePlayer();
  const { store, operations } = createPlayback(player);
  operations.cycleRate();
  operations.toggle('a', 'a.m4a');
  expect(take()).toEqual(['rate 1.5', 'load a.m4a', 'rate 1.5', 'play']);
  operations.toggle('a', 'a.m4a');
  expect(status.playing).toBe(false);
  operations.toggle('a', 'a.m4a');
  Object.assign(status, { playing: false, finished: true });
  operations.toggle('a', 'a.m4a');
  // Covers two toggles: the resume sends rate and play, and the start after the end goes back to 0
  // first. Neither loads the sound again.
  expect(take()).toEqual(['rate 1.5', 'play', 'seek 0', 'rate 1.5', 'play']);
  // There was no connection: a player that has failed once would stay silent.
  Object.assign(status, { playing: false, failed: true });
  operations.toggle('a', 'a.m4a');
  expect(take()).toEqual(['load a.m4a', 'rate 1.5', 'play']);
  // The fake's `replace` does not clear this mark, so the test does it before going on.
  status.failed = false;
  // A stop that names a sound which is not loaded changes nothing.
  operations.stop('b');
  expect(store.get().id).toBe('a');
  operations.toggle('b', 'b.m4a');
  expect([store.get().id, take()[0]]).toEqual(['b', 'load b.m4a']);
  take();
  operations.toggle('song:7', 'song.m4a');
  // The rate of 1.5 chosen above does not carry over to this id, which plays at 1.
  expect(take()).toEqual(['load song.m4a', 'rate 1', 'play']);
  operations.stop();
  expect([store.get().id, status.playing, take()]).toEqual([null, false, ['rest']]);
});

test('a sound that is found late starts only if nothing else was wanted since', () => {
  const { operations } = createPlayback(fakePlayer().player);
  const changes: [name: string, change: () => unknown, mayStart: boolean][] = [
    ['nothing', () => {}, true],
    ['another sound ends', () => operations.stop('other'), true],
    ['the screen was left', () => operations.stop(), false],
    ['another sound began', () => operations.toggle('b', 'b.m4a'), false],
    ['another one is looked for', operations.search, false],
  ];
  // One playback serves all rows. Each row begins with its own search, so what an earlier row left
  // loaded does not decide its answer.
  for (const [name, change, expected] of changes) {
    const mayStart = operations.search();
    change();
    expect(mayStart(), name).toBe(expected);
  }
});

test('labels and bars of voice notes', () => {
  // A rate outside the cycle, such as 1.25, leads back to 1.
  expect([1, 1.5, 2, 1.25].map(nextPlaybackRate)).toEqual([1.5, 2, 1, 1]);
  expect([1, 1.5, 2].map(formatPlaybackRate)).toEqual(['1×', '1.5×', '2×']);
  // 59.5 seconds round up to a full minute, negative and unreadable lengths show as zero, and
  // minutes run on past 59, so 6000 seconds give 100:00.
  const lengths = [59.5, -3, Number.NaN, 6000, 7].map(formatVoiceDuration);
  expect(lengths).toEqual(['01:00', '00:00', '00:00', '100:00', '00:07']);
  // The heights depend on nothing but the arguments, so a note keeps its shape each time it is
  // drawn. Rounding keeps floating-point tails out of the comparison.
  const bars = voiceWaveformBars('abc', 5).map((height) => Number(height.toFixed(4)));
  expect(bars).toEqual([0.18, 0.8556, 0.8176, 0.6276, 0.18]);
});
