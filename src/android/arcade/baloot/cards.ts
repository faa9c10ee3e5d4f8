import { type Seat, teamIndexOf } from '@/android/arcade/seats';
import { SUIT_SIGNS } from '../cards/faces';

export const BALOOT_SUITS = ['S', 'H', 'D', 'C'] as const;
/** The natural order, lowest first: the order of the built deck and of sequences. */
export const BALOOT_RANKS = ['7', '8', '9', '10', 'J', 'Q', 'K', 'A'] as const;

export type BalootSuit = (typeof BALOOT_SUITS)[number];
export type BalootRank = (typeof BALOOT_RANKS)[number];
export type BalootMode = 'sun' | 'hokum';

export interface BalootCard {
  id: string;
  rank: BalootRank;
  suit: BalootSuit;
}

// Lowest first: a card's strength is its place here.
const PLAIN_ORDER: BalootRank[] = ['7', '8', '9', 'J', 'Q', 'K', '10', 'A'];
const TRUMP_ORDER: BalootRank[] = ['7', '8', 'Q', 'K', '10', 'A', '9', 'J'];

const PLAIN_POINTS: Record<BalootRank, number> = { 7: 0, 8: 0, 9: 0, 10: 10, J: 2, Q: 3, K: 4, A: 11 };
const TRUMP_POINTS: Record<BalootRank, number> = { ...PLAIN_POINTS, 9: 14, J: 20 };

export const balootCardId = (rank: BalootRank, suit: BalootSuit): string => `${rank}${suit}`;

export const makeBalootCard = (rank: BalootRank, suit: BalootSuit): BalootCard => ({
  id: balootCardId(rank, suit),
  rank,
  suit,
});

export const balootSuitSymbol = (suit: BalootSuit): string => SUIT_SIGNS[suit];

export const balootCardLabel = (card: BalootCard): string => `${card.rank}${SUIT_SIGNS[card.suit]}`;

export const buildBalootDeck = (): BalootCard[] =>
  BALOOT_SUITS.flatMap((suit) => BALOOT_RANKS.map((rank) => makeBalootCard(rank, suit)));

export const isTrump = (card: BalootCard, mode: BalootMode | null, trumpSuit: BalootSuit | null): boolean =>
  mode === 'hokum' && card.suit === trumpSuit;

/** Comparable only between trumps, or between cards of one other suit. */
export const cardStrength = (
  card: BalootCard,
  mode: BalootMode | null,
  trumpSuit: BalootSuit | null,
): number => (isTrump(card, mode, trumpSuit) ? TRUMP_ORDER : PLAIN_ORDER).indexOf(card.rank);

export const balootCardPoints = (
  card: BalootCard,
  mode: BalootMode | null,
  trumpSuit: BalootSuit | null,
): number => (isTrump(card, mode, trumpSuit) ? TRUMP_POINTS : PLAIN_POINTS)[card.rank];

export const balootTeamOf = teamIndexOf;

export const balootNextSeat = (seat: Seat): Seat => (seat + 1) % 4;

/** Who is dealt to and decides first: from the seat after the dealer round to the dealer. */
export const balootSeatOrder = (dealer: Seat): Seat[] => [1, 2, 3, 4].map((step) => (dealer + step) % 4);
