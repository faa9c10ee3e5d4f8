// What makes an evening at a table smooth: the right thing in sight, in time, and nobody in another's way.
import type { Locator } from '@playwright/test';
import type { WhistState } from '@/android/arcade/whist/state';
import { HOUR } from '../../server/base/clock';
import { boxOf, button, glimpse, tapUnread } from '../app';
import { expect, type Page, test } from './table';

const SMALL = { width: 360, height: 640 };
/**
 * Only the first and last characters are read: "9C" becomes rank 9 of suit C and "AS" rank 14 of
 * suit S. An id must therefore start with a single digit or with A, K or Q.
 */
const card = (id: string) => ({ id, suit: id.at(-1), rank: { A: 14, K: 13, Q: 12 }[id[0]] ?? Number(id[0]) });
/**
 * The place in the list is the seat, so plays('2S', '3S', '4S') is a trick led by seat 0 in which
 * seat 3 has still to play.
 */
const plays = (...ids: string[]) => ids.map((id, seat) => ({ seat, card: card(id) }));

/** Where something stands once it no longer moves: a smaller screen takes a while to come to rest. */
async function placeAtRest(shown: Locator): Promise<number> {
  // NaN equals nothing, itself included, so the first look can never pass for rest and at least
  // two are taken.
  let place = Number.NaN;
  const isStill = async () => {
    const before = place;
    // Rounded, so that fractions of a pixel do not count as movement.
    place = Math.round((await boxOf(shown)).y);
    return place === before;
  };
  // The half second between looks matters: two looks in quick succession could agree in the middle
  // of a slow scroll.
  await expect.poll(isStill, { intervals: [500] }).toBe(true);
  return place;
}

/** From now on the page is shown the table as it is at this moment. */
async function holdBack(page: Page, id: string) {
  // The first answer fetched is kept and given to every later poll. The pattern ends with the id,
  // so moves sent to longer addresses below it still reach the server.
  let held: string | undefined;
  await page.route(`**/rooms/${id}`, async (poll) => {
    held ??= await (await poll.fetch()).text();
    await poll.fulfill({ body: held, contentType: 'application/json' });
  });
  // The caller may change the table only after a poll has been answered, or the copy that is kept
  // could already hold the change.
  await page.waitForResponse(`**/rooms/${id}`);
}

test('the only playable card comes into sight, though never under a finger', async ({ onlineTable }) => {
  // Nine reds and the amber 5 after them make the ten cards that the heading counts below. On a
  // screen this small they do not all fit, which leaves the amber one out of sight.
  const reds = [...'012356789'].map((value) => ({ id: `r${value}`, color: 'red', value }));
  const amber = { id: 'a5', color: 'amber', value: '5' };
  const state = {
    turnSeat: 1,
    hands: { 0: [...reds, amber], 2: reds },
    activeColor: 'amber',
    topCard: amber,
  };
  const players = ['noura', 'sami'];
  const table = await onlineTable({ game: 'zemb_one', maxPlayers: 2, players });
  const page = await table.open('noura');
  await page.setViewportSize(SMALL);
  // The turn is Sami's first, at seat 2, so that the hand lies still while the place for the
  // finger is measured. The turnSeat of the shared state is replaced each time it is used.
  await table.playOn({ state: { ...state, turnSeat: 2 } });
  await expect(page.getByText("Sami's turn")).toBeVisible();
  await placeAtRest(button(page, 'red 1'));
  const held = await boxOf(button(page, 'red 1'));
  // A tap would press and lift in one go. Touch events sent over the DevTools protocol can leave
  // the finger down while the turn changes.
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: held.x + 20, y: held.y + 30 });
  await table.playOn({ state: { ...state, turnSeat: 0 } });
  await expect(page.getByText('Your turn · 10 cards')).toBeVisible();
  // As long as the hand would take to scroll.
  await page.waitForTimeout(500);
  // The turn has already come, so a hand that scrolled under a resting finger would show the amber
  // 5 by now.
  await expect(button(page, 'amber 5')).not.toBeInViewport();
  // Without touch points the event says that no finger is left on the screen, and the hand is free
  // to scroll.
  await touch('touchEnd');
  await expect(button(page, 'amber 5')).toBeInViewport({ ratio: 0.9 });
});

