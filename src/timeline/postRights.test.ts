/*
 * Pins down when a post may be shared and when its row offers a re-post, with mona as the reader
 * throughout. Posts belong to omar unless a case says otherwise, which separates what an author's
 * permission decides from what the content decides.
 */
import { expect, it } from 'vitest';
import { buildRow } from './buildRow';
import type { Post } from './post';
import { canRezembRow, canSharePost } from './postRights';

const post = (change: Partial<Post> = {}): Post => ({
  id: 'p1',
  kind: 'post',
  createdAt: '2026-05-20T11:00:00Z',
  body: 'Hello',
  reactions: [],
  authorId: 'omar',
  ...change,
});
const row = (change?: Partial<Post>) => buildRow(post(change), 0);

// A missing audience passes like `everyone`. The last case shows that mona's own post stays open
// although it combines three restrictions.
it.each<[boolean, Partial<Post>]>([
  [true, {}],
  [true, { audience: 'everyone' }],
  [false, { audience: 'inner_circle' }],
  [false, { isBroadcast: true }],
  [false, { authorAllowsRezemb: false }],
  [true, { authorId: 'mona', audience: 'lock', isBroadcast: true, authorAllowsRezemb: false }],
])('sharing is open (%s) for %j', (open, change) => {
  expect(canSharePost(post(change), 'mona')).toBe(open);
});

it('offers a row only with permission, and never a re-post or a place', () => {
  // The same post passes `canSharePost`, where a missing permission is enough; a row needs an
  // explicit true.
  expect(canRezembRow(row(), 'mona')).toBe(false);
  expect(canRezembRow(row({ authorAllowsRezemb: true }), 'mona')).toBe(true);
  expect(canRezembRow(row({ authorId: 'mona', rezembOf: 'p0' }), 'mona')).toBe(false);
  expect(canRezembRow(row({ authorId: 'mona', kind: 'travel_arrival' }), 'mona')).toBe(false);
});

// The posts are mona's own, so only content decides. A voice note with a place but no words is
// refused, and a body of one space counts as empty, while a photo or a track needs no words.
it.each<[boolean, Partial<Post>]>([
  [false, { kind: 'voice_note', body: '', voiceNoteUrl: '/v.webm', location: 'Riyadh' }],
  [true, { kind: 'voice_note', voiceNoteUrl: '/v.webm' }],
  [false, { kind: 'sleep_end', body: ' ' }],
  [true, { kind: 'photo', body: '', imageUrl: '/a.jpg' }],
  [true, { body: '', targetType: 'track', targetTitle: 'Lanterns' }],
])('offers (%s) what leaves something on a picture: %j', (offered, change) => {
  expect(canRezembRow(row({ authorId: 'mona', ...change }), 'mona')).toBe(offered);
});
