/*
 * Picks the card for a seat that the program plays for. chooseWhistCard gets the legal cards,
 * returns early when there is no choice, and passes an empty trick to chooseLead. Otherwise it
 * looks at who is winning: it follows suit by position in the trick, or ruffs or discards when it
 * cannot follow. The state is only read, and the caller makes the move.
 */
import type { Seat } from '@/android/arcade/seats';
import {
  WHIST_SUITS,
  type WhistCard,
  whistCardBeats,
  whistTeamOf,
  whistTrickWinner,
} from '@/android/arcade/whist/cards';
import { getLegalWhistCardIds } from '@/android/arcade/whist/play';
import { openTrick, type WhistState } from '@/android/arcade/whist/state';

// Of equal ranks the first in the hand.
const lowest = (cards: WhistCard[]) => cards.reduce((low, card) => (card.rank < low.rank ? card : low));
/**
 * Reducing without a start value throws on an empty list, so callers make sure there is at least
 * one card.
 */
const highest = (cards: WhistCard[]) => cards.reduce((high, card) => (card.rank > high.rank ? card : high));

export function chooseLead(state: WhistState, seat: Seat, hand: WhistCard[]): WhistCard {
  const { trumpSuit, contract } = state;
  const trumps = hand.filter((card) => card.suit === trumpSuit);
  // Without a contract both sides count as playing their own, so either may draw trumps early.
  const ownContract = !contract || whistTeamOf(contract.seat) === whistTeamOf(seat);
  // The length test comes first and also covers no trump, where trumps is empty and highest would
  // throw.
  if (ownContract && trumps.length >= 4 && highest(trumps).rank >= 13 && state.tricksPlayed < 3) {
    return highest(trumps);
  }

  // Longest suit first, then the one with the higher top card; each suit runs from high to low,
  // which the index lookups below rely on.
  const sides = WHIST_SUITS.filter((suit) => suit !== trumpSuit)
    .map((suit) => hand.filter((card) => card.suit === suit).sort((a, b) => b.rank - a.rank))
    .filter((cards) => cards.length > 0)
    .sort((a, b) => b.length - a.length || b[0].rank - a[0].rank);
  if (sides.length === 0) return trumps.find((card) => card.rank === 14) ?? lowest(trumps);

  const aces = sides.find((cards) => cards[0].rank === 14);
  if (aces) return aces[0];
  // Looks for the top of touching cards from the queen up: K Q 5 leads the king, while K J 5 has
  // none and moves on to the next suit.
  for (const cards of sides) {
    const top = cards.find((card, index) => card.rank >= 12 && startsSequence(cards, index));
    if (top) return top;
  }
  // Fourth highest of the longest suit: from K 9 7 4 2 that is the 4. With fewer than four cards
  // it is the lowest.
  return sides[0][3] ?? lowest(sides[0]);
}

/** The card touches the one below it and not the one above. */
const startsSequence = (cards: WhistCard[], index: number): boolean =>
  cards[index + 1]?.rank === cards[index].rank - 1 && cards[index - 1]?.rank !== cards[index].rank + 1;

export function chooseWhistCard(state: WhistState, seat: Seat): string | null {
  const legalIds = getLegalWhistCardIds(state, seat);
  if (legalIds.length <= 1) return legalIds[0] ?? null;
  const hand = state.hands[seat];
  const legal = hand.filter((card) => legalIds.includes(card.id));
  const trick = openTrick(state);
  if (trick.length === 0) return chooseLead(state, seat, legal).id;

  const winning = whistTrickWinner(trick, state.trumpSuit);
  const partnerWins = whistTeamOf(winning.seat) === whistTeamOf(seat);
  const winners = legal.filter((card) => whistCardBeats(card, winning.card, state.trumpSuit));
  // Looking at one card is enough as long as the legal cards are either all of the led suit or
  // none of it. In the second case any winners are trumps, and the lowest one does.
  if (legal[0].suit !== trick[0].card.suit) {
    return (!partnerWins && winners.length > 0 ? lowest(winners) : discard(state, hand, legal)).id;
  }

  if (partnerWins) {
    const best = highest(legal);
    // If the partner is winning and this seat is not last, the partner led, so the ranks compared
    // next are of one suit.
    const secure = trick.length === 3 || winning.card.rank === 14;
    return (!secure && best.rank > winning.card.rank ? best : lowest(legal)).id;
  }
  if (trick.length === 1 || winners.length === 0) return lowest(legal).id;
  // Third hand plays its highest winner, as an opponent is still to come; the last hand needs just
  // enough. Over a ten, holding jack and king, that means the king third and the jack fourth.
  return (trick.length === 2 ? highest(winners) : lowest(winners)).id;
}

/** The card missed least: low, no trump, no ace, and from a long suit. */
function discard(state: WhistState, hand: WhistCard[], legal: WhistCard[]): WhistCard {
  const lengthOf = ({ suit }: WhistCard) => hand.filter((card) => card.suit === suit).length;
  const plain = legal.filter((card) => card.suit !== state.trumpSuit);
  // Trumps, and below them aces, are given up only when nothing else is legal.
  const free = plain.length > 0 ? plain : legal;
  const small = free.filter((card) => card.rank < 14);
  // Equal ranks go by suit length in the whole hand: a three from four clubs goes before a three
  // from two diamonds.
  return (small.length > 0 ? small : free).reduce((least, card) =>
    card.rank < least.rank || (card.rank === least.rank && lengthOf(card) > lengthOf(least)) ? card : least,
  );
}
