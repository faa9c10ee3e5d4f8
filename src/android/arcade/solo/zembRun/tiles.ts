// The tiles of a stage, each drawn from a few rectangles.
import { isSolid, tileAt } from './collision';
import type { WorldColors } from './palette';
import { BLACK, type Sink, WHITE } from './sink';
import { TILE_PX, VIEW_COLS, VIEW_ROWS } from './stages';
import type { JumpRunState } from './state';

/** A spring does not cover the ground below it. */
export const isWall = (tile: string): boolean => tile !== '^' && isSolid(tile);

/**
 * The speckle, 0 to 7, moves the two dark marks: at 7 both start at x + 7, at 0 they start at x
 * and x + 10. It comes from the cell's own column and row, so a tile keeps its pattern from frame
 * to frame.
 */
function ground(sink: Sink, x: number, y: number, colors: WorldColors, speckle: number, grass: boolean) {
  const { ground, groundDark, groundTop } = colors;
  sink(x, y, 16, 16, ground);
  sink(x + speckle, y + 8, 2, 2, groundDark);
  sink(x + 10 - Math.floor(speckle / 2), y + 12, 3, 2, groundDark);
  sink(x, y + 15, 16, 1, groundDark);
  // The grass goes on last, since it has to cover the soil already drawn beneath it. Buried ground
  // ends here with only soil, marks and a dark foot.
  if (!grass) return;
  sink(x, y, 16, 4, groundTop);
  sink(x, y + 4, 16, 1, groundDark);
  for (let k = 0; k < 4; k += 1) sink(x + 4 * k, y + 5, 2, 2, groundTop);
}

/**
 * The light and dark edges are thin layers of white and black over the one colour, so a palette
 * needs to give only that colour.
 */
function stone(sink: Sink, x: number, y: number, rgb: number) {
  sink(x, y, 16, 16, rgb);
  sink(x, y, 16, 2, WHITE, 0.35);
  sink(x, y, 2, 16, WHITE, 0.2);
  sink(x, y + 14, 16, 2, BLACK, 0.35);
  sink(x + 14, y, 2, 16, BLACK, 0.3);
  sink(x + 6, y + 6, 4, 4, BLACK, 0.12);
}

function brick(sink: Sink, x: number, y: number, rgb: number) {
  sink(x, y, 16, 16, rgb);
  sink(x, y + 7, 16, 1, BLACK, 0.4);
  sink(x, y + 15, 16, 1, BLACK, 0.4);
  // The lower course has its joints at 3 and 11, on either side of the upper one at 7, so that no
  // joint runs straight through both courses.
  sink(x + 7, y, 1, 7, BLACK, 0.4);
  sink(x + 3, y + 8, 1, 7, BLACK, 0.4);
  sink(x + 11, y + 8, 1, 7, BLACK, 0.4);
  sink(x, y, 16, 1, WHITE, 0.25);
}

function rivets(sink: Sink, x: number, y: number, rgb: number) {
  sink(x + 2, y + 2, 2, 2, rgb);
  sink(x + 12, y + 2, 2, 2, rgb);
  sink(x + 2, y + 12, 2, 2, rgb);
  sink(x + 12, y + 12, 2, 2, rgb);
}

function prizeBlock(sink: Sink, x: number, y: number, power: boolean, glint: number) {
  const edge = power ? 0xe2c0ff : 0xffe27a;
  const mark = 0x3a1c04;
  sink(x, y, 16, 16, power ? 0xb06ae8 : 0xf0a820);
  sink(x, y, 16, 1, edge);
  sink(x, y, 1, 16, edge);
  sink(x, y + 15, 16, 1, 0x6a3a08);
  sink(x + 15, y, 1, 16, 0x6a3a08);
  rivets(sink, x, y, 0x6a3a08);
  if (power) {
    sink(x + 5, y + 4, 6, 2, mark);
    sink(x + 4, y + 6, 8, 3, mark);
    sink(x + 6, y + 9, 4, 3, mark);
  } else {
    sink(x + 5, y + 3, 6, 2, mark);
    sink(x + 9, y + 5, 2, 3, mark);
    sink(x + 7, y + 8, 2, 2, mark);
    sink(x + 7, y + 11, 2, 2, mark);
  }
  // The glint is two pixels wide, so stopping below 14 keeps it inside the block. Values outside
  // the range are the rest between two sweeps.
  if (glint > 0 && glint < 14) sink(x + glint, y + 1, 2, 3, WHITE, 0.65);
}

function usedBlock(sink: Sink, x: number, y: number) {
  sink(x, y, 16, 16, 0x8a6a4a);
  sink(x, y, 16, 1, 0xb89268);
  sink(x, y + 15, 16, 1, 0x4a3220);
  rivets(sink, x, y, 0x4a3220);
}

function pipeTop(sink: Sink, x: number, y: number, colors: WorldColors, left: boolean) {
  const { pillarLight, pillar, pillarDark } = colors;
  sink(x, y, 16, 16, pillar);
  sink(x, y, 16, 4, pillarLight);
  sink(x, y + 4, 16, 2, pillarDark);
  // The right half mirrors the left: the dark rim at 0 becomes 14 and the light stripe at 2
  // becomes 12, both counted as left edges of strips two wide.
  sink(x + (left ? 0 : 14), y + 6, 2, 10, pillarDark);
  sink(x + (left ? 2 : 12), y + 8, 2, 8, pillarLight);
  sink(x + 7, y + 8, 2, 5, pillarDark);
}

