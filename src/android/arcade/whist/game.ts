import { randomInt } from '@/core/random';
import type { Difficulty } from '../difficulty';
import { firstSeats } from '../seats';
import { indexOf, NO_BOTS, type TableGame, textOf } from '../table/game';
import { applyWhistBid } from './bidding';
import { stepAwayWhistTurn, stepWhistBotsIfNeeded } from './bots';
import type { WhistBidSuit } from './cards';
import { createInitialWhistState } from './deal';
import { applyWhistForfeit } from './forfeit';
import { applyWhistNextHand, applyWhistPlayCard, getLegalWhistCardIds } from './play';
import { WHIST_AWAY_STEP_MS, type WhistState } from './state';
import { redactWhistStateForViewer } from './view';

/** How often an opponent plays any card at all. The player's partner never does. */
const BLUNDERS: Record<Difficulty, number> = { easy: 0.4, normal: 0.12, hard: 0 };
const PARTNER_SEAT = 2;

export const whist: TableGame<WhistState> = {
  places: () => firstSeats(4),
  create: ({ seats, rules }, { now, random }) =>
    createInitialWhistState(seats, { mode: rules, dealer: randomInt(4, random), nowMs: now, rng: random }),
  act(state, seat, move, { now, random, nameOf }) {
    const name = nameOf(seat);
    if (move.action === 'next_hand') return applyWhistNextHand(state, seat, name, now, random);
    if (move.action !== 'bid') return applyWhistPlayCard(state, seat, textOf(move.cardId), name, now);
    const bid = { tricks: indexOf(move.tricks), suit: textOf(move.suit) as WhistBidSuit };
    return applyWhistBid(state, seat, move.pass ? 'pass' : bid, name, now);
  },
  bot(state, seat, difficulty, { now, random, nameOf }) {
    if (state.phase === 'play' && seat !== PARTNER_SEAT && random() < BLUNDERS[difficulty]) {
      const legal = getLegalWhistCardIds(state, seat);
      return applyWhistPlayCard(state, seat, legal[randomInt(legal.length, random)], nameOf(seat), now).state;
    }
    return stepWhistBotsIfNeeded(state, new Set([seat]), nameOf, 1, now, random);
  },
  project: redactWhistStateForViewer,
  pause: (state) => (state.currentTrick.length === 4 ? 1300 : 650),
  away: (state, { now, random, nameOf }) =>
    stepAwayWhistTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
  awayMs: WHIST_AWAY_STEP_MS,
  forfeit: (state, seat, { now, nameOf }) => applyWhistForfeit(state, seat, nameOf(seat), now),
};
