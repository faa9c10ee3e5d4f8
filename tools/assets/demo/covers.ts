/*
 * Draws made-up covers as SVG for the demo's games, songs and books. Each list is walked in order,
 * and an entry's position plus an offset becomes its seed. The seed alone picks composition,
 * palette and random numbers, so an unchanged list gives the same covers on each run. cover() lays
 * the composition on the paper, hides its lower part behind a plain panel and sets the wrapped
 * title and a smaller line on it.
 */
import { BOOKS } from '../../../server/outside/books';
import { GAMES } from '../../../server/outside/games';
import { TRACKS } from '../../../server/outside/songs';
import { blend, circle, line, path, rect, repeat, ridge, svg } from '../../../server/titles/art/svg';
import { chance } from '../../../server/titles/chance';

/**
 * The colours are one entry of COLORS. The motifs skip the first, which is the paper they are
 * drawn on, and may ignore "random".
 */
type Motif = (width: number, height: number, colors: string[], random: () => number) => string;

/** Compositions of a few shapes each; every cover takes one, with colours of its own. */
const MOTIFS: Motif[] = [
  (width, height, [, sun, dark], random) =>
    circle(width / 2, height * 0.36, width * 0.27, sun) +
    repeat(4, (index) =>
      path(
        ridge(width, height, height * (0.5 + index * 0.1), 16, random),
        dark,
        `opacity="${0.35 + index * 0.2}"`,
      ),
    ),
  (width, height, [, light, dark]) =>
    repeat(7, (index) =>
      circle(width / 2, height * 0.4, width * (0.47 - index * 0.065), index % 2 ? light : dark),
    ),
  (width, height, [, light, dark]) =>
    repeat(12, (index) => {
      // Twelve rays, 30 degrees apart. They start at 0.16 of the width from the centre, clear of
      // the disc of 0.12 drawn after them.
      const angle = (index / 12) * 2 * Math.PI;
      const [x, y] = [width / 2, height * 0.4];
      return line(
        `M${x + Math.cos(angle) * width * 0.16} ${y + Math.sin(angle) * width * 0.16} L${x + Math.cos(angle) * width * 0.42} ${y + Math.sin(angle) * width * 0.42}`,
        light,
        9,
      );
    }) + circle(width / 2, height * 0.4, width * 0.12, dark),
  (width, height, [, light, dark]) =>
    repeat(4, (index) => {
      // Arches stand inside one another on a common foot at 0.66 of the height. Their widths are
      // 0.8, 0.61, 0.42 and 0.23 of the cover; the large ones come first, or they would hide the
      // small ones.
      const wide = width * (0.8 - index * 0.19);
      const top = height * (0.16 + index * 0.1);
      return path(
        `M${(width - wide) / 2} ${height * 0.66} V${top + wide / 2} a${wide / 2} ${wide / 2} 0 0 1 ${wide} 0 V${height * 0.66}z`,
        index % 2 ? dark : light,
      );
    }),
  (width, height, [, light, dark], random) =>
    repeat(8, (row) =>
      repeat(6, (column) =>
        rect(
          width * (0.1 + column * 0.138),
          height * (0.08 + row * 0.072),
          width * 0.1,
          height * 0.052,
          random() > 0.62 ? light : dark,
          'rx="3"',
        ),
      ),
    ),
  (width, height, [, light, dark]) =>
    path(
      `M${width / 2} ${height * 0.08} L${width * 0.84} ${height * 0.34} L${width / 2} ${height * 0.62} L${width * 0.16} ${height * 0.34}z`,
      light,
    ) +
    path(
      `M${width / 2} ${height * 0.08} L${width / 2} ${height * 0.62} L${width * 0.16} ${height * 0.34}z`,
      dark,
    ) +
    line(`M${width / 2} ${height * 0.62} q-40 30 0 56 q30 20 -4 44`, light, 4),
  (width, height, [, light, dark]) =>
    repeat(
      3,
      (index) =>
        `<ellipse cx="${width / 2}" cy="${height * 0.37}" rx="${width * 0.42}" ry="${width * 0.14}" fill="none" stroke="${light}" stroke-width="5" transform="rotate(${index * 60 - 20} ${width / 2} ${height * 0.37})"/>`,
    ) +
    circle(width / 2, height * 0.37, width * 0.12, dark) +
    circle(width * 0.82, height * 0.24, width * 0.045, light),
  (width, height, [, light, dark], random) =>
    repeat(9, (index) => {
      // Bars of random height, from 0.12 to 0.46 of the cover, all centred on the same line as in
      // a picture of sound.
      const x = width * (0.1 + index * 0.1);
      const tall = height * (0.12 + random() * 0.34);
      return line(`M${x} ${height * 0.37 - tall / 2} v${tall}`, index % 3 ? light : dark, width * 0.05);
    }),
];

