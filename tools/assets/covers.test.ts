/*
 * Checks that the wordmark can be read on the covers in either of its inks. Each cover is shrunk,
 * the patch behind the wordmark is averaged to one colour, and its contrast with both inks is
 * computed from their luminance.
 */
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { coverOf, DEMO_PEOPLE } from '../../server/demo/people';

const linear = (channel: number) => ((channel / 255 + 0.055) / 1.055) ** 2.4;
const luminance = ([red, green, blue]: number[]) =>
  0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);
const contrast = (one: number, other: number) =>
  (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);

const INKS = [luminance([255, 255, 255]), luminance([0x2a, 0x29, 0x2e])];
const demoCovers = DEMO_PEOPLE.map(
  ({ username }) => `server/${coverOf(username).replace('demo/', 'demo/pictures/')}`,
);

test.each(['assets/cover.jpg', ...demoCovers])('both inks of the wordmark read on %s', async (file) => {
  // In a browser, and under a phone's status bar.
  for (const top of [8, 32]) {
    // The patch is centred: 150 plus half of 90 is 195, the middle of 390.
    const behind = sharp(file).resize(390, 300).extract({ left: 150, top, width: 90, height: 20 });
    // stats() measures the picture it was opened with, not the pending steps, so the patch is
    // written out and opened again.
    const { channels } = await sharp(await behind.png().toBuffer()).stats();
    const ground = luminance(channels.map(({ mean }) => mean));
    // Both can pass only on a middle tone, with a luminance between about 0.17 and 0.30.
    for (const ink of INKS) expect(contrast(ink, ground)).toBeGreaterThan(3);
  }
});
