/*
 * Checks the pad, the retry, the drawing sink, the sounds and the pixel font without a device. The
 * settings and the audio layer are replaced by mocks around one shared object: tests flip its
 * switches, and the mocks write into its list what would have been heard. That list is emptied
 * before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { deckGeometry, PAD_KEYS, padFor } from './pad';
import { drawText } from './pixelFont';
import { retryStage } from './retry';
import { onPixels } from './sink';
import { playJumpRunSfx, stopJumpRunBgm, syncJumpRunBgm } from './soundStore';
import { startJumpRun } from './state';

/**
 * Hoisted because vi.mock factories are lifted above ordinary declarations and still need this
 * object.
 */
const device = vi.hoisted(() => ({ heard: [] as string[], sounds: true, broken: false }));
vi.mock('../../kit/settingsStore', () => ({ settings: () => device }));
vi.mock('./soundFiles', () => {
  // Answers any key with the key itself, so the list shows effect and track names in place of
  // files.
  const names = new Proxy({}, { get: (_, name) => name });
  return { EFFECT_FILES: names, TRACK_FILES: names };
});
vi.mock('@/platform/audio/sounds', () => ({
  loadSound: (file: string) => () => device.heard.push(file),
  loadLoop: (file: string) => ({
    async start() {
      // Throws before writing, so a failed start leaves no entry.
      if (device.broken) throw new Error('No speaker.');
      device.heard.push(`start ${file}`);
    },
    stop: () => device.heard.push(`stop ${file}`),
  }),
}));

beforeEach(() => {
  // Must come before the reset: stopping a track left over from the previous test writes an entry
  // of its own.
  stopJumpRunBgm();
  Object.assign(device, { heard: [], sounds: true, broken: false });
});

// The cross lies at (108, 100) with arms of 60; A at (332, 92) and B at (256, 124), both 34 in radius.
test.each([
  ['the dead zone', [[120, 90]], ''],
  ['a diagonal', [[70, 140]], 'left down'],
  ['just past an arm', [[182, 100]], 'right'],
  ['far past it', [[185, 100]], ''],
  ['between the buttons, nearer to B', [[292, 109]], 'b'],
  ['between the buttons, nearer to A', [[296, 107]], 'a'],
  [
    'two thumbs',
    [
      [150, 100],
      [332, 92],
    ],
    'right a',
  ],
])('the pad under a touch of %s', (_, touches, pressed) => {
  // The two points between the buttons are about 39 from the nearer centre and 43 from the other.
  // Both lie outside the radius of 34 and still press the nearer button.
  const pad = padFor(
    touches.map(([x, y]) => ({ x, y })),
    deckGeometry(400, 200),
  );
  // The names come out in the order of PAD_KEYS, so the expected strings must follow it.
  expect(PAD_KEYS.filter((key) => pad[key]).join(' ')).toBe(pressed);
});

test('a retry gives back what the hero had when the stage began', () => {
  const fresh = startJumpRun('hard', 2);
  const began = { ...fresh, score: 900, coins: 7, lives: 0, player: { ...fresh.player, isSuper: true } };
  expect(retryStage(began, 'hard')).toMatchObject({
    level: 2,
    score: 900,
    coins: 7,
    lives: 1,
    player: { isSuper: true },
  });
});

test('neighbours meet on whole pixels, and what cannot be seen is dropped', () => {
  const fill = vi.fn();
  const sink = onPixels(fill, 252 / 256, 252);
  // Edges are rounded, not widths. At this scale 32 and 48 become 31.5 and 47.25, so the second
  // box runs from 32 to 47 and is 15 wide.
  for (const x of [-40, 16, 32, 300]) sink(x, 0, 16, 1, 0xff0000, 0.5);
  // Both edges, 4.92 and 5.12, round to 5, which leaves no width.
  sink(5, 0, 0.2, 1, 0xff0000);
  expect(fill.mock.calls).toEqual([
    [16, 0, 16, 1, 0xff0000, 128],
    [32, 0, 15, 1, 0xff0000, 128],
  ]);
});

test('stomps rise with the combo, skids are thinned out, and either switch silences', () => {
  vi.useFakeTimers();
  for (const combo of [0, 2, 7]) playJumpRunSfx('stomp', combo, true);
  // Of three skids 100 milliseconds apart, two are heard.
  for (let skids = 0; skids < 3; skids += 1) {
    playJumpRunSfx('skid', 0, true);
    vi.advanceTimersByTime(100);
  }
  vi.useRealTimers();
  playJumpRunSfx('coin', 0, false);
  device.sounds = false;
  playJumpRunSfx('coin', 0, true);
  expect(device.heard).toEqual(['stomp1', 'stomp2', 'stomp4', 'skid', 'skid']);
});

test('one track plays at a time, and one that failed is tried again', async () => {
  device.broken = true;
  syncJumpRunBgm('plains', true);
  // Lets the rejected start be handled first. Only then can the next call try the same track
  // again, while the third finds it playing and adds nothing.
  await Promise.resolve();
  device.broken = false;
  syncJumpRunBgm('plains', true);
  syncJumpRunBgm('plains', true);
  syncJumpRunBgm('star', true);
  device.sounds = false;
  syncJumpRunBgm('star', true);
  expect(device.heard).toEqual(['start plains', 'stop plains', 'start star', 'stop star']);
});

test('the score can be read at every width of the screen', () => {
  for (let width = 252; width <= 1200; width += 1) {
    const dots: string[] = [];
    const sink = onPixels((x, y, w, h) => dots.push(`${x} ${y} ${w} ${h}`), width / 256, width);
    drawText(sink, '0', 8, 10, 0xffffff);
    // The set drops duplicates, so two dots of the digit falling on the same pixels would bring
    // the count below 12.
    expect(new Set(dots).size, `${width} pixels`).toBe(12);
  }
});
