/*
 * Holds the match state and the steps that change it: a deal, then commits, draws and forfeits.
 * Each step checks the seat first and returns the given state with an error when it refuses,
 * otherwise a new state. Accepted commits and draws log an event, then pass the turn through
 * `advance`, and `finish` runs last where the match is over. Seats that forfeit stay in
 * `activeSeats` with their racks, so they still pay at the end.
 */
import { type Random, shuffled } from '@/core/random';
import { counted, type Pair } from '@/design/sentence';
import { eventLog, type GameStateCommon, liveSeats, type Seat, type StepResult, teamIndexOf } from '../seats';
import { allTiles, resolveTileSet, type TileRunTile } from './sets';

export const TILE_RUN_TIMEOUT_MS = 45_000;

const HAND_SIZE = 14;
export const OPENING_POINTS = 30;
/**
 * Jokers have the value 0, so their cost in a rack has to be set apart.
 */
const JOKER_RACK_VALUE = 30;
const EVENTS_KEPT = 40;
const RECENT_MS = 10_000;

export interface TileRunSet {
  id: string;
  /** In display order. */
  tiles: TileRunTile[];
}

export interface TileRunPlay {
  seat: Seat;
  /** Every tile of the sets that the play made or changed. */
  tileIds: string[];
  /**
   * Milliseconds on the clock that the caller passes as `now`; the play ages out against
   * RECENT_MS.
   */
  at: number;
}

export interface TileRunState extends GameStateCommon {
  phase: 'play' | 'finished';
  /** The racks, each in the order received. */
  hands: Record<Seat, TileRunTile[]>;
  /** Face down, drawn from the front. */
  pool: TileRunTile[];
  tableSets: TileRunSet[];
  /** The seats that have made their opening play. */
  hasMelded: Record<Seat, boolean>;
  /** 0 until the match is finished. */
  scores: Record<Seat, number>;
  /** Draws in a row that found the pool empty. */
  consecutivePasses: number;
  /**
   * Replaced by each commit and emptied by each draw; a forfeit leaves it as it was.
   */
  lastModifiedTileIds: string[];
  recentPlays: TileRunPlay[];
}

export type TileRunResult = StepResult<TileRunState>;

const NOT_YOUR_TURN = 'It is not your turn.';
const TILES_MISSING = 'Keep every table tile and use only tiles from your rack.';

export function createInitialTileRunState(
  activeSeats: readonly Seat[],
  now: number = Date.now(),
  teamMode = false,
  random: Random = Math.random,
): TileRunState {
  // The hands are spliced off this same array, 14 from the front for each seat, and what remains
  // is the pool. Four seats leave 106 - 56 = 50 tiles.
  const pool = shuffled(allTiles(), random);
  const perSeat = <T>(make: () => T): Record<Seat, T> =>
    Object.fromEntries(activeSeats.map((seat) => [seat, make()]));
  return {
    activeSeats: [...activeSeats],
    teamMode,
    hands: perSeat(() => pool.splice(0, HAND_SIZE)),
    pool,
    tableSets: [],
    hasMelded: perSeat(() => false),
    scores: perSeat(() => 0),
    turnSeat: activeSeats[0] ?? 0,
    phase: 'play',
    winnerSeat: null,
    winnerTeam: null,
    turnCount: 0,
    consecutivePasses: 0,
    lastModifiedTileIds: [],
    recentPlays: [],
    events: [],
    turnDeadlineAt: now + TILE_RUN_TIMEOUT_MS,
    autoPlaySeats: [],
    forfeitedSeats: [],
  };
}

/**
 * The gate for commits and draws. A forfeit has its own check, because a seat may leave out of
 * turn.
 */
const canPlay = (state: TileRunState, seat: Seat): boolean =>
  state.phase === 'play' && seat === state.turnSeat && liveSeats(state).includes(seat);

/** Equal for two sets of the same tiles. */
const setKey = (ids: readonly string[]): string => [...ids].sort().join(',');

const idsOf = (tiles: readonly TileRunTile[]): string[] => tiles.map(({ id }) => id);

/**
 * A play exactly 10 seconds old is already dropped. Old entries leave the state itself only when
 * the next commit rebuilds the list.
 */
export const activeTileRunPlays = (state: TileRunState, now: number): TileRunPlay[] =>
  (state.recentPlays ?? []).filter(({ at }) => now - at < RECENT_MS);

const withEvent = eventLog<TileRunState>(EVENTS_KEPT);

