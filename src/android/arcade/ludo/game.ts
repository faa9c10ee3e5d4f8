/*
 * Adapts the Ludo rules and bots to the interface shared by the arcade's tables. It holds no
 * state: each call takes the match and its surroundings, such as time, randomness and names, and
 * hands back the resulting state or result.
 */
import { rollDieSecure, seatsForPlayerCount } from '../seats';
import { indexOf, NO_BOTS, type TableGame } from '../table/game';
import { stepAwayHumanTurn, stepBotsIfNeeded } from './bots';
import {
  applyLudoForfeit,
  applyLudoMove,
  applyLudoPlayerRoll,
  createInitialLudoState,
  effectiveMoveSeat,
  getLegalTokenIndices,
  type LudoState,
  setSeatAutoPlay,
} from './rules';

export const ludo: TableGame<LudoState> = {
  places: seatsForPlayerCount,
  create: ({ seats, teams }, { now }) => createInitialLudoState(seats, { teamMode: teams, nowMs: now }),
  act: (state, seat, move, { now, random, nameOf }) =>
    move.action === 'roll'
      ? applyLudoPlayerRoll(state, seat, now, nameOf, rollDieSecure(random))
      : applyLudoMove(state, seat, indexOf(move.tokenIndex), now, nameOf),
  // The step limit of 1 makes each call a single roll or move, and the difficulty is ignored.
  bot: (state, seat, _difficulty, { now, random, nameOf }) =>
    stepBotsIfNeeded(state, new Set([seat]), () => rollDieSecure(random), 1, now, nameOf),
  project: (state) => state,
  pause: () => 900,
  extras(state, viewer) {
    if (viewer === null) return { legalTokens: [] };
    const { phase, turnSeat, dice } = state;
    // Legal tokens are worked out only while the viewer has a rolled die to use. Everybody else
    // gets an empty list.
    const choosing = phase === 'move' && turnSeat === viewer && dice !== null;
    return {
      controllingSeat: effectiveMoveSeat(state, viewer),
      legalTokens: choosing ? getLegalTokenIndices(state, viewer, dice) : [],
    };
  },
  away: (state, { now, random, nameOf }) =>
    stepAwayHumanTurn(state, NO_BOTS, nameOf(state.turnSeat), now, () => rollDieSecure(random), nameOf),
  forfeit: (state, seat, { now, nameOf }) =>
    applyLudoForfeit(state, seat, nameOf(seat), new Set(state.activeSeats), now),
  setAutoPlay: setSeatAutoPlay,
};
