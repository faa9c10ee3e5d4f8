/*
 * Checks the length limit of picked videos and that the screen is kept awake just while one is
 * compressed.
 */
import { expect, it, vi } from 'vitest';
import { prepareClip } from './prepareClip';

/**
 * Hoisted because vi.mock factories run before the rest of this module.
 */
const screen = vi.hoisted(() => ({ isOn: false }));
vi.mock('@/platform/system/keepAwake', () => ({
  keepAwake() {
    screen.isOn = true;
    return () => {
      screen.isOn = false;
    };
  },
}));

vi.mock('@/platform/media/video', () => ({
  // Once the screen is off, phones and their browsers stand still.
  compressVideo: async (uri: string) => (screen.isOn ? `small-${uri}` : new Promise(() => {})),
  // The name shows which file the still came from: the compressed one.
  videoStill: async (uri: string) => ({ uri: `still-of-${uri}`, width: 1280, height: 720 }),
}));

it('lets a video run half a second over, and names the limit as its length', async () => {
  expect(await prepareClip('v', 60_500, 60_000)).toEqual({
    uri: 'small-v',
    still: 'still-of-small-v',
    durationMs: 60_000,
    width: 1280,
    height: 720,
  });
  expect(screen.isOn).toBe(false);
});

// One millisecond past the grace, and a length of zero, which is refused as well.
it.each([60_501, 0])('refuses a video of %d ms', async (length) => {
  await expect(prepareClip('v', length, 60_000)).rejects.toThrow('Videos can be up to 60 seconds long.');
});
