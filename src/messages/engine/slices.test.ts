/*
 * Holds the sliced cipher to the very bytes of the one-pass cipher, and the queue to letting
 * timers run between slow works.
 */
import { randomBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { newSecret, onceWith } from './keys';
import { inPieces, openInSlices, sealInSlices } from './slices';

// 8192 is exactly one slice; 100,001 takes thirteen, the last of 1697 bytes.
test.each([0, 1, 16, 8192, 100_001])(
  '%i bytes are sealed as in one piece, and opened only whole',
  async (length) => {
    const key = newSecret();
    const content = new Uint8Array(length).map((_, index) => index * 7);
    content.set(randomBytes(Math.min(length, 100)));
    const sealed = await sealInSlices(key, content);
    expect(sealed).toEqual(onceWith(key).encrypt(content));
    expect(await openInSlices(key, sealed)).toEqual(content);

    // Without content this bit lies in the tag, else in the body.
    sealed[length >> 1] ^= 1;
    await expect(openInSlices(key, sealed)).rejects.toThrow('damaged');
  },
);

test('the screen is drawn between works that take a while, and one that fails holds up no other', async () => {
  const order: string[] = [];
  const work = (name: string) => () => {
    setTimeout(() => order.push('drawn'));
    // Blocks for longer than the 8 ms after which the queue pauses.
    for (const end = Date.now() + 20; Date.now() < end; );
    order.push(name);
    if (name === 'second') throw new Error(name);
  };
  await Promise.allSettled(['first', 'second', 'third'].map((name) => inPieces(work(name))));
  // No 'drawn' at the end: the third's timer comes due only after all have settled.
  expect(order).toEqual(['first', 'drawn', 'second', 'drawn', 'third']);
});
