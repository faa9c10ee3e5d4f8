/*
 * Pins down the whist rules and the bots' choices with small fixed hands. Matches start from one
 * seeded deal with dealer 3, so seat 0 acts first, and tests overwrite just the fields they need.
 * Short strings such as "S14 H2" and "7NT" are parsed into cards and bids, then run through the
 * real bidding and play functions. The later tables check the bots' estimates, bids and card
 * choices directly.
 */
import { expect, test } from 'vitest';
import { applyWhistBid, type WhistBidChoice } from '@/android/arcade/whist/bidding';
import { chooseWhistBid, estimateTricks } from '@/android/arcade/whist/botBidding';
import { chooseWhistCard } from '@/android/arcade/whist/botPlay';
import {
  type WhistBidSuit,
  type WhistCard,
  type WhistSuit,
  whistTrickWinner,
} from '@/android/arcade/whist/cards';
import { createInitialWhistState } from '@/android/arcade/whist/deal';
import { applyWhistPlayCard, getLegalWhistCardIds } from '@/android/arcade/whist/play';
import type { WhistState } from '@/android/arcade/whist/state';
import { redactWhistStateForViewer } from '@/android/arcade/whist/view';
import { seeded } from '@/core/random';

/** "S14 H2" as cards. */
const cards = (ids: string): WhistCard[] =>
  ids.split(' ').map((id) => ({ id, suit: id[0] as WhistSuit, rank: Number(id.slice(1)) }));

const newMatch = (mode: string) => createInitialWhistState([], { mode, dealer: 3, nowMs: 0, rng: seeded(9) });

/**
 * parseInt stops at the first letter and the replace strips the digits, so "8NT" becomes 8 and
 * "NT". An invalid suit such as the X in "7X" passes through the cast, which lets the refusal be
 * tested.
 */
const parseBid = (text: string): WhistBidChoice =>
  text === 'pass'
    ? 'pass'
    : { tricks: Number.parseInt(text, 10), suit: text.replace(/\d+/, '') as WhistBidSuit };

/** Makes the bids in turn order; the answer to the last one counts. */
const bidAll = (text: string) =>
  text
    .split(' ')
    .reduce(
      (answer, bid) =>
        applyWhistBid(answer.state, answer.state.turnSeat, parseBid(bid), `P${answer.state.turnSeat}`, 0),
      { state: newMatch('bid') } as ReturnType<typeof applyWhistBid>,
    );

test('the dealer’s last card is trump, and shown until the first trick is complete', () => {
  const state = newMatch('classic');
  const turned = state.turnedTrumpCard!;
  expect(state).toMatchObject({ phase: 'play', turnSeat: 0, trumpSuit: turned.suit });
  expect(state.hands[3]).toContainEqual(turned);
  expect(redactWhistStateForViewer(state, 0).turnedTrumpCard).toEqual(turned);
  // One completed trick is enough to hide the turned card, although the state itself still holds
  // it.
  expect(redactWhistStateForViewer({ ...state, tricksPlayed: 1 }, 0).turnedTrumpCard).toBeNull();
  // Counts ranks 11 to 14 of trump independently of countHonors, for seats 0 and 2 against 1 and
  // 3.
  const honors = (seats: number[]) =>
    seats.flatMap((seat) => state.hands[seat]).filter((card) => card.suit === turned.suit && card.rank > 10)
      .length;
  expect(state.handHonors).toEqual([honors([0, 2]), honors([1, 3])]);
});

// The error belongs to the last bid in each row. More tricks beat any suit, as 8C over 7NT shows;
// at equal tricks spades beat hearts and no trump beats spades, while an equal bid is refused.
test.each([
  ['8H 8S', undefined],
  ['7NT 8C', undefined],
  ['7S 7NT', undefined],
  ['7H 7H', 'Bid must be higher than the current bid.'],
  ['7S pass 7H', 'Bid must be higher than the current bid.'],
  ['6S', 'Bid 7 to 13 tricks.'],
  ['14S', 'Bid 7 to 13 tricks.'],
  ['7X', 'Pick a suit or No Trump.'],
])('bids %s: %s', (bids, error) => expect(bidAll(bids).error).toBe(error));

