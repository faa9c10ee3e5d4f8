// Klondike for one player. Every operation answers a new state, or the very same one when it does not apply.

import { type Random, shuffled } from '@/core/random';
import type { Difficulty } from '../../difficulty';

export type SolitaireSuit = 'S' | 'H' | 'C' | 'D';

/** The deck's order, and the suit of each foundation slot. */
export const SUITS: readonly SolitaireSuit[] = ['S', 'H', 'C', 'D'];

export interface SolitaireCard {
  suit: SolitaireSuit;
  /** From 1, the ace, to 13, the king. */
  rank: number;
  /** Face up. */
  up: boolean;
  /** It has been on its foundation, and brings no second profit there. */
  wasHome?: boolean;
}

type Pile = readonly SolitaireCard[];

interface SolitaireTable {
  /** Of every pile the last card is the top one. */
  stock: Pile;
  waste: Pile;
  foundations: readonly Pile[];
  columns: readonly Pile[];
  /** Cards turned from the stock at once. */
  draw: 1 | 3;
  score: number;
  moves: number;
  won: boolean;
}

export interface SolitaireState extends SolitaireTable {
  /** The earlier states for undo, oldest first. */
  past: readonly SolitaireTable[];
}

/** Where a move starts; from a column, all cards above the index come along. */
export type CardSource =
  | { from: 'column'; column: number; index: number }
  | { from: 'waste' }
  | { from: 'foundation'; slot: number };

export type CardTarget = { to: 'column'; column: number } | { to: 'foundation'; slot: number };

export interface SolitaireHint {
  source: CardSource;
  target: CardTarget;
}

const KING = 13;
const MAX_PAST = 120;
const WIN_BONUS: Record<Difficulty, number> = { easy: 50, normal: 150, hard: 300 };
const WASTE: CardSource = { from: 'waste' };

const isRed = ({ suit }: SolitaireCard) => suit === 'H' || suit === 'D';
const turned = (pile: Pile, up: boolean) => pile.map((card) => ({ ...card, up }));

export function deal(draw: 1 | 3, random: Random = Math.random): SolitaireState {
  const ordered = SUITS.flatMap((suit) =>
    Array.from({ length: KING }, (_, i) => ({ suit, rank: i + 1, up: false })),
  );
  const deck = shuffled(ordered, random);
  const columns = Array.from({ length: 7 }, (_, column) => {
    const first = (column * (column + 1)) / 2;
    return deck.slice(first, first + column + 1).map((card, i) => ({ ...card, up: i === column }));
  });
  return {
    stock: deck.slice(28),
    waste: [],
    foundations: SUITS.map(() => []),
    columns,
    draw,
    score: 0,
    moves: 0,
    won: false,
    past: [],
  };
}

/** The cards that the source would move. */
export function cardsAt(state: SolitaireState, source: CardSource): Pile {
  if (source.from === 'column') return state.columns[source.column].slice(source.index);
  return (source.from === 'waste' ? state.waste : state.foundations[source.slot]).slice(-1);
}

export function canMove(state: SolitaireState, source: CardSource, target: CardTarget): boolean {
  const cards = cardsAt(state, source);
  const first = cards[0];
  if (!first?.up) return false;
  if (target.to === 'foundation') {
    if (cards.length > 1 || source.from === 'foundation') return false;
    const top = state.foundations[target.slot].at(-1);
    return first.suit === SUITS[target.slot] && first.rank === (top?.rank ?? 0) + 1;
  }
  if (source.from === 'column' && source.column === target.column) return false;
  const top = state.columns[target.column].at(-1);
  if (!top) return first.rank === KING;
  return top.up && isRed(top) !== isRed(first) && top.rank === first.rank + 1;
}

/** Where a tap sends the source. */
export function bestTarget(state: SolitaireState, source: CardSource): CardTarget | null {
  const isLegal = (target: CardTarget) => canMove(state, source, target);
  const home = SUITS.map((_, slot): CardTarget => ({ to: 'foundation', slot })).find(isLegal);
  if (home || source.from === 'foundation') return home ?? null;
  const columns = state.columns.flatMap((pile, column) => {
    const target: CardTarget = { to: 'column', column };
    return isLegal(target) ? [{ target, empty: pile.length === 0 }] : [];
  });
  const filled = columns.find(({ empty }) => !empty);
  // A king that already stands alone gains nothing from another empty column.
  if (filled || (source.from === 'column' && source.index === 0)) return filled?.target ?? null;
  return columns[0]?.target ?? null;
}

/** The table as it stands now becomes the step that undo goes back to. */
function counted(state: SolitaireState): SolitaireState {
  const { past, ...table } = state;
  return { ...state, moves: state.moves + 1, past: [...past, table].slice(-MAX_PAST) };
}

const replaced = (piles: readonly Pile[], index: number, pile: Pile): Pile[] =>
  piles.map((old, i) => (i === index ? pile : old));

const TAKEN_BACK = 10;

function pointsFor(card: SolitaireCard, source: CardSource, target: CardTarget, turnedCard: boolean): number {
  const turning = turnedCard ? 5 : 0;
  if (target.to === 'foundation') return (card.wasHome ? TAKEN_BACK : 15) + turning;
  if (source.from === 'column') return turning;
  return source.from === 'waste' ? 10 : -TAKEN_BACK;
}

