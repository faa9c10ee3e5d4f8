import { type Seat, teamIndexOf } from '@/android/arcade/seats';
import { rankLabel, SUIT_SIGNS } from '../cards/faces';

/** The order of building the deck and of sorting hands. */
export const WHIST_SUITS = ['S', 'H', 'D', 'C'] as const;
/** Bids of the same height rank in this order, lowest first; "NT" is no trump. */
export const WHIST_BID_SUITS = ['C', 'D', 'H', 'S', 'NT'] as const;

export type WhistSuit = (typeof WHIST_SUITS)[number];
export type WhistBidSuit = (typeof WHIST_BID_SUITS)[number];

export interface WhistCard {
  id: string;
  suit: WhistSuit;
  /** 2 to 14; from 11 on jack, queen, king and ace. */
  rank: number;
}

export interface WhistPlay {
  seat: Seat;
  card: WhistCard;
}

export const whistTeamOf = teamIndexOf;

export const whistNextSeat = (seat: Seat): Seat => (seat + 1) % 4;

export const whistSuitSymbol = (suit: WhistSuit): string => SUIT_SIGNS[suit];

export const whistRankLabel = rankLabel;

export const whistCardLabel = (card: WhistCard): string =>
  `${whistRankLabel(card.rank)}${SUIT_SIGNS[card.suit]}`;

export const buildWhistDeck = (): WhistCard[] =>
  WHIST_SUITS.flatMap((suit) =>
    Array.from({ length: 13 }, (_, index) => ({ id: `${suit}${index + 2}`, suit, rank: index + 2 })),
  );

/** By suit, then high to low. */
export const sortedHand = (cards: WhistCard[]): WhistCard[] =>
  [...cards].sort((a, b) => WHIST_SUITS.indexOf(a.suit) - WHIST_SUITS.indexOf(b.suit) || b.rank - a.rank);

export const whistCardBeats = (card: WhistCard, best: WhistCard, trumpSuit: WhistSuit | null): boolean =>
  card.suit === best.suit ? card.rank > best.rank : card.suit === trumpSuit;

/** The winning play of a list in playing order. */
export const whistTrickWinner = (plays: WhistPlay[], trumpSuit: WhistSuit | null): WhistPlay =>
  plays.reduce((best, play) => (whistCardBeats(play.card, best.card, trumpSuit) ? play : best));
