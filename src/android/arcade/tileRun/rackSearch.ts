// Which sets a rack could lay, and which of them open the match.
import { OPENING_POINTS } from './rules';
import {
  HIGHEST_VALUE,
  runPoints,
  runStart,
  TILE_RUN_COLORS,
  type TileRunColor,
  type TileRunTile,
} from './sets';

export interface RackSet {
  tiles: TileRunTile[];
  /** Which kinds of tile it takes: two copies of a tile share a place. */
  places: number[];
  points: number;
}

// A place per colour and value, and a last one for the jokers.
const JOKER_PLACE = TILE_RUN_COLORS.length * HIGHEST_VALUE;

const placeOf = ({ isJoker, color, value }: TileRunTile): number =>
  isJoker ? JOKER_PLACE : TILE_RUN_COLORS.indexOf(color as TileRunColor) * HIGHEST_VALUE + value - 1;

/** The places of every group and run there is. Their order decides between sets of equal worth. */
function everyPattern(): number[][] {
  const patterns: number[][] = [];
  for (let value = 0; value < HIGHEST_VALUE; value += 1) {
    const four = TILE_RUN_COLORS.map((_, color) => color * HIGHEST_VALUE + value);
    patterns.push(four, ...four.map((leftOut) => four.filter((place) => place !== leftOut)));
  }
  for (let color = 0; color < TILE_RUN_COLORS.length; color += 1) {
    const suit = Array.from({ length: HIGHEST_VALUE }, (_, value) => color * HIGHEST_VALUE + value);
    for (let start = 0; start <= HIGHEST_VALUE - 3; start += 1) {
      for (let end = start + 3; end <= HIGHEST_VALUE; end += 1) patterns.push(suit.slice(start, end));
    }
  }
  return patterns;
}

const PATTERNS = everyPattern();

/** The worth of a valid set, from its plain tiles in order and its size. */
function pointsOf(plain: TileRunTile[], size: number): number {
  const lowest = plain[0];
  const highest = plain[plain.length - 1];
  const asGroup = lowest.value === highest.value ? lowest.value * size : 0;
  const asRun = lowest.color === highest.color ? runPoints(runStart(lowest.value, size), size) : 0;
  return Math.max(asGroup, asRun);
}

/** Every set that the rack could lay, the most valuable first. They overlap: each is one choice. */
export function rackSets(rack: readonly TileRunTile[]): RackSet[] {
  const jokers = rack.filter((tile) => tile.isJoker);
  const held: (TileRunTile | undefined)[] = Array(JOKER_PLACE).fill(undefined);
  for (const tile of rack) if (!tile.isJoker) held[placeOf(tile)] = tile;

  const found = new Map<string, RackSet>();
  const fill = (pattern: number[], from: number, plain: TileRunTile[], ids: string): void => {
    const jokersUsed = from - plain.length;
    if (from === pattern.length) {
      const key = `${ids}${jokersUsed}`;
      if (found.has(key)) return;
      const tiles = [...plain, ...jokers.slice(0, jokersUsed)];
      found.set(key, { tiles, places: tiles.map(placeOf), points: pointsOf(plain, tiles.length) });
      return;
    }
    const tile = held[pattern[from]];
    if (tile) fill(pattern, from + 1, [...plain, tile], `${ids}${tile.id},`);
    if (jokersUsed < jokers.length) fill(pattern, from + 1, plain, ids);
  };
  for (const pattern of PATTERNS) {
    let missing = 0;
    for (const place of pattern) if (!held[place]) missing += 1;
    if (missing <= jokers.length) fill(pattern, 0, [], '');
  }
  return [...found.values()].sort((a, b) => b.points - a.points);
}

export const withoutTiles = (rack: readonly TileRunTile[], tiles: readonly TileRunTile[]): TileRunTile[] =>
  rack.filter((tile) => !tiles.includes(tile));

/** How many tiles of each place are still free. */
class Stock {
  private readonly counts: number[] = Array(JOKER_PLACE + 1).fill(0);
  private size = 0;

  constructor(rack: readonly TileRunTile[]) {
    this.add(rack.map(placeOf));
  }

  /** No more sets than this can still be laid. */
  get setsLeft(): number {
    return Math.floor(this.size / 3);
  }

  add(places: readonly number[]): void {
    for (const place of places) this.counts[place] += 1;
    this.size += places.length;
  }

  take(places: readonly number[]): boolean {
    for (const place of places) this.counts[place] -= 1;
    this.size -= places.length;
    if (places.every((place) => this.counts[place] >= 0)) return true;
    this.add(places);
    return false;
  }
}

/** Whether disjoint sets, from the given one on, can bring the points. The most valuable stand first. */
function canReach(sets: RackSet[], from: number, stock: Stock, needed: number): boolean {
  if (needed <= 0) return true;
  for (let at = from; at < sets.length; at += 1) {
    const { places, points } = sets[at];
    if (points * stock.setsLeft < needed) return false;
    if (!stock.take(places)) continue;
    const reached = canReach(sets, at, stock, needed - points);
    stock.add(places);
    if (reached) return true;
  }
  return false;
}

/** The sets to open with: the most valuable first, and no more than the opening needs. */
export function openingMeld(rack: readonly TileRunTile[], points = 0): TileRunTile[][] | null {
  const needed = OPENING_POINTS - points;
  if (needed <= 0) return [];
  const sets = rackSets(rack);
  const stock = new Stock(rack);
  if (!canReach(sets, 0, stock, needed)) return null;

  // The first set beside which the rest can still be reached: no choice has to be taken back.
  const first = sets.find((set) => {
    stock.take(set.places);
    const reached = canReach(sets, 0, stock, needed - set.points);
    stock.add(set.places);
    return reached;
  })!;
  const rest = openingMeld(withoutTiles(rack, first.tiles), points + first.points)!;
  return [first.tiles, ...rest];
}
