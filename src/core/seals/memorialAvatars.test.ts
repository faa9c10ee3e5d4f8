/*
 * Checks how an address is cut down to a key and that lookups go by that key; the steps share one
 * module-wide store, so their order matters.
 */
import { expect, test } from 'vitest';
import {
  addMemorialAvatar,
  isMemorialAvatar,
  memorialAvatarKey,
  setMemorialAvatars,
} from './memorialAvatars';

test('knows memorial avatars by file name, whatever address and letter case they come under', () => {
  expect(memorialAvatarKey('/media/Avatars/Ab.PNG?v=2#top')).toBe('ab.png');
  expect(memorialAvatarKey('/media/avatars/')).toBeUndefined();
  setMemorialAvatars(['ab.png', 7]);
  // A value that is no array leaves the set as it was, so ab.png is still found below.
  setMemorialAvatars('not a list');
  addMemorialAvatar('https://elsewhere.example/Cd.jpg');
  const shown = ['/media/AB.png?w=96', 'cd.jpg', 'other.jpg', '/media/', undefined].map(isMemorialAvatar);
  expect(shown).toEqual([true, true, false, false, false]);
  setMemorialAvatars([]);
  expect(isMemorialAvatar('cd.jpg')).toBe(false);
});
