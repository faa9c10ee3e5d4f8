/*
 * Turns a full match state into a copy for one seat: hands, pool and pass count are split off, and
 * only tile counts and the viewer's own tiles go back in.
 */
import type { Seat } from '../seats';
import { activeTileRunPlays, type TileRunState } from './rules';
import type { TileRunTile } from './sets';

/** What one seat may see of a match. */
export interface TileRunView extends Omit<TileRunState, 'hands' | 'pool' | 'consecutivePasses'> {
  rackCounts: Record<Seat, number>;
  myRack: TileRunTile[];
  poolCount: number;
}

export function redactTileRunStateForViewer(
  state: TileRunState,
  viewerSeat: Seat | null,
  now: number = Date.now(),
): TileRunView {
  // Whatever is not named here goes out with the rest, so a new hidden field must be listed too.
  const { hands, pool, consecutivePasses, ...open } = state;
  return {
    ...open,
    teamMode: Boolean(state.teamMode),
    winnerTeam: state.teamMode ? state.winnerTeam : null,
    rackCounts: Object.fromEntries(state.activeSeats.map((seat) => [seat, hands[seat]?.length ?? 0])),
    myRack: (viewerSeat !== null && hands[viewerSeat]) || [],
    poolCount: pool.length,
    recentPlays: activeTileRunPlays(state, now),
  };
}
