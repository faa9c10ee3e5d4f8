/*
 * Decides and plays turns for seats that no person is playing. A call comes from adding up the
 * worth of the cards held and comparing the sum with a fixed threshold; a card comes from weighing
 * the legal cards against those not yet seen. executeAutoTurn turns the phase into one decision
 * and passes it to the rule functions, and stepBalootBotsIfNeeded repeats that until a person is
 * to act, nothing changes, the match ends or the step limit is reached.
 */
import { applyBalootBid, applyBalootDouble } from '@/android/arcade/baloot/bidding';
import {
  BALOOT_SUITS,
  type BalootCard,
  type BalootRank,
  type BalootSuit,
  balootCardPoints,
  balootTeamOf,
  buildBalootDeck,
  cardStrength,
  isTrump,
} from '@/android/arcade/baloot/cards';
import { applyBalootNextHand, applyBalootPlayCard } from '@/android/arcade/baloot/play';
import type { BalootBid, BalootState } from '@/android/arcade/baloot/state';
import { balootTrickWinner, getLegalBalootCardIds } from '@/android/arcade/baloot/tricks';
import { botName, type NameOf, type Seat } from '@/android/arcade/seats';
import type { Random } from '@/core/random';

// What a hand must be worth for each call.
const BID_SUN = 6.2;
/**
 * Equals three aces at 2.2 each, so a slightly higher value would take that call away.
 */
const BID_SUN_OVER_HOKUM = 6.6;
const BID_HOKUM_ROUND_1 = 6.5;
const BID_HOKUM_ROUND_2 = 6.8;
const CALL_DOUBLE = 8.5;

const TRUMP_WORTH: Record<BalootRank, number> = {
  J: 3.5,
  9: 2.5,
  A: 1.6,
  10: 1.2,
  K: 0.8,
  Q: 0.7,
  8: 0.5,
  7: 0.5,
};

const DECK = buildBalootDeck();

const holdsAce = (cards: BalootCard[], suit: BalootSuit): boolean =>
  cards.some((card) => card.rank === 'A' && card.suit === suit);

/**
 * Adds trumps, side aces and side 10s backed by their ace. With hearts as trumps, AS and 10S give
 * 1.2 + 0.6 = 1.8; the 10 without its ace gives 0.
 */
export function hokumStrength(cards: BalootCard[], trumpSuit: BalootSuit): number {
  return cards.reduce((sum, { rank, suit }) => {
    if (suit === trumpSuit) return sum + TRUMP_WORTH[rank];
    if (rank === 'A') return sum + 1.2;
    return rank === '10' && holdsAce(cards, suit) ? sum + 0.6 : sum;
  }, 0);
}

export function sunStrength(cards: BalootCard[]): number {
  return cards.reduce((sum, { rank, suit }) => {
    if (rank === 'A') return sum + 2.2;
    if (rank === '10') return sum + (holdsAce(cards, suit) ? 1.4 : 0.4);
    return rank === 'K' ? sum + 0.4 : sum;
  }, 0);
}

export function chooseBotBid(state: BalootState, seat: Seat): Pick<BalootBid, 'action' | 'suit'> {
  const pass = { action: 'pass', suit: null } as const;
  const sun = { action: 'sun', suit: null } as const;
  const floor = state.floorCard;
  if (!floor) return pass;

  // The floor card is counted as held because completeDeal gives it to the buyer.
  const cards = [...state.hands[seat], floor];
  const sunWorth = sunStrength(cards);
  // Over a pending Hokum this chooses between Sun and pass only, and the partner's Hokum is left
  // standing however strong the hand.
  if (state.phase === 'bid_r1' && state.pendingHokumSeat !== null) {
    const partnerBid = balootTeamOf(state.pendingHokumSeat) === balootTeamOf(seat);
    return !partnerBid && sunWorth >= BID_SUN_OVER_HOKUM ? sun : pass;
  }
  // Sun is tested before Hokum, so a hand good enough for both calls Sun: AS AH AD JH 9H is worth
  // 6.6 here, although Hokum in hearts would reach 10.
  if (sunWorth >= BID_SUN) return sun;
  if (state.phase === 'bid_r1') {
    const worth = hokumStrength(cards, floor.suit);
    return worth >= BID_HOKUM_ROUND_1 ? { action: 'hokum', suit: floor.suit } : pass;
  }
  let best: BalootSuit | null = null;
  let bestWorth = 0;
  for (const suit of BALOOT_SUITS) {
    // The floor suit is ruled out in round two: its 0 can never exceed bestWorth. On a tie the
    // earlier suit stays.
    const worth = suit === floor.suit ? 0 : hokumStrength(cards, suit);
    if (worth > bestWorth) [best, bestWorth] = [suit, worth];
  }
  return bestWorth >= BID_HOKUM_ROUND_2 ? { action: 'hokum', suit: best } : pass;
}

/** Every card that has been shown in this hand's tricks. */
export const playedCardIds = (state: BalootState): Set<string> =>
  new Set(
    [...state.tricks.flatMap((trick) => trick.plays), ...state.currentTrick].map((play) => play.card.id),
  );

