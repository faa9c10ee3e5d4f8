/*
 * Plugs whist into the shared table interface by translating generic moves, bot turns and timeouts
 * into calls on the whist rules. The caller supplies clock, randomness and names, and each call
 * returns a new or unchanged state instead of altering the one it got.
 */
import { randomInt } from '@/core/random';
import { slipOf } from '../cards/slips';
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

export const whist: TableGame<WhistState> = {
  places: () => firstSeats(4),
  create: ({ seats, rules }, { now, random }) =>
    createInitialWhistState(seats, { mode: rules, dealer: randomInt(4, random), nowMs: now, rng: random }),
  act(state, seat, move, { now, random, nameOf }) {
    const name = nameOf(seat);
    if (move.action === 'next_hand') return applyWhistNextHand(state, seat, name, now, random);
    // Every action other than next_hand and bid is taken as a card play, which checks phase, turn
    // and ownership itself.
    if (move.action !== 'bid') return applyWhistPlayCard(state, seat, textOf(move.cardId), name, now);
    // The cast checks nothing at run time; applyWhistBid refuses an unknown suit.
    const bid = { tricks: indexOf(move.tricks), suit: textOf(move.suit) as WhistBidSuit };
    return applyWhistBid(state, seat, move.pass ? 'pass' : bid, name, now);
  },
  bot(state, seat, difficulty, { now, random, nameOf }) {
    // The legal ids are empty off turn and outside play. Without a slip the bot code takes a
    // single step.
    const slip = slipOf(seat, difficulty, getLegalWhistCardIds(state, seat), random);
    return slip
      ? applyWhistPlayCard(state, seat, slip, nameOf(seat), now).state
      : stepWhistBotsIfNeeded(state, new Set([seat]), nameOf, 1, now, random);
  },
  project: redactWhistStateForViewer,
  // A full trick stays in currentTrick until the next lead, so the pause doubles while four cards
  // lie there.
  pause: (state) => (state.currentTrick.length === 4 ? 1300 : 650),
  away: (state, { now, random, nameOf }) =>
    stepAwayWhistTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
  awayMs: WHIST_AWAY_STEP_MS,
  forfeit: (state, seat, { now, nameOf }) => applyWhistForfeit(state, seat, nameOf(seat), now),
};
