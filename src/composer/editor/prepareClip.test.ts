import { expect, it, vi } from 'vitest';
import { prepareClip } from './prepareClip';

vi.mock('@/platform/media/video', () => ({
  compressVideo: async (uri: string) => `small-${uri}`,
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
});

it.each([60_501, 0])('refuses a video of %d ms', async (length) => {
  await expect(prepareClip('v', length, 60_000)).rejects.toThrow('Videos can be up to 60 seconds long.');
});