test('whoever is played for has the way back in sight', async ({ onlineTable }) => {
  const table = await onlineTable({ game: 'baloot', players: ['noura', 'sami'], until: 'play' });
  const page = await table.open('noura');
  await page.setViewportSize(SMALL);
  // It is enough that the button exists, wherever the small screen has put it: the match is then
  // loaded before the seat is handed over.
  await expect(button(page, 'Forfeit match')).toBeAttached();
  // Seat 0 is Noura's, as she comes first among the players.
  await table.playOn({ state: { autoPlaySeats: [0] } });
  const back = button(page, "I'm back");
  await expect(back).toBeInViewport({ ratio: 0.9 });
  await back.click();
  await expect(back).toBeHidden();
});

test('the table of Baloot stands still while people call', async ({ onlineTable }) => {
  const table = await onlineTable({ game: 'baloot', players: ['noura', 'sami', 'hind', 'omar'] });
  const page = await table.open('noura');
  await page.setViewportSize(SMALL);
  await placeAtRest(page.getByText('FLOOR CARD'));
  // A set keeps each height once, so one entry at the end means that the label stood at the same
  // height in all four steps.
  const places = new Set<number>();
  // Each step lays its fields over what the last one left. The fourth names no phase and so is
  // still in bid_r2, where Noura has the buttons of the second round.
  for (const [state, line] of [
    [{ turnSeat: 1 }, 'Sami is bidding…'],
    [{ turnSeat: 0 }, 'Your bid'],
    [{ turnSeat: 2, phase: 'bid_r2' }, 'Hind is bidding…'],
    [{ turnSeat: 0 }, 'Your bid'],
  ] as const) {
    await table.playOn({ state });
    await expect(page.getByText(line)).toBeVisible();
    // The bidding buttons come and go with Noura's turn, and that is what could push the table up
    // or down.
    await expect(button(page, 'Pass')).toHaveCount(state.turnSeat === 0 ? 1 : 0);
    await expect(page.getByText('Us', { exact: true })).toBeInViewport({ ratio: 1 });
    // In the second round another label stands in the place of the floor card, so whichever of the
    // two is shown gets measured.
    places.add(Math.round((await boxOf(page.getByText('FLOOR CARD').or(page.getByText('ROUND 2')))).y));
  }
  await expect(button(page, 'Hokum S')).toBeInViewport({ ratio: 1 });
  expect(places.size).toBe(1);
});

/** What the page's upper edge cuts in two. */
const halved = (page: Page) =>
  page.getByLabel(/^Match duration/).evaluate((stopwatch) => {
    // Climbs from the stopwatch to the nearest ancestor that scrolls, whose top is the edge that
    // matters. The stopwatch has to lie inside such an element, or the climb runs out of parents
    // and throws.
    let page: Element = stopwatch;
    while (getComputedStyle(page).overflowY !== 'auto') page = page.parentElement!;
    const edge = page.getBoundingClientRect().top;
    // A pixel of tolerance on both sides: with the edge at 100, a row from 90 to 110 is cut, while
    // one from 99.5 to 130 is not.
    const isCut = ({ top, bottom }: DOMRect) => top < edge - 1 && bottom > edge + 1;
    // Only elements without child elements count. A container of many rows reaches across the edge
    // as a matter of course and would be reported each time.
    return [...page.querySelectorAll(':not(:has(*))')].filter((leaf) => isCut(leaf.getBoundingClientRect()))
      .length;
  });

test('the table of whist stands still while people bid, below whole rows', async ({ onlineTable }) => {
  const players = ['noura', 'sami', 'hind', 'omar'];
  const table = await onlineTable({ game: 'whist', mode: 'bid', players });
  const page = await table.open('noura');
  await page.setViewportSize(SMALL);
  await placeAtRest(page.getByText('Hind', { exact: true }));
  const places = new Set<number>();
  // The buttons are there, go, and come back, so a shift in either direction adds a second height
  // to the set.
  for (const turnSeat of [0, 1, 0]) {
    await table.playOn({ state: { turnSeat } });
    await expect(button(page, 'Pass')).toHaveCount(turnSeat === 0 ? 1 : 0);
    // Polled, since the page may still be scrolling into place, and done before the height is
    // taken for the same reason.
    await expect.poll(() => halved(page)).toBe(0);
    places.add(Math.round((await boxOf(page.getByText('Hind', { exact: true }))).y));
  }
  expect(places.size).toBe(1);
});

