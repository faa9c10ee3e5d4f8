// The board of gems: its lines, its moves and what special gems reach.

export const COLS = 8;
export const ROWS = 9;

/** What a gem clears: its row, its column, the 3 by 3 square around it, or the commonest kind. */
export type Special = 'none' | 'row' | 'column' | 'bomb' | 'color';

export interface Gem {
  id: number;
  /** From 0; -1 for a colour bomb. */
  kind: number;
  special: Special;
}

/** By rows from the top. */
export type Grid = readonly Gem[];

export interface GemBurst {
  /** The cells to clear, in order. */
  cells: ReadonlySet<number>;
  /** The special gems that are left behind. */
  spawns: ReadonlyMap<number, Pick<Gem, 'kind' | 'special'>>;
}

const columnOf = (cell: number): number => cell % COLS;
const rowOf = (cell: number): number => Math.floor(cell / COLS);

const numbers = (count: number): number[] => Array.from({ length: count }, (_, i) => i);
const rowLines = numbers(ROWS).map((row) => numbers(COLS).map((column) => row * COLS + column));
const columnLines = numbers(COLS).map((column) => numbers(ROWS).map((row) => row * COLS + column));

export const rowCells = (cell: number): readonly number[] => rowLines[rowOf(cell)];
export const columnCells = (cell: number): readonly number[] => columnLines[columnOf(cell)];

/** The square of cells up to `reach` away, as far as it lies on the board. */
export function area(cell: number, reach: number): number[] {
  const cells: number[] = [];
  for (let row = rowOf(cell) - reach; row <= rowOf(cell) + reach; row += 1)
    for (let column = columnOf(cell) - reach; column <= columnOf(cell) + reach; column += 1)
      if (row >= 0 && row < ROWS && column >= 0 && column < COLS) cells.push(row * COLS + column);
  return cells;
}

export const areNeighbours = (a: number, b: number): boolean =>
  Math.abs(columnOf(a) - columnOf(b)) + Math.abs(rowOf(a) - rowOf(b)) === 1;

export function exchanged(grid: Grid, a: number, b: number): Gem[] {
  const result = [...grid];
  [result[a], result[b]] = [result[b], result[a]];
  return result;
}

/** Three or more gems of a kind in a row or in a column. */
function runs(grid: Grid, lines: readonly (readonly number[])[]): number[][] {
  const found: number[][] = [];
  for (const line of lines) {
    for (let start = 0; start < line.length; ) {
      const { kind } = grid[line[start]];
      let end = start + 1;
      while (end < line.length && grid[line[end]].kind === kind) end += 1;
      if (kind >= 0 && end - start >= 3) found.push(line.slice(start, end));
      start = end;
    }
  }
  return found;
}

/** The cells of one kind that hang together with the first one. */
function groupFrom(first: number, matched: ReadonlySet<number>, grid: Grid): Set<number> {
  const group = new Set([first]);
  for (const cell of group)
    for (const next of [cell + 1, cell - 1, cell + COLS, cell - COLS])
      if (matched.has(next) && areNeighbours(cell, next) && grid[next].kind === grid[cell].kind)
        group.add(next);
  return group;
}

/** What a group leaves behind. A line across leaves a gem that clears down, and the other way round. */
function specialFor(across: number, down: number, size: number): Special {
  if (across >= 5 || down >= 5) return 'color';
  if (across > 0 && down > 0 && size >= 5) return 'bomb';
  if (across === 4) return 'column';
  return down === 4 ? 'row' : 'none';
}

/** Every line on the board. Special gems appear on the first `prefer` cell of their group, else in its middle. */
export function findMatches({ grid }: { grid: Grid }, prefer: readonly number[]): GemBurst {
  const across = runs(grid, rowLines);
  const down = runs(grid, columnLines);
  const cells = new Set([...across, ...down].flat());
  const spawns = new Map<number, Pick<Gem, 'kind' | 'special'>>();
  const grouped = new Set<number>();
  for (const cell of cells) {
    if (grouped.has(cell)) continue;
    const group = groupFrom(cell, cells, grid);
    for (const member of group) grouped.add(member);
    const longest = (lines: number[][]) =>
      lines.reduce((most, line) => (group.has(line[0]) ? Math.max(most, line.length) : most), 0);
    const special = specialFor(longest(across), longest(down), group.size);
    if (special === 'none') continue;
    const sorted = [...group].sort((a, b) => a - b);
    const anchor = prefer.find((wanted) => group.has(wanted)) ?? sorted[Math.floor(sorted.length / 2)];
    spawns.set(anchor, { kind: special === 'color' ? -1 : grid[cell].kind, special });
  }
  return { cells, spawns };
}

/** Whether the gem on a cell stands in a line of three or more. */
function isInRun(kinds: readonly number[], cell: number): boolean {
  const kind = kinds[cell];
  const column = columnOf(cell);
  let first = column;
  while (first > 0 && kinds[cell - column + first - 1] === kind) first -= 1;
  let last = column;
  while (last < COLS - 1 && kinds[cell - column + last + 1] === kind) last += 1;
  if (last - first >= 2) return true;
  let top = cell;
  while (kinds[top - COLS] === kind) top -= COLS;
  let bottom = cell;
  while (kinds[bottom + COLS] === kind) bottom += COLS;
  return bottom - top >= 2 * COLS;
}

/**
 * The first pair of neighbours that may be exchanged. On a board at rest a new line runs through one of the two,
 * so only those are looked at: this runs after every wave, and for every new board.
 */
export function findMove({ grid }: { grid: Grid }): [number, number] | undefined {
  const kinds = grid.map((gem) => gem.kind);
  for (const [cell, gem] of grid.entries()) {
    for (const next of [cell + 1, cell + COLS]) {
      const other = grid[next];
      if (!other || !areNeighbours(cell, next)) continue;
      if (gem.special === 'color' || other.special === 'color') return [cell, next];
      if (gem.special !== 'none' && other.special !== 'none') return [cell, next];
      if (gem.kind === other.kind) continue;
      kinds[cell] = other.kind;
      kinds[next] = gem.kind;
      const isMove = isInRun(kinds, cell) || isInRun(kinds, next);
      kinds[cell] = gem.kind;
      kinds[next] = other.kind;
      if (isMove) return [cell, next];
    }
  }
  return undefined;
}

export const cellsOfKind = (grid: Grid, kind: number): number[] =>
  numbers(grid.length).filter((cell) => grid[cell].kind === kind);

function commonestKind(grid: Grid): number {
  const counts = new Map<number, number>();
  for (const { kind } of grid) if (kind >= 0) counts.set(kind, (counts.get(kind) ?? 0) + 1);
  let best = -1;
  for (const [kind, count] of counts) if (count > (counts.get(best) ?? 0)) best = kind;
  return best;
}

function reachOf(grid: Grid, cell: number): readonly number[] {
  switch (grid[cell].special) {
    case 'row':
      return rowCells(cell);
    case 'column':
      return columnCells(cell);
    case 'bomb':
      return area(cell, 1);
    case 'color':
      return cellsOfKind(grid, commonestKind(grid));
    default:
      return [];
  }
}

/** Special gems among the cells go off, and set off those that they reach. */
export function chained(grid: Grid, cells: Iterable<number>): Set<number> {
  const reached = new Set(cells);
  for (const cell of reached) for (const next of reachOf(grid, cell)) reached.add(next);
  return reached;
}
