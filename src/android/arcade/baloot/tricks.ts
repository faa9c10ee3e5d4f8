/*
 * Settles who is taking a Baloot trick and whether a seat may play a given card. The ruling checks
 * phase, turn and possession first, then the duty to follow suit, then the duty to trump, and the
 * first rule broken supplies the reason. It asks the winner function whether the partner is ahead,
 * and the list of legal cards is the same ruling run over a hand, so the two cannot disagree.
 * Nothing here changes the state.
 */
import {
  type BalootMode,
  type BalootSuit,
  balootTeamOf,
  cardStrength,
  isTrump,
} from '@/android/arcade/baloot/cards';
import type { BalootPlay, BalootState } from '@/android/arcade/baloot/state';
import type { Seat } from '@/android/arcade/seats';

export function balootTrickWinner(
  plays: BalootPlay[],
  mode: BalootMode | null,
  trumpSuit: BalootSuit | null,
): BalootPlay | null {
  let best: BalootPlay | null = null;
  for (const play of plays) {
    // The first play leads by default. After it, a card of another suit takes over only as a
    // trump, so a plain discard cannot win however strong it is.
    const beats =
      !best ||
      (play.card.suit === best.card.suit
        ? cardStrength(play.card, mode, trumpSuit) > cardStrength(best.card, mode, trumpSuit)
        : isTrump(play.card, mode, trumpSuit));
    if (beats) best = play;
  }
  return best;
}

/** The strength of the strongest trump on the trick. */
export function highestTrumpOnTrick(
  plays: BalootPlay[],
  mode: BalootMode | null,
  trumpSuit: BalootSuit | null,
): number | null {
  const trumps = plays.filter((play) => isTrump(play.card, mode, trumpSuit));
  // Math.max of no numbers is -Infinity, so an absent trump is reported as null instead.
  if (trumps.length === 0) return null;
  return Math.max(...trumps.map((play) => cardStrength(play.card, mode, trumpSuit)));
}

/** What a ruling on one card needs, so that a board can ask with only its own hand. */
export type BalootTable = Pick<
  BalootState,
  'phase' | 'turnSeat' | 'hands' | 'currentTrick' | 'mode' | 'trumpSuit'
>;

/** Why the card may not be played now, or null when it may. */
export function getBalootPlayReason(state: BalootTable, seat: Seat, cardId: string): string | null {
  const { currentTrick, mode, trumpSuit } = state;
  if (state.phase !== 'play') return 'Cards are not being played right now.';
  if (seat !== state.turnSeat) return 'It is not your turn.';
  const hand = state.hands[seat] ?? [];
  const card = hand.find((held) => held.id === cardId);
  if (!card) return 'Card not in hand.';
  if (currentTrick.length === 0) return null;

  const trumps = hand.filter((held) => isTrump(held, mode, trumpSuit));
  const toBeat = highestTrumpOnTrick(currentTrick, mode, trumpSuit);
  // With no trump on the trick this list stays empty, and so no over-trumping is asked for.
  const stronger = trumps.filter((held) => toBeat !== null && cardStrength(held, mode, trumpSuit) > toBeat);
  // Binds only a hand that can beat the highest trump. The check is by object identity, which
  // holds because both come from the same hand.
  const mustOverTrump = stronger.length > 0 && !stronger.includes(card);

  const led = currentTrick[0].card;
  // A hand with the led suit is settled here. If hearts are led and a spade has trumped, a heart
  // of any strength passes.
  if (hand.some((held) => held.suit === led.suit)) {
    if (card.suit !== led.suit) return 'Follow suit';
    return isTrump(led, mode, trumpSuit) && mustOverTrump ? 'Must over-trump' : null;
  }

  const winning = balootTrickWinner(currentTrick, mode, trumpSuit);
  const partnerWins = winning !== null && balootTeamOf(winning.seat) === balootTeamOf(seat);
  // Out of the led suit, a seat may discard freely when it has no trump or its partner is winning.
  if (trumps.length === 0 || partnerWins) return null;
  if (toBeat === null) return isTrump(card, mode, trumpSuit) ? null : 'Must cut with trump';
  return mustOverTrump ? 'Must over-trump' : null;
}

export const illegalPlayReason = getBalootPlayReason;

export const getLegalBalootCardIds = (state: BalootTable, seat: Seat): string[] =>
  (state.hands[seat] ?? [])
    .map((card) => card.id)
    .filter((id) => getBalootPlayReason(state, seat, id) === null);
