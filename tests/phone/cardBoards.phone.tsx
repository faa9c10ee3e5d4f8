/*
 * Draws four card and tile games from staged matches and opens a sheet or switches a control in
 * some of them. Each sitDown creates a new table and leaves the previous one by navigation.
 */
import { go, openAs, press, see, server } from './phone';

const PLAYERS = ['layla_n', 'noura_k'];

async function sitDown(game: string, staging: object) {
  const { id } = await server.door<{ id: string }>('table', {
    game,
    players: PLAYERS,
    turnMs: 3_600_000,
    ...staging,
  });
  await go(`/arcade/table/${id}`);
  await press("Got it, let's play");
}

test('Baloot, whist, ZembOne and dominoes draw a match under way', async () => {
  await openAs('layla_n', '/arcade');
  await press('Skip');

  // Giving the turn to the first seat, the signed-in player, makes the bid buttons usable.
  await sitDown('baloot', { state: { turnSeat: 0 } });
  await see('FLOOR CARD');
  await press('Sun');
  await see('BUYER');
  await press('Baloot rules');
  await see('Card ranks');
  await press('Close');

  await sitDown('whist', { steps: 6 });
  await see(/tricks, book is six/);
  await press('Last trick');
  await see(/^Last trick · /);
  await press('Close');

  await sitDown('zemb_one', { steps: 4 });
  await see(/^Active: /);
  await press('Sort: colour');
  await see('Sort: rank');

  await sitDown('dominoes', { mode: 'all_fives', steps: 10 });
  // The pattern takes one digit, as in "Play on the 5 end".
  await see(/^Play on the \d end$/);
});
