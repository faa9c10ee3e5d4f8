// The tiles, and what makes a set of them valid.

export const TILE_RUN_COLORS = ['crimson', 'blue', 'gold', 'chalk'] as const;
export type TileRunColor = (typeof TILE_RUN_COLORS)[number];

export const HIGHEST_VALUE = 13;

export interface TileRunTile {
  /** "{colour}-{value}-{copy}", or "joker-{copy}". */
  id: string;
  color: TileRunColor | 'joker';
  /** 1 to 13; a joker has 0. */
  value: number;
  isJoker: boolean;
}

export interface ResolvedSet {
  valid: true;
  kind: 'group' | 'run';
  /** Jokers count as the tile they stand for. */
  points: number;
  /** The tiles in display order. */
  ordered: TileRunTile[];
}

export function allTiles(): TileRunTile[] {
  const tiles: TileRunTile[] = [];
  for (const color of TILE_RUN_COLORS) {
    for (let value = 1; value <= HIGHEST_VALUE; value += 1) {
      for (const copy of [0, 1])
        tiles.push({ id: `${color}-${value}-${copy}`, color, value, isJoker: false });
    }
  }
  for (const copy of [0, 1]) tiles.push({ id: `joker-${copy}`, color: 'joker', value: 0, isJoker: true });
  return tiles;
}

/** The lowest value of a run: jokers extend it upwards, and downwards only where it would pass 13. */
export const runStart = (lowest: number, length: number): number =>
  Math.min(lowest, HIGHEST_VALUE + 1 - length);

/** The sum of `length` values from `start` up. */
export const runPoints = (start: number, length: number): number => (length * (2 * start + length - 1)) / 2;

const isKnown = ({ color, value }: TileRunTile): boolean =>
  TILE_RUN_COLORS.includes(color as TileRunColor) &&
  Number.isInteger(value) &&
  value >= 1 &&
  value <= HIGHEST_VALUE;

/** Plain tiles of one value, with jokers for other colours. */
function resolveGroup(plain: TileRunTile[], jokers: TileRunTile[]): ResolvedSet | null {
  const size = plain.length + jokers.length;
  const byColor = TILE_RUN_COLORS.flatMap((color) => plain.find((tile) => tile.color === color) ?? []);
  if (size > 4 || byColor.length !== plain.length) return null;
  return { valid: true, kind: 'group', points: plain[0].value * size, ordered: [...byColor, ...jokers] };
}

/** Plain tiles of one colour, with jokers for the values between and around them. */
function resolveRun(plain: TileRunTile[], jokers: TileRunTile[]): ResolvedSet | null {
  const byValue = new Map(plain.map((tile) => [tile.value, tile]));
  const length = plain.length + jokers.length;
  const start = runStart(Math.min(...byValue.keys()), length);
  if (byValue.size !== plain.length || Math.max(...byValue.keys()) >= start + length) return null;
  const gaps = [...jokers];
  const ordered = Array.from({ length }, (_, step) => byValue.get(start + step) ?? gaps.shift()!);
  return { valid: true, kind: 'run', points: runPoints(start, length), ordered };
}

export function resolveTileSet(tiles: readonly TileRunTile[]): ResolvedSet | null {
  if (tiles.length < 3 || tiles.length > HIGHEST_VALUE) return null;
  const plain = tiles.filter((tile) => !tile.isJoker);
  if (plain.length === 0) return null;
  const { color, value } = plain[0];
  const oneValue = plain.every((tile) => tile.value === value);
  const oneColor = plain.every((tile) => tile.color === color);
  // Bots try thousands of sets a turn, and nearly all of them end here.
  if (!oneValue && !oneColor) return null;
  if (!plain.every(isKnown) || new Set(tiles.map(({ id }) => id)).size !== tiles.length) return null;

  const jokers = tiles.filter((tile) => tile.isJoker);
  const group = oneValue ? resolveGroup(plain, jokers) : null;
  const run = oneColor ? resolveRun(plain, jokers) : null;
  return run && (!group || run.points > group.points) ? run : group;
}

export function validateTileSet(tiles: readonly TileRunTile[]): {
  valid: boolean;
  kind: 'group' | 'run' | null;
  points: number;
} {
  const set = resolveTileSet(tiles);
  return set ? { valid: true, kind: set.kind, points: set.points } : { valid: false, kind: null, points: 0 };
}
