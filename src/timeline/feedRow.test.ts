/*
 * Checks how a post becomes a row to draw, and how ages, text directions and activity titles are
 * worded. Tests of whole rows lay a few changed fields over one minimal post and build it at a
 * fixed time, so a result hangs on the fields named in the case.
 */
import { describe, expect, it } from 'vitest';
import { ageLabel, ageLong } from '@/core/time/age';
import { buildRow } from './buildRow';
import { authorLine, isRightToLeft } from './direction';
import { accountActivityTitle, markedAge } from './feedRow';
import type { Comment, Post } from './post';

const NOW = Date.parse('2026-05-20T12:00:00Z');
const SECOND = 1000;
const DAY = 86_400 * SECOND;

const post = (change: Partial<Post> = {}): Post => ({
  id: 'p1',
  kind: 'post',
  createdAt: '2026-05-20T11:00:00Z',
  body: 'Hello',
  reactions: [],
  ...change,
});
const row = (change?: Partial<Post>) => buildRow(post(change), NOW);

describe('the shape of a row', () => {
  // A check-in without a place stays a thought. The spoiler sign turns a picture into a moment
  // only together with a target, and an unknown kind with a picture still becomes a photo.
  it.each<[string, Partial<Post>]>([
    ['thought', {}],
    ['thought', { locationIsCheckin: true, location: '' }],
    ['thought', { kind: 'sticker', imageUrl: '/s.webp' }],
    ['thought', { kind: 'voice_note' }],
    ['moment', { targetType: 'track' }],
    ['moment', { locationIsCheckin: true, location: 'Corniche' }],
    ['moment', { targetType: 'movie', imageUrl: '/a.jpg', spoiler: true }],
    ['photo', { targetType: 'movie', imageUrl: '/a.jpg', spoiler: false }],
    ['photo', { imageUrl: '/a.jpg', spoiler: true }],
    ['photo', { kind: 'something_new', imageUrl: '/a.jpg' }],
    ['sleep', { kind: 'sleep_start' }],
    ['moment', { kind: 'friendship_started', imageUrl: '/a.jpg' }],
    ['system', { kind: 'cover_changed', imageUrl: '/a.jpg' }],
  ])('is %s for %j', (shape, change) => {
    expect(row(change).shape).toBe(shape);
  });
});

// Ages round down: 691,199 seconds, one short of eight days, still read as 7d.
it.each([
  [-5, 'now', 'just now'],
  [59, 'now', 'just now'],
  [60, '1m', '1 minute ago'],
  [7200, '2h', '2 hours ago'],
  [8 * 86_400 - 1, '7d', '7 days ago'],
])('%d seconds are %s and %s', (seconds, short, long) => {
  expect([ageLabel(0, seconds * SECOND), ageLong(0, seconds * SECOND)]).toEqual([short, long]);
});

it('dates what is older than a week by the day here', () => {
  // Built in local time, with months counted from zero. So late in the evening, a label taken from
  // the UTC day would say Mar 6 west of Greenwich.
  const created = new Date(2026, 2, 5, 23, 30).getTime();
  expect(ageLabel(created, created + 8 * DAY)).toBe('Mar 5');
  // After 363 days it is already March 2027, yet the year is left out: elapsed days decide, not
  // the calendar year.
  expect(ageLong(created, created + 363 * DAY)).toBe('Mar 5');
  expect(ageLong(created, created + 364 * DAY)).toBe('Mar 5, 2026');
});

// A handle, a link and digits before the Arabic do not count, while a leading Latin word does.
// Text without letters runs from the left.
it.each([
  ['@lina https://a.test/x 5 صباح الخير', true],
  ['Hi يا هلا', false],
  ['😀 123', false],
  ['שלום', true],
])('%j runs from the right: %s', (text, expected) => {
  expect(isRightToLeft(text)).toBe(expected);
});

it('keeps a name and its text in their own directions', () => {
  const marks = authorLine('Lina', 'صباح الخير');
  // U+2067 and U+2069 isolate the Arabic text, so that it cannot reorder the Latin name beside it.
  expect(marks).toEqual({ rightToLeft: false, mark: '\u200e', open: '\u2067', close: '\u2069' });
});

