/*
 * Connects the Baloot rules to the common table interface. A person's move arrives with loosely
 * typed fields; act turns them into arguments and picks the rule function, while bot, away and
 * forfeit change the match without such a move. The resulting state is cut down by project to what
 * one viewer may see.
 */
import { randomInt } from '@/core/random';
import { slipOf } from '../cards/slips';
import { firstSeats } from '../seats';
import { NO_BOTS, type TableGame, textOf } from '../table/game';
import { applyBalootForfeit, stepAwayBalootTurn } from './away';
import { applyBalootBid, applyBalootDouble } from './bidding';
import { stepBalootBotsIfNeeded } from './bots';
import { createInitialBalootState } from './deal';
import { applyBalootNextHand, applyBalootPlayCard } from './play';
import { applyBalootDeclareProjects } from './projects';
import type { BalootState } from './state';
import { getLegalBalootCardIds } from './tricks';
import { redactBalootStateForViewer } from './view';

export const baloot: TableGame<BalootState> = {
  places: () => firstSeats(4),
  // The first dealer is drawn from the same random source as the shuffle, so one seed fixes both.
  create: ({ seats }, { now, random }) =>
    createInitialBalootState(seats, now, { dealer: randomInt(4, random), rng: random }),
  act(state, seat, move, { now, random, nameOf }) {
    const name = nameOf(seat);
    switch (move.action) {
      case 'bid':
        return applyBalootBid(state, seat, textOf(move.bid), textOf(move.suit), name, now, random);
      case 'double':
        return applyBalootDouble(state, seat, textOf(move.choice), name, now);
      case 'declare_projects':
        // Anything but a real true counts as not declaring.
        return applyBalootDeclareProjects(state, seat, move.declare === true, name, now);
      case 'next_hand':
        return applyBalootNextHand(state, seat, name, now, random);
      default:
        // An action not named above is taken as playing a card, so a new action needs its own
        // case.
        return applyBalootPlayCard(state, seat, textOf(move.cardId), name, now);
    }
  },
  bot(state, seat, difficulty, { now, random, nameOf }) {
    const slip = slipOf(seat, difficulty, getLegalBalootCardIds(state, seat), random);
    // Without a slip at most one step is made. Only this seat is given as a bot, so after a hand
    // the other seats that have not given up count as people and the deadline is awaited.
    return slip
      ? applyBalootPlayCard(state, seat, slip, nameOf(seat), now).state
      : stepBalootBotsIfNeeded(state, new Set([seat]), nameOf, 1, now, random);
  },
  project: redactBalootStateForViewer,
  // A trick that was just taken stays on show for a while.
  pause: (state) => (state.currentTrick.length === 0 && state.tricks.length > 0 ? 1700 : 750),
  away: (state, { now, random, nameOf }) =>
    stepAwayBalootTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
  forfeit: (state, seat, { now, nameOf }) =>
    applyBalootForfeit(state, seat, nameOf(seat), NO_BOTS, nameOf, now),
};
