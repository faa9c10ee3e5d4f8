// What lies behind the stage: layers that move more slowly than the ground, one picture for each theme.
import type { WorldColors } from './palette';
import { type Sink, WHITE } from './sink';
import type { JumpRunTheme } from './stages';

interface Backdrop {
  colors: WorldColors;
  /** How far the distant and the nearer layer have moved, in pixels. */
  far: number;
  mid: number;
  time: number;
}

/**
 * Columns 8 wide, filled down to 240. The wave runs from 0 to 1, so a base of 176 and a height of
 * 17 put the tops between 159 and 176. A larger shift moves the hills left.
 */
function hills(sink: Sink, shift: number, base: number, height: number, length: number, rgb: number): void {
  for (let x = 0; x < 256; x += 8) {
    const wave = 0.5 + 0.5 * Math.sin((2 * Math.PI * (x + shift)) / length);
    const top = Math.round(base - height * wave);
    sink(x, top, 8, 240 - top, rgb);
  }
}

function plains(sink: Sink, { colors, far, mid }: Backdrop): void {
  for (let i = -1; i <= 4; i += 1) {
    const x = 96 * i - (far % 96) + 10;
    const y = i % 2 === 0 ? 24 : 42;
    sink(x + 8, y, 16, 4, WHITE);
    sink(x + 4, y + 4, 28, 4, WHITE);
    sink(x, y + 8, 40, 4, WHITE);
    sink(x + 2, y + 12, 36, 2, 0xdcebff);
  }
  // The distant hills must come first, since each nearer layer paints over the foot of the one
  // behind.
  hills(sink, far, 176, 17, 128, colors.far);
  hills(sink, mid, 200, 11, 80, colors.mid);
  for (let i = -1; i <= 5; i += 1) {
    // The factor 1.2 on top of the camera's half makes the bushes move at 0.6 of its speed, a
    // little faster than the hills behind them.
    const x = 56 * i - ((mid * 1.2) % 56) + 14;
    sink(x + 4, 212, 20, 4, colors.near);
    sink(x, 216, 28, 8, colors.near);
  }
}

/**
 * The pillars repeat every 80 pixels, so only the remainder of the shift matters. Starting at -1
 * fills the left edge when that remainder is large.
 */
function cavern(sink: Sink, { colors, far, mid, time }: Backdrop): void {
  for (let i = -1; i <= 4; i += 1) {
    const x = 80 * i - (far % 80);
    sink(x, 60, 12, 180, colors.far);
    sink(x + 52, 60, 12, 180, colors.far);
    // Four steps narrow to an arch between the pillars: 40, 28, 16 and 4 wide, each 3 higher than
    // the last.
    for (let k = 0; k < 4; k += 1) sink(x + 12 + 6 * k, 74 - 3 * k, 40 - 12 * k, 6, colors.far);
  }
  for (let i = -1; i <= 5; i += 1) {
    const x = 64 * i + 20 - (mid % 64);
    // Runs from 0.2 to 1, with the index as phase so that the lamps don't flicker in unison.
    const flicker = 0.6 + 0.4 * Math.sin(time * 3 + i);
    sink(x + 1, 40, 1, 14, 0x6a5a40);
    sink(x - 2, 54, 7, 9, 0xffb347);
    sink(x - 1, 55, 5, 7, 0xffe08a, flicker);
    sink(x - 6, 50, 15, 17, 0xffb347, 0.12 * flicker);
  }
  sink(0, 216, 256, 24, colors.near);
}

function cloud(sink: Sink, x: number, y: number, rgb: number): void {
  sink(x + 12, y, 40, 5, rgb, 0.9);
  sink(x, y + 5, 72, 6, rgb, 0.9);
  sink(x + 8, y + 11, 56, 4, rgb, 0.9);
}

function sky(sink: Sink, { colors, far, mid, time }: Backdrop): void {
  // Three overlapping rectangles make one sun, 48 across, with stepped corners.
  sink(176, 112, 40, 40, 0xffe9a8);
  sink(180, 108, 32, 48, 0xffe9a8);
  sink(172, 116, 48, 32, 0xffe9a8);
  // Wraps at 128, the spacing of the clouds. Together with the camera's remainder it can reach
  // almost 256, which is why this loop runs on to 3.
  const drift = (time * 6) % 128;
  for (let i = -1; i <= 3; i += 1) {
    const x = 128 * i - (far % 128) - drift;
    cloud(sink, x, i % 2 === 0 ? 150 : 170, colors.far);
    cloud(sink, x + 60, 190, colors.mid);
  }
  for (let i = -1; i <= 2; i += 1) cloud(sink, 128 * i - (mid % 128) + 40, 214, colors.near);
}

function tower(sink: Sink, x: number, top: number, height: number, rgb: number): void {
  sink(x, top, 48, height, rgb);
  // Three battlements 12 wide at steps of 18 end exactly at the tower's width of 48.
  for (let k = 0; k < 3; k += 1) sink(x + 18 * k, top - 10, 12, 10, rgb);
  sink(x + 20, top + 14, 6, 10, 0xffb347, 0.55);
}

/**
 * Scattered columns from 0 to 255, worked out once from the index alone. Random numbers drawn in
 * each frame would make the embers jump.
 */
const EMBER_COLUMNS = Array.from({ length: 14 }, (_, j) => {
  const noise = Math.sin(12.9898 * j) * 43758.5453;
  return Math.floor((noise - Math.floor(noise)) * 256);
});

function fortress(sink: Sink, { colors, far, mid, time }: Backdrop): void {
  for (let i = -1; i <= 5; i += 1) tower(sink, 64 * i - (far % 64), 148, 112, colors.far);
  for (let i = -1; i <= 4; i += 1) tower(sink, 80 * i - (mid % 80) + 20, 188, 96, colors.mid);
  EMBER_COLUMNS.forEach((x, j) => {
    // Embers rise from 230 towards 30 and start again, at 10 to 22 pixels a second. At 5 seconds
    // ember 2 has risen 5 * 18 + 34 = 124 and is at 106.
    const y = 230 - ((time * (10 + 4 * (j % 4)) + 17 * j) % 200);
    sink(x, y, 1, 1, j % 2 ? 0xffd27a : 0xff8a3c);
  });
}

const BACKDROPS: Record<JumpRunTheme, (sink: Sink, backdrop: Backdrop) => void> = {
  plains,
  cavern,
  sky,
  fortress,
};

export function drawBackdrop(
  sink: Sink,
  theme: JumpRunTheme,
  colors: WorldColors,
  cameraPx: number,
  time: number,
): void {
  // The sky goes first because it covers the full width and would hide anything drawn before it.
  colors.sky.forEach((band, i) => {
    sink(0, 80 * i, 256, 80, band);
  });
  BACKDROPS[theme](sink, { colors, far: cameraPx * 0.2, mid: cameraPx * 0.5, time });
}