it('takes the first name and picture that are there, and no unreadable time', () => {
  const made = row({ displayName: '  ', name: 'Omar', image: '/o.jpg', createdAt: 'soon' });
  expect(made).toMatchObject({ authorName: 'Omar', createdAt: null, age: '' });
  expect(made.avatar).toMatch(/\/o\.jpg$/);
  const moment = { kind: 'friendship_started', friendDisplayName: ' ', friendName: 'Noor' };
  expect(accountActivityTitle(row(moment), false)).toEqual(['Friends with ', 'Noor']);
  // The title falls back with ??, which would keep an empty string, so the row must leave a blank
  // friend name undefined.
  expect(accountActivityTitle(row({ ...moment, friendName: '' }), true)).toEqual(['صار صديقًا لـ', 'صديق']);
});

it('tells what a post is about', () => {
  // Read as UTC midnight but shown in local time, this date would give 1970 west of Greenwich.
  const track = { targetArtist: 'Fairuz', targetAlbum: '', targetReleaseDate: '1971-01-01' } as const;
  expect(row({ targetType: 'track', ...track })).toMatchObject({
    targetSubtitle: 'Fairuz · 1971',
    releaseYear: '1971',
  });
  // The episode's own season, 2, wins over 9, and the title leads to the show s1 instead of the
  // episode e1.
  const episode = { seasonNumber: 9, episodeSeasonNumber: 2, episodeNumber: 3, showId: 's1' };
  expect(row({ targetType: 'episode', targetId: 'e1', ...episode })).toMatchObject({
    season: 2,
    episode: 3,
    title: { kind: 'show', id: 's1' },
  });
  expect(row({ targetType: 'show', targetId: 's2' }).title).toEqual({ kind: 'show', id: 's2' });
  expect(row({ targetType: 'movie', showId: 's1' }).title).toBeUndefined();
  expect(row({ kind: 'voice_note', voiceNoteDurationMs: 1499 }).voiceSeconds).toBe(1);
});

it('previews the newest comments, without replies to comments that are not shown', () => {
  const comment = (id: string, change: Partial<Comment> = {}): Comment => ({
    id,
    name: id,
    body: 'x',
    ...change,
  });
  const recentComments = [
    comment('a'),
    comment('b'),
    comment('c', {
      createdAt: '2026-05-20T11:58:00Z',
      location: 'Jeddah',
      profileTappable: false,
      username: 'c',
    }),
    comment('d', { parentCommentId: 'b' }),
    comment('e', { parentCommentId: 'c', replyToCommentId: 'd', replyToName: 'Dana' }),
  ];
  // Comment d answers b, which is not shown, so it drops out too. Comment e is both recent and
  // latest, but must appear once.
  const { comments } = row({ recentComments, latestComment: comment('e') });
  expect(
    comments.map(({ author, indent, replyToName, meta }) => [author, indent, replyToName, meta]),
  ).toEqual([
    ['c', 0, undefined, '2m · from Jeddah'],
    ['e', 2, 'Dana', ''],
  ]);
  expect(comments[0].authorHandle).toBeUndefined();
  expect(row({ latestComment: comment('z') }).comments.map((each) => each.author)).toEqual(['z']);
});

it('gives the strongest ring, the sum of reactions and no permission that was not sent', () => {
  const reactions = [{ count: 2 }, { count: 3 }];
  expect(
    row({ verifiedManagement: true, verifiedInvestor: true, donorTier: 'gold', reactions }),
  ).toMatchObject({
    ring: 'team',
    reactionCount: 5,
    authorAllowsRezemb: false,
  });
  // A tier without a ring of its own gives none.
  expect(row({ donorTier: 'bronze' }).ring).toBeUndefined();
});

it('marks hidden posts beside their age', () => {
  expect(markedAge({ hidden: true, age: '' }, 'Hidden')).toBe('Hidden');
  expect(markedAge({ hidden: true, age: '2h' }, 'Hidden')).toBe('2h · Hidden');
  expect(markedAge({ hidden: false, age: '2h' }, 'Hidden')).toBe('2h');
});
