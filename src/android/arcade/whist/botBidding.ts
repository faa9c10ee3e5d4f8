/*
 * Chooses a bid for a seat by estimating its hand once for each suit and once for no trump. The
 * two estimators add up points for high cards and length, and both return hundredths of a trick.
 * chooseWhistBid then takes, for each suit, the lowest bid that beats the standing one, and keeps
 * the suit with the most to spare.
 */
import { partnerSeatOf, type Seat } from '@/android/arcade/seats';
import { bidStrength, type WhistBidChoice } from '@/android/arcade/whist/bidding';
import {
  WHIST_BID_SUITS,
  WHIST_SUITS,
  type WhistBidSuit,
  type WhistCard,
  type WhistSuit,
} from '@/android/arcade/whist/cards';
import type { WhistState } from '@/android/arcade/whist/state';

/** The tricks a hand is expected to take, with a fraction. */
export const estimateTricks = (hand: WhistCard[], suit: WhistBidSuit): number => estimate(hand, suit) / 100;

/** In hundredths of a trick: whole numbers, so that equal hands compare as equal. */
function estimate(hand: WhistCard[], suit: WhistBidSuit): number {
  return suit === 'NT' ? estimateNoTrump(hand) : estimateTrump(hand, suit);
}

const ranksOf = (hand: WhistCard[], suit: WhistSuit): number[] =>
  hand.filter((card) => card.suit === suit).map((card) => card.rank);

/**
 * Tenths added for ace, king, queen and jack of trump; lower trumps count through length alone.
 */
const TRUMP_WORTH: Record<number, number> = { 14: 10, 13: 8, 12: 5, 11: 3 };

function estimateTrump(hand: WhistCard[], trumpSuit: WhistSuit): number {
  const trumps = ranksOf(hand, trumpSuit);
  let tenths = (trumps.length - 3) * 10;
  for (const rank of trumps) tenths += TRUMP_WORTH[rank] ?? 0;
  for (const suit of WHIST_SUITS) {
    if (suit === trumpSuit) continue;
    const ranks = ranksOf(hand, suit);
    if (ranks.includes(14)) tenths += 9;
    if (ranks.includes(13) && ranks.length >= 2) tenths += 4;
    // Short side suits count only with three or more trumps to ruff with: 10 for a void, 5 for a
    // single card.
    if (trumps.length >= 3 && ranks.length < 2) tenths += ranks.length === 0 ? 10 : 5;
  }
  // 30 tenths stand for 6.5 tricks, and each further tenth adds 0.07. Five trumps with ace and
  // king and one side ace give 20 + 18 + 9 = 47, so 650 + 17 * 7 = 769.
  return 650 + (tenths - 30) * 7;
}

function estimateNoTrump(hand: WhistCard[]): number {
  let tenths = 60;
  let stopped = 0;
  let longest = 0;
  for (const suit of WHIST_SUITS) {
    const ranks = ranksOf(hand, suit);
    const ace = ranks.includes(14);
    const guardedKing = ranks.includes(13) && ranks.length >= 2;
    const guardedQueen = ranks.includes(12) && ranks.length >= 3;
    if (ace) tenths += 11;
    if (guardedKing) tenths += 6;
    if (guardedQueen) tenths += 3;
    // A queen counts as a stopper only with the jack beside her and a third card, although the
    // guarded queen alone already earns her points.
    if (ace || guardedKing || (guardedQueen && ranks.includes(11))) stopped += 1;
    longest = Math.max(longest, ranks.length);
  }
  tenths += 6 * Math.max(0, longest - 4);
  // Fewer than three stopped suits cost two whole tricks.
  if (stopped < 3) tenths -= 20;
  return tenths * 10;
}

export function chooseWhistBid(state: WhistState, seat: Seat): WhistBidChoice {
  const { highBid } = state;
  const toBeat = highBid ? bidStrength(highBid.tricks, highBid.suit) : -1;
  let best: { tricks: number; suit: WhistBidSuit; margin: number } | null = null;
  for (const suit of WHIST_BID_SUITS) {
    const expected = estimate(state.hands[seat], suit);
    const most = Math.min(13, Math.floor(expected / 100));
    let tricks = 7;
    // Starts at 7 for each suit and climbs until the standing bid is beaten; it ends because more
    // tricks make a stronger bid.
    while (bidStrength(tricks, suit) <= toBeat) tricks += 1;
    if (tricks > most) continue;
    const margin = expected - tricks * 100;
    // Spare strength decides, not height: 769 at 7 tricks leaves 69 and beats 820 at 8, which
    // leaves 20. On a tie the later suit in WHIST_BID_SUITS wins.
    if (!best || margin >= best.margin) best = { tricks, suit, margin };
  }
  if (!best) return 'pass';
  // Outbidding the partner must be worth two tricks.
  if (highBid?.seat === partnerSeatOf(seat) && best.tricks < highBid.tricks + 2) return 'pass';
  return { tricks: best.tricks, suit: best.suit };
}
