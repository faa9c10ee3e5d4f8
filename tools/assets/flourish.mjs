// Draws the ornament under a complete list and traces its outline into src/timeline/endNote/flourishArt.ts.
// Needs rsvg-convert, convert and potrace: apt-get install librsvg2-bin imagemagick potrace
// node tools/assets/flourish.mjs
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const WIDTH = 780;
const HEIGHT = 310;
const MIDDLE = WIDTH / 2;
/** Room for what runs past the view box, and the size of the picture that is traced. */
const MARGIN = 20;
const SCALE = 4;

/**
 * A stroke of the pen: it starts at a point in a direction and bends ever more or less, each piece given as its
 * length and its bend in degrees for each 100 units at both ends. `press` is the pen's half width along the way.
 */
function stroke(x, y, heading, pieces, press) {
  const whole = pieces.reduce((sum, [length]) => sum + length, 0);
  const dots = [];
  let turn = (heading * Math.PI) / 180;
  let gone = 0;
  for (const [length, from, to] of pieces) {
    for (let s = 0; s < length; s++, gone++) {
      dots.push([x, y, press(gone / whole)]);
      turn += ((from + ((to - from) * s) / length) * Math.PI) / 18_000;
      x += Math.cos(turn);
      y += Math.sin(turn);
    }
  }
  return dots
    .map(([cx, cy, r]) => `<circle cx="${cx.toFixed(1)}" cy="${cy.toFixed(1)}" r="${r.toFixed(1)}"/>`)
    .join('');
}

/** Fullest on the way, thin where a scroll closes, with a drop of ink at its end. */
const swell = (thin, thick, end) => (t) => {
  const body = thin + (thick - thin) * Math.sin(Math.PI * Math.min(1, t * 1.15)) ** 1.2;
  return t > 0.93
    ? Math.max(body, thin + (end - thin) * Math.sin(((t - 0.93) / 0.07) * (Math.PI / 2)))
    : body;
};

const half = [
  stroke(
    MIDDLE,
    62,
    -34,
    [
      [130, 10, 62],
      [120, 62, 0],
      [120, 0, -100],
      [190, -100, -250],
    ],
    swell(7, 17, 14),
  ),
  stroke(
    MIDDLE + 118,
    24,
    72,
    [
      [70, 10, 100],
      [165, 100, 262],
    ],
    swell(6, 12, 12),
  ),
  stroke(
    MIDDLE + 196,
    62,
    -52,
    [
      [60, -10, 90],
      [120, 90, 330],
    ],
    swell(5, 10, 10),
  ),
].join('');

const leaf = `<path transform="translate(0 8)" d="M${MIDDLE + 20} 142C${MIDDLE + 62} 136 ${MIDDLE + 104} 160 ${MIDDLE + 112} 214C${MIDDLE + 74} 214 ${MIDDLE + 32} 192 ${MIDDLE + 20} 142z"/>`;
const drop = `<path transform="translate(0 8)" d="M${MIDDLE} 168C${MIDDLE + 8} 200 ${MIDDLE + 28} 226 ${MIDDLE + 28} 258C${MIDDLE + 28} 280 ${MIDDLE + 16} 296 ${MIDDLE} 296S${MIDDLE - 28} 280 ${MIDDLE - 28} 258C${MIDDLE - 28} 226 ${MIDDLE - 8} 200 ${MIDDLE} 168z"/>`;

// The scrolls run a little past the view box.
const side = `<g transform="translate(${MIDDLE} 62) scale(1.09) translate(${-MIDDLE} -62)">${half}</g>${leaf}`;
const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${-MARGIN} ${-MARGIN} ${WIDTH + 2 * MARGIN} ${HEIGHT + 2 * MARGIN}">
  <rect x="${-MARGIN}" y="${-MARGIN}" width="100%" height="100%" fill="#fff"/>${side}<g transform="translate(${WIDTH}) scale(-1 1)">${side}</g>${drop}</svg>`;

const folder = mkdtempSync(join(tmpdir(), 'flourish-'));
const at = (name) => join(folder, name);
writeFileSync(at('a.svg'), drawing);
execFileSync('rsvg-convert', ['-w', `${(WIDTH + 2 * MARGIN) * SCALE}`, at('a.svg'), '-o', at('a.png')]);
execFileSync('convert', [at('a.png'), '-threshold', '50%', at('a.pbm')]);
execFileSync('potrace', [
  '-b',
  'svg',
  '--flat',
  '-a',
  '1.3',
  '-O',
  '1',
  '-t',
  '200',
  at('a.pbm'),
  '-o',
  at('b.svg'),
]);
const traced = readFileSync(at('b.svg'), 'utf8');
rmSync(folder, { recursive: true });

// The tracer counts in tenths of its own points, upwards.
const [, shift, scale] = /translate\([\d.]+,([\d.]+)\) scale\(([\d.]+)/.exec(traced);
const unit = (Number(scale) * (WIDTH + 2 * MARGIN)) / Number(/ width="([\d.]+)/.exec(traced)[1]);
const top = (Number(shift) * (WIDTH + 2 * MARGIN)) / Number(/ width="([\d.]+)/.exec(traced)[1]);
const short = (value) => `${Math.round(value * 10) / 10}`;

let path = '';
let [x, y, firstX, firstY] = [0, 0, 0, 0];
const place = (px, py) => `${short(px * unit - MARGIN)} ${short(top - py * unit - MARGIN)}`;
for (const [, command, numbers] of / d="([^"]+)"/.exec(traced)[1].matchAll(/([a-zA-Z])([^a-zA-Z]*)/g)) {
  const values = numbers
    .trim()
    .split(/[\s,]+/)
    .filter(Boolean)
    .map(Number);
  if (command === 'z') {
    path += 'Z';
    [x, y] = [firstX, firstY];
    continue;
  }
  const relative = command === command.toLowerCase();
  const size = command.toLowerCase() === 'c' ? 6 : 2;
  for (let i = 0; i < values.length; i += size) {
    const points = [];
    for (let j = i; j < i + size; j += 2) {
      points.push([values[j] + (relative ? x : 0), values[j + 1] + (relative ? y : 0)]);
    }
    [x, y] = points.at(-1);
    if (command.toLowerCase() === 'm') [firstX, firstY] = [x, y];
    path += command.toUpperCase() + points.map(([px, py]) => place(px, py)).join(' ');
  }
}
const target = new URL('../../src/timeline/endNote/flourishArt.ts', import.meta.url);
writeFileSync(
  target,
  `/** The ornament under a complete list, as tools/assets/flourish.mjs has drawn it. */
export const FLOURISH_ART = {
  viewBox: '0 0 ${WIDTH} ${HEIGHT}',
  path: '${path}',
};
`,
);
console.log(`${path.match(/M/g).length} parts, ${path.length} characters`);
