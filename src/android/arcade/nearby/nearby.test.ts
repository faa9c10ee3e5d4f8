/*
 * Tests that readMessage lets only sound messages through, and that the guest cannot change a
 * match except by moves the host accepts. The second part joins both sides by a queue, so that the
 * test decides when the guest's messages arrive.
 */
import { expect, test } from 'vitest';
import { type NearbyMatch, type NearbyMessage, readMessage } from './protocol';
import { guestSide, hostSide } from './sides';

const state = { t: 'state', v: 2, board: Array(9).fill(0), turn: 0, winner: null, over: false, version: 1 };

test('a message is rebuilt from its checked fields', () => {
  expect(readMessage(JSON.stringify({ ...state, more: 1 }))).toEqual(state);
});

// The padded 'again' is sound JSON but 12 + 1012 + 1 = 1025 characters long, one above the limit.
test.each([
  'no json',
  'null',
  `{"t":"again"${' '.repeat(1012)}}`,
  '{"t":"join","v":3}',
  '{"t":"move","index":9,"version":1}',
  '{"t":"move","index":1,"version":1.5}',
  ...[{ v: 1 }, { turn: 2 }, { winner: '0' }, { over: 0 }, { board: [0] }, { board: Array(9).fill(3) }].map(
    (fault) => JSON.stringify({ ...state, ...fault }),
  ),
])('unsound message %# is ignored', (text) => {
  expect(readMessage(text)).toBeNull();
});

test('the host alone decides, whatever the guest sends', () => {
  const toHost: NearbyMessage[] = [];
  let seen: NearbyMatch | undefined;
  const guest = guestSide({ send: (message) => toHost.push(message), show: (match) => (seen = match) });
  // The guest hears the host at once; only the way to the host is queued.
  const host = hostSide({ send: guest.hear, show() {} });
  const deliver = () => toHost.splice(0).forEach(host.hear);

  guest.connected();
  deliver();
  // Seat 0 is on turn, so the host drops this move.
  guest.tap(8);
  deliver();
  host.tap(0);
  // A second tap on the same board is not played, even though the host has moved in between.
  guest.tap(3);
  guest.tap(5);
  host.hear(toHost.shift()!);
  host.tap(1);
  // The match is still running, so this request changes nothing.
  guest.again();
  deliver();
  expect(seen).toMatchObject({ board: [1, 1, 0, 2, 0, 0, 0, 0, 0], turn: 1, version: 4 });

  guest.tap(4);
  deliver();
  host.tap(2);
  expect(seen).toMatchObject({ over: true, winner: 0 });
  guest.again();
  deliver();
  // A new deal starts again from version 1.
  expect(seen).toEqual(state);
});
