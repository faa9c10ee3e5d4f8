/*
 * Checks the inbox without drawing it: the sentences, where links lead, the order of the list once
 * requests are answered, and how friend requests are settled with the server. The first three call
 * plain functions; the last run against fakeServer, whose answers are keyed by method and path and
 * whose calls can be counted. Small builders fill in the fields that a case does not care about.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { fakeBrowser, fakeServer } from '@/core/fakes';
import { destinationOf } from './destination';
import { asAccepted, listingOf } from './listing';
import type { NotificationItem } from './notification';
import { actorLabel, phraseOf } from './phrases';
import { reconcileNotificationPage, respondToFriendRequest } from './requests';

const item = (more: Partial<NotificationItem>): NotificationItem => ({
  id: 'n',
  type: 'reaction',
  read: false,
  createdAt: '',
  actorId: 'maya',
  actorName: 'Maya',
  ...more,
});
/**
 * The actor's id serves as the notification's id too. There is no requestId unless `more` brings
 * one, and on that depends whether the server is asked.
 */
const asking = (actorId: string, more = {}) =>
  item({ id: actorId, type: 'friend_request', actorId, ...more });
const standing = (friendStatus: string) => ({ body: { profile: { friendStatus } } });

// vitest runs a function returned from beforeEach as a clean-up; `void` makes sure that nothing is
// returned.
beforeEach(() => void fakeBrowser());
afterEach(() => void vi.unstubAllGlobals());

// otherCount includes the second actor: 3 with Sami named leaves "2 others". A second name of
// blanks counts as none, hence "1 other". An unknown type has no phrase and drops the count, so
// only the name and the joining blank remain.
test.each<[Partial<NotificationItem>, string]>([
  [{ content: 'heart', postTargetType: 'movie', targetTitle: 'Tides' }, 'Maya loved Tides'],
  [
    { content: 'heart', postKind: 'photo', otherCount: 1, secondActorName: 'Sami' },
    'Maya and Sami reacted to your photo',
  ],
  [{ content: 'sheep', otherCount: 3, secondActorName: 'Sami' }, 'Maya, Sami and 2 others sent you sheep'],
  [{ content: 'sad', otherCount: 1, secondActorName: ' ' }, 'Maya and 1 other reacted to your post'],
  [{ content: 'shock', postKind: 'post', postIsCheckin: true }, 'Maya was shocked by your check-in'],
  [{ content: 'new', postKind: 'post', postTargetType: 'episode' }, 'Maya reacted to your show'],
  [{ type: 'profile_visit', visitCount: 4 }, 'Maya visited your profile 4 times'],
  [{ type: 'unheard_of', otherCount: 2 }, 'Maya '],
])('%j reads: %s', (fields, sentence) => {
  expect(`${actorLabel(item(fields))} ${phraseOf(item(fields), false)}`).toBe(sentence);
});

// Without a gender the masculine form is taken, and a phrase without Arabic stays English.
test('Arabic phrases go by gender, where there are any', () => {
  const phrases = [{ type: 'mention', actorGender: 'female' }, { type: 'mention' }, { type: 'follow' }];
  expect(phrases.map((fields) => phraseOf(item(fields), true))).toEqual(['ذكرتك', 'ذكرك', 'followed you']);
});

// "%zz" cannot be decoded and is kept as it stands. "..%2F" does not fit the pattern of a comment,
// so the comment is dropped and the post still opens. "/settings" matches no link, which leaves
// the actor's profile.
test.each([
  ['/boofs/a%20b?viewer=sami', { boofId: 'a b', viewerId: 'sami' }],
  ['/boofs/%zz', { boofId: '%zz', viewerId: null }],
  ['https://zemb.example/posts/p1?comment=c#x', { path: '/post/p1?comment=c' }],
  ['/post/p1?comment=..%2F&x', { path: '/post/p1' }],
  ['/messages/t1/more', { path: '/chat/t1' }],
  ['/leaderboard?week', { path: '/leaderboard' }],
  ['/arcade/room/t2', { path: '/arcade/table/t2' }],
  ['/settings', { path: '/profile/maya' }],
])('%s leads to %j', (linkHref, destination) => {
  expect(destinationOf({ linkHref, actorUsername: 'maya' })).toEqual(destination);
});

test('an answered request keeps its place until the screen is left, though the server has moved or dropped it', () => {
  const at = (minute: number) => ({ createdAt: `2027-01-01T10:0${minute}:00Z` });
  const [yes, no] = [asking('yes', at(3)), asking('no', at(2))];
  const before = [item({ id: 'new', ...at(4) }), yes, no, item({ id: 'old', read: true, ...at(1) })];
  // What the server tells later: the accepted request has become a friend_accept, and the declined
  // one is gone.
  const after = [before[0], asAccepted(yes), before[3]];
  const rows = (items: NotificationItem[], stays: boolean) => {
    const answered = [
      { item: yes, accepted: true, stays },
      { item: no, accepted: false, stays },
    ];
    return listingOf(items, new Map(answered.map((answer) => [answer.item.id, answer]))).map(
      ({ item, heading = '', accepted = '' }) => `${heading} ${item.id} ${item.type} ${accepted}`.trim(),
    );
  };
  for (const items of [before, after]) {
    // The kept copies are still unread, so both stay under "New", sorted back by time between
    // minute 4 and minute 1.
    expect(rows(items, true)).toEqual([
      'New new reaction',
      'yes friend_request true',
      'no friend_request false',
      'Earlier old reaction',
    ]);
    // Without a place to keep, the declined request goes, and the accepted one counts as read and
    // moves under "Earlier", whether asAccepted or the server has turned it.
    expect(rows(items, false)).toEqual(['New new reaction', 'Earlier yes friend_accept', 'old reaction']);
  }
});

test('requests without an id are looked up, each person once', async () => {
  const server = fakeServer({
    'GET /api/mobile/profiles/friend': standing('friends'),
    'GET /api/mobile/profiles/gone': standing('none'),
    'GET /api/mobile/profiles/unknown': { status: 404, body: {} },
  });
  const notifications = [
    asking('friend'),
    asking('friend'),
    asking('gone'),
    asking('unknown'),
    asking('sure', { requestId: 'r' }),
  ];
  const page = await reconcileNotificationPage({ notifications, nextCursor: 'c' });
  // "gone" is dropped because its profile tells of no friendship; "unknown" could not be looked up
  // and stays as it was.
  expect(page.notifications.map(({ id, type }) => `${id} ${type}`)).toEqual([
    'friend friend_accept',
    'friend friend_accept',
    'unknown friend_request',
    'sure friend_request',
  ]);
  // Five requests make three calls: both of "friend" share one, and "sure" needs none.
  expect([page.nextCursor, server.calls.length]).toEqual(['c', 3]);
});

test('a refused accept counts only without an id, and only between friends', async () => {
  const server = fakeServer({
    'POST /api/mobile/profiles/maya': { status: 400, body: { error: 'Gone.' } },
    'GET /api/mobile/profiles/maya': standing('friends'),
  });
  // The server refuses, but the profile says "friends", so the accept counts as done.
  await respondToFriendRequest('maya', true);
  // With an id the refusal stands, whatever the profile says; the same goes for declining.
  await expect(respondToFriendRequest('maya', true, 'r')).rejects.toThrow('Gone.');
  await expect(respondToFriendRequest('maya', false)).rejects.toThrow('Gone.');
  // The same accept without an id now fails, since the two are no friends.
  server.answers['GET /api/mobile/profiles/maya'] = standing('none');
  await expect(respondToFriendRequest('maya', true)).rejects.toThrow('Gone.');
});
