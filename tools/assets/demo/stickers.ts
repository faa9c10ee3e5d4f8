/*
 * Draws stickers as SVG strings when the module loads. The bodies in DRAWN are markup on a grid of
 * 256 × 256, put together from basic shapes, `star` outlines and, on many of them, a `face` laid
 * over the shape. STICKERS then wraps each body in the same scaling and the same filter for the
 * white edge, and files it under a path made from its key. Drawings must leave room for that edge
 * inside the grid, since the filter's region ends there.
 */
import { circle, line, oval, path, rect, repeat, svg } from '../../../server/titles/art/svg';

const INK = '#33272a';

/** Two eyes and a mouth, which turn anything into somebody. */
function face(x: number, y: number, mood: 'glad' | 'sad' | 'asleep' | 'sly' = 'glad'): string {
  // The markup for all four moods is built and one is picked. Glad and sad have the same eyes, so
  // only the mouth tells them apart.
  const eyes = {
    glad: circle(x - 18, y, 6, INK) + circle(x + 18, y, 6, INK),
    sad: circle(x - 18, y, 6, INK) + circle(x + 18, y, 6, INK),
    asleep: line(`M${x - 26} ${y} q8 7 16 0 M${x + 10} ${y} q8 7 16 0`, INK, 4.5),
    sly: line(`M${x - 26} ${y - 2} l16 4 M${x + 26} ${y - 2} l-16 4`, INK, 5),
  }[mood];
  // In SVG y grows downwards. The sad curve is pulled up 9 from its ends, so its corners hang; the
  // other one is pulled down 11 and smiles, also for asleep and sly.
  const mouth = mood === 'sad' ? `M${x - 9} ${y + 22} q9 -9 18 0` : `M${x - 10} ${y + 14} q10 11 20 0`;
  return (
    eyes +
    line(mouth, INK, 4.5) +
    circle(x - 32, y + 13, 7, '#ff7d6b', 'opacity="0.45"') +
    circle(x + 32, y + 13, 7, '#ff7d6b', 'opacity="0.45"')
  );
}

/**
 * Walks round the centre through twice as many corners as there are points, outer and inner in
 * turn. Subtracting a quarter turn puts the first point straight up. For the small star beside the
 * moon, with 5 points, a step is 36 degrees: the first corner is at 196 56, the next at about
 * 200.7 67.5.
 */
const star = (x: number, y: number, outer: number, inner: number, points: number) =>
  `M${Array.from({ length: points * 2 }, (_, index) => {
    const angle = (index / points) * Math.PI - Math.PI / 2;
    const radius = index % 2 ? inner : outer;
    return `${x + Math.cos(angle) * radius} ${y + Math.sin(angle) * radius}`;
  }).join(' L')}z`;

/**
 * Later parts cover earlier ones: the cup hides the start of its handle, while the arms of the hug
 * lie over the heart. A key becomes the end of the sticker's path, so renaming one changes what
 * others must ask for.
 */