test('on a small phone a match opens without half a row, and its end shows the last score, then who has won', async ({
  onlineTable,
}) => {
  const table = await onlineTable({ game: 'dominoes', players: ['noura'], maxPlayers: 2, botsPause: true });
  const page = await table.open('noura');
  await page.setViewportSize(SMALL);
  // The last piece of the hand, named by its two numbers as in "3 5", must be wholly in view
  // without any scrolling by the test.
  await expect(button(page, /^\d \d$/).last()).toBeInViewport({ ratio: 1 });
  await expect.poll(() => halved(page)).toBe(0);
  await table.playOn({ until: 'finished' });
  // The rest of the match is played out by the staging, so either side may win it.
  const result = page.getByText(/^(You win|Bot 1 wins)$/);
  await result.waitFor();
  // As long as the page would take to scroll.
  await page.waitForTimeout(500);
  // Some part of the score line is enough here, while the line that names the winner must be seen
  // whole.
  await expect(page.getByText(/^Regular · to 100/)).toBeInViewport();
  await expect(result).toBeInViewport({ ratio: 1 });
});

test('a trick that closed between two looks at the table is shown before the next lead', async ({
  onlineTable,
}) => {
  const players = ['noura', 'sami', 'hind', 'omar'];
  const table = await onlineTable({ game: 'whist', players });
  // Set before the page opens, so that the first thing it sees is a trick that waits for Omar's
  // card alone.
  await table.playOn({ state: { currentTrick: plays('2S', '3S', '4S'), turnSeat: 3 } });
  const page = await table.open('noura');
  const laid = (name: string) => page.getByTestId('trick').getByRole('img', { name });
  await expect(laid('4 S')).toBeVisible();
  const lastTrick = { plays: plays('2S', '3S', '4S', 'AS'), winnerSeat: 3 };
  // Omar's ace closes the trick and his king of hearts leads the next, both in one state. The page
  // never gets a state in which the four cards are the current trick and can find them only in
  // lastTrick.
  const next = { currentTrick: [{ seat: 3, card: card('KH') }], lastTrick, tricksPlayed: 1, turnSeat: 0 };
  // The ace is gone again by the end of the test, so its short appearance has to be caught around
  // the change itself.
  await glimpse(page, 'aria-label="Omar: A S"', () => table.playOn({ state: next }));
  await expect(laid('K H')).toBeVisible();
  await expect(laid('A S')).toBeHidden();
});

test('the home keeps the last results only, and offers no bin for a running match', async ({
  onlineTable,
  openArcade,
}) => {
  const players = ['noura', 'sami'];
  await onlineTable({ game: 'chess', players });
  // Three finished matches against the two expected below: one result has to drop out, while the
  // running chess match stays.
  for (let match = 0; match < 3; match += 1)
    await onlineTable({ game: 'tictactoe', players, until: 'finished' });
  const page = await openArcade('noura', '/arcade');
  await expect(button(page, /Chess.*Play$/)).toBeVisible();
  await expect(button(page, /Tic-Tac-Toe.*Play$/)).toHaveCount(2);
  // Two bins for two results, which leaves none for the chess match.
  await expect(button(page, /^(Delete|Leave) table$/)).toHaveCount(2);
});

test('who is asked to a table of twelve sees the fee and the way in at once', async ({ onlineTable }) => {
  const lobby = await onlineTable({ game: 'mafia', players: ['noura'], entryFee: 100, lobby: true });
  const guest = await lobby.open('sami');
  await guest.setViewportSize({ width: 360, height: 720 });
  const fee = guest.getByText(/^Everyone pays 100 coins at the start\. Bots pay nothing/);
  // The test does not scroll, so both the button and the fee must fit on the first screen.
  await expect(button(guest, 'Join table')).toBeInViewport({ ratio: 1 });
  await expect(fee).toBeInViewport({ ratio: 1 });
  await button(guest, 'Join table').click();
  await expect(guest.getByText('2 of 12 seated')).toBeVisible();
  // After joining, the fee has only to be on the page; it may have moved out of the first screen.
  await expect(fee).toBeVisible();
});