test('the highest bidder leads and names trump; four passes make a classic hand', () => {
  // Seats 0 to 3 call once each and the fourth call closes the bidding, so seat 2 wins with 8 NT
  // and leads. Without trump no honors are counted.
  const won = bidAll('7H pass 8NT pass').state;
  expect(won).toMatchObject({ phase: 'play', turnSeat: 2, trumpSuit: null, handHonors: [0, 0] });
  expect(won.events.at(-1)?.text).toBe('Contract 8 NT — NO TRUMP');
  expect(bidAll('7H pass pass pass').state.events.at(-1)?.text).toBe('Contract 7♥ — trump ♥');

  // The mode stays bid and the contract null, so the hand has a trump suit but is scored by tricks
  // alone.
  const passed = bidAll('pass pass pass pass').state;
  const last = passed.dealtLastCard!;
  expect(passed).toMatchObject({
    phase: 'play',
    turnSeat: 0,
    trumpSuit: last.suit,
    contract: null,
    mode: 'bid',
  });
  expect(passed.turnedTrumpCard).toEqual(last);
  expect(passed.events.at(-1)?.text).toContain('All passed — Classic hand, trump ');
});

test('a closed trick stays on the table until the winner leads again', () => {
  // Seat 1 holds S14 and must follow with it. Seat 2 has no spade, so its H2 trumps the ace and
  // wins the trick for team 0.
  const hands = { 0: cards('S9 H5'), 1: cards('S14 H3'), 2: cards('H2 D3'), 3: cards('S3 D4') };
  let state: WhistState = { ...newMatch('classic'), trumpSuit: 'H', hands };
  expect(applyWhistPlayCard(state, 0, 'S14', 'x').error).toBe('Card is not in your hand.');
  state = applyWhistPlayCard(state, 0, 'S9', 'P0').state;
  expect(applyWhistPlayCard(state, 1, 'H3', 'x')).toEqual({ state, error: 'You must follow the led suit.' });
  for (const id of ['S14', 'H2', 'S3']) state = applyWhistPlayCard(state, state.turnSeat, id, 'P').state;

  expect(state).toMatchObject({ turnSeat: 2, trickWinnerSeat: 2, tricksWon: [1, 0] });
  expect(state.currentTrick).toHaveLength(4);
  expect(getLegalWhistCardIds(state, 2)).toEqual(['D3']);
  state = applyWhistPlayCard(state, 2, 'D3', 'P').state;
  expect(state).toMatchObject({ leadSeat: 2, trickWinnerSeat: null });
  expect(state.currentTrick.map((play) => play.card.id)).toEqual(['D3']);
});

// In the first row two trumps fall and the higher, H3, wins. In the second no heart is played, so
// S10 beats S9 and the D14 off suit counts for nothing. Without trump, the led S9 stands against
// two aces of other suits.
test.each([
  ['S9 S14 H2 H3', 'H', 3],
  ['S9 D14 S10 D2', 'H', 2],
  ['S9 D14 C14', null, 0],
] as const)('trick %s with trump %s goes to play %i', (trick, trump, winner) => {
  const plays = cards(trick).map((card, seat) => ({ seat, card }));
  expect(whistTrickWinner(plays, trump).seat).toBe(winner);
});

// The middle columns are the tricks before the last one and the points after it. Seat 0 wins the
// final trick with S14, so [7, 5] ends as 8 to 5.
test.each([
  [null, [7, 5], [2, 0], 'Team A took 8 tricks — +2'],
  [null, [12, 0], [7, 0], 'Team A took 13 tricks — +7 GRAND SLAM'],
  ['9NT', [9, 3], [5, 0], 'Contract 9 NT made with 10 — Team A +5'],
  ['9H', [7, 5], [0, 3], 'Contract 9♥ set (8) — Team B +3'],
  ['8H', [7, 5], [2, 0], 'Contract 8♥ made with 8 — Team A +2'],
] as const)('contract %s with %j tricks and the last one scores %j', (bid, before, delta, text) => {
  const contract = bid && { seat: 2, ...(parseBid(bid) as Exclude<WhistBidChoice, 'pass'>) };
  // Bid mode has a target of 10, so even the 7 points of a grand slam leave the phase at
  // hand_over; the classic target of 7 would finish the match.
  let state: WhistState = {
    ...newMatch('bid'),
    phase: 'play',
    contract,
    tricksWon: [...before],
    tricksPlayed: 12,
    hands: { 0: cards('S14'), 1: cards('S2'), 2: cards('S3'), 3: cards('S4') },
  };
  for (const id of ['S14', 'S2', 'S3', 'S4'])
    state = applyWhistPlayCard(state, state.turnSeat, id, 'P').state;
  expect(state).toMatchObject({ phase: 'hand_over', scores: delta, turnDeadlineAt: null });
  // Seat 2 holds the contract for team A, so it was made exactly when team A scored.
  expect(state.handRecap).toMatchObject({ scoreDelta: delta, made: bid ? delta[0] > 0 : null, text });
});

