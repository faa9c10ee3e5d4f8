// The games' emblems as plain shapes on a box of 100 by 100, to be drawn in one ink. They are one family:
// solid, softly rounded, within 6 of the box's edge, with fainter ink for whatever stands behind or beside.
import type { Game } from '../catalogue';

/**
 * The helpers below add the optional fields by spreading a shape into a new object. So a shape can
 * serve in several emblems, as those of `KNIGHT` do, without one emblem changing another.
 */
export interface Shape {
  path: string;
  /** The width of its line; without one the shape is filled. */
  line?: number;
  /** A filled shape is traced with a line of this width, which rounds its corners. */
  soft?: number;
  opacity?: number;
  /** A detail cut out of a solid shape: mid grey in every look. */
  cut?: boolean;
  /**
   * In SVG's transform syntax, with centres and shifts in the units of the 100 by 100 box.
   */
  transform?: string;
}

/**
 * Two half turns, because an SVG arc that ends where it starts is not drawn at all. For (50, 50,
 * 10) the path starts at the left, 40 50, goes 20 to the right and 20 back.
 */
export const circlePath = (x: number, y: number, r: number): string =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0z`;

/**
 * Runs clockwise from the end of the top left corner. `r` may be at most half the shorter side, or
 * the straight parts turn negative and the outline crosses itself; at exactly half, as in a bar 10
 * high with `r` 5, the sides vanish and the ends are round. With `r` 0 the arcs have no length and
 * the corners are sharp.
 */
function box(x: number, y: number, width: number, height: number, r: number): Shape {
  const corner = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx} ${dy}`;
  // What the two corners leave of each side: a box 80 wide with `r` 20 has a straight part of 40.
  const [across, down] = [width - 2 * r, height - 2 * r];
  return {
    path: `M${x + r} ${y}h${across}${corner(r, r)}v${down}${corner(-r, r)}h${-across}${corner(-r, -r)}v${-down}${corner(r, -r)}z`,
  };
}

/**
 * The corner is a quarter of the side, so 27 gives 6.75. The flattened box in `tetris` repeats
 * that number by hand to match the squares below it.
 */
const square = (x: number, y: number, side: number) => box(x, y, side, side, side / 4);
const disc = (x: number, y: number, r: number): Shape => ({ path: circlePath(x, y, r) });
/**
 * The tracing line lies half outside the path, so the default of 4 makes the shape grow by 2 all
 * round. Leave room for that near the box's edge.
 */
const solid = (path: string, soft = 4): Shape => ({ path, soft });
const stroke = (path: string, line: number): Shape => ({ path, line });
/**
 * Setting `line` turns a filled shape into a ring. The line is centred on the path: a disc of
 * radius 18 with a line of 11 reaches 23.5 from its centre.
 */
const outline = (shape: Shape, line: number): Shape => ({ ...shape, line });
/**
 * Replaces an opacity that the shape already has; the two are not multiplied.
 */
const faint = (opacity: number, shape: Shape): Shape => ({ ...shape, opacity });
const cut = (shape: Shape): Shape => ({ ...shape, cut: true });
/**
 * Replaces an earlier transform as well, so nesting two calls keeps just the outer one.
 */
const moved = (transform: string, shapes: Shape[]) => shapes.map((shape) => ({ ...shape, transform }));

/**
 * Goes row by row: with a side of 4, index 7 is column 3, row 1.
 */
function grid(side: number, cell: (column: number, row: number) => Shape): Shape[] {
  return Array.from({ length: side * side }, (_, index) => cell(index % side, Math.floor(index / side)));
}

/** The five of a die around a centre. */
const fivePips = (x: number, y: number, reach: number, r: number): Shape[] => [
  cut(disc(x, y, r)),
  ...grid(2, (column, row) => cut(disc(x + (column ? reach : -reach), y + (row ? reach : -reach), r))),
];

/**
 * Shared by both chess emblems. The wizards' one shrinks it to 0.92 and shifts it left and down,
 * which frees the top right corner for the star.
 */
const KNIGHT = [
  solid(
    'M31 74C31 62 42 57 47 45C42 48 38 48 34 50L28 56L18 49L20 42L33 24C36 20 39 18 42 17L43 7L53 16C73 20 79 44 75 74z',
  ),
  cut(disc(40, 30, 3.2)),
  box(22, 81, 62, 13, 5),
];

/**
 * The cards turn around a point below their lower edge (104 against 78), so they spread like a
 * hand held at the bottom. The cut outline keeps overlapping cards apart.
 */
const fannedCard = (degrees: number, opacity: number): Shape[] => {
  const card = box(29, 14, 42, 64, 8);
  return moved(`rotate(${degrees} 50 104)`, [faint(opacity, card), cut(outline(card, 2))]);
};

/**
 * The `Record` over `Game` makes the compiler ask for an emblem when the catalogue gains a game.
 * Within a list, what lies behind is named before what covers it.
 */
