/*
 * Adapts the Dots rules to the table's common game interface. A new game is sized here, while
 * moves, bot steps, absence and forfeits are handed to the Dots modules with the table's clock,
 * names and chance.
 */
import { seatsForPlayerCount } from '../seats';
import { indexOf, NO_BOTS, type TableGame } from '../table/game';
import { applyDotsMove, createInitialDotsState, DOTS_GRID_BOXES, type DotsState } from './dots';
import { applyDotsForfeit, stepAwayDotsTurn, stepDotsBotsIfNeeded } from './dotsBots';

export const dots: TableGame<DotsState> = {
  places: seatsForPlayerCount,
  create({ seats, teams, rules }) {
    // Rules that are missing, not a number or zero fall back to the default size.
    const gridSize = Number(rules) || DOTS_GRID_BOXES;
    // With 3 boxes a side there are 3 × 4 = 12 edges each way and 9 boxes.
    const free = (count: number): number[] => Array(count).fill(-1);
    return {
      ...createInitialDotsState(seats.length, { activeSeats: seats, teamMode: teams }),
      gridSize,
      hEdges: free(gridSize * (gridSize + 1)),
      vEdges: free(gridSize * (gridSize + 1)),
      boxes: free(gridSize * gridSize),
    };
  },
  // Any kind other than 'v' counts as horizontal.
  act: (state, seat, { kind, index }, { now, nameOf }) =>
    applyDotsMove(state, seat, kind === 'v' ? 'v' : 'h', indexOf(index), nameOf(seat), now),
  bot: (state, seat, _difficulty, { now, random }) =>
    stepDotsBotsIfNeeded(state, new Set([seat]), undefined, 1, now, random),
  project: (state) => state,
  pause: () => 550,
  away: (state, { now, random, nameOf }) =>
    stepAwayDotsTurn(state, NO_BOTS, nameOf(state.turnSeat), nameOf, now, random),
  forfeit: (state, seat, { now, nameOf }) =>
    applyDotsForfeit(state, seat, nameOf(seat), NO_BOTS, nameOf, now),
};
