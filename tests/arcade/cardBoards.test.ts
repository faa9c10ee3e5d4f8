/*
 * Plays Baloot, Whist, ZembOne and dominoes on their boards, offline and at online tables. The
 * offline tests take whatever the board offers until an agreed end shows, since the deal is not
 * fixed. The online tests put hands, turns and phases in place through onlineTable and
 * table.playOn, so that the result of each tap is known beforehand. Cards and tiles are found by
 * the names of their buttons, which the patterns below describe; if the boards name them
 * differently, the tests find nothing to play.
 */
import type { Locator } from '@playwright/test';
import type { TurnState } from '@/android/arcade/table/game';
import { boxOf, button, glimpse, onNextSend, tapTwice, tapUnread } from '../app';
import { expect, type Page, test } from './table';

/**
 * Matches a rank and a suit, as in "10 S" or "A D". The anchors keep out other buttons that end in
 * a suit, such as "Hokum H".
 */
const CARD = /^(10|[2-9JQKA]) [SHDC]$/;
const ONE_CARD = /^(red|blue|green|amber|wild) \w+$/;
const TILE = /^\d \d$/;
/** Of a card in a fan only the left edge is sure to show. */
const CORNER = { position: { x: 10, y: 30 } };

/**
 * Leaves out what is disabled, including what is only announced so through aria-disabled. A card
 * that may not be played now is thus not offered to playUntil. exact has no effect when the name
 * is a pattern.
 */
const live = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true, disabled: false });

/** Presses the first thing that is on offer, turn after turn, until the end shows. */
async function playUntil(end: Locator, offers: Locator[]) {
  // One locator for the end and the offers together, so that the wait is over as soon as one of
  // them shows, whichever it is.
  const anything = offers.reduce((all, offer) => all.or(offer), end);
  for (;;) {
    await expect(anything.first()).toBeVisible();
    // Looked at before the offers, so that nothing more is pressed once the end is there.
    if (await end.isVisible()) return;
    for (const offer of offers) {
      // The order of the list is the order of preference. count does not wait, so an offer that is
      // absent is passed over at once.
      if (!(await offer.count())) continue;
      // A key reaches a card through its focus. A click would aim at the middle, which the next
      // card in the fan may cover.
      await offer.first().press('Enter');
      // Each press can change the board, so the search begins again with the first offer.
      break;
    }
  }
}

test('a hand of Baloot is bought, played and counted, and the next is dealt', async ({ offlineTable }) => {
  const page = await offlineTable('baloot');
  await expect(page.getByText('FLOOR CARD')).toBeVisible();
  await expect(button(page, CARD)).toHaveCount(5);
  await playUntil(button(page, 'Hand recap'), [live(page, /Sun$/), live(page, 'Pass'), live(page, CARD)]);

  const recap = page.getByRole('dialog');
  await expect(recap).toContainText('Hand 1 recap');
  await expect(recap).toContainText(/SUN· we bought.*Tricks\d\dAbnat/);
  // The second tap falls on what there is to bid.
  await tapTwice(recap.getByRole('button', { name: 'Next hand' }));
  await expect(page.getByText('Hand 2 · bidding')).toBeVisible();
  // If the second tap had made a bid, Pass would no longer be on offer here.
  await expect(live(page, 'Pass')).toBeVisible();
});

