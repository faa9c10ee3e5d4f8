/*
 * Connects the tile rules, the bots and the per-viewer view to the shared table contract. Each
 * entry forwards to one of those functions and keeps no state of its own. A seat's own moves
 * return a result that may carry an error, while bot and away turns return a bare state.
 */
import { firstSeats } from '../seats';
import { NO_BOTS, type TableGame } from '../table/game';
import { stepTileRunTurn, TILE_RUN_AUTO_TURN_MS } from './bots';
import {
  applyTileRunCommit,
  applyTileRunDraw,
  applyTileRunForfeit,
  createInitialTileRunState,
  type TileRunState,
} from './rules';
import { redactTileRunStateForViewer } from './view';

/** How often an easy bot draws although it may have had something to lay. */
const OVERSIGHT = 0.25;

export const tileRun: TableGame<TileRunState> = {
  places: firstSeats,
  create: ({ seats, teams }, { now, random }) => createInitialTileRunState(seats, now, teams, random),
  act(state, seat, move, { now, nameOf }) {
    if (move.action === 'draw_tile') return applyTileRunDraw(state, seat, nameOf(seat), now);
    // The rules check the shape of the proposed table themselves.
    return applyTileRunCommit(state, seat, move.nextTableTileIds as string[][], nameOf(seat), now);
  },
  // The chance is rolled for easy bots alone, so other difficulties take no number from `random`
  // here. At 0.25, about one easy turn in four draws without looking at the rack.
  bot: (state, seat, difficulty, { now, random, nameOf }) =>
    difficulty === 'easy' && random() < OVERSIGHT
      ? applyTileRunDraw(state, seat, nameOf(seat), now).state
      : stepTileRunTurn(state, new Set([seat]), nameOf, now),
  project: redactTileRunStateForViewer,
  pause: () => TILE_RUN_AUTO_TURN_MS,
  extras: ({ turnDeadlineAt, autoPlaySeats }) => ({ turnDeadlineAt, autoPlaySeats }),
  away: (state, { now, nameOf }) => stepTileRunTurn(state, NO_BOTS, nameOf, now),
  awayMs: TILE_RUN_AUTO_TURN_MS,
  forfeit: (state, seat, { now, nameOf }) => applyTileRunForfeit(state, seat, nameOf(seat), now),
};