const EMBLEMS: Record<Game, Shape[]> = {
  baloot: [
    solid(
      'M50 8C60 25 88 37 88 57C88 69 79 75 70 75C62 75 56 71 53 66C53 78 57 86 65 92H35C43 86 47 78 47 66C44 71 38 75 30 75C21 75 12 69 12 57C12 37 40 25 50 8z',
      3,
    ),
  ],
  dominoes: [
    box(26, 4, 48, 92, 11),
    cut(stroke('M34 50H66', 3)),
    cut(disc(40, 18, 4.6)),
    cut(disc(60, 37, 4.6)),
    ...fivePips(50, 73, 11, 4.4),
  ],
  whist: [
    ...fannedCard(-20, 0.42),
    ...fannedCard(20, 0.62),
    ...fannedCard(0, 1),
    ...[disc(50, 37, 6.5), disc(43, 48, 6.5), disc(57, 48, 6.5), solid('M50 42L54 60H46z', 1.5)].map(cut),
  ],
  zemb_one: [
    ...moved('rotate(-12 38 48)', [faint(0.45, box(15, 11, 48, 70, 10))]),
    box(37, 19, 50, 73, 10),
    cut(stroke('M54 46L64 38V73', 8)),
  ],
  ludo: [box(10, 10, 80, 80, 20), ...fivePips(50, 50, 19, 7)],
  tile_run: [
    faint(0.55, box(6, 33, 26, 42, 6)),
    box(37, 14, 26, 48, 6),
    faint(0.55, box(68, 33, 26, 42, 6)),
    box(4, 80, 92, 10, 5),
  ],
  chess: KNIGHT,
  wizards_chess: [
    ...moved('translate(-8 8) scale(0.92)', KNIGHT),
    solid('M79 4Q81 19 96 21Q81 23 79 38Q77 23 62 21Q77 19 79 4z', 1.5),
  ],
  dots: [square(10, 10, 38), square(52, 52, 38), faint(0.55, disc(71, 29, 9)), faint(0.55, disc(29, 71, 9))],
  connect_four: [
    ...grid(4, (column, row) => {
      // Four centres 23 apart: 15.5, 38.5, 61.5 and 84.5.
      const [x, y] = [15.5 + 23 * column, 15.5 + 23 * row];
      // A sum of 3 picks the diagonal from bottom left to top right, the four discs that the
      // stroke after the grid joins.
      return column + row === 3 ? disc(x, y, 11) : faint(0.26, disc(x, y, 7));
    }),
    stroke('M15.5 84.5L84.5 15.5', 6),
  ],
  tictactoe: [stroke('M13 13L42 42M42 13L13 42', 11), outline(disc(70, 70, 18), 11)],
  mafia: [
    solid('M27 40C27 20 36 12 50 12C64 12 73 20 73 40z'),
    box(6, 40, 88, 11, 5.5),
    disc(31, 74, 14),
    disc(69, 74, 14),
    stroke('M42 72Q50 66 58 72', 5),
  ],
  watertower: [solid('M50 6L80 26H20z', 5), box(25, 33, 50, 31, 6), stroke('M37 62L27 92M63 62L73 92', 8)],
  solitaire: [faint(0.45, box(10, 6, 46, 62, 9)), faint(0.7, box(27, 19, 46, 62, 9)), box(44, 32, 46, 62, 9)],
  sudoku: [
    outline(box(11, 11, 78, 78, 15), 7),
    stroke('M37 11V89M63 11V89M11 37H89M11 63H89', 4.5),
    box(37, 37, 26, 26, 0),
  ],
  game2048: grid(2, (column, row) =>
    faint([0.45, 0.65, 0.8, 1][row * 2 + column], square(9 + 44 * column, 9 + 44 * row, 38)),
  ),
  snake: [stroke('M80 16H35a17 17 0 0 0 0 34H65a17 17 0 0 1 0 34H20', 15)],
  tetris: [
    faint(0.45, box(36.5, 6, 27, 22, 6.75)),
    square(36.5, 36, 27),
    ...[6, 36.5, 67].map((x) => square(x, 66.5, 27)),
  ],
  minesweeper: [
    disc(50, 50, 29),
    stroke('M50 9V91M9 50H91M22 22L78 78M78 22L22 78', 8),
    cut(disc(40, 40, 6.5)),
  ],
  candy: [
    solid('M28 15H72L92 39L50 88L8 39z', 5),
    faint(0.7, cut(stroke('M9 39H91M41 16L33 39L50 85L67 39L59 16', 2.5))),
  ],
  blockblast: [
    ...[6, 36.5, 67].map((y) => square(6, y, 27)),
    square(36.5, 67, 27),
    faint(0.45, square(67, 36.5, 27)),
  ],
  pacman: [solid('M46 50L76 27A38 38 0 1 0 76 73z'), disc(86, 50, 7.5)],
  triple: [disc(28, 31, 20), disc(72, 31, 20), disc(50, 69, 20)],
  loop: [outline(box(9, 24, 82, 52, 26), 11), box(37, 42, 26, 16, 6)],
  flow: [
    disc(50, 12, 8),
    ...grid(3, (column, row) =>
      faint((column + row) % 2 ? 0.45 : 1, square(16 + 24 * column, 27 + 24 * row, 20)),
    ),
  ],
  jump_run: [
    faint(0.55, box(20, 8, 44, 9, 3)),
    box(24, 19, 32, 47, 5),
    cut(box(43, 27, 7, 8, 1.5)),
    faint(0.55, box(12, 46, 56, 10, 3)),
    box(22, 68, 13, 13, 3),
    box(45, 68, 13, 13, 3),
    faint(0.55, box(73, 60, 21, 21, 4)),
    box(6, 84, 88, 10, 5),
  ],
};

/** A game that this version does not know gets the cross and the ring. */
export const emblemOf = (game: string): Shape[] =>
  Object.hasOwn(EMBLEMS, game) ? EMBLEMS[game as Game] : EMBLEMS.tictactoe;