test('Baloot online: round 2, the double, hidden projects, a refused card, and a spectator', async ({
  onlineTable,
  cast,
}) => {
  // Reads one character for the rank and one for the suit: "AD" becomes A and D. A ten written
  // "10S" would come out as rank 1 and suit 0.
  const card = (id: string) => ({ id, rank: id[0], suit: id[1] });
  const players = ['noura', 'sami', 'hind', 'omar'];
  // Lina gets an account but no seat; she is the spectator further down.
  await cast(...players, 'lina');
  const hands = { 0: ['7S', '8S', '9S', 'AD', 'QC'].map(card), 1: [], 2: [], 3: [] };
  const state = { phase: 'bid_r2', turnSeat: 0, floorCard: card('JD'), hands };
  const table = await onlineTable({ game: 'baloot', players, allowSpectators: true, state });
  const page = await table.open('noura');
  await expect(button(page, 'Passed in round 1')).toBeDisabled();
  await expect(page.getByText(/^· \d+s$/)).toBeVisible();
  await button(page, 'Hokum H').click();
  await expect(page.getByText(/may double…/)).toBeVisible();
  // Noura has just bought the hand herself, so the double is for others to call.
  await expect(button(page, 'Double ×2')).toBeHidden();

  // An ace of spades is already on the table and Noura holds spades, so she has to follow suit.
  // Her 7, 8 and 9 of spades in a row are also what gives her a project to declare.
  await table.playOn({
    state: { phase: 'play', turnSeat: 0, currentTrick: [{ seat: 3, card: card('AS') }] },
  });
  await expect(button(page, /^Declare (SIRA|50|100)/)).toBeVisible();
  // On a slow line the next card is tapped while that is on its way. It is still this player's turn.
  await onNextSend(page, '**/action', async (call) => {
    await button(page, '8 S').click({ ...CORNER, force: true });
    await expect(page.getByText('Sending…')).toBeVisible();
    // Asked once and without waiting. An expectation that retries would also pass if the wrong
    // message showed for a moment and then went.
    expect(await page.getByText('Wait for your turn').isVisible()).toBe(false);
    await call.continue();
  });
  // This is the send that the handler above holds back, so the handler has to be in place before
  // the tap.
  await button(page, 'Hide').click();
  await expect(page.getByText('Projects hidden')).toBeVisible();
  // The card is announced as disabled but answers, and a forced click waits for nothing.
  await live(page, '8 S').hover(CORNER);
  // The ace of diamonds is refused because spades were led. The message is brief, so glimpse has
  // to be watching while the tap is made.
  await glimpse(page, 'Follow suit', () => button(page, 'A D').click({ ...CORNER, force: true }));
  await button(page, '8 S').click(CORNER);
  await expect(page.getByText('Projects hidden')).toBeHidden();

  const watcher = await table.open('lina');
  await expect(watcher.getByTestId('trick').getByRole('img', { name: '8 S' })).toBeVisible();
  // A spectator sees the trick but nobody's hand.
  await expect(button(watcher, CARD)).toHaveCount(0);
  await button(watcher, /Noura/).click();
  await expect(watcher.getByText(/^Report/).first()).toBeVisible();
});

test('a hand of whist is bid, played and counted', async ({ offlineTable }) => {
  const page = await offlineTable('whist', { rules: 'bid' });
  await expect(page.getByText('High bid')).toBeVisible();
  // A bid needs both a number and a suit or NT before it can be sent.
  await expect(button(page, /^Bid/)).toBeDisabled();
  // 13 is all the tricks of a hand, the highest number there is to bid, and a single lost trick
  // breaks the contract.
  await button(page, '13').click();
  await button(page, 'NT').click();
  await button(page, 'Bid 13 NT').click();
  await expect(page.getByText('Needs 13 tricks')).toBeVisible();
  await live(page, CARD).first().click(CORNER);
  await button(page, 'Last trick').click();
  await expect(page.getByRole('dialog')).toContainText(/You.*Bot 1.*Bot 2.*Bot 3/);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  await playUntil(button(page, 'Hand recap'), [live(page, CARD)]);

  const recap = page.getByRole('dialog');
  // The contract is expected to fail: nothing for the bidder's side and 7 for the other.
  await expect(recap).toContainText(/Contract setNo trump· contract13 NT.*This hand\+0\+7/);
  await recap.getByRole('button', { name: 'Next hand' }).click();
  await expect(page.getByText('Hand 2', { exact: true })).toBeVisible();
});

test('a bid in Whist stays chosen while it is on its way', async ({ onlineTable }) => {
  const players = ['noura', 'sami', 'hind', 'omar'];
  const table = await onlineTable({ game: 'whist', mode: 'bid', players, state: { turnSeat: 0 } });
  const page = await table.open('noura');
  await button(page, '9').click();
  await button(page, 'H').click();
  await onNextSend(page, '**/action', async (call) => {
    await expect(page.getByText('Sending…')).toBeVisible();
    // While the bid is held back, the button must keep its 9 and refuse a second tap.
    await expect(button(page, /^Bid 9/)).toBeDisabled();
    await call.continue();
  });
  await button(page, /^Bid 9/).click();
  await expect(button(page, 'Pass')).toBeHidden();
});