test('who reads that a match was called off reads that the fee came back', async ({
  onlineTable,
  server,
}) => {
  const table = await onlineTable({
    game: 'mafia',
    players: ['noura', 'sami'],
    entryFee: 100,
    botsPause: true,
  });
  // With Sami out first, Noura is the last person in the match, and her own forfeit then closes
  // the table.
  await server.callAs('sami', `arcade/rooms/${table.id}/action`, { action: 'forfeit' });
  const page = await table.open('noura');
  // Sent past her open page, which therefore has to learn of the closing and the refund from the
  // server.
  await server.callAs('noura', `arcade/rooms/${table.id}/action`, { action: 'forfeit' });
  await expect(page.getByText('This table was closed.')).toBeVisible();
  await expect(page.getByText('Your 100 coins came back.')).toBeVisible();
});

test('both may ask for the next round', async ({ onlineTable }) => {
  const players = ['noura', 'sami'];
  const table = await onlineTable({ game: 'dominoes', maxPlayers: 2, players, until: 'round_end' });
  // Else it would be dealt by itself while the two are still coming.
  await table.playOn({ state: { turnDeadlineAt: Date.now() + HOUR } });
  const [noura, sami] = [await table.open('noura'), await table.open('sami')];
  await expect(button(sami, 'Next round')).toBeVisible();
  // From here on Sami's page goes on seeing the end of the round, as it would if both had pressed
  // at nearly the same time.
  await holdBack(sami, table.id);
  await button(noura, 'Next round').click();
  await expect(button(noura, 'Next round')).toBeHidden();
  await button(sami, 'Next round').click();
  // His polls still bring the old table, so they cannot be what takes the button away.
  await expect(button(sami, 'Next round')).toBeHidden();
  await expect(sami.getByText(/moved on/)).toBeHidden();
});

test('who gives up a Mafia match can leave it', async ({ onlineTable }) => {
  const table = await onlineTable({ game: 'mafia', players: ['noura', 'sami'], botsPause: true });
  const page = await table.open('noura');
  // The button in the dialog bears the same name as the one that opens it, so the second press is
  // looked for inside the dialog, whichever of the two roles that has.
  const confirm = async (name: string) => {
    await button(page, name).click();
    await page.getByRole('alertdialog').or(page.getByRole('dialog')).getByRole('button', { name }).click();
  };
  await confirm('Forfeit match');
  await button(page, 'Back').click();
  // Though she opened the table, it is not hers to delete any more.
  await expect(button(page, 'Leave table')).toBeVisible();
  // Back has only led to the home. The match is opened again from its entry there, to leave it
  // from inside.
  await button(page, /^Mafia/).click();
  await confirm('Leave table');
  await expect(page).toHaveURL('/arcade');
});

test('a move on a slow line says that it is on its way, and the hand stays where it is', async ({
  onlineTable,
}) => {
  const table = await onlineTable({
    game: 'whist',
    players: ['noura', 'sami', 'hind', 'omar'],
  });
  // With nothing led there is no suit to follow, so the first card of the hand may be played,
  // whatever it is.
  await table.playOn({ state: { turnSeat: 0, currentTrick: [] } });
  const page = await table.open('noura');
  await page.setViewportSize(SMALL);
  const cards = page.getByRole('button', { name: /^\w+ [SHDC]$/ });
  await expect(cards).toHaveCount(13);
  await expect(cards.last()).toBeInViewport({ ratio: 1 });
  const before = await placeAtRest(cards.last());
  // The request waits in this handler until the checks are done, which makes the line slow for
  // exactly as long as they need.
  await page.route('**/action', async (call) => {
    await expect(page.getByText('Sending…')).toBeVisible();
    // The hand may shift by up to 14 pixels while the move is on its way.
    expect(Math.abs((await boxOf(cards.last())).y - before)).toBeLessThanOrEqual(14);
    await call.continue();
  });
  await cards.first().press('Enter');
  await expect(cards).toHaveCount(12);
  await expect(page.getByText('Sending…')).toBeHidden();
});

