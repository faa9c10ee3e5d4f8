/*
 * Builds the opening state of a match and deals each later hand. The match-wide fields are set up
 * once, and dealHand spreads them under a full set of fresh hand fields, so scores and events
 * carry over while tricks, bids and trump start again. The next-hand action in play.ts comes back
 * to dealHand with the following dealer and hand number.
 */
import { addToTeam, type Seat, type TeamPair } from '@/android/arcade/seats';
import {
  buildWhistDeck,
  sortedHand,
  type WhistSuit,
  whistCardLabel,
  whistNextSeat,
  whistSuitSymbol,
  whistTeamOf,
} from '@/android/arcade/whist/cards';
import { logged, turnTo, WHIST_TARGETS, type WhistHand, type WhistState } from '@/android/arcade/whist/state';
import { type Random, shuffled } from '@/core/random';
import type { Pair } from '@/design/sentence';

export interface WhistOptions {
  /** "bid"; anything else is classic. */
  mode?: string;
  dealer?: Seat;
  /** Without it the match starts without a clock. */
  nowMs?: number;
  rng?: Random;
}

/** The seats are always 0 to 3; the first argument keeps the call alike in every game. */
export function createInitialWhistState(_seats: Seat[], options: WhistOptions = {}): WhistState {
  const mode = options.mode === 'bid' ? 'bid' : 'classic';
  const match = {
    mode,
    activeSeats: [0, 1, 2, 3],
    target: WHIST_TARGETS[mode],
    scores: [0, 0] as TeamPair,
    winnerSeat: null,
    winnerTeam: null,
    turnCount: 0,
    events: [],
    autoPlaySeats: [],
    forfeitedSeats: [],
  } satisfies Omit<WhistState, keyof WhistHand>;
  // With no nowMs the hand is dealt at time 0, and the deadline of 30000 that turnTo derives from
  // it is cleared below.
  const dealt = dealHand(match, (options.dealer ?? 0) % 4, 1, options.nowMs ?? 0, options.rng);
  return options.nowMs === undefined ? { ...dealt, turnDeadlineAt: null } : dealt;
}

export function dealHand(
  match: Omit<WhistState, keyof WhistHand>,
  dealer: Seat,
  handNumber: number,
  now: number,
  rng?: Random,
): WhistState {
  const deck = shuffled(buildWhistDeck(), rng);
  const firstSeat = whistNextSeat(dealer);
  const hands: WhistState['hands'] = {};
  // With dealer 1 the first seat is 2: place 0 goes to seat 2 and place 51 to (2 + 51) % 4 = 1,
  // the dealer.
  for (const seat of match.activeSeats) {
    // One card at a time from the dealer's left, so the last card falls to the dealer.
    hands[seat] = sortedHand(deck.filter((_, place) => (firstSeat + place) % 4 === seat));
  }
  const lastCard = deck[deck.length - 1];
  // The turned card settles phase and trump together: classic opens in play with trump fixed,
  // while a bid hand opens in bid with trump null. dealtLastCard is kept in both modes, since four
  // passes make its suit trump.
  const turned = match.mode === 'classic' ? lastCard : null;
  const dealt: WhistState = {
    ...match,
    phase: turned ? 'play' : 'bid',
    dealer,
    handNumber,
    turnSeat: firstSeat,
    turnDeadlineAt: null,
    tricksWon: [0, 0],
    tricksPlayed: 0,
    hands,
    dealtLastCard: lastCard,
    turnedTrumpCard: turned,
    trumpSuit: turned?.suit ?? null,
    bidHistory: [],
    highBid: null,
    contract: null,
    leadSeat: firstSeat,
    currentTrick: [],
    trickWinnerSeat: null,
    lastTrick: null,
    handHonors: countHonors(hands, turned?.suit ?? null),
    handRecap: null,
  };
  const opening: Pair = turned
    ? [
        'Hand {hand} — trump is {suit} (turned {card})',
        'الجولة {hand}: الحكم {suit} (انكشفت {card})',
        { hand: handNumber, suit: whistSuitSymbol(turned.suit), card: whistCardLabel(turned) },
      ]
    : ['Hand {hand} — bidding opens', 'الجولة {hand}: بدت المزايدة', { hand: handNumber }];
  return logged(turnTo(dealt, firstSeat, now), opening, firstSeat, now);
}

/** Jack to ace of trumps, held by each team. */
export function countHonors(hands: WhistState['hands'], trumpSuit: WhistSuit | null): TeamPair {
  let honors: TeamPair = [0, 0];
  for (const [seat, hand] of Object.entries(hands)) {
    // With a null trump no card matches, so a no-trump hand counts [0, 0].
    const held = hand.filter((card) => card.suit === trumpSuit && card.rank >= 11).length;
    honors = addToTeam(honors, whistTeamOf(Number(seat)), held);
  }
  return honors;
}