test('when a friend asks for the next hand first, the later tap bids nothing, and the recap gives way, as to the chat', async ({
  onlineTable,
  server,
}) => {
  const players = ['noura', 'sami', 'hind', 'omar'];
  const table = await onlineTable({ game: 'baloot', players });
  const { match } = await table.playOn({ until: 'hand_end' });
  const { turnSeat } = match as TurnState;
  // Sits down in the seat whose turn it is, because only there could a late tap on Next hand turn
  // into a bid.
  const page = await table.open(players[turnSeat]);
  const recap = page.getByRole('dialog');
  await recap.getByRole('button', { name: 'Close' }).first().click();
  await expect(recap).toBeHidden();
  // Has to be set up while Next hand still stands, before the friend deals.
  await tapUnread(page, button(page, 'Next hand'), 'FLOOR CARD');
  // The next seat round the table; after seat 3 it is seat 0 again.
  const friend = players[(turnSeat + 1) % 4];
  const dealNext = () => server.callAs(friend, `arcade/rooms/${table.id}/action`, { action: 'next_hand' });
  await dealNext();
  // Pass can still be chosen only if the late tap has made no bid.
  await button(page, 'Pass').click();
  await expect(page.getByText('PASS', { exact: true })).toBeVisible();

  await table.playOn({ until: 'hand_end' });
  await expect(recap).toContainText('Hand 2 recap');
  await dealNext();
  await expect(recap).toBeHidden();

  await button(page, 'Table chat').click();
  await page.getByLabel('Message', { exact: true }).fill('Well pl');
  await table.playOn({ until: 'hand_end' });
  // Only attached, not visible, since the chat is open in front of it.
  await expect(page.getByText('Next hand')).toBeAttached();
  // As long as the recap takes to open.
  await page.waitForTimeout(2500);
  // The keys go to whatever has the focus. A recap that opened over the chat would take it, and
  // "ayed" would be missing from the message.
  await page.keyboard.type('ayed');
  await expect(page.getByLabel('Message', { exact: true })).toHaveValue('Well played');
});

test('a match of Baloot that somebody gives up is not told as won by the last hand', async ({
  onlineTable,
  server,
}) => {
  const table = await onlineTable({ game: 'baloot', players: ['noura', 'sami'], until: 'hand_end' });
  // The first hand has to be over and the second begun, so that there is an old recap that could
  // wrongly appear when the match ends.
  await table.playOn({ until: 'bid_r1' });
  const page = await table.open('noura');
  await expect(page.getByText('Hand 2 · bidding')).toBeVisible();
  await server.callAs('sami', `arcade/rooms/${table.id}/action`, { action: 'forfeit' });
  await expect(page.getByText('Your team wins')).toBeVisible();
  // As long as the recap takes to open.
  await page.waitForTimeout(2500);
  await expect(page.getByRole('dialog')).toBeHidden();
  // The recap of the finished hand is still there for those who ask for it.
  await button(page, 'Hand recap').click();
  await expect(page.getByRole('dialog')).toContainText('Hand 1 recap');
});

test('ZembOne is played to its result', async ({ offlineTable }) => {
  const page = await offlineTable('zemb_one');
  // The colour question comes first because it has to be answered before play goes on. Drawing
  // comes last, for when no card can be played.
  const offers = ['Emerald', 'Call ONE!', ONE_CARD, /^Draw, \d+ left$/].map((name) => live(page, name));
  await playUntil(page.getByTestId('result-card'), offers);
  await expect(page.getByText(/WON ZEMB ONE!/)).toBeVisible();
});

test('ZembOne online: a stack is taken, a mouse drags the long hand, a wild card names its colour', async ({
  onlineTable,
}) => {
  const reds = [...'123456789'].map((value) => ({ id: `r${value}`, color: 'red', value }));
  // Noura holds ten cards, nine reds and a wild one, enough for the hand to run off the screen.
  // The other hand is keyed 2, whereas the dominoes tests below use 1.
  const hands = { 0: [...reds, { id: 'w', color: 'wild', value: 'wild' }], 2: reds };
  const state = { hands, activeColor: 'red', pendingDrawCount: 6, pendingDrawKind: 'draw2' };
  const players = ['noura', 'sami'];
  const table = await onlineTable({ game: 'zemb_one', maxPlayers: 2, players, state });
  const page = await table.open('noura');
  await expect(page.getByText('+6 STACK!')).toBeVisible();
  await expect(live(page, ONE_CARD)).toHaveCount(0);
  await button(page, /^Draw, /).click();
  // The ten cards and the six of the stack.
  await expect(button(page, ONE_CARD)).toHaveCount(16);

  await table.playOn({ state: { hands, turnSeat: 0 } });
  await expect(page.getByText('Your turn · 10 cards')).toBeVisible();
  const wild = button(page, 'wild wild');
  await expect(wild).not.toBeInViewport();
  await button(page, 'red 7').hover();
  await page.mouse.down();
  // Only the height is taken from the wild card, which still lies outside the screen. The steps
  // make the mouse travel as in a real drag instead of jumping.
  await page.mouse.move(170, (await boxOf(wild)).y + 40, { steps: 20 });
  await page.mouse.up();
  // Has to be checked before the click, because click scrolls its target into view by itself and
  // would hide a drag that did nothing.
  await expect(wild).toBeInViewport();
  await wild.click();
  await button(page, 'Emerald').click();
  await expect(page.getByText('Active: Emerald')).toBeVisible();
  await expect(button(page, ONE_CARD)).toHaveCount(9);

  // Gives the wild card back and the turn with it, so that the question can be opened again.
  await table.playOn({ state: { hands, turnSeat: 0 } });
  await wild.click();
  await expect(button(page, 'Emerald')).toBeVisible();
  // Her time runs out over the question.
  await table.playOn({ steps: 1 });
  await expect(button(page, 'Emerald')).toBeHidden();
  await table.playOn({ until: 'finished' });
  await expect(page.getByTestId('result-card')).toBeVisible();
});

