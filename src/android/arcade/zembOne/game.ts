/*
 * Plugs the ZEMB ONE rules into the shared table contract, so that the table can start, advance
 * and show a match without knowing its cards. Each entry hands the state and the clock, random
 * source or names it needs to a rule function and returns what comes back; no state is kept here.
 */
import { seatsForPlayerCount } from '../seats';
import { NO_BOTS, type TableGame, textOf } from '../table/game';
import { applyZembOneForfeit, stepAwayZembOneTurn } from './away';
import { stepZembOneBotsIfNeeded } from './bots';
import {
  applyZembOneCallOne,
  applyZembOneDraw,
  applyZembOnePass,
  applyZembOnePlayCard,
  createInitialZembOneState,
} from './rules';
import type { ZembOneState } from './state';
import { redactZembOneStateForViewer } from './view';

export const zembOne: TableGame<ZembOneState> = {
  places: seatsForPlayerCount,
  create: ({ seats, teams }, { random }) =>
    createInitialZembOneState(seats.length, { activeSeats: seats, teamMode: teams, rng: random }),
  // Whatever is not one of the three named actions counts as a card play, where a card id that is
  // not in the hand is refused.
  act(state, seat, move, { now, random, nameOf }) {
    const name = nameOf(seat);
    if (move.action === 'call_one') return { state: applyZembOneCallOne(state, seat, name) };
    if (move.action === 'draw_card') return applyZembOneDraw(state, seat, name, now, random);
    if (move.action === 'pass_turn') return applyZembOnePass(state, seat, name, now);
    return applyZembOnePlayCard(state, seat, textOf(move.cardId), textOf(move.chosenColor), name, now);
  },
  // The limit of 1 makes a call play one turn, not a run of them.
  bot: (state, seat, _difficulty, { now, random, nameOf }) =>
    stepZembOneBotsIfNeeded(state, new Set([seat]), nameOf, 1, now, random),
  project: redactZembOneStateForViewer,
  pause: () => 900,
  away: (state, { now, random, nameOf }) =>
    stepAwayZembOneTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
  forfeit: (state, seat, { now, nameOf }) =>
    applyZembOneForfeit(state, seat, nameOf(seat), NO_BOTS, nameOf, now),
};
