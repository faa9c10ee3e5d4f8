/*
 * Pins down the automatic player with small hand-made positions: what a hand is worth, which call
 * or card follows from it, and when the bots wait. The cases spread a few fields over one seeded
 * starting state and then ask for a decision or a step. In that start the dealer is seat 3, so
 * seat 0 is on turn.
 */
import { expect, test } from 'vitest';
import { stepAwayBalootTurn } from '@/android/arcade/baloot/away';
import {
  chooseBotBid,
  executeAutoTurn,
  hokumStrength,
  stepBalootBotsIfNeeded,
  sunStrength,
} from '@/android/arcade/baloot/bots';
import {
  type BalootCard,
  type BalootRank,
  type BalootSuit,
  makeBalootCard,
} from '@/android/arcade/baloot/cards';
import { createInitialBalootState } from '@/android/arcade/baloot/deal';
import type { BalootState } from '@/android/arcade/baloot/state';
import { seeded } from '@/core/random';

/**
 * The last character is the suit and the rest is the rank, so '10S' splits into '10' and 'S'.
 */
const cards = (ids: string): BalootCard[] =>
  ids.split(' ').map((id) => makeBalootCard(id.slice(0, -1) as BalootRank, id.slice(-1) as BalootSuit));

const start = createInitialBalootState([], 0, { rng: seeded(1) });

test('a hand’s worth', () => {
  expect(hokumStrength(cards('9H AH AS 7C 8D JH'), 'H')).toBeCloseTo(8.8);
  expect(sunStrength(cards('9H AH AS 7C 8D JH'))).toBeCloseTo(4.4);
  // The 10 of spades counts 1.4 beside its ace, the lone 10 of hearts only 0.4: 2.2 + 1.4 + 0.4 +
  // 0.4.
  expect(sunStrength(cards('AS 10S 10H KD'))).toBeCloseTo(4.4);
});

// In the last case the hearts are worth nothing for Hokum because the floor card is a heart, and
// Sun reaches only 2.2 + 1.4 + 0.4 = 4.0.
test.each([
  ['bid_r1', null, '9H AH AS 7C 8D', 'JH', 'hokum H'],
  ['bid_r1', null, '9D 7S 8S 7C 8D', 'JH', 'pass null'],
  // Three Aces are exactly enough to override an opponent, and never the partner.
  ['bid_r1', 3, 'AS AH AD 7C 8D', '7H', 'sun null'],
  ['bid_r1', 2, 'AS AH AD AC 8D', '7H', 'pass null'],
  ['bid_r2', null, 'JS 9S AS KS 7D', 'JH', 'hokum S'],
  ['bid_r2', null, 'JH 9H KH 10H 7H', 'AH', 'pass null'],
] as const)('%s, Hokum by %s, holding %s over %s: %s', (phase, pendingHokumSeat, hand, floor, expected) => {
  const state: BalootState = {
    ...start,
    phase,
    pendingHokumSeat,
    hands: { 0: cards(hand) },
    floorCard: cards(floor)[0],
  };
  const { action, suit } = chooseBotBid(state, 0);
  expect(`${action} ${suit}`).toBe(expected);
});

test.each([
  // Leading: the master trump while trumps are out, else the richest sure card, else the cheapest.
  ['hokum', '', 'JH 7H AS 7C', 'JH'],
  ['hokum', '', '9H 7H 10S AC', 'AC'],
  ['hokum', '', '9H 7H 10S 8C', '8C'],
  // The partner (seat 2) wins for sure: give it points. Otherwise nothing.
  ['sun', '7S AS 8S', '9S KS 10S', '10S'],
  ['sun', 'KS 8S', '9S QS', '9S'],
  // An opponent wins: a sure card in the middle, the smallest winner at the end.
  ['sun', 'JS', 'QS AS', 'AS'],
  ['sun', '7S 8S JS', 'QS AS', 'QS'],
  ['sun', 'AS', 'KS 9S', '9S'],
] as const)('%s, on "%s" with %s plays %s', (mode, trick, hand, expected) => {
  // The cards already down belong to the seats just before seat 0: two cards give seats 2 and 3,
  // so there the partner led.
  const down = trick ? cards(trick) : [];
  const state: BalootState = {
    ...start,
    phase: 'play',
    mode,
    trumpSuit: mode === 'hokum' ? 'H' : null,
    buyerSeat: 0,
    buyerTeam: 0,
    turnSeat: 0,
    hands: { ...start.hands, 0: cards(hand) },
    currentTrick: down.map((card, index) => ({ seat: 4 - down.length + index, card })),
  };
  const next = executeAutoTurn(state, 0, 'BOT 1', 0);
  // A fourth card completes the trick and clears currentTrick, so the play is then found in the
  // finished trick.
  const play = next.currentTrick.at(-1) ?? next.tricks[0].plays[3];
  expect(play.card.id).toBe(expected);
});

// The four trumps of the first hand are worth 3.5 + 2.5 + 1.6 + 1.2 = 8.8, over the 8.5 needed;
// without the 10 they come to 7.6.
test.each([
  ['JH 9H AH 10H 7S 8S 7C 8C', 2],
  ['JH 9H AH 7D 7S 8S 7C 8C', 1],
] as const)('a defender holding %s plays for ×%i', (hand, multiplier) => {
  const asked: BalootState = {
    ...start,
    phase: 'double',
    mode: 'hokum',
    trumpSuit: 'H',
    buyerTeam: 1,
    hands: { ...start.hands, 0: cards(hand) },
  };
  expect(executeAutoTurn(asked, 0, 'x', 0).multiplier).toBe(multiplier);
  const buyers: BalootState = { ...asked, buyerTeam: 0 };
  // The very same object must come back, since the bot loop takes an unchanged reference as its
  // sign to stop.
  expect(executeAutoTurn(buyers, 0, 'x', 0)).toBe(buyers);
});

test('an away seat is played for under its own name and stays on auto-play once', () => {
  const weak = { ...start, hands: { ...start.hands, 0: cards('7S 8S 7D 8D 7C') }, floorCard: cards('9H')[0] };
  const once = stepAwayBalootTurn(weak, new Set(), 'Noor', undefined, 5);
  expect(once.events.at(-1)).toMatchObject({ text: 'Noor (Auto) passed', seat: 0, at: 5 });
  // The turn is put back to seat 0 so that it is played for again; the seat must not be listed
  // twice.
  const twice = stepAwayBalootTurn({ ...once, turnSeat: 0 }, new Set(), 'Noor', undefined, 5);
  expect(twice.autoPlaySeats).toEqual([0]);
});

test('between hands bots wait for a person until the deadline has passed', () => {
  const over: BalootState = { ...start, phase: 'hand_end', turnDeadlineAt: 1000 };
  const bots = new Set([0, 2, 3]);
  expect(stepBalootBotsIfNeeded(over, bots, undefined, 1, 999)).toBe(over);
  expect(stepBalootBotsIfNeeded(over, bots, undefined, 1, 1000).handNumber).toBe(2);
  // With a bot in every seat nobody needs time to read the result, so the deadline is not awaited.
  expect(stepBalootBotsIfNeeded(over, new Set([0, 1, 2, 3]), undefined, 1, 0).handNumber).toBe(2);
});
