// What a tap on a card means.
import {
  bestTarget,
  type CardSource,
  type CardTarget,
  canMove,
  cardsAt,
  type SolitaireCard,
  type SolitaireState,
} from './rules';

export type TapOutcome = { source: CardSource; target: CardTarget } | { selection: CardSource | null };

export interface CardTap {
  source: CardSource;
  card: SolitaireCard;
  /** In milliseconds. */
  time: number;
}

const DOUBLE_TAP_MS = 300;

const isSamePile = (one: CardSource, other: CardSource) =>
  one.from === 'column' && other.from === 'column' ? one.column === other.column : one.from === other.from;

/**
 * Many know cards that go home at a double tap. Here the first has sent the card off, and the second would play the
 * one that lay below it, or take hold of the card in its flight.
 */
export const isDoubleTap = (last: CardTap | undefined, { source, card, time }: CardTap): boolean =>
  !!last &&
  time - last.time < DOUBLE_TAP_MS &&
  (isSamePile(last.source, source) || (last.card.suit === card.suit && last.card.rank === card.rank));

/** The pile that a card stands for when another is sent to it. */
function pileOf(source: CardSource): CardTarget | null {
  if (source.from === 'waste') return null;
  return source.from === 'column'
    ? { to: 'column', column: source.column }
    : { to: 'foundation', slot: source.slot };
}

/** A tap lets the selection go, brings it here, sends the card to its best place, or else selects it. */
export function tapCard(game: SolitaireState, selection: CardSource | null, tapped: CardSource): TapOutcome {
  if (selection) {
    if (cardsAt(game, selection)[0] === cardsAt(game, tapped)[0]) return { selection: null };
    const target = pileOf(tapped);
    if (target && canMove(game, selection, target)) return { source: selection, target };
  }
  const target = tapped.from === 'foundation' ? null : bestTarget(game, tapped);
  return target ? { source: tapped, target } : { selection: tapped };
}

export const tapPlace = (
  game: SolitaireState,
  selection: CardSource | null,
  target: CardTarget,
): TapOutcome =>
  selection && canMove(game, selection, target) ? { source: selection, target } : { selection: null };
