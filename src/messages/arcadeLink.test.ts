/*
 * Pins how an arcade link is read out of message text and how an origin label is shortened.
 */
import { expect, test } from 'vitest';
import { arcadeLink } from './arcadeLink';
import { trimmedOrigin } from './rezembOrigin';

// An id of four characters passes and one of three gives null; letter case is ignored in scheme
// and path, and the path must begin at the root.
test.each([
  ['Join me https://zemb.example/arcade/room/abcd1234', { roomId: 'abcd1234', caption: 'Join me' }],
  ['ZEMB://Arcade/Room/ab-c_d now', { roomId: 'ab-c_d', caption: 'now' }],
  ['zemb:///arcade/room/abcd', { roomId: 'abcd', caption: '' }],
  ['https://zemb.example/arcade/room/abc', null],
  ['https://zemb.example/x/arcade/room/abcd', null],
])('%s', (text, link) => {
  expect(arcadeLink(text)).toEqual(link);
});

test('the origin of a re-posted post goes without the app’s own name', () => {
  const labels = ['Zemb Android', ' zemb ', 'زمب للجوال', 'KDL zemb', 'Web', null];
  expect(labels.map(trimmedOrigin)).toEqual(['Android', null, 'للجوال', null, 'Web', null]);
});
