/** The demo's GIFs, stickers that sway on a coloured ground: `node --import tsx tools/assets/demo/gifs.ts`. */
import path from 'node:path';
import sharp from 'sharp';

const pictures = path.join(import.meta.dirname, '../../../server/demo/pictures');
/**
 * Twelve frames of 100 ms each make a sway of 1.2 seconds.
 */
const [SIDE, FRAMES] = [200, 12];

/**
 * Each key names both the sticker that is read and the GIF that is written, so the sticker's WebP
 * file must exist before this runs.
 */
const GROUNDS: Record<string, string> = {
  party: '#ffe3c2',
  hug: '#ffd6dc',
  rain: '#d6e2ee',
  fox: '#e3f0d8',
  coffee: '#f3e3d3',
  moon: '#3a3f6b',
  sun: '#cfeaf7',
  camel: '#fdeccb',
  cactus: '#fbe0d0',
  date: '#f4ecd6',
  tent: '#d8ecdf',
  star: '#4a3a6b',
};

async function frame(name: string, background: string, moment: number): Promise<Buffer> {
  // Swings from 13 degrees one way to 13 the other. Turned that far, a square of 150 needs about
  // 180, which still fits the ground of 200; a layer larger than its ground is refused.
  const sticker = await sharp(`${pictures}/stickers/${name}.webp`)
    .resize(150, 150)
    .rotate(13 * Math.sin(moment * 2 * Math.PI), { background: 'transparent' })
    .png()
    .toBuffer();
  const ground = sharp({ create: { width: SIDE, height: SIDE, channels: 3, background } });
  return ground
    .composite([{ input: sticker }])
    .png()
    .toBuffer();
}

for (const [name, ground] of Object.entries(GROUNDS)) {
  // Stops at 11/12, because a frame at 1 would repeat the first and make the sway halt.
  const frames = Array.from({ length: FRAMES }, (_, index) => frame(name, ground, index / FRAMES));
  await sharp(await Promise.all(frames), { join: { animated: true } })
    .gif({ delay: Array(FRAMES).fill(100), colours: 32, dither: 0 })
    .toFile(`${pictures}/gifs/${name}.gif`);
}
