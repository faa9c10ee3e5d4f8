// What a tap on a card means.
import { bestTarget, type CardSource, type CardTarget, canMove, cardsAt, type SolitaireState } from './rules';

export type TapOutcome = { source: CardSource; target: CardTarget } | { selection: CardSource | null };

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