/**
 * The order has a meaning: paper first, then the two colours of the motif. cover() also paints the
 * panel under the title in the first one.
 */
const COLORS = [
  ['#12263a', '#f4b942', '#c5283d'],
  ['#f6e7cb', '#e4572e', '#2e4057'],
  ['#2b4c3f', '#f2d0a4', '#d1603d'],
  ['#3a2449', '#f29e4c', '#8e5572'],
  ['#e9d8a6', '#0a9396', '#9b2226'],
  ['#f8c9c4', '#5b2333', '#f7717d'],
  ['#0b3954', '#bfd7ea', '#ff6663'],
  ['#dfe7d5', '#386641', '#bc4749'],
];

/**
 * Fills each line with whole words up to the limit. With 13 letters "a quiet little harbour" takes
 * three lines, since "a quiet little" and "little harbour" both have 14.
 */
function wrapped(text: string, letters: number): string[] {
  const lines = [''];
  for (const word of text.split(' ')) {
    const last = lines.length - 1;
    // An empty line accepts any word, so one longer than the limit stands alone and unbroken, and
    // no empty line is left before it.
    if (lines[last] && `${lines[last]} ${word}`.length > letters) lines.push(word);
    else lines[last] = `${lines[last]} ${word}`.trim();
  }
  return lines;
}

function cover(seed: number, title: string, below: string, width: number, height: number): string {
  // The second time a composition comes round, it comes in other colours.
  const colors = COLORS[(seed * 5 + Math.floor(seed / MOTIFS.length) * 3) % COLORS.length];
  // Both ends have the same colour, so the paper is flat.
  const [paper, fill] = blend([colors[0], colors[0]]);
  // Looks at the red channel only: "#12263a" has 18 and gets pale ink, "#f6e7cb" has 246 and gets
  // dark ink. A new palette needs a paper whose red tells dark from light.
  const isDark = Number.parseInt(colors[0].slice(1, 3), 16) < 128;
  const ink = isDark ? '#fff8ea' : '#221c1f';
  const size = width * 0.115;
  const lines = wrapped(title, 13);
  // The title grows upwards from a fixed foot, so longer ones never push into the line below. Two
  // lines on a cover of 300 by 300 have a size of 34.5 and a first baseline at about 195; the
  // panel starts about 45 above that.
  const top = height * 0.9 - lines.length * size * 1.08;
  const centred = `text-anchor="middle" font-family="Noto Sans, Noto Sans Arabic, DejaVu Sans" fill="${ink}"`;
  return svg(
    width,
    height,
    rect(0, 0, width, height, fill) +
      MOTIFS[seed % MOTIFS.length](width, height, colors, chance(seed + 3)) +
      rect(0, top - size * 1.3, width, height - top + size * 1.3, colors[0]) +
      lines
        .map(
          (text, index) =>
            `<text x="${width / 2}" y="${top + index * size * 1.08}" font-size="${size}" font-weight="800" ${centred}>${text.replace('&', '&amp;')}</text>`,
        )
        .join('') +
      `<text x="${width / 2}" y="${height * 0.94}" font-size="${width * 0.052}" opacity="0.75" ${centred}>${below}</text>`,
    paper,
  );
}

/**
 * The offsets let the lists begin with different compositions: 6 for games, 1 for songs and 4 for
 * books. Adding an entry in the middle of a list changes the covers of those after it.
 */
export const POSTERS = Object.fromEntries([
  ...GAMES.map(({ id, title, year }, index) => [`posters/${id}`, cover(index + 14, title, year, 342, 513)]),
  ...TRACKS.map(({ id, title, artist }, index) => [`songs/${id}`, cover(index + 9, title, artist, 300, 300)]),
  ...BOOKS.map(({ id, title, authors }, index) => [
    `books/${id}`,
    cover(index + 20, title, authors, 240, 360),
  ]),
]);
