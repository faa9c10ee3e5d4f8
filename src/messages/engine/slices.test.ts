import { randomBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { newSecret, onceWith } from './keys';
import { openInSlices, sealInSlices } from './slices';

test.each([0, 1, 16, 8192, 100_001])(
  '%i bytes are sealed as in one piece, and opened only whole',
  async (length) => {
    const key = newSecret();
    const content = new Uint8Array(length).map((_, index) => index * 7);
    content.set(randomBytes(Math.min(length, 100)));
    const sealed = await sealInSlices(key, content);
    expect(sealed).toEqual(onceWith(key).encrypt(content));
    expect(await openInSlices(key, sealed)).toEqual(content);

    sealed[length >> 1] ^= 1;
    await expect(openInSlices(key, sealed)).rejects.toThrow('damaged');
  },
);
