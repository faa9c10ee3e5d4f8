// The ten stages of walls, drawn to any size of board.
import type { Pair } from '@/design/sentence';

/**
 * In the same order as LAYOUTS, which is matched by position alone: a stage added, moved or
 * dropped here needs the same change there.
 */
export const STAGES: readonly Pair[] = [
  ['Open arena', 'ساحة مفتوحة'],
  ['Twin pillars', 'عمودين'],
  ['Four corners', 'أربع زوايا'],
  ['Horizon gates', 'بوابات'],
  ['Center cross', 'تقاطع'],
  ['Diamond ring', 'حلقة'],
  ['Slalom lanes', 'مسارات'],
  ['Quad chambers', 'أربع غرف'],
  ['Spiral vault', 'لولب'],
  ['Zemb citadel', 'قلعة زمب'],
];

/** Foods to eat in the stage. */
export const stageTarget = (level: number): number => Math.min(14, 6 + (level - 1));

/**
 * Column first, then row. A layout may give points off the board or the same point twice; wallsFor
 * drops the former, and its set merges the latter.
 */
type Point = readonly [x: number, y: number];

/**
 * Both ends are included, and an end before the start gives an empty list, so a line squeezed out
 * on a small board simply vanishes.
 */
const range = (from: number, to: number): number[] =>
  Array.from({ length: Math.max(0, to - from + 1) }, (_, i) => from + i);
const row = (y: number, from: number, to: number): Point[] => range(from, to).map((x) => [x, y]);
const column = (x: number, from: number, to: number): Point[] => range(from, to).map((y) => [x, y]);

/** The walls of each stage on a board of w by h with its middle at (cx, cy). */
const LAYOUTS: readonly ((w: number, h: number, cx: number, cy: number) => Point[])[] = [
  () => [],
  (w, h) => {
    // On 16 columns the quarter is 4 and the pillars stand at columns 4 and 11. The limits keep
    // two free columns outside each pillar when a narrow board makes the quarter smaller.
    const quarter = Math.floor(w / 4);
    return [Math.max(2, quarter), Math.min(w - 3, w - 1 - quarter)].flatMap((x) =>
      column(x, Math.floor(h / 4), Math.floor((3 * h) / 4)),
    );
  },
  (w, h) => [
    ...[2, h - 3].flatMap((y) => [...row(y, 1, 4), ...row(y, w - 5, w - 2)]),
    ...[1, w - 2].flatMap((x) => [...column(x, 2, 5), ...column(x, h - 6, h - 3)]),
  ],
  (w, h, cx) =>
    [Math.max(3, Math.floor(h / 3)), Math.min(h - 4, Math.floor((2 * h) / 3))].flatMap((y) =>
      row(y, 1, w - 2).filter(([x]) => Math.abs(x - cx) >= 2),
    ),
  (_w, _h, cx, cy) => [...row(cy, cx - 3, cx + 3), ...column(cx, cy - 4, cy + 4)],
  (w, h, cx, cy) => {
    // With a radius of 4, i runs from 1 to 3. The four tips, at i = 0 and i = 4, are left out, and
    // these are the ways into the ring.
    const radius = Math.min(4, Math.floor(Math.min(w, h) / 4));
    return range(1, radius - 1).flatMap((i) =>
      [cx - i, cx + i].flatMap((x): Point[] => [
        [x, cy - (radius - i)],
        [x, cy + (radius - i)],
      ]),
    );
  },
  (w, h, _cx, cy) => [
    ...row(Math.floor(h / 4), 1, w - 4),
    ...row(Math.floor((3 * h) / 4), 1, w - 4),
    ...row(cy, 3, w - 2),
  ],
  (w, h, cx, cy) => [
    ...row(cy, 1, w - 2).filter(([x]) => Math.abs(x - cx) > 1 && x !== 2 && x !== w - 3),
    ...column(cx, 2, h - 3).filter(([, y]) => Math.abs(y - cy) > 1 && y !== 4 && y !== h - 5),
  ],
  (w, h) => [
    ...row(3, 2, w - 3),
    ...column(w - 3, 3, h - 5),
    ...row(h - 5, 3, w - 5),
    ...column(3, 6, h - 6),
  ],
  (w, h, cx, cy) => {
    const [left, right] = [Math.max(2, cx - 3), Math.min(w - 3, cx + 3)];
    // On 22 rows the middle is 11, so the box spans rows 7 to 15. Its sides skip the middle row
    // and its top and bottom the middle column, which leaves four gates around the single block in
    // the centre.
    const [top, bottom] = [Math.max(3, cy - 4), Math.min(h - 4, cy + 4)];
    return [
      ...[top, bottom].flatMap((y) => row(y, left, right).filter(([x]) => x !== cx)),
      ...[left, right].flatMap((x) => column(x, top, bottom).filter(([, y]) => y !== cy)),
      [cx, cy],
    ];
  },
];

/** The wall cells of a stage; what falls off a small board is left out. */
export function wallsFor(level: number, columns: number, rows: number): Set<number> {
  // Levels count from 1, and level 11 starts again at the open arena.
  const layout = LAYOUTS[(level - 1) % LAYOUTS.length];
  const points = layout(columns, rows, Math.floor(columns / 2), Math.floor(rows / 2));
  return new Set(
    points.filter(([x, y]) => x >= 0 && x < columns && y >= 0 && y < rows).map(([x, y]) => y * columns + x),
  );
}
