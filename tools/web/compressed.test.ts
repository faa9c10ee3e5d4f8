/*
 * Points the temporary folder at a device, so reading and keeping both fail, and `compressed` must
 * still answer.
 */
import { brotliDecompressSync } from 'node:zlib';
import { afterEach, expect, test, vi } from 'vitest';
import { compressed } from './compressed';

afterEach(() => vi.unstubAllEnvs());

test('a script is compressed where nothing can be kept for the next build', async () => {
  vi.stubEnv('TMPDIR', '/dev/null');
  expect(brotliDecompressSync(await compressed('start()', 9)).toString()).toBe('start()');
});