function chooseCard(state: BalootState, seat: Seat): BalootCard | null {
  const { mode, trumpSuit, currentTrick } = state;
  const hand = state.hands[seat] ?? [];
  const legalIds = getLegalBalootCardIds(state, seat);
  const legal = hand.filter((card) => legalIds.includes(card.id));
  if (legal.length <= 1) return legal[0] ?? null;

  const trump = (card: BalootCard) => isTrump(card, mode, trumpSuit);
  const strength = (card: BalootCard) => cardStrength(card, mode, trumpSuit);
  const points = (card: BalootCard) => balootCardPoints(card, mode, trumpSuit);
  // Strength runs from 0 to 7 in either order, so adding 20 ranks the lowest trump, at 20, over a
  // plain ace at 7.
  const power = (card: BalootCard) => strength(card) + (trump(card) ? 20 : 0);

  const known = playedCardIds(state);
  // The seat's own cards are no threat to it, so they leave the unseen set along with the cards
  // already played.
  for (const card of hand) known.add(card.id);
  const unseen = DECK.filter((card) => !known.has(card.id));
  /** Nobody else can still hold a stronger card of its suit. */
  const isMaster = (card: BalootCard) =>
    !unseen.some((other) => other.suit === card.suit && strength(other) > strength(card));

  const richest = (cards: BalootCard[]) => [...cards].sort((a, b) => points(b) - points(a))[0];
  // Plain cards are given up before trumps, even an ace worth 11 before a trump 7 worth nothing;
  // points and then power settle the rest.
  const cheapest = () =>
    [...legal].sort(
      (a, b) => Number(trump(a)) - Number(trump(b)) || points(a) - points(b) || power(a) - power(b),
    )[0];

  if (currentTrick.length === 0) {
    // The buying side leads trumps only while others may hold some and its best one is a master.
    // With JH unseen, 9H fails that test and a plain master is looked for instead.
    if (mode === 'hokum' && state.buyerTeam === balootTeamOf(seat)) {
      const [strongest] = legal.filter(trump).sort((a, b) => power(b) - power(a));
      if (strongest && unseen.some(trump) && isMaster(strongest)) return strongest;
    }
    return richest(legal.filter((card) => !trump(card) && isMaster(card))) ?? cheapest();
  }

  const playsLast = currentTrick.length === 3;
  const winning = balootTrickWinner(currentTrick, mode, trumpSuit)!;
  if (balootTeamOf(winning.seat) === balootTeamOf(seat)) {
    // Before the last play, a partner's KS is not safe while 10S and AS are unseen, so no points
    // are thrown on it.
    const safe = playsLast || isMaster(winning.card);
    // With no plain card legal, richest gets an empty list and yields undefined, which falls
    // through to cheapest.
    return (safe ? richest(legal.filter((card) => !trump(card))) : undefined) ?? cheapest();
  }
  const winners = legal
    .filter((card) => balootTrickWinner([winning, { seat, card }], mode, trumpSuit)?.seat === seat)
    .sort((a, b) => power(a) - power(b));
  // Before the last play a narrow winner could still be beaten, so the weakest winning master is
  // preferred; the last seat can spend its smallest winner.
  return (playsLast ? undefined : winners.find(isMaster)) ?? winners[0] ?? cheapest();
}

/** One step for the seat in any phase; the same state when it has nothing to do. */
export function executeAutoTurn(
  state: BalootState,
  seat: Seat,
  actorName: string,
  now: number = Date.now(),
  rng: Random = Math.random,
): BalootState {
  switch (state.phase) {
    case 'bid_r1':
    case 'bid_r2': {
      const { action, suit } = chooseBotBid(state, seat);
      const bid = applyBalootBid(state, seat, action, suit, actorName, now, rng);
      // A refused call is replaced by a pass, so that the bidding can go on.
      return bid.error ? applyBalootBid(state, seat, 'pass', null, actorName, now, rng).state : bid.state;
    }
    case 'double': {
      const strong = state.trumpSuit && hokumStrength(state.hands[seat], state.trumpSuit) >= CALL_DOUBLE;
      return applyBalootDouble(state, seat, strong ? 'double' : 'pass', actorName, now).state;
    }
    case 'play': {
      const card = chooseCard(state, seat);
      return card ? applyBalootPlayCard(state, seat, card.id, actorName, now).state : state;
    }
    case 'hand_end':
      return applyBalootNextHand(state, seat, actorName, now, rng).state;
    case 'finished':
      return state;
  }
}

/** Plays the bot seats until a person is to act. */
export function stepBalootBotsIfNeeded(
  state: BalootState,
  botSeats: ReadonlySet<Seat>,
  nameOf: NameOf = botName,
  maxSteps = 80,
  now: number = Date.now(),
  rng: Random = Math.random,
): BalootState {
  // A seat that gave up does not count as a person to wait for.
  const personPlays = state.activeSeats.some(
    (seat) => !botSeats.has(seat) && !state.forfeitedSeats.includes(seat),
  );
  let current = state;
  for (let steps = 0; steps < maxSteps && current.phase !== 'finished'; steps += 1) {
    const { turnSeat, turnDeadlineAt } = current;
    if (current.phase === 'hand_end') {
      // People get the time to read the result before the next hand is dealt for them.
      const overdue = turnDeadlineAt !== null && now >= turnDeadlineAt;
      // Past the deadline the step is taken for turnSeat even when a person sits there, unlike in
      // the other phases.
      if (personPlays && !overdue) break;
    } else if (!botSeats.has(turnSeat) || current.forfeitedSeats.includes(turnSeat)) {
      break;
    }
    const next = executeAutoTurn(current, turnSeat, nameOf(turnSeat), now, rng);
    // Without this a step that changes nothing would be repeated until maxSteps ran out.
    if (next === current) break;
    current = next;
  }
  return current;
}
