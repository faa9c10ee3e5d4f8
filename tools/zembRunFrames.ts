// Draws Zemb Run into PNG files, to look at its art without a phone:
//   node --import tsx tools/zembRunFrames.ts FOLDER
// One sheet of figures and one of views along every stage, in both skins.
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { crc32, deflateSync } from 'node:zlib';
import { paintJumpRun, VIEW_H, VIEW_W } from '@/android/arcade/solo/zembRun/painter';
import type { JumpRunSkin } from '@/android/arcade/solo/zembRun/palette';
import { drawText } from '@/android/arcade/solo/zembRun/pixelFont';
import type { Sink } from '@/android/arcade/solo/zembRun/sink';
import * as art from '@/android/arcade/solo/zembRun/sprites';
import { JUMP_RUN_STAGES, VIEW_COLS } from '@/android/arcade/solo/zembRun/stages';
import { startJumpRun } from '@/android/arcade/solo/zembRun/state';

/**
 * A PNG chunk is length, type, data and checksum. The length counts the data alone, while the
 * checksum covers type and data, so `IEND` with no data has length 0 and still a checksum over its
 * four letters.
 */
function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const length = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, sum]);
}

/**
 * Holds an RGB picture in memory, three bytes per pixel and black at first. Callers measure in
 * game units; `scale` turns each unit into a square of that many pixels a side.
 */
class Picture {
  private readonly pixels: Uint8Array;

  constructor(
    private readonly width: number,
    private readonly height: number,
    private readonly scale: number,
  ) {
    this.pixels = new Uint8Array(width * height * scale * scale * 3);
  }

  /** Draws like the game's canvas, inside a window of the picture. */
  window(offsetX: number, offsetY: number, w: number, h: number): Sink {
    // Clamping comes before the offset is added, so a shape that sticks out of its window is cut
    // off and cannot spill into the neighbouring one. Both edges of a shape are rounded, not its
    // width, so shapes that touch leave no gap: at scale 6, x 1.3 and width 1 fill columns 8 to
    // 13, and the next shape starts at 14.
    const edge = (at: number, most: number) => Math.round(Math.min(most, Math.max(0, at)) * this.scale);
    const stride = this.width * this.scale;
    return (x, y, width, height, rgb, alpha = 1) => {
      const right = edge(x + width, w) + offsetX * this.scale;
      const bottom = edge(y + height, h) + offsetY * this.scale;
      for (let row = edge(y, h) + offsetY * this.scale; row < bottom; row += 1)
        for (let col = edge(x, w) + offsetX * this.scale; col < right; col += 1)
          for (let part = 0; part < 3; part += 1) {
            const at = (row * stride + col) * 3 + part;
            const color = (rgb >> (16 - 8 * part)) & 255;
            // Mixes with what is already there, so the order of drawing matters; alpha 1 replaces
            // the old colour entirely.
            this.pixels[at] = Math.round(color * alpha + this.pixels[at] * (1 - alpha));
          }
    };
  }

  save(file: string): void {
    const [width, height] = [this.width * this.scale, this.height * this.scale];
    // Each PNG row starts with a filter byte. The buffer is zeroed and the pixels are copied in
    // one byte further on, which leaves that byte 0, meaning unfiltered.
    const lines = Buffer.alloc(height * (width * 3 + 1));
    for (let row = 0; row < height; row += 1)
      lines.set(this.pixels.subarray(row * width * 3, (row + 1) * width * 3), row * (width * 3 + 1) + 1);
    const header = Buffer.alloc(13);
    header.writeUInt32BE(width);
    header.writeUInt32BE(height, 4);
    // Eight bits per channel and colour type 2, plain RGB, matching the three bytes in `pixels`.
    // The last three header bytes stay 0: standard compression and filtering, no interlacing.
    header.set([8, 2], 8);
    const signature = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);
    const parts = [chunk('IHDR', header), chunk('IDAT', deflateSync(lines)), chunk('IEND', Buffer.alloc(0))];
    writeFileSync(file, Buffer.concat([signature, ...parts]));
    console.log(file);
  }
}

const folder = process.argv[2];
if (!folder) throw new Error('Name a folder for the pictures.');
mkdirSync(folder, { recursive: true });
const SKINS: JumpRunSkin[] = ['classic', 'zemb'];

function figures(): void {
  const cell = 22;
  const poses: art.HeroPose[] = ['stand', 'run1', 'run2', 'run3', 'jump', 'skid'];
  // Eight cells across and 210 units down, 105 for each skin. A row passed to `show` may hold at
  // most eight sprites; a ninth would fall outside the window and be clipped away.
  const picture = new Picture(cell * 8, 30 * 7, 6);
  SKINS.forEach((skin, half) => {
    const sink = picture.window(0, half * 105, cell * 8, 105);
    sink(0, 0, cell * 8, 105, half ? 0x5a7a9c : 0x9cc8fc);
    const show = (sprites: art.Sprite[], bottom: number) => {
      sprites.forEach((sprite, i) => {
        art.drawSprite(sink, sprite, cell * i + cell / 2, bottom);
      });
    };
    const both = (make: (frame: number) => art.Sprite) => [make(0), make(1)];
    show(
      poses.map((pose) => art.heroSprite(pose, false, skin)),
      20,
    );
    show(
      poses.map((pose) => art.heroSprite(pose, true, skin)),
      48,
    );
    show(
      [
        ...both((frame) => art.walkerSprite(frame, skin)),
        art.walkerSquashedSprite(skin),
        ...both((frame) => art.beetleSprite(frame, skin)),
        art.shellSprite(false, skin),
        art.shellSprite(true, skin),
      ],
      68,
    );
    show([...both(art.hoverSprite), art.CROWN_ITEM, art.STAR_ITEM, art.LIFE_ICON], 84);
    drawText(sink, '0123456789+-:', 4, 90, 0xffffff);
    drawText(sink, 'BCDEILMNORTWXZ', 60, 90, 0xffffff);
    drawText(sink, 'ZEMB COIN WORLD TIME', 4, 98, 0xffffff);
  });
  picture.save(join(folder, 'figures.png'));
}

function views(): void {
  const across = 4;
  for (const { level, cols } of JUMP_RUN_STAGES) {
    const picture = new Picture(VIEW_W * across, VIEW_H * 4, 2);
    SKINS.forEach((skin, half) => {
      for (let i = 0; i < across * 2; i += 1) {
        // Every view gets a fresh state, since the lines below change it.
        const state = startJumpRun('normal', level);
        // Spreads eight views evenly from the start of the stage to its end: `i` 0 gives camera 0,
        // and `i` 7 gives `cols - VIEW_COLS`, the last full screen.
        state.cameraX = ((cols - VIEW_COLS) * i) / (across * 2 - 1);
        state.checkpointLit = i % 2 === 0;
        state.player = {
          ...state.player,
          x: state.cameraX + 4,
          y: state.player.y,
          grounded: true,
          isSuper: i % 2 === 1,
        };
        // Each skin takes two rows of four. For the second skin, `i` 5 lands in row 3, column 1.
        const row = half * 2 + Math.floor(i / across);
        const sink = picture.window((i % across) * VIEW_W, row * VIEW_H, VIEW_W, VIEW_H);
        paintJumpRun(sink, state, skin, false, 1.3 + i);
      }
    });
    picture.save(join(folder, `stage${level}.png`));
  }
}

// These calls stand last because `Picture`, `folder` and `SKINS` must be initialised before either
// function runs.
figures();
views();