test('a round of dominoes is played to its count, and the next is dealt', async ({ offlineTable }) => {
  const page = await offlineTable('dominoes');
  // The choice of an end comes before the tiles: a tile that fits in two places waits for that
  // answer.
  const offers = [/^Play on the/, TILE, 'Draw', 'Pass'].map((name) => live(page, name));
  await playUntil(button(page, 'Next round'), offers);
  await expect(page.getByText(/ took \d+$/)).toBeVisible();
  await tapTwice(button(page, 'Next round'));
  // The second tap lays nothing.
  await expect(button(page, TILE)).toHaveCount(7);
});

test('a hand that was dealt under a dialog can be played to its end', async ({ onlineTable }) => {
  const tile = (a: number, b: number) => ({ id: `${a}-${b}`, a, b });
  // The tile on the table is 3 5 and not a double, so its open ends are 3 and 5.
  const mine = { turnSeat: 0, spinner: { ...tile(3, 5), isDouble: false, playedBySeat: 1 } };
  const table = await onlineTable({
    game: 'dominoes',
    maxPlayers: 2,
    players: ['noura', 'sami'],
    state: mine,
  });
  const page = await table.open('noura');
  await button(page, 'Rules').click();
  await table.playOn({
    state: { ...mine, hands: { 0: [tile(3, 3), tile(4, 5), tile(5, 6)], 1: [tile(1, 1)] } },
  });
  // The open dialog hides the board from role queries, so the new tiles are found only with
  // includeHidden.
  await expect(page.getByRole('button', { name: TILE, includeHidden: true })).toHaveCount(3);
  // Waits until the animations of the deal are over, so that the collection that follows finds
  // them finished.
  await page.evaluate(() => Promise.all(document.getAnimations().map(({ finished }) => finished)));
  // The browser does so by itself within a minute or so.
  await (await page.context().newCDPSession(page)).send('HeapProfiler.collectGarbage');
  await page.keyboard.press('Escape');
  await button(page, '3 3').click();
  await expect(button(page, '3 3')).toBeHidden();
  // The turn passed to Sami with the first tile, and this brings it back.
  await table.playOn({ state: { turnSeat: 0 } });
  await button(page, '4 5').click();
  // 3 3 went to the 3 and 4 5 to the 5, which leaves 5 6.
  await expect(button(page, TILE)).toHaveCount(1);
});

test('a domino that fits both ends goes to the one that is tapped, and scores', async ({ onlineTable }) => {
  const tile = (a: number, b: number) => ({ id: `${a}-${b}`, a, b });
  // With 2-3 laid against the 3, the row is open at 2 and 5. The tile 2 5 fits both, and 0 0 fits
  // neither.
  const state = {
    turnSeat: 0,
    spinner: { ...tile(3, 5), isDouble: false, playedBySeat: 1 },
    arms: { left: [{ id: '2-3', inner: 3, outer: 2, isDouble: false }], right: [], top: [], bottom: [] },
    hands: { 0: [tile(2, 5), tile(0, 0)], 1: [tile(1, 1)] },
  };
  const players = ['noura', 'sami'];
  const table = await onlineTable({ game: 'dominoes', mode: 'all_fives', maxPlayers: 2, players, state });
  const page = await table.open('noura');
  await expect(button(page, '0 0')).toBeDisabled();
  // The first tap lights both ends, the second puts the tile back, and the third lights them
  // again.
  for (const lit of [2, 0, 2]) {
    await button(page, '2 5').click();
    await expect(live(page, /^Play on the/)).toHaveCount(lit);
  }
  // Laid on the 2, the tile turns its 5 outwards and the ends add up to 5 + 5 = 10, which scores
  // as a multiple of five. On the 5 it would have left 2 + 2 = 4 and no points, so the message
  // also tells which end was taken.
  await glimpse(page, '+10 · American', () => button(page, 'Play on the 2 end').click());
  await expect(button(page, 'Play on the 5 end')).toHaveCount(2);
});
