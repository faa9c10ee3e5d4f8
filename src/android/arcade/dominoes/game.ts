/*
 * Connects the domino rules to the common interface for table games. Moves come in through `act`,
 * which picks the rule function by the action's name and returns its result, while `bot` and
 * `away` take one step for a seat that nobody is playing.
 */
import { firstSeats } from '../seats';
import { type TableGame, textOf } from '../table/game';
import { stepAwayDominoTurn, stepDominoBotsIfNeeded } from './bots';
import type { DominoEnd } from './chain';
import {
  applyDominoDraw,
  applyDominoForfeit,
  applyDominoNextRound,
  applyDominoPass,
  applyDominoPlay,
  createInitialDominoesState,
} from './rules';
import type { DominoesState } from './state';
import { redactDominoesStateForViewer } from './view';

const DOMINO_ENDS: DominoEnd[] = ['center', 'left', 'right', 'top', 'bottom'];

export const dominoes: TableGame<DominoesState> = {
  places: firstSeats,
  create({ seats, teams, rules }, { now, random }) {
    const mode = rules === 'all_fives' ? rules : 'classic';
    return createInitialDominoesState(seats, { mode, teamMode: teams, nowMs: now, random });
  },
  act(state, seat, move, { now, random }) {
    if (move.action === 'draw_tile') return applyDominoDraw(state, seat, now);
    if (move.action === 'pass') return applyDominoPass(state, seat, now);
    if (move.action === 'next_round') return applyDominoNextRound(state, seat, now, random);
    // An action other than the three above is taken as laying a tile. Looking the end up in the
    // known list turns a free value into a `DominoEnd`, and an unknown one is refused with the
    // state unchanged.
    const end = DOMINO_ENDS.find((known) => known === move.end);
    if (!end) return { state, error: 'That end is not open.' };
    return applyDominoPlay(state, seat, textOf(move.tileId), end, now);
  },
  // Only this seat is passed as a bot, so after a round it deals on only if no other seat is live.
  bot: (state, seat, _difficulty, { now, random, nameOf }) =>
    stepDominoBotsIfNeeded(state, new Set([seat]), nameOf, now, random),
  project: redactDominoesStateForViewer,
  pause: () => 900,
  away: (state, { now, random, nameOf }) => stepAwayDominoTurn(state, nameOf, now, random),
  forfeit: (state, seat, { now }) => applyDominoForfeit(state, seat, now),
};
