/*
 * Checks that a room link is found with its id and the words around it.
 */
import { expect, test } from 'vitest';
import { arcadeLink, withoutTable } from './arcadeLink';

test.each([
  ['Join me https://zemb.example/arcade/room/abcd1234', { roomId: 'abcd1234', caption: 'Join me' }],
  ['ZEMB://Arcade/Room/ab-c_d now', { roomId: 'ab-c_d', caption: 'now' }],
  ['zemb:///arcade/room/abcd', { roomId: 'abcd', caption: '' }],
  ['https://zemb.example/arcade/room/abc', null],
  ['https://zemb.example/x/arcade/room/abcd', null],
])('%s', (text, link) => {
  expect(arcadeLink(text)).toEqual(link);
  // The third row has an empty caption, so it falls back to the whole text.
  expect(withoutTable(text)).toBe(link?.caption || text);
});
