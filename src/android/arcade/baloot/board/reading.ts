// What the Baloot board reads out of a seat's view.
import type { Pair } from '@/design/sentence';
import type { Seat } from '../../seats';
import { type BalootCard, cardStrength, isTrump } from '../cards';
import { declarable } from '../projects';
import type { BalootBid, BalootProject } from '../state';
import { getBalootPlayReason } from '../tricks';
import type { BalootView } from '../view';

export const BALOOT_PURPLE = '#8A5CFF';

export const CALL_LABELS: Record<BalootBid['action'], Pair> = {
  sun: ['SUN', 'صن'],
  hokum: ['HOKUM', 'حكم'],
  pass: ['PASS', 'بس'],
};

export const isBidding = ({ phase }: BalootView) => phase === 'bid_r1' || phase === 'bid_r2';

export const isHandOver = ({ phase }: BalootView) => phase === 'hand_end' || phase === 'finished';

/** The last hand has decided the match. Else somebody gave up, and the scores do not tell who won. */
export const isWonByScore = ({ phase, scores, winningScore }: BalootView) =>
  phase === 'finished' && Math.max(...scores) >= winningScore;

/** Trumps first, then black and red by turns; the strongest card of each suit leads it. */
export function orderedHand({ myHand, mode, trumpSuit }: BalootView): BalootCard[] {
  const suitPlace = (card: BalootCard) => (isTrump(card, mode, trumpSuit) ? -1 : 'SHCD'.indexOf(card.suit));
  const strength = (card: BalootCard) => cardStrength(card, mode, trumpSuit);
  return [...myHand].sort((a, b) => suitPlace(a) - suitPlace(b) || strength(b) - strength(a));
}

/** A seat's call in this round of bidding. Once the hand is bought, passes no longer matter. */
export function shownCall({ bids, mode, phase }: BalootView, seat: Seat): BalootBid['action'] | null {
  const round = phase === 'bid_r2' ? 2 : 1;
  const call = bids.filter((bid) => bid.seat === seat && (mode || bid.round === round)).at(-1)?.action;
  return !call || (mode && call === 'pass') ? null : call;
}

/** The projects that the seat may show or hide until it plays its first card. */
export function openProjects(view: BalootView, seat: Seat): BalootProject[] {
  const played = view.trickNumber > 0 || view.currentTrick.some((play) => play.seat === seat);
  return view.phase === 'play' && !played ? declarable(view.myProjects) : [];
}

const REASONS: Pair[] = [
  ['Follow suit', 'لازم تلعب نفس النوع'],
  ['Must over-trump', 'لازم تكبّر بالحكم'],
  ['Must cut with trump', 'لازم تقص بالحكم'],
];

/** Why the seat on turn cannot play this card. */
export function refusalOf(view: BalootView, seat: Seat, cardId: string): Pair | null {
  const reason = getBalootPlayReason({ ...view, hands: { [seat]: view.myHand } }, seat, cardId);
  return reason === null ? null : (REASONS.find(([english]) => english === reason) ?? [reason, reason]);
}
