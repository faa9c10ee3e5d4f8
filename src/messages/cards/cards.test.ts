/*
 * Checks the cards of a conversation without drawing them: the message that carries a post, the
 * words of an arcade invitation and the shortened origin label. The invitation cases share one
 * table and one English chooser, and each case overrides the few fields that it is about.
 */
import { expect, test } from 'vitest';
import type { ArcadeSeat, TableState } from '@/android/arcade/table/room';
import { type Pair, sentence } from '@/design/sentence';
import { type InvitedRoom, inviteOf } from './invite';
import { postCardContent, receivedCard } from './postCard';
import { trimmedOrigin } from './rezembOrigin';

test('a post travels whole under a short preview, and is checked cut and without an empty handle', () => {
  // The text is longer than both limits: the preview keeps 280 characters and a received card
  // 2000, while the data that is sent keeps all 2500.
  const post = {
    postId: 'p',
    authorId: 'a',
    name: 'Maya',
    username: null,
    text: 'x'.repeat(2500),
    createdAt: 'c',
    sig: 's',
  };
  const { body, 'com.zemb.data': data } = JSON.parse(postCardContent(post));
  expect(body).toBe(`↻ Maya: ${'x'.repeat(280)}`);
  expect(data).toEqual({ ...post, username: '' });
  // A name that is not a string becomes empty, and the empty handle that was sent turns back into
  // null.
  expect(receivedCard({ ...data, name: 7 })).toEqual({ ...post, name: '', text: 'x'.repeat(2000) });
});

const pick = (pair: Pair) => sentence(pair, false);
/**
 * `copy` gathers its arguments into the pair that `pick` takes, values for the placeholders
 * included.
 */
const english = { copy: (...pair: Pair) => pick(pair), pick };
/**
 * Two of four places are taken, at seats 0 and 2. The dots still fill from the left, since they
 * count the seated and do not look at seat numbers.
 */
const table: InvitedRoom = {
  status: 'playing',
  game: 'ludo',
  code: 'AB12',
  maxPlayers: 4,
  seats: [
    { seatIndex: 0, name: 'Maya' },
    { seatIndex: 2, name: 'Omar' },
  ] as ArcadeSeat[],
  mySeat: null,
  isMyTurn: false,
  state: { phase: 'night' },
  canJoin: false,
  winnerSeat: null,
};

test.each<[Partial<InvitedRoom>, object]>([
  [
    { status: 'lobby', canJoin: true },
    { status: 'Open · 2/4', dots: [true, true, false, false], action: 'Join', highlighted: true },
  ],
  [
    { allowSpectators: true, maxPlayers: 8 },
    { status: 'Watch live', dots: [], action: 'Watch', highlighted: false },
  ],
  [
    { mySeat: 0, isMyTurn: true },
    { status: 'Your turn', action: 'Open', highlighted: true },
  ],
  // A neighbour's glance must not learn who acts by night.
  [
    { game: 'mafia', mySeat: 0, isMyTurn: true },
    { status: 'Live', highlighted: false },
  ],
  [
    { status: 'finished', winnerSeat: 2 },
    { status: 'Finished', line: 'Omar won', action: 'View' },
  ],
  [
    {
      status: 'finished',
      game: 'mafia',
      winnerSeat: 2,
      state: { phase: 'finished', winnerTeam: 'town' } as TableState,
    },
    { line: 'The town won' },
  ],
  [{ status: 'finished' }, { line: 'Code AB12' }],
  [{ status: 'canceled' }, { status: 'Closed', dots: [false, false, false, false], action: null }],
])('the card of a table with %j', (room, card) => {
  // Keys that a case leaves out are not checked, but an array must match whole: `dots: []` demands
  // that there are none.
  expect(inviteOf({ ...table, ...room }, false, english)).toMatchObject(card);
});

test('the origin of a re-posted post goes without the app’s own name', () => {
  const labels = ['Zemb Android', ' zemb ', 'زمب للجوال', 'KDL zemb', 'Web', null];
  expect(labels.map(trimmedOrigin)).toEqual(['Android', null, 'للجوال', null, 'Web', null]);
});