test('a second tap on the card that takes a trick does not lead the next one', async ({ onlineTable }) => {
  // Noura is named last to get seat 3, from which she plays the fourth card and closes the trick.
  const table = await onlineTable({ game: 'whist', players: ['sami', 'hind', 'omar', 'noura'] });
  const { match } = await table.record();
  // The nine of clubs and three honours in each of four suits make a full hand of 13.
  const hand = ['9C', ...['S', 'H', 'D', 'C'].flatMap((suit) => ['A', 'K', 'Q'].map((rank) => rank + suit))];
  await table.playOn({
    state: {
      hands: { ...(match as WhistState).hands, 3: hand.map(card) },
      currentTrick: plays('2S', '3S', '4S'),
      trumpSuit: 'S',
      turnSeat: 3,
    },
  });
  const page = await table.open('noura');
  // Here the cards lie so close that the next one is under the finger at once.
  await page.setViewportSize(SMALL);
  await placeAtRest(button(page, 'K S'));
  await tapUnread(page, button(page, 'K S'), 'takes trick 1');
  await button(page, 'K S').press('Enter');
  await expect(page.getByText('takes trick 1')).toBeVisible();
  // Her king beat 2, 3 and 4 of spades, so the next lead is hers, and only this press may make it.
  await button(page, 'A S').press('Enter');
  await expect(page.getByText("Sami's turn")).toBeVisible();
  // The queen comes right after the king in the hand given above. Had the second tap counted, a
  // card other than the ace would have been led.
  await expect(button(page, 'Q S')).toBeVisible();
});

test('what decides something never comes under a finger that did something else', async ({ onlineTable }) => {
  const players = ['noura', 'sami'];
  const one = await onlineTable({ game: 'zemb_one', maxPlayers: 2, players });
  const red = (value: string) => ({ id: `r${value}`, color: 'red', value });
  // None of red 1, 2 and 3 shares a colour or a value with the blue 8, so Noura has to draw.
  const hands = { 0: ['1', '2', '3'].map(red), 2: [red('4')] };
  const top = { id: 'b8', color: 'blue', value: '8' };
  const drawPile = [red('5'), { id: 'b9', color: 'blue', value: '9' }];
  await one.playOn({ state: { hands, drawPile, discardPile: [top], activeColor: 'blue', turnSeat: 0 } });
  const cards = await one.open('noura');
  await cards.setViewportSize(SMALL);
  const sort = button(cards, 'Sort: colour');
  // The right end is compared because "Pass turn" appears to the left of the sort button: room
  // made for it must not push that button along.
  const endOfSort = async () => {
    const { x, width } = await boxOf(sort);
    return Math.round(x + width);
  };
  await expect(cards.getByText('Your turn · 3 cards')).toBeVisible();
  await placeAtRest(sort);
  const end = await endOfSort();
  await button(cards, /^Draw, /).click();
  await expect(button(cards, 'Pass turn')).toBeVisible();
  expect(await endOfSort()).toBe(end);
  expect((await boxOf(button(cards, 'Pass turn'))).x).toBeLessThan((await boxOf(sort)).x);

  const town = await onlineTable({ game: 'mafia', players, until: 'vote', botsPause: true });
  const vote = await town.open('noura');
  await vote.setViewportSize(SMALL);
  const skip = button(vote, 'Skip vote');
  // The same rule for a vote: the line "You skipped." must not move the button that has just been
  // pressed.
  const before = await placeAtRest(skip);
  await skip.click();
  await expect(vote.getByText('You skipped.')).toBeVisible();
  expect(await placeAtRest(skip)).toBe(before);
});

test('a double tap ends one phase of the town, not the day after it', async ({
  onlineTable,
  server,
  cast,
}) => {
  // The teller must exist before the feature can be switched on for that name.
  await cast('teller');
  await server.door('features', { name: 'watertower_storyteller', enabled: true, username: 'teller' });
  const players = ['teller', 'noura', 'sami', 'maya', 'omar', 'lina'];
  const table = await onlineTable({ game: 'watertower', players, until: 'dawn' });
  const page = await table.open('teller');
  const next = button(page, 'Next phase');
  const day = page.getByRole('heading', { name: 'Day 1', exact: true });
  await tapUnread(page, next, 'Day 1');
  await next.click();
  await expect(day).toBeVisible();
  // A phase too many would show only once the server's next answer is in, so the heading is
  // checked again after one.
  await page.waitForResponse(`**/rooms/${table.id}`);
  await expect(day).toBeVisible();
});
