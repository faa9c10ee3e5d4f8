// One automatic turn: for bots, for players whose time has run out, and for the board's hint.
import { type NameOf, type Seat, withSeat } from '../seats';
import { openingMeld, rackSets, withoutTiles } from './rackSearch';
import { applyTileRunCommit, applyTileRunDraw, type TileRunState } from './rules';
import { resolveTileSet, type TileRunTile } from './sets';

/** The pause before an automatic turn, kept by whoever runs the table. */
export const TILE_RUN_AUTO_TURN_MS = 2500;

/** Cuts a run in two so that the tile finds a place in one part; a spare tile may complete the other. */
export function splitRun(
  run: readonly TileRunTile[],
  tile: TileRunTile,
  extras: readonly TileRunTile[],
): { sets: [TileRunTile[], TileRunTile[]]; extra: TileRunTile | null } | null {
  const resolved = run.length >= 4 ? resolveTileSet(run) : null;
  if (resolved?.kind !== 'run') return null;
  const { ordered } = resolved;
  for (let cut = 2; cut <= ordered.length - 2; cut += 1) {
    const halves = [ordered.slice(0, cut), ordered.slice(cut)];
    for (const [first, second] of [halves, [...halves].reverse()]) {
      const joined = [...first, tile];
      if (!resolveTileSet(joined)) continue;
      if (resolveTileSet(second)) return { sets: [joined, second], extra: null };
      const extra = extras.find((spare) => spare !== tile && resolveTileSet([...second, spare]));
      if (extra) return { sets: [joined, [...second, extra]], extra };
    }
  }
  return null;
}

/** Adds single rack tiles to the table sets, each to the first that can take it. */
export function extendTable(
  sets: readonly TileRunTile[][],
  rackTiles: readonly TileRunTile[],
): TileRunTile[][] {
  const table = [...sets];
  let unused = [...rackTiles];
  for (const tile of rackTiles) {
    if (!unused.includes(tile)) continue;
    const joins = table.findIndex((set) => resolveTileSet([...set, tile]));
    if (joins >= 0) {
      table[joins] = resolveTileSet([...table[joins], tile])!.ordered;
      unused = withoutTiles(unused, [tile]);
      continue;
    }
    for (const [at, set] of table.entries()) {
      const split = splitRun(set, tile, unused);
      if (!split) continue;
      table.splice(at, 1, ...split.sets);
      unused = withoutTiles(unused, split.extra ? [tile, split.extra] : [tile]);
      break;
    }
  }
  return table;
}

/** The table as the seat on turn would leave it. */
function plannedTable(state: TileRunState): TileRunTile[][] {
  const table = state.tableSets.map(({ tiles }) => tiles);
  let rack = state.hands[state.turnSeat] ?? [];
  if (!state.hasMelded[state.turnSeat]) return [...table, ...(openingMeld(rack) ?? [])];
  for (let best = rackSets(rack)[0]; best; best = rackSets(rack)[0]) {
    table.push(best.tiles);
    rack = withoutTiles(rack, best.tiles);
  }
  return extendTable(table, rack);
}

function autoTurn(state: TileRunState, actorName: string, now: number): TileRunState {
  const table = plannedTable(state).map((tiles) => tiles.map(({ id }) => id));
  const played = applyTileRunCommit(state, state.turnSeat, table, actorName, now);
  return played.error ? applyTileRunDraw(state, state.turnSeat, actorName, now).state : played.state;
}

/** Plays the whole turn of the seat on turn. A seat that no bot holds is an absent player's: it goes on auto-play. */
export function stepTileRunTurn(
  state: TileRunState,
  botSeats: ReadonlySet<Seat>,
  nameOf: NameOf,
  now: number = Date.now(),
): TileRunState {
  if (state.phase !== 'play') return state;
  const { turnSeat, autoPlaySeats } = state;
  const name = nameOf(turnSeat);
  if (botSeats.has(turnSeat)) return autoTurn(state, name, now);
  const away = { ...state, autoPlaySeats: withSeat(autoPlaySeats, turnSeat) };
  return autoTurn(away, `${name} (Auto)`, now);
}