const longSpades = cards('S14 S13 S12 S9 S8 S7 S6 H4 H3 H2 D4 D3 D2');
const aces = cards('S14 S13 S9 S8 S7 H14 H4 H3 H2 D14 D4 D3 D2');
/** The same worth in hearts as in diamonds, and less elsewhere. */
const twins = cards('S4 S3 H14 H13 H12 H11 H10 D14 D13 D12 D11 D10 C2');

test('bots estimate tricks and bid the best margin', () => {
  expect(estimateTricks(longSpades, 'S')).toBe(9.51);
  expect(estimateTricks(longSpades, 'NT')).toBe(7.8);
  expect(estimateTricks(aces, 'S')).toBe(9.02);
  expect(estimateTricks(aces, 'NT')).toBe(10.5);
});

// The bots open at the lowest level even on a strong estimate: longSpades is worth 9.51 in spades
// yet bids 7S. They go over an opponent's 8H from seat 1 but pass when their partner at seat 2
// holds it. Equal suits settle on hearts here.
test.each([
  [longSpades, null, '7S'],
  [longSpades, [1, '8H'], '8S'],
  [longSpades, [2, '8H'], 'pass'],
  [aces, null, '7NT'],
  [twins, null, '7H'],
  [cards('S2 S3 S4 H2 H3 H4 D2 D3 D4 C2 C3 C4 C5'), null, 'pass'],
] as [WhistCard[], [number, string] | null, string][])('bot bid %#', (hand, high, expected) => {
  const highBid = high && { seat: high[0], ...(parseBid(high[1]) as Exclude<WhistBidChoice, 'pass'>) };
  const state = { ...newMatch('bid'), hands: { 0: hand }, highBid };
  expect(chooseWhistBid(state, 0)).toEqual(parseBid(expected));
});

// The columns are the cards already down, the hand of seat 0 and the card it should choose. In the
// row for the last hand, S13 is enough to beat S12 and the ace is kept; in the ruffing row H2
// cannot beat H6, so H7 goes and H9 stays.
test.each([
  // Leading, hearts trump.
  ['drive out trumps', '', 'H13 H5 H4 H3 S14', 'H13'],
  ['an ace of the longest suit that has one', '', 'S9 S8 S7 D14 D2 H2', 'D14'],
  ['the top of a sequence', '', 'S9 S8 S7 D13 D12 H2', 'D13'],
  ['fourth best', '', 'S13 S9 S8 S5 S4 D12 H2', 'S5'],
  ['the lowest of a short suit', '', 'S13 S9 S4 D12 H2', 'S4'],
  ['only trumps', '', 'H13 H5 H4', 'H4'],
  // Following.
  ['second hand low', 'S9', 'S14 S10 S2', 'S2'],
  ['over the partner’s queen', 'S12 S3', 'S13 S4', 'S13'],
  ['under the partner’s ace', 'S14 S3', 'S13 S4', 'S4'],
  ['third hand high', 'S3 S12', 'S14 S13 S4', 'S14'],
  ['last hand just enough', 'S3 S5 S12', 'S14 S13 S4', 'S13'],
  ['ruff with the lowest trump that wins', 'S3 S5 H6', 'H9 H7 H2 D2', 'H7'],
  ['throw off while the partner wins, from the longer suit', 'S3 S14 S5', 'H2 D14 D4 C9 C8 C4', 'C4'],
] as const)('bots: %s', (_, trick, hand, expected) => {
  // Cards already down belong to the seats just before seat 0: three cards map to seats 1, 2 and
  // 3, two cards to 2 and 3. The partner, seat 2, therefore played the first of two or the second
  // of three.
  const down = trick ? cards(trick) : [];
  const state: WhistState = {
    ...newMatch('classic'),
    trumpSuit: 'H',
    turnSeat: 0,
    hands: { 0: cards(hand) },
    currentTrick: down.map((card, index) => ({ seat: 4 - down.length + index, card })),
  };
  expect(chooseWhistCard(state, 0)).toBe(expected);
});
