import type { Pair } from '@/design/sentence';

export type SuitCode = 'S' | 'H' | 'D' | 'C';

export const CARD_FACE = '#F7F7F5';
/** The cloth of every card table: light cards and tiles stand out on it in every look. */
export const MAT = '#0C4A33';
export const RED_INK = '#CC1F1A';
const BLACK_INK = '#141414';

/** A card's height as a multiple of its width. */
export const CARD_RATIO = 1.42;

export const isRed = (suit: SuitCode) => suit === 'H' || suit === 'D';

export const inkOf = (suit: SuitCode) => (isRed(suit) ? RED_INK : BLACK_INK);

const COURT: Record<number, string> = { 11: 'J', 12: 'Q', 13: 'K', 14: 'A' };

/** An ace is 14. */
export const rankLabel = (rank: number) => COURT[rank] ?? `${rank}`;

export const SUIT_SIGNS: Record<SuitCode, string> = { S: '♠', H: '♥', D: '♦', C: '♣' };

const RANKS: Record<string, Pair> = {
  A: ['Ace', 'إكة'],
  K: ['King', 'شايب'],
  Q: ['Queen', 'بنت'],
  J: ['Jack', 'ولد'],
};
const SUITS: Record<SuitCode, Pair> = {
  S: ['spades', 'سبيت'],
  H: ['hearts', 'هاص'],
  D: ['diamonds', 'ديمن'],
  C: ['clubs', 'شيريا'],
};

/** A card as people call it; its label is what is printed on it. */
export const cardInWords = (rank: string, suit: SuitCode): Pair => [
  '{rank} of {suit}',
  '{rank} {suit}',
  { rank: RANKS[rank] ?? rank, suit: SUITS[suit] },
];

/** The left edges of a centred fan: cards stand 4 apart where there is room, and overlap evenly where not. */
export function fanOf(count: number, width: number, cardWidth: number): number[] {
  const step = count > 1 ? Math.min(cardWidth + 4, (width - cardWidth) / (count - 1)) : 0;
  const first = (width - cardWidth - step * (count - 1)) / 2;
  return Array.from({ length: count }, (_, index) => first + step * index);
}