/** What the rack costs at the end. A player's own view holds no other racks: they count as empty. */
const rackTotal = (state: TileRunState, seat: Seat): number =>
  (state.hands[seat] ?? []).reduce((sum, tile) => sum + (tile.isJoker ? JOKER_RACK_VALUE : tile.value), 0);

/**
 * The winner gains exactly what the others lose, so the scores add up to 0: racks worth 34 and 9
 * give 43, -34 and -9. In team mode the winner's partner pays too. Subtracting from 0 keeps an
 * empty rack at 0 instead of -0.
 */
function finish(state: TileRunState, winnerSeat: Seat): TileRunState {
  const losses = state.activeSeats.map((seat) => (seat === winnerSeat ? 0 : rackTotal(state, seat)));
  const gain = losses.reduce((sum, loss) => sum + loss, 0);
  return {
    ...state,
    phase: 'finished',
    winnerSeat,
    winnerTeam: state.teamMode ? teamIndexOf(winnerSeat) : null,
    scores: Object.fromEntries(
      state.activeSeats.map((seat, at) => [seat, seat === winnerSeat ? gain : 0 - losses[at]]),
    ),
    turnDeadlineAt: null,
  };
}

/** Hands the turn to the next live seat. */
function advance(state: TileRunState, seat: Seat, now: number): TileRunState {
  const live = liveSeats(state);
  const position = state.activeSeats.indexOf(seat);
  // The seats after this one, then those before it: from seat 2 of 0 to 3 the order is 3, 0, 1.
  // The seat itself is left out and keeps the turn only if no other seat is live.
  const following = [...state.activeSeats.slice(position + 1), ...state.activeSeats.slice(0, position)];
  return {
    ...state,
    turnSeat: following.find((other) => live.includes(other)) ?? seat,
    turnCount: state.turnCount + 1,
    turnDeadlineAt: now + TILE_RUN_TIMEOUT_MS,
  };
}

/** The tiles that the ids name; none when a tile is unknown, named twice or missing from the table. */
function proposedTable(state: TileRunState, rack: TileRunTile[], ids: unknown): TileRunTile[][] | null {
  // This comes from other devices as it is.
  if (!Array.isArray(ids) || !ids.every(Array.isArray)) return null;
  const tableTiles = state.tableSets.flatMap(({ tiles }) => tiles);
  // Each tile leaves this map once it is placed, so a second mention fails the same lookup as an
  // unknown id.
  const unused = new Map([...tableTiles, ...rack].map((tile) => [tile.id, tile]));
  const sets: TileRunTile[][] = [];
  for (const setIds of ids) {
    const tiles: TileRunTile[] = [];
    for (const id of setIds) {
      const tile = unused.get(id);
      if (!tile) return null;
      unused.delete(id);
      tiles.push(tile);
    }
    sets.push(tiles);
  }
  // Rack tiles may stay unused, table tiles may not.
  return tableTiles.some(({ id }) => unused.has(id)) ? null : sets;
}

/**
 * Replaces the whole table by the seat's rearrangement of it.
 * Also runs on a player's own view with just that player's rack under `hands`, to check a move before it is sent.
 */
