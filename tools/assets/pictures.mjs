// Draws the app's pictures from the SVG sources in art/. Needs rsvg-convert, pngquant, optipng and
// convert: apt-get install librsvg2-bin pngquant optipng imagemagick
// node tools/assets/pictures.mjs            all of them
// node tools/assets/pictures.mjs sleep/     those whose path begins so
import { execFile } from 'node:child_process';
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { availableParallelism } from 'node:os';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { brand } from './art/brand.mjs';
import { dog } from './art/dog.mjs';
import { emblems } from './art/emblems.mjs';
import { faces } from './art/faces.mjs';
import { flock } from './art/flock.mjs';
import { glyphs } from './art/glyphs.mjs';
import { night } from './art/night.mjs';
import { scenes } from './art/scenes.mjs';
import { seals } from './art/seals.mjs';

const run = promisify(execFile);
const folder = new URL('../../assets/', import.meta.url).pathname;
/**
 * The only argument is a prefix of the picture's name, so `sleep/` takes that whole folder and a
 * full name takes one picture.
 */
const wanted = process.argv[2] ?? '';

/**
 * Every step after the rendering rewrites the same file in place, so the order matters.
 * rsvg-convert writes PNG data whatever the file is called, so a name ending in `.jpg` holds a PNG
 * until convert encodes it anew.
 */
async function draw([name, { svg, width, silhouette }]) {
  const file = join(folder, name);
  const source = `${file}.svg`;
  await mkdir(dirname(file), { recursive: true });
  await writeFile(source, svg);
  await run('rsvg-convert', ['-w', `${width}`, source, '-o', file]);
  await rm(source);
  if (name.endsWith('.jpg')) {
    await run('convert', [
      file,
      '-sampling-factor',
      '4:2:0',
      '-quality',
      '84',
      '-interlace',
      'Plane',
      '-strip',
      `jpg:${file}`,
    ]);
    return;
  }
  // A silhouette skips the reduction to a palette, which loses colours, and only goes through
  // optipng, which keeps every pixel.
  if (!silhouette) {
    await run('pngquant', [
      '--force',
      '--strip',
      '--quality',
      '85-100',
      '--speed',
      '1',
      '--output',
      file,
      file,
    ]);
  }
  await run('optipng', ['-quiet', '-o3', '-strip', 'all', file]);
}

/**
 * The names share one space: if two sources use the same one, the later spread wins.
 */
const pictures = {
  ...brand,
  ...dog,
  ...emblems,
  ...faces,
  ...flock,
  ...glyphs,
  ...night,
  ...scenes,
  ...seals,
};
const waiting = Object.entries(pictures).filter(([name]) => name.startsWith(wanted));
/**
 * Counted now, because the workers empty the list.
 */
const count = waiting.length;
/**
 * The workers share one list. `shift` runs before the `await` gives way, so no two of them draw
 * the same picture.
 */
const worker = async () => {
  while (waiting.length) await draw(waiting.shift());
};
// Two cores give two workers, sixteen give four.
await Promise.all(Array.from({ length: Math.min(4, availableParallelism()) }, worker));
console.log(`${count} pictures`);
