// One frame of the platformer as filled rectangles in a view of 256 by 240 pixels.
import { actors, coin } from './actors';
import { drawBackdrop } from './backdrops';
import { tileAt } from './collision';
import { type JumpRunSkin, worldColors } from './palette';
import { drawText } from './pixelFont';
import { BLACK, type Sink, WHITE } from './sink';
import { drawSprite, LIFE_ICON } from './sprites';
import { lanternOf, TILE_PX, VIEW_COLS, VIEW_ROWS } from './stages';
import type { JumpRunState } from './state';
import { drawTiles, isWall } from './tiles';

export const VIEW_W = VIEW_COLS * TILE_PX;
export const VIEW_H = VIEW_ROWS * TILE_PX;

const MAX_SCORE = 999_999;
const MAX_LIFE_ICONS = 5;
const CAPTION = 0xffe9a8;

function flag(sink: Sink, state: JumpRunState, time: number): void {
  const { flagCol, flagTopRow, flagGrabY } = state;
  // A stage whose tile there is not `F` shows no pole at all.
  if (tileAt(state, flagCol, flagTopRow) !== 'F') return;
  let bottom = flagTopRow + 1;
  while (bottom < state.rows && !isWall(tileAt(state, flagCol, bottom))) bottom += 1;
  const x = TILE_PX * flagCol;
  const top = TILE_PX * flagTopRow;
  const length = TILE_PX * bottom - top;
  sink(x + 7, top, 2, length, 0xe8e8f0);
  sink(x + 8, top, 1, length, 0xa0a4b8);
  sink(x + 5, top - 4, 6, 4, 0xffd23c);
  sink(x + 6, top - 6, 4, 2, 0xfff1a0);
  // Until the grab the cloth hangs 4 pixels below the top. Then it sits 9 pixels above the grab,
  // but no higher than before: a grab at 8 gives 128 - 9 = 119.
  const cloth = flagGrabY === null ? top + 4 : Math.max(top + 4, TILE_PX * flagGrabY - 9);
  sink(x - 10, cloth, 17, 3, 0xe8465a);
  // The middle strip is 14 to 16 pixels long, which makes the cloth flutter.
  sink(x - 10, cloth + 3, 15 + Math.sin(time * 5), 3, 0xe8465a);
  sink(x - 10, cloth + 6, 12, 3, 0xe8465a);
  sink(x - 6, cloth + 2, 4, 5, 0xfff1a0);
  sink(x - 4, cloth + 3, 3, 3, 0xe8465a);
}

function lantern(sink: Sink, { level, checkpointLit: lit }: JumpRunState, time: number): void {
  const { col, row } = lanternOf(level);
  const x = TILE_PX * col;
  const floor = TILE_PX * (row + 1);
  sink(x + 7, floor - 40, 2, 40, 0x6a5a40);
  sink(x + 3, floor - 50, 10, 2, 0x6a5a40);
  sink(x + 4, floor - 48, 8, 10, lit ? 0xffb347 : 0x4a4458);
  sink(x + 5, floor - 47, 6, 8, lit ? 0xffe08a : 0x2e2a38);
  // The glow of a lit lantern breathes between an alpha of 0.06 and 0.22.
  if (lit) sink(x - 4, floor - 54, 24, 22, 0xffb347, 0.14 + 0.08 * Math.sin(time * 4));
}

/**
 * Pads but never cuts: a longer number would run into its neighbour, so score and coins are
 * limited before they come here.
 */
const digits = (value: number, length: number) => String(value).padStart(length, '0');

function scoreBar(sink: Sink, state: JumpRunState): void {
  const score = Math.floor(Math.min(MAX_SCORE, Math.max(0, state.score)));
  sink(0, 0, VIEW_W, 18, BLACK, 0.45);
  drawText(sink, 'ZEMB', 8, 3, CAPTION);
  drawText(sink, digits(score, 6), 8, 10, WHITE);
  // The coin reaches into its caption, so it lies below it.
  coin(sink, 80, 13, 5);
  drawText(sink, 'COIN', 76, 3, CAPTION);
  // Two digits only, so the hundredth coin shows as X00 while the count in the state goes on.
  drawText(sink, `X${digits(state.coins % 100, 2)}`, 87, 10, WHITE);
  drawText(sink, 'WORLD', 128, 3, CAPTION);
  drawText(sink, state.worldCode, 132, 10, WHITE);
  drawText(sink, 'TIME', 176, 3, CAPTION);
  // Rounding up keeps 000 for the moment when time is really out. The colour goes by the exact
  // time, so 59.9 shows 060 in red.
  drawText(sink, digits(Math.ceil(state.timeLeft), 3), 176, 10, state.timeLeft < 60 ? 0xff6a6a : WHITE);
  for (let i = 0; i < Math.min(MAX_LIFE_ICONS, state.lives); i += 1)
    drawSprite(sink, LIFE_ICON, 221 + 7 * i + 8, 15);
}

/** `time` is in seconds and only drives the animation. */
export function paintJumpRun(
  sink: Sink,
  state: JumpRunState,
  skin: JumpRunSkin,
  scanlines: boolean,
  time: number,
): void {
  const colors = worldColors(state.theme, skin);
  // Whole pixels keep neighbouring tiles from showing seams while the camera glides.
  const cameraPx = Math.floor(state.cameraX * TILE_PX);
  // Shifts stage coordinates into the view. Tiles, flag, lantern and actors draw through it;
  // backdrop and score bar use the plain sink, as they are placed in the view itself.
  const world: Sink = (x, y, w, h, rgb, alpha) => sink(x - cameraPx, y, w, h, rgb, alpha);
  // Later layers cover earlier ones, so the order runs from the backdrop to the score bar, with
  // the scanlines over everything.
  drawBackdrop(sink, state.theme, colors, cameraPx, time);
  drawTiles(world, state, colors, cameraPx, time);
  flag(world, state, time);
  lantern(world, state, time);
  actors(world, state, colors, skin, time);
  scoreBar(sink, state);
  // Darkens every second row of pixels, which adds 120 rectangles to a frame.
  if (scanlines) for (let y = 0; y < VIEW_H; y += 2) sink(0, y, VIEW_W, 1, BLACK, 0.16);
}
