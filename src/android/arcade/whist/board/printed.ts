import { rankLabel } from '../../cards/faces';
import type { WhistCard } from '../cards';

/** A card as the card kit draws it. */
export const printed = ({ id, suit, rank }: WhistCard) => ({ id, suit, rank: rankLabel(rank) });

/** Black and red by turns, each suit from its ace down. */
export const printedHand = (cards: WhistCard[]) =>
  [...cards].sort((a, b) => 'SHCD'.indexOf(a.suit) - 'SHCD'.indexOf(b.suit) || b.rank - a.rank).map(printed);