export function move(
  state: SolitaireState,
  source: CardSource,
  target: CardTarget,
  difficulty: Difficulty,
  seconds: number,
): SolitaireState {
  if (state.won || !canMove(state, source, target)) return state;
  const cards = cardsAt(state, source);
  const next = counted(state);
  let turnedCard = false;
  if (source.from === 'waste') {
    next.waste = state.waste.slice(0, -1);
  } else if (source.from === 'foundation') {
    next.foundations = replaced(state.foundations, source.slot, state.foundations[source.slot].slice(0, -1));
  } else {
    const left = state.columns[source.column].slice(0, source.index);
    const top = left.at(-1);
    turnedCard = top?.up === false;
    if (top) left[left.length - 1] = { ...top, up: true };
    next.columns = replaced(state.columns, source.column, left);
  }
  if (target.to === 'foundation')
    next.foundations = replaced(next.foundations, target.slot, [
      ...next.foundations[target.slot],
      { ...cards[0], wasHome: true },
    ]);
  else next.columns = replaced(next.columns, target.column, [...next.columns[target.column], ...cards]);

  next.score = Math.max(0, state.score + pointsFor(cards[0], source, target, turnedCard));
  next.won = next.foundations.every((pile) => pile.length === KING);
  if (next.won) next.score += 500 + Math.max(0, 400 - Math.max(1, seconds)) + WIN_BONUS[difficulty];
  return next;
}

/** Turns cards from the stock, or the whole waste back into it. */
export function drawStock(state: SolitaireState): SolitaireState {
  const { stock, waste, draw, score } = state;
  if (state.won || stock.length + waste.length === 0) return state;
  if (stock.length > 0)
    return {
      ...counted(state),
      stock: stock.slice(0, -draw),
      waste: [...waste, ...turned(stock.slice(-draw), true).reverse()],
    };
  return {
    ...counted(state),
    stock: turned(waste, false).reverse(),
    waste: [],
    score: draw === 1 ? Math.max(0, score - 15) : score,
  };
}

export function undo(state: SolitaireState): SolitaireState {
  const before = state.past.at(-1);
  return state.won || !before ? state : { ...before, past: state.past.slice(0, -1) };
}

const topCards = ({ columns }: SolitaireState): CardSource[] =>
  columns.flatMap((pile, column) =>
    pile.length > 0 ? [{ from: 'column' as const, column, index: pile.length - 1 }] : [],
  );

const faceUpCards = ({ columns }: SolitaireState) =>
  columns.flatMap((pile, column) =>
    pile.flatMap(({ up }, index) => (up ? [{ from: 'column' as const, column, index }] : [])),
  );

const sendsHome = (state: SolitaireState) => (source: CardSource) =>
  bestTarget(state, source)?.to === 'foundation';

/** The next move worth making: home before all, else a whole face-up run or the waste. */
export function hint(state: SolitaireState): SolitaireHint | null {
  const runs = faceUpCards(state).filter(
    ({ column, index }) => index === 0 || !state.columns[column][index - 1].up,
  );
  const source =
    [...topCards(state), WASTE].find(sendsHome(state)) ??
    [...runs, WASTE].find((run) => bestTarget(state, run) !== null);
  const target = source && bestTarget(state, source);
  return source && target ? { source, target } : null;
}

/** Nothing is hidden any more, so foundation moves alone win the game. */
export const canAutoFinish = ({ won, stock, waste, columns }: SolitaireState): boolean =>
  !won && stock.length === 0 && waste.length <= 1 && columns.every((pile) => pile.every(({ up }) => up));

export function autoStep(state: SolitaireState, difficulty: Difficulty, seconds: number): SolitaireState {
  const source = [WASTE, ...topCards(state)].find(sendsHome(state));
  const target = source && bestTarget(state, source);
  return source && target ? move(state, source, target, difficulty, seconds) : state;
}

/** The cards that come to lie on top of the waste when only the stock is turned, round and round. */
function wasteTops({ stock, waste, draw }: SolitaireState): SolitaireCard[] {
  // Turning changes how many cards lie in the waste, never their order.
  const order = [...waste, ...turned(stock, true).reverse()];
  const seen = new Set<number>();
  for (let inWaste = waste.length; !seen.has(inWaste); ) {
    seen.add(inWaste);
    inWaste = inWaste === order.length ? 0 : Math.min(order.length, inWaste + draw);
  }
  return [...seen].filter((inWaste) => inWaste > 0).map((inWaste) => order[inWaste - 1]);
}

/** No useful move is left, however often the stock is turned. */
export function deadlocked(state: SolitaireState): boolean {
  if (state.won || faceUpCards(state).some((source) => bestTarget(state, source))) return false;
  if (wasteTops(state).some((card) => bestTarget({ ...state, waste: [card] }, WASTE))) return false;
  return !state.foundations.some((_, slot) =>
    state.columns.some((_, column) => canMove(state, { from: 'foundation', slot }, { to: 'column', column })),
  );
}