const DRAWN: Record<string, string> = {
  coffee:
    line('M100 52 q-12 -14 0 -26 M128 52 q-12 -14 0 -26 M156 52 q-12 -14 0 -26', '#c9b8a8', 7) +
    line('M184 112 q42 0 34 34 q-8 24 -42 20', '#e2574c', 14) +
    path('M66 78 h124 l-8 96 q-4 30 -34 30 h-40 q-30 0 -34 -30z', '#f0705f') +
    oval(128, 80, 62, 14, '#6b3f26') +
    face(128, 132),
  hug:
    path('M128 214 C20 140 36 52 92 52 q26 0 36 26 q10 -26 36 -26 c56 0 72 88 -36 162z', '#f2545b') +
    face(128, 114) +
    line('M62 150 q-26 10 -34 -10 M194 150 q26 10 34 -10', '#c93a45', 12),
  sun: path(star(128, 128, 106, 76, 12), '#ffb627') + circle(128, 128, 66, '#ffd35c') + face(128, 122),
  moon:
    path('M150 32 a98 98 0 1 0 72 136 a82 82 0 0 1 -72 -136z', '#f9e29c') +
    face(104, 140, 'asleep') +
    path(star(196, 74, 18, 8, 5), '#ffd35c'),
  party:
    path('M56 210 L96 96 L168 168z', '#7b5ea7') +
    line('M74 160 l42 40 M86 126 l60 58', '#ffd35c', 9) +
    repeat(9, (index) => {
      // The confetti spreads over an arc from nearly straight up to just below level on the right.
      // Distance and colour both follow the remainder by 3, so each colour keeps its own ring at
      // 62, 86 or 110. Index 4 gives an angle of -0.7 and a distance of 86, a dot at about 196 71.
      // The last dot reaches x 247.5, close to the edge of the grid.
      const angle = -1.5 + index * 0.2;
      const far = 62 + (index % 3) * 24;
      return circle(
        130 + Math.cos(angle) * far,
        126 + Math.sin(angle) * far,
        8,
        ['#f2545b', '#3bb5a0', '#ffb627'][index % 3],
      );
    }) +
    line('M136 124 q30 -10 26 -44 M144 132 q40 6 52 -20', '#3bb5a0', 7),
  rain:
    path(
      'M70 150 q-40 0 -40 -36 q0 -36 40 -36 q12 -40 58 -40 q44 0 56 36 q44 0 44 40 q0 36 -40 36z',
      '#a9c1d9',
    ) +
    face(128, 100, 'sad') +
    line('M80 174 l-10 24 M126 174 l-10 24 M172 174 l-10 24', '#4d8fc7', 9),
  camel:
    path('M22 214 q4 -62 40 -64 q20 0 32 64z M162 214 q12 -64 32 -64 q36 2 40 64z', '#b9813f') +
    oval(76, 62, 11, 20, '#b9813f', 'transform="rotate(-34 76 62)"') +
    oval(180, 62, 11, 20, '#b9813f', 'transform="rotate(34 180 62)"') +
    path(
      'M84 88 q0 -50 44 -50 q44 0 44 50 l-7 52 q15 14 11 38 q-6 36 -48 36 q-42 0 -48 -36 q-4 -24 11 -38z',
      '#d9a25f',
    ) +
    oval(128, 178, 38, 30, '#f3d6a8') +
    path(
      'M98 56 q4 -34 20 -24 q10 -18 20 0 q16 -10 20 24 q-12 -10 -20 0 q-10 -10 -20 0 q-8 -10 -20 0z',
      '#8a5a2e',
    ) +
    line('M92 140 q36 14 72 0', '#c8503f', 9) +
    circle(106, 104, 7, INK) +
    circle(150, 104, 7, INK) +
    line('M92 100 q14 -12 28 0 M136 100 q14 -12 28 0', '#8a5a2e', 7) +
    line('M114 164 l6 6 M142 164 l-6 6 M128 176 v10 M108 188 q10 10 20 -2 q10 12 20 2', INK, 4.5),
  cactus:
    path('M86 208 V84 q0 -42 42 -42 q42 0 42 42 v124z', '#5aa469') +
    line('M92 158 h-28 q-14 0 -14 -18 v-18 M164 146 h28 q14 0 14 -18 v-18', '#5aa469', 24) +
    face(128, 110, 'sly') +
    circle(128, 38, 13, '#ff7fa5') +
    rect(84, 196, 88, 26, '#c8693f', 'rx="6"'),
  date:
    oval(128, 138, 60, 82, '#7a3e22') +
    oval(106, 98, 10, 24, '#b26b42', 'transform="rotate(16 106 98)"') +
    path('M106 58 q22 -26 44 0 q-22 14 -44 0z', '#caa15a') +
    face(128, 136),
  fox:
    path('M46 46 L96 76 h64 L210 46 L204 130 Q176 208 128 214 Q80 208 52 130z', '#ee7b30') +
    path('M52 130 q42 4 76 62 q34 -58 76 -62 q-22 78 -76 84 q-54 -6 -76 -84z', '#fff3e4') +
    circle(98, 124, 7, INK) +
    circle(158, 124, 7, INK) +
    oval(128, 196, 11, 8, INK) +
    line('M84 104 l22 6 M172 104 l-22 6', INK, 4.5),
  tent:
    path('M128 46 L228 206 H28z', '#e9a23b') +
    path('M128 46 L228 206 H160z', '#c97a2b') +
    path('M128 92 L164 206 H92z', '#5b3a26') +
    line('M128 46 v-20', INK, 6) +
    path('M130 24 l34 10 l-34 12z', '#e2574c'),
  star:
    path(
      star(128, 134, 108, 54, 5),
      '#ffc93c',
      'stroke="#ffc93c" stroke-width="18" stroke-linejoin="round"',
    ) + face(128, 128),
};

/** A white edge all around, as if cut from a sheet. The filter that widens shapes would square its corners. */
const CUT = `<filter id="cut" filterUnits="userSpaceOnUse" x="0" y="0" width="256" height="256">
  <feGaussianBlur in="SourceAlpha" stdDeviation="4"/>
  <feComponentTransfer result="edge"><feFuncA type="linear" slope="20" intercept="-0.5"/></feComponentTransfer>
  <feFlood flood-color="#ffffff"/><feComposite operator="in" in2="edge" result="paper"/>
  <feMerge><feMergeNode in="paper"/><feMergeNode in="SourceGraphic"/></feMerge></filter>`;

/** Drawn on 256 × 256, and as sharp as a phone of the highest density shows a large one. */
const SIDE = 768;

/**
 * The scale comes to 3, which turns the grid of 256 into the full side. The filter sits on the
 * inner group, so its region and blur are measured in grid units and the edge grows with the
 * drawing. Its slope and intercept turn a blurred opacity a into 20a - 0.5: nothing up to 0.025,
 * full from 0.075, which makes a firm edge out of a soft one.
 */
export const STICKERS = Object.fromEntries(
  Object.entries(DRAWN).map(([name, body]) => [
    `stickers/${name}`,
    svg(SIDE, SIDE, `<g transform="scale(${SIDE / 256})"><g filter="url(#cut)">${body}</g></g>`, CUT),
  ]),
);
