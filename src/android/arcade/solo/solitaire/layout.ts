// Where every card lies on the board, and where a dragged one lands.

import type { Point, Size } from '@/platform/geometryTypes';
import { CARD_RATIO, rankLabel } from '../../cards/faces';
import { type CardSource, type CardTarget, type SolitaireCard, type SolitaireState, SUITS } from './rules';

const GAP = 5;
const ROW_GAP = 12;
const COLUMNS = 7;
/** The foundations stand over the last four columns. */
const FIRST_FOUNDATION = 3;
/** How much of a card's height shows under the next one. */
const SHOWN = { up: 0.44, down: 0.18 };

export function cardSize(boardWidth: number): Size {
  const width = Math.floor((boardWidth - GAP * (COLUMNS - 1)) / COLUMNS);
  return { width, height: Math.floor(width * CARD_RATIO) };
}

/** A card's place in the ordered deck, which is its own wherever it lies. */
export const idOf = ({ suit, rank }: SolitaireCard): number => SUITS.indexOf(suit) * 13 + rank - 1;

export const printedRank = ({ rank }: SolitaireCard): string => rankLabel(rank === 1 ? 14 : rank);

const leftOf = (column: number, size: Size) => column * (size.width + GAP);

export const STOCK: Point = { x: 0, y: 0 };

export const wastePlace = (size: Size): Point => ({ x: leftOf(1, size), y: 0 });

export const placeOf = (target: CardTarget, size: Size): Point =>
  target.to === 'foundation'
    ? { x: leftOf(FIRST_FOUNDATION + target.slot, size), y: 0 }
    : { x: leftOf(target.column, size), y: size.height + ROW_GAP };

/** How far below the column's top its card at `index` lies. */
const offsetIn = (pile: readonly SolitaireCard[], index: number, size: Size): number =>
  pile.slice(0, index).reduce((sum, { up }) => sum + size.height * (up ? SHOWN.up : SHOWN.down), 0);

/** All that a foundation or a column covers. */
export function areaOf(game: SolitaireState, target: CardTarget, size: Size): Point & Size {
  const pile = target.to === 'column' ? game.columns[target.column] : [];
  const height = size.height + offsetIn(pile, pile.length - 1, size);
  return { ...placeOf(target, size), width: size.width, height };
}

export function boardSize(game: SolitaireState, size: Size): Size {
  const columns = game.columns.map((_, column) => areaOf(game, { to: 'column', column }, size).height);
  return {
    width: leftOf(COLUMNS, size) - GAP,
    height: size.height + ROW_GAP + Math.max(4 * size.height, ...columns),
  };
}

export interface LaidCard extends Point {
  card: SolitaireCard;
  pile: 'stock' | CardSource['from'];
  /** Cards under it. */
  depth: number;
  /** Only a card that can be picked up has one. */
  source?: CardSource;
}

/** All cards in the order of the deck, so that each keeps its view while it travels. */
export function layOut(game: SolitaireState, size: Size): LaidCard[] {
  const squared = (cards: readonly SolitaireCard[], at: Point, top?: CardSource) =>
    cards.map(
      (card, depth): LaidCard => ({
        ...at,
        card,
        depth,
        pile: top?.from ?? 'stock',
        source: depth === cards.length - 1 ? top : undefined,
      }),
    );
  const fanned = (cards: readonly SolitaireCard[], column: number) => {
    const { x, y } = placeOf({ to: 'column', column }, size);
    return cards.map(
      (card, depth): LaidCard => ({
        x,
        y: y + offsetIn(cards, depth, size),
        card,
        depth,
        pile: 'column',
        source: card.up ? { from: 'column', column, index: depth } : undefined,
      }),
    );
  };
  return [
    ...squared(game.stock, STOCK),
    ...squared(game.waste, wastePlace(size), { from: 'waste' }),
    ...game.foundations.flatMap((cards, slot) =>
      squared(cards, placeOf({ to: 'foundation', slot }, size), { from: 'foundation', slot }),
    ),
    ...game.columns.flatMap(fanned),
  ].sort((one, other) => idOf(one.card) - idOf(other.card));
}

/** Where the card at `index` of a dragged stack floats. */
export const floating = (stack: Point, index: number, size: Size): Point => ({
  x: stack.x,
  y: stack.y + index * SHOWN.up * size.height,
});

/** The column is the one under the dragged card's middle; the row is the one under the finger. */
export function dropTarget(cardLeft: number, fingerY: number, size: Size): CardTarget | null {
  const column = Math.floor((cardLeft + size.width / 2 + GAP / 2) / (size.width + GAP));
  if (column < 0 || column >= COLUMNS) return null;
  if (fingerY >= size.height + ROW_GAP / 2) return { to: 'column', column };
  return column < FIRST_FOUNDATION ? null : { to: 'foundation', slot: column - FIRST_FOUNDATION };
}

/** The ids of the cards that have come to another place. */
export function movedCards(before: SolitaireState, after: SolitaireState): Set<number> {
  const piles = ({ stock, waste, foundations, columns }: SolitaireState) =>
    [stock, waste, ...foundations, ...columns].map((pile) => pile.map(idOf));
  const old = piles(before);
  return new Set(
    piles(after).flatMap((pile, i) => {
      const first = pile.findIndex((id, depth) => id !== old[i][depth]);
      return first < 0 ? [] : pile.slice(first);
    }),
  );
}
