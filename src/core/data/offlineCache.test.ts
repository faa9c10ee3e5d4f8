/*
 * Checks that `keepPicture` removes a download that ends once its account is signed out, while a
 * picture kept before stays.
 */
import { expect, test, vi } from 'vitest';
import { changeAccount } from '../account';
import { keepPicture, keptPicture } from './offlineCache';

const disk = await vi.hoisted(async () => (await import('@/core/fakeFiles')).fakeFiles());
vi.mock('@/platform/storage/files', () => ({ files: disk.files }));

test('a picture whose download ends after the sign-out is not kept', async () => {
  changeAccount('mona');
  await keepPicture('mona', 'early', '/uploads/1.webp');
  const slow = keepPicture('mona', 'late', '/uploads/2.webp');
  // `slow` still waits for its download here, so its look at the account comes after this change.
  changeAccount(null);
  await slow;
  expect(keptPicture('mona', 'early')).toBeDefined();
  expect(keptPicture('mona', 'late')).toBeUndefined();
});