export function applyTileRunCommit(
  state: TileRunState,
  seat: Seat,
  nextTableTileIds: string[][],
  actorName: string,
  now: number = Date.now(),
): TileRunResult {
  if (!canPlay(state, seat)) return { state, error: NOT_YOUR_TURN };
  const rack = state.hands[seat] ?? [];
  const proposed = proposedTable(state, rack, nextTableTileIds);
  if (!proposed) return { state, error: TILES_MISSING };
  const onTable = new Set(proposed.flatMap(idsOf));
  const rackLeft = rack.filter(({ id }) => !onTable.has(id));
  const played = rack.length - rackLeft.length;
  if (played === 0) return { state, error: 'Play at least one tile from your rack.' };

  // Keyed by the tiles whatever their order, so a set that was only reordered still counts as
  // unchanged.
  const before = new Map(state.tableSets.map((set) => [setKey(idsOf(set.tiles)), set]));
  const tableSets: TileRunSet[] = [];
  const lastModifiedTileIds: string[] = [];
  let newPoints = 0;
  let kept = 0;
  for (const [index, tiles] of proposed.entries()) {
    const resolved = resolveTileSet(tiles);
    if (!resolved) return { state, error: 'Every table set must be a valid group or run.' };
    const same = before.get(setKey(idsOf(tiles)));
    // The old object goes back in, which keeps its id and display order. It adds nothing to
    // `newPoints`, so sets already on the table cannot help a seat to open.
    if (same) {
      kept += 1;
      tableSets.push(same);
      continue;
    }
    newPoints += resolved.points;
    lastModifiedTileIds.push(...idsOf(resolved.ordered));
    // The turn count goes up with each commit and draw, and the index differs within one commit,
    // so a new id does not meet an older one.
    tableSets.push({ id: `set-${state.turnCount}-${index}`, tiles: resolved.ordered });
  }
  // Fewer kept sets than the table had means that the opening changed one of them. When all are
  // kept, the new sets consist of rack tiles alone, so `newPoints` is what the rack brought.
  if (!state.hasMelded[seat] && (kept < state.tableSets.length || newPoints < OPENING_POINTS)) {
    return { state, error: 'Open with at least 30 points from your rack and preserve existing sets.' };
  }

  const laid: TileRunState = {
    ...state,
    tableSets,
    hands: { ...state.hands, [seat]: rackLeft },
    hasMelded: { ...state.hasMelded, [seat]: true },
    consecutivePasses: 0,
    lastModifiedTileIds,
    recentPlays: [...activeTileRunPlays(state, now), { seat, tileIds: lastModifiedTileIds, at: now }],
  };
  const line: Pair = [
    played === 1 ? '{name} played {played} tile' : '{name} played {played} tiles',
    counted(played, '{name}: حجر واحد', '{name}: حجرين', '{name}: {played} أحجار', '{name}: {played} حجر'),
    { name: actorName, played },
  ];
  const next = advance(withEvent(laid, line, seat, now), seat, now);
  // `finish` has to come after `advance`, which would otherwise set a new deadline on a finished
  // match.
  return { state: rackLeft.length === 0 ? finish(next, seat) : next };
}

/** Draws a tile, which ends the turn; with an empty pool it is a pass, and a round of passes ends the match. */
export function applyTileRunDraw(
  state: TileRunState,
  seat: Seat,
  actorName: string,
  now: number = Date.now(),
): TileRunResult {
  if (!canPlay(state, seat)) return { state, error: NOT_YOUR_TURN };
  // An empty pool leaves `drawn` undefined, and that decides between a draw and a pass from here
  // on.
  const [drawn, ...pool] = state.pool;
  const consecutivePasses = drawn ? 0 : state.consecutivePasses + 1;
  const rack = state.hands[seat] ?? [];
  const hands = drawn ? { ...state.hands, [seat]: [...rack, drawn] } : state.hands;
  const line: Pair = drawn
    ? ['{name} drew a tile', '{name}: سحب حجر', { name: actorName }]
    : ['{name} passed (pool empty)', '{name}: باس (خلص السحب)', { name: actorName }];
  const drew = { ...state, hands, pool, consecutivePasses, lastModifiedTileIds: [] };
  const next = advance(withEvent(drew, line, seat, now), seat, now);

  const live = liveSeats(next);
  if (consecutivePasses < live.length) return { state: next };
  // The strict comparison keeps the earlier seat when racks are equal: 9, 4 and 4 make the second
  // seat win. Only live seats can win.
  const lowest = live.reduce((best, other) =>
    rackTotal(next, other) < rackTotal(next, best) ? other : best,
  );
  return { state: finish(next, lowest) };
}

export function applyTileRunForfeit(
  state: TileRunState,
  seat: Seat,
  actorName: string,
  now: number = Date.now(),
): TileRunResult {
  if (state.phase !== 'play' || !liveSeats(state).includes(seat)) {
    return { state, error: 'Seat is no longer playing.' };
  }
  // The passes start again because the number they are measured against drops. With four seats and
  // two passes made, the next pass would otherwise reach 3 of 3 and end the match early.
  const left: TileRunState = {
    ...state,
    forfeitedSeats: [...state.forfeitedSeats, seat],
    autoPlaySeats: state.autoPlaySeats.filter((other) => other !== seat),
    consecutivePasses: 0,
  };
  const next = withEvent(left, ['{name} forfeited', 'انسحاب {name}', { name: actorName }], seat, now);
  const live = liveSeats(next);
  // Counts teams or single seats, so a team plays on while one of its members is left. With one
  // side remaining, the first live seat is named the winner.
  const sides = new Set<number>(next.teamMode ? live.map(teamIndexOf) : live);
  if (sides.size === 1) return { state: finish(next, live[0]) };
  // When someone else leaves, the seat to play keeps its turn and its deadline.
  return { state: state.turnSeat === seat ? advance(next, seat, now) : next };
}
