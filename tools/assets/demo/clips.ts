/** The moving and sounding part of the demo: `node --import tsx tools/assets/demo/clips.ts` (needs ffmpeg). */
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { chromium } from '@playwright/test';
import { blend, circle, line, rect, repeat, path as shape, svg } from '../../../server/titles/art/svg';
import { launchOptions } from '../../browser.mjs';

const folder = path.join(import.meta.dirname, '../../../server/demo/pictures/clips');
/**
 * 72 frames at 18 a second make a loop of four seconds.
 */
const [WIDTH, HEIGHT, FRAMES, RATE] = [640, 480, 72, 18];

/** A boat at sunset; after the last frame the first one fits again. */
function voyage(moment: number): string {
  // The moment runs from 0 to 1 over the clip. Every movement has to complete whole rounds in that
  // time, or the loop would jump: the boat drifts sideways once and bobs and tilts twice.
  const turn = moment * 2 * Math.PI;
  // blend() gives a definition and the fill that refers to it. Both definitions must reach svg()
  // at the end, or the fills would point at nothing.
  const [sky, skyFill] = blend(['#3b3a6b', '#c8627a', '#ffb877']);
  const [water, waterFill] = blend(['#d97c74', '#54507f', '#23284f']);
  const horizon = HEIGHT * 0.56;
  const boat = `translate(${WIDTH * 0.44 + Math.sin(turn) * 12} ${horizon + 52 + Math.sin(turn * 2) * 5}) rotate(${Math.sin(turn * 2 + 1) * 4})`;
  return svg(
    WIDTH,
    HEIGHT,
    rect(0, 0, WIDTH, horizon, skyFill) +
      circle(WIDTH * 0.66, horizon - 18, 52, '#fff0cf') +
      rect(0, horizon, WIDTH, HEIGHT - horizon, waterFill) +
      repeat(9, (row) => {
        // The square pulls the rows together near the horizon and apart near the viewer: 10 units
        // below it for the first, 170 for the last.
        const y = horizon + 10 + row * row * 2.5;
        const length = 40 + row * 12;
        // Waves repeat every two lengths, and the shift covers just one such period per clip, to
        // the right in odd rows and to the left in even ones. Adding 1 before the remainder keeps
        // it from going negative: a quarter into the clip an even row stands at 0.75 of its
        // period.
        const shift = ((moment * (row % 2 ? 1 : -1) + 1) % 1) * length * 2;
        // Starts one period left of the picture, so no gap opens at the edge when the row shifts
        // right.
        return repeat(Math.ceil(WIDTH / length) + 2, (index) =>
          line(
            `M${index * length * 2 - length * 2 + shift} ${y} q${length / 2} -${3 + row} ${length} 0`,
            '#ffd9a8',
            1.5 + row * 0.3,
            'opacity="0.4"',
          ),
        );
      }) +
      `<g transform="${boat}">${shape('M-62 0 q62 20 124 -4 l-14 24 q-48 10 -98 0z', '#2b2036')}${shape('M0 -6 L-3 -112 Q70 -62 54 -12z', '#fff3dd')}${line('M-3 2 V-116', '#2b2036', 4)}</g>`,
    sky + water,
  );
}

/** A tune as somebody might hum it into a phone. */
function hum(): Buffer {
  // Must agree with the "-ar 22050" handed to ffmpeg, or pitch and speed would change.
  const rate = 22_050;
  // Semitones above 220 Hz: 0 is 220 Hz itself and 9 about 370 Hz.
  const notes = [0, 4, 7, 9, 7, 4, 5, 2, 0, 0];
  const length = 0.52;
  // Ten notes and 0.4 seconds for the last to fade make 5.6 seconds.
  const samples = new Int16Array(Math.floor(rate * (notes.length * length + 0.4)));
  for (const [index, note] of notes.entries()) {
    const pitch = 220 * 2 ** (note / 12);
    const start = Math.floor(index * length * rate);
    // A note sounds for 0.8 seconds but the next starts after 0.52, so the samples are added up
    // rather than overwritten.
    for (let at = 0; at < rate * 0.8 && start + at < samples.length; at++) {
      const time = at / rate;
      // Swells for about 0.06 seconds and then fades, which avoids a click at the start. With the
      // overtone a note stays below 12150, far from the limit of 32767 even where two overlap.
      const loud = Math.min(1, time * 18) * Math.exp(-time * 3.4) * 9000;
      const wave = Math.sin(2 * Math.PI * pitch * time + Math.sin(time * 32) * 0.15);
      samples[start + at] += loud * (wave + 0.35 * Math.sin(4 * Math.PI * pitch * time));
    }
  }
  return Buffer.from(samples.buffer);
}

const ffmpeg = (parameters: string, input?: Buffer) => {
  const { status, stderr } = spawnSync('ffmpeg', ['-y', '-loglevel', 'error', ...parameters.split(' ')], {
    input,
  });
  // The status is null when ffmpeg could not be started, which counts as a failure too.
  if (status !== 0) throw new Error(String(stderr));
};

mkdirSync(folder, { recursive: true });
ffmpeg(`-f s16le -ar 22050 -ac 1 -i - -c:a aac -b:a 40k ${folder}/hum.m4a`, hum());

const frames = mkdtempSync(path.join(tmpdir(), 'zemb-frames-'));
const browser = await chromium.launch(launchOptions());
const page = await browser.newPage({ viewport: { width: WIDTH, height: HEIGHT } });
// The last moment is 71/72 and not 1, which would show the first frame twice in a row.
for (let frame = 0; frame < FRAMES; frame++) {
  await page.setContent(`<style>body{margin:0}</style>${voyage(frame / FRAMES)}`);
  // Three digits, as the pattern %03d expects them below.
  writeFileSync(path.join(frames, `${String(frame).padStart(3, '0')}.png`), await page.screenshot());
}
await browser.close();
const film = '-c:v libx264 -pix_fmt yuv420p -crf 27 -preset slow -movflags +faststart';
ffmpeg(`-framerate ${RATE} -i ${frames}/%03d.png ${film} ${folder}/voyage.mp4`);
// The first frame also becomes a still picture, the same one the film opens with.
ffmpeg(`-i ${frames}/000.png -quality 80 ${folder}/voyage.webp`);
rmSync(frames, { recursive: true });