function pipeBody(sink: Sink, x: number, y: number, colors: WorldColors, left: boolean, banded: boolean) {
  const { pillarLight, pillar, pillarDark } = colors;
  const edge = left ? pillarLight : pillarDark;
  sink(x, y, 16, 16, pillar);
  sink(x + (left ? 0 : 14), y, 2, 16, edge);
  // The same edge colour again at half strength, so that the rim fades into the pipe's middle.
  sink(x + (left ? 2 : 12), y, 2, 16, edge, 0.5);
  sink(x + 7, y, 2, 16, pillarDark, 0.55);
  if (banded) sink(x + 4, y + 6, 8, 2, pillarDark, 0.6);
}

function bridge(sink: Sink, x: number, y: number, { pillarLight, pillarDark }: WorldColors) {
  sink(x, y, 16, 4, pillarLight);
  sink(x, y + 4, 16, 2, pillarDark);
  sink(x + 2, y + 6, 2, 3, pillarDark, 0.7);
  sink(x + 12, y + 6, 2, 3, pillarDark, 0.7);
}

/**
 * A press moves the coils and the plate down together while the foot stays. At 3 the lowest coil
 * reaches from y + 14 to y + 16, just the tile's bottom; a larger press would draw into the tile
 * below.
 */
function spring(sink: Sink, x: number, y: number, press: number) {
  sink(x + 2, y + 13, 12, 3, 0x3a3a48);
  for (let k = 0; k < 3; k += 1) sink(x + 4, y + 5 + 3 * k + press, 8, 2, k % 2 ? 0x8a90a8 : 0xd0d4e0);
  sink(x + 1, y + 2 + press, 14, 3, 0xe04a5a);
  sink(x + 1, y + 2 + press, 14, 1, 0xff9aa6);
}

function spikes(sink: Sink, x: number, y: number) {
  for (let k = 0; k < 4; k += 1) {
    sink(x + 4 * k + 1, y + 12, 2, 4, 0xc8ccd8);
    sink(x + 4 * k + 1.5, y + 8, 1, 4, 0xeef0f8);
  }
}

function lava(sink: Sink, x: number, y: number, rgb: number, col: number, time: number) {
  for (let k = 0; k < 8; k += 1) {
    // The surface swings between 5.5 and 8.5 pixels below the tile's top. Strips are counted
    // across the whole stage, so the wave runs on over the seam: the last strip of column 2 is
    // number 23, the first of column 3 is 24.
    const top = 7 + 1.5 * Math.sin(time * 4 + (8 * col + k) * 0.8);
    sink(x + 2 * k, y + top, 2, 16 - top, rgb);
    sink(x + 2 * k, y + top, 2, 2, 0xffe08a);
  }
}

/**
 * The player is measured in tiles, x and y in pixels. The feet must be within 3 pixels of the
 * tile's top and the player's middle within 12 of the tile's, which reaches 4 pixels past either
 * side.
 */
const standsOn = ({ player }: JumpRunState, x: number, y: number): boolean =>
  Math.abs(TILE_PX * (player.y + player.h) - y) < 3 &&
  Math.abs(TILE_PX * (player.x + player.w / 2) - (x + 8)) < 12;

function tile(sink: Sink, state: JumpRunState, colors: WorldColors, col: number, row: number, time: number) {
  const kind = tileAt(state, col, row);
  if (kind === '.') return;
  const bump = state.bumps.find((bumped) => bumped.col === col && bumped.row === row);
  // A bumped tile rises along half a sine wave: a timer of 0.18 or more gives 0, 0.09 gives the
  // full 5 pixels, and 0 gives 0 again. The cap keeps a longer timer from pushing the tile
  // downwards.
  const lift = bump ? 5 * Math.sin(Math.min(1, bump.timer / 0.18) * Math.PI) : 0;
  const x = TILE_PX * col;
  const y = TILE_PX * row - lift;
  switch (kind) {
    case '#':
      // Grass grows where the tile above is no wall. A spring counts as none, so the ground under
      // it stays green.
      return ground(sink, x, y, colors, (73 * col + 151 * row) & 7, !isWall(tileAt(state, col, row - 1)));
    case 'S':
      return stone(sink, x, y, colors.stone);
    case 'B':
      return brick(sink, x, y, colors.brick);
    case '?':
    case 'P':
      // The last argument runs from -16 to just under 32 once every two seconds, and about 0.6
      // seconds of that show the glint. Each column is 5 steps ahead of the one to its left, so a
      // row of blocks lights up one after another.
      return prizeBlock(sink, x, y, kind === 'P', ((time * 24 + 5 * col) % 48) - 16);
    case 'U':
      return usedBlock(sink, x, y);
    case 'T':
    case 't':
      return pipeTop(sink, x, y, colors, kind === 'T');
    case '|':
    case ':':
      return pipeBody(sink, x, y, colors, kind === '|', row % 2 === 0);
    case '=':
      return bridge(sink, x, y, colors);
    case '^':
      return spring(sink, x, y, standsOn(state, x, y) ? 3 : 0);
    case '~':
      return state.theme === 'plains' || state.theme === 'sky'
        ? spikes(sink, x, y)
        : lava(sink, x, y, colors.hazard, col, time);
  }
}

/** The columns that can be in view; the sink counts from the left end of the stage. */
export function drawTiles(
  sink: Sink,
  state: JumpRunState,
  colors: WorldColors,
  cameraPx: number,
  time: number,
): void {
  const first = Math.max(0, Math.floor(cameraPx / TILE_PX));
  // Two columns more than the view is wide: a camera halfway through a tile cuts a column at each
  // end, and one is spare. The cap keeps the loop inside the stage.
  const last = Math.min(state.cols - 1, first + VIEW_COLS + 1);
  // Going from top to bottom lets a lifted tile cover the foot of the one above it, which is
  // already drawn.
  for (let row = 0; row < Math.min(state.rows, VIEW_ROWS); row += 1)
    for (let col = first; col <= last; col += 1) tile(sink, state, colors, col, row, time);
}
