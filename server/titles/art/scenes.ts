/** Flat landscapes for posters, backdrops and stills. Each fits any size, and differs with its colours and its lot. */

import { chance } from '../chance';
import { blend, circle, line, oval, path, rect, repeat, ridge, svg } from './svg';

/**
 * What a scene gets to draw with. `random` is one stream shared by all parts of a picture, so an
 * extra call shifts what the later parts get.
 */
interface Stage {
  width: number;
  height: number;
  /** A hundredth of the shorter side: things keep their shape in every format. */
  unit: number;
  /** Where the main thing stands. */
  x: number;
  light: string;
  far: string;
  near: string;
  dark: string;
  random(): number;
}

/** Top and foot of the sky, then light, far, near and dark. */
const PALETTES = [
  ['#1b1f4b', '#f0785a', '#ffe3a3', '#a8456b', '#5c2a5e', '#1d1233'],
  ['#0b2545', '#3e8ea8', '#f6f1d1', '#2a6f8e', '#17466b', '#081a2f'],
  ['#f9c66b', '#f2703f', '#fff4d6', '#c8482f', '#8a2b2b', '#38141c'],
  ['#7cc6c9', '#f7ecc9', '#ffffff', '#5aa391', '#2f7368', '#12332f'],
  ['#2d1b4e', '#c86bb1', '#ffe0f0', '#7a449a', '#47297a', '#170f30'],
  ['#f6b8b0', '#fde9cf', '#e4472f', '#d98583', '#94506b', '#35203a'],
  ['#06141f', '#1f6357', '#d8f3a8', '#1d574f', '#113b3b', '#05161a'],
  ['#3d7fd1', '#cfe8f5', '#fff3b0', '#6f9fcf', '#35609c', '#14264a'],
  ['#2a0d14', '#c22f2f', '#ffd08a', '#86202b', '#521521', '#17070c'],
  ['#e8dcc0', '#e9b44c', '#c8402b', '#a98b4a', '#5f6239', '#22281c'],
  ['#101426', '#4a5584', '#ffc857', '#3b446e', '#262c4d', '#0b0d1a'],
];

/** Draws a thing that is described in units around its foot. */
const at = (x: number, y: number, scale: number, thing: string) =>
  `<g transform="translate(${x} ${y}) scale(${scale})">${thing}</g>`;

/** As many things as fill the width, one for every `step` units. */
const across = ({ width, unit }: Stage, step: number, draw: (x: number, index: number) => string) =>
  repeat(Math.ceil(width / unit / step) + 1, (index) => draw(index * step * unit, index));

/**
 * A strip of land that covers what was painted before it, from its ridge to the foot. `level` is a
 * share of the height and `swing` is in units: on a poster of 500 by 750, a level of 0.76 and a
 * swing of 3 give a ridge around 570 that moves up to 15 pixels either way.
 */
const land = (s: Stage, level: number, swing: number, fill: string) =>
  path(ridge(s.width, s.height, s.height * level, swing * s.unit, s.random), fill);

const ground = (s: Stage, level: number, fill: string) => rect(0, s.height * level, s.width, s.height, fill);

const specks = (s: Stage, count: number, depth: number) =>
  repeat(count, () =>
    circle(
      s.random() * s.width,
      s.random() * s.height * depth,
      s.unit * (0.15 + s.random() * 0.35),
      s.light,
      'opacity=".7"',
    ),
  );

/**
 * By default it stands at the mirror image of `s.x`, across from the main thing. Ring 0 is solid;
 * the next two are faint halos of 1.45 and 1.9 times its radius.
 */
function sun(s: Stage, level = 0.3, x = s.width - s.x) {
  const radius = s.unit * (11 + s.random() * 11);
  return repeat(3, (ring) =>
    circle(x, s.height * level, radius * (1 + ring * 0.45), s.light, `opacity="${ring ? 0.12 : 1}"`),
  );
}

const figure = (fill: string) =>
  circle(0, -10.6, 1.4, fill) + path('M-1.5 -9h3l1.3 6h-1.5v3h-1v-3h-.6v3h-1v-3h-1.5z', fill);
/**
 * The trunk goes on for 6 units below 0, so that ground painted afterwards hides its end.
 */
const pine = (fill: string) =>
  path('M0 -30l5 11h-2.5l5 10h-3l5 9h-8.5v6h-2v-6h-8.5l5 -9h-3l5 -10h-2.5z', fill);
const cloud = (fill: string) =>
  path('M-14 0a4 4 0 0 1 2 -7a7 7 0 0 1 13 -3a5.5 5.5 0 0 1 9 3a3.6 3.6 0 0 1 3 7z', fill, 'opacity=".45"');
/**
 * The leaves come in pairs at -40, -5 and 30 degrees. The transform works from right to left: a
 * leaf is turned, mirrored if its number is odd, then lifted to the top of the trunk.
 */
const palm = (fill: string) =>
  line('M0 4q3 -14 0 -28', fill, 1.5) +
  repeat(6, (leaf) =>
    path(
      'M0 0q7 -7 15 1q-8 -3 -15 -1z',
      fill,
      `transform="translate(0 -24) scale(${leaf % 2 ? -1 : 1} 1) rotate(${Math.floor(leaf / 2) * 35 - 40})"`,
    ),
  );
const camel = (fill: string) =>
  path('M-6 -6q1 -5 4 -5q3 0 4 3q2 1 2.5 -3q.5 -2 3.5 -.5v1h-1.8q0 5 -3.7 5.5v7h-1v-6h-5.5l-.5 6h-1z', fill);

/**
 * Nine strokes, 2.6 units apart, that fade from an opacity of 0.7 to 0.14. Callers pass the x of
 * the sun, so they read as its reflection.
 */
const ripples = (s: Stage, level: number, x: number) =>
  repeat(9, (row) => {
    const half = s.unit * (3 + s.random() * 13);
    return line(
      `M${x - half} ${s.height * level + (row + 1) * s.unit * 2.6}h${half * 2}`,
      s.light,
      s.unit * 0.6,
      `opacity="${0.7 - row * 0.07}"`,
    );
  });

const skyline = (s: Stage, level: number, tall: number, fill: string, lit: number) =>
  across(s, 11, (x) => {
    const floors = Math.round(tall * (0.35 + s.random() * 0.65));
    // Three panes to a floor, from the bottom up: pane 4 is the middle one of the second floor, at
    // 4.2, -6. Each pane spends a draw even when `lit` is 0, so changing `lit` does not shift the
    // houses that follow.
    const windows = repeat(floors * 3, (pane) =>
      s.random() < lit ? rect(1.3 + (pane % 3) * 2.9, -2 - Math.floor(pane / 3) * 4, 1.5, 2, s.light) : '',
    );
    // The block is 200 units tall whatever its floors, so it runs on down behind the layers in
    // front and leaves no gap.
    return at(x, s.height * level, s.unit, rect(0, -floors * 4 - 1, 10.2, 200, fill) + windows);
  });

/**
 * The tip is 40 above the level and the foot 80 below it, before scaling, so neighbours about 38
 * units apart run into one another as a chain.
 */
const range = (s: Stage, level: number, tall: number, fill: string) =>
  across(s, 38, (x) =>
    at(
      x + s.random() * s.unit * 14,
      s.height * level,
      s.unit * tall * (0.7 + s.random() * 0.5),
      path('M-90 80L0 -40L90 80z', fill) +
        path('M0 -40l10 13.3l-5 -2l-4 5l-4 -5l-7 2z', s.light, 'opacity=".85"') +
        path('M0 -40L90 80H14z', s.dark, 'opacity=".2"'),
    ),
  );

/**
 * Each scene is painted from back to front, and its terms are evaluated in that same order. Moving
 * a term changes both what covers what and which random numbers it gets.
 */
const SCENES = {
  coast: (s) =>
    sun(s, 0.44) +
    ground(s, 0.52, s.far) +
    ripples(s, 0.52, s.width - s.x) +
    at(
      s.x,
      s.height * 0.58,
      s.unit,
      path('M0 -41L-120 -62v34zM0 -41L120 -62v34z', s.light, 'opacity=".22"') +
        path('M-6 0l2.5 -37h7L6 0z', '#fdf6e8') +
        path(
          'M-5.3 -10l.5 -7h9.6l.5 7zM-4.3 -25l.5 -6h7.6l.5 6zM-5 -38.5h10v2h-10zM-4.5 -44l4.5 -5l4.5 5z',
          s.near,
        ) +
        rect(-3, -44, 6, 5.5, s.light) +
        path('M-48 60l18 -44l12 -6l7 -10h22l8 9l14 8l16 43z', s.dark),
    ) +
    land(s, 0.76, 3, s.dark),
  // The camels stand 17 units apart on a ridge that swings by just 1 unit; a wilder one would
  // leave them floating or sunk. The palm takes the other side: with `s.x` in the left half it
  // goes to 0.86 of the width.
  desert: (s) =>
    sun(s, 0.32) +
    land(s, 0.48, 7, s.far) +
    land(s, 0.61, 1, s.near) +
    repeat(3, (index) => at(s.x + (index - 1) * s.unit * 17, s.height * 0.615, s.unit * 1.1, camel(s.dark))) +
    land(s, 0.72, 6, s.dark) +
    at(s.width * (s.x < s.width / 2 ? 0.86 : 0.14), s.height * 0.76, s.unit * 1.5, palm(s.dark)),
  city: (s) =>
    specks(s, 40, 0.4) +
    sun(s, 0.22) +
    skyline(s, 0.6, 12, s.far, 0) +
    skyline(s, 0.7, 10, s.near, 0.3) +
    skyline(s, 0.82, 5, s.dark, 0.12),
  // The ring is drawn in two halves, the upper before the planet and the lower after it, so it
  // seems to pass around. The ground is an oval centred below the picture: 1.1 minus 0.46 puts its
  // crest at 0.64 of the height, just above the feet of the figure at 0.645.
  space: (s) =>
    rect(0, 0, s.width, s.height, s.dark, 'opacity=".72"') +
    specks(s, 160, 1) +
    at(
      s.width - s.x,
      s.height * 0.32,
      s.unit * (0.8 + s.random() * 0.5),
      `<g transform="rotate(${s.random() * 60 - 30})">${
        line('M-42 0a42 9 0 0 1 84 0', s.light, 2.5) +
        circle(0, 0, 24, s.far) +
        path('M0 -24a24 24 0 0 1 0 48a34 34 0 0 0 0 -48z', s.near) +
        line('M-42 0a42 9 0 0 0 84 0', s.light, 2.5)
      }</g>`,
    ) +
    oval(s.x, s.height * 1.1, s.width, s.height * 0.46, s.near) +
    at(s.x, s.height * 0.645, s.unit * 1.2, figure(s.light)),
  forest: (s) =>
    sun(s, 0.26) +
    [s.far, s.near, s.dark]
      .map((fill, row) => {
        const level = 0.52 + row * 0.13;
        // Closer rows have fewer and bigger trees: one every 11, 20 and 29 units, at scales that
        // start from 0.7, 1 and 1.3.
        const trees = across(s, 11 + row * 9, (x) =>
          at(
            x + s.random() * s.unit * 8,
            s.height * level,
            s.unit * (0.7 + row * 0.3 + s.random() * 0.5),
            pine(fill),
          ),
        );
        return trees + ground(s, level, fill);
      })
      .join('') +
    specks(s, 24, 0.8),
  peaks: (s) =>
    sun(s, 0.2) +
    range(s, 0.48, 0.9, s.far) +
    range(s, 0.66, 0.8, s.near) +
    land(s, 0.72, 1, s.dark) +
    at(s.x, s.height * 0.73, s.unit * 1.2, figure(s.dark)),
  // Nine circles at steps of 0.7 radians go once round the crown, as 9 times 0.7 is about two pi.
  // Each fruit turns by 2.4 radians while its distance grows, which spreads them in a spiral
  // without visible rows.
  orchard: (s) =>
    sun(s, 0.24) +
    land(s, 0.54, 6, s.far) +
    land(s, 0.63, 4, s.near) +
    at(
      s.x,
      s.height * 0.72,
      s.unit * 1.15,
      line('M0 4v-30m0 14l-9 -11m9 7l9 -10', s.dark, 3) +
        repeat(9, (leaf) => circle(Math.cos(leaf * 0.7) * 14, -38 + Math.sin(leaf * 0.7) * 9, 10.5, s.dark)) +
        repeat(11, (fruit) =>
          oval(
            Math.cos(fruit * 2.4) * (6 + fruit * 1.3),
            -38 + Math.sin(fruit * 2.4) * (4 + fruit),
            1.7,
            2.1,
            s.light,
          ),
        ),
    ) +
    land(s, 0.72, 1, s.dark) +
    at(s.width - s.x, s.height * 0.73, s.unit * 1.2, figure(s.dark)),
  // The shafts of light widen from 9 units at the top to 22 at the foot. The animal stays in the
  // middle, so `s.x` only decides which way it faces: it is drawn looking left, and a scale of -1
  // turns it round.
  deep: (s) =>
    rect(0, 0, s.width, s.height, s.near, 'opacity=".55"') +
    across(s, 26, (x) =>
      path(`M${x} 0h${s.unit * 9}L${x - s.unit * 8} ${s.height}h${-s.unit * 22}z`, s.light, 'opacity=".08"'),
    ) +
    specks(s, 50, 0.8) +
    at(
      s.width / 2,
      s.height * (0.3 + s.random() * 0.1),
      s.unit,
      `<g transform="scale(${s.x < s.width / 2 ? 1 : -1} 1) rotate(${s.random() * 30 - 15})">${
        path(
          'M-38 0q0 -14 20 -14q22 0 38 10q7 3 10 -4l-5 -9q7 1 9 6q4 -4 10 -3l-8 8q-4 20 -34 20l3 10q-9 -2 -13 -10q-30 0 -30 -14z',
          s.dark,
        ) +
        circle(-25, -1, 1.2, s.light) +
        line('M-37 4q10 4 20 2', s.far, 0.7)
      }</g>`,
    ) +
    across(s, 9, (x) =>
      at(x, s.height * 0.8, s.unit * (0.5 + s.random()), line('M0 4q-5 -9 0 -15t0 -13', s.near, 2)),
    ) +
    land(s, 0.77, 3, s.dark),
  oldTown: (s) =>
    specks(s, 40, 0.4) +
    sun(s, 0.24) +
    [s.far, s.near, s.dark]
      .map((fill, row) =>
        across(s, 17, (x) => {
          const lot = s.random();
          const dome = path('M2 1q-2 -9 6.5 -13q8.5 4 6.5 13z', fill);
          const tower = path('M6 1v-18h-1v-2h2v-5l1.5 -5l1.5 5v5h2v2h-1v18z', fill);
          const battlements = repeat(4, (tooth) => path(`M${tooth * 4.3} .5l2.1 -3.5l2.1 3.5z`, fill));
          // The farthest row has index 0, so it gets no doors and spends no draw on them.
          const door = row && s.random() < 0.7 ? path('M6.5 11v-4q2 -4 4 0v4z', s.light) : '';
          // The front row has no towers, so the lots for them fall through to the domes: 0.1 is a
          // tower in row 1 but a dome in row 2.
          const roof = lot < 0.2 && row < 2 ? tower : lot < 0.45 ? dome : battlements;
          // Each row moves 6 units further left, so that houses do not line up. `across` draws one
          // past the right edge, which makes up for the shift of at most 12 units.
          return at(
            x - row * s.unit * 6,
            s.height * (0.46 + row * 0.11) + s.random() * s.unit * 8,
            s.unit,
            rect(0, 0, 17.3, 200, fill) + roof + door,
          );
        }),
      )
      .join(''),
  // An arch is 30.4 wide at steps of 30, so neighbours overlap and no seam shows in the deck.
  bridge: (s) =>
    sun(s, 0.28) +
    skyline(s, 0.62, 6, s.far, 0.1) +
    ground(s, 0.64, s.near) +
    ripples(s, 0.64, s.width - s.x) +
    across(s, 30, (x) =>
      at(x, s.height * 0.52, s.unit, path('M-.2 0h30.4v70h-3.2v-52a12 12 0 0 0 -24 0v52h-3.2z', s.dark)),
    ) +
    repeat(2, (car) =>
      at(
        s.x + (car - 1) * s.unit * 23,
        s.height * 0.52,
        s.unit,
        rect(0, -9.5, 22, 9, s.dark, 'rx="2"') +
          repeat(4, (pane) => rect(2 + pane * 4.8, -7.5, 3.4, 3.4, s.light)),
      ),
    ),
  // Everything hangs on the point where the road vanishes, with the sun above it. The squares give
  // the perspective: the poles stand 8, 13, 28 and 53 units to the side and grow from a scale of
  // 0.3 to 1.35.
  road: (s) =>
    sun(s, 0.38, s.x) +
    land(s, 0.45, 5, s.far) +
    ground(s, 0.5, s.near) +
    at(
      s.x,
      s.height * 0.5,
      s.unit,
      path('M-1 0h2L80 90H-80z', s.dark) +
        path('M-.1 2h.2l.2 4h-.6zM-.4 9h.8l.3 7h-1.4z', s.light) +
        repeat(4, (pole) =>
          at(
            8 + pole * pole * 5,
            2 + pole * pole * 2,
            0.3 + pole * 0.35,
            line('M0 0v-24m-4 3h8', s.dark, 0.9),
          ),
        ) +
        path('M-10 30v-6l3 -6h14l3 6v6h-3v-2h-14v2z', s.far) +
        path('M-6 19.5h12l2 4h-16zM-9 25h4v1.5h-4zM5 25h4v1.5h-4z', s.light),
    ),
  house: (s) =>
    specks(s, 50, 0.5) +
    sun(s, 0.24) +
    land(s, 0.56, 6, s.far) +
    across(s, 15, (x) => at(x, s.height * 0.68, s.unit * (0.5 + s.random() * 0.4), pine(s.near))) +
    ground(s, 0.67, s.near) +
    at(
      s.x,
      s.height * 0.7,
      s.unit * 1.1,
      path('M-18 6v-34h-4l22 -20l9 8v-7h5v11.5l8 7.5h-4v34z', s.dark) +
        circle(0, -35, 3, s.light) +
        repeat(6, (pane) =>
          rect(
            -13 + (pane % 3) * 10.5,
            -24 + Math.floor(pane / 3) * 11,
            5,
            7,
            s.random() < 0.6 ? s.light : s.near,
          ),
        ),
    ) +
    land(s, 0.71, 2, s.dark),
  // Balloon 0 is the big one at `s.x`; the other two hang 13 units to the left and right of the
  // mirrored x.
  sky: (s) =>
    sun(s, 0.58) +
    repeat(6, () =>
      at(
        s.random() * s.width,
        s.height * (0.1 + s.random() * 0.5),
        s.unit * (0.7 + s.random()),
        cloud('#ffffff'),
      ),
    ) +
    repeat(3, (index) =>
      at(
        index ? s.width - s.x + (index - 1.5) * s.unit * 26 : s.x,
        s.height * [0.3, 0.14, 0.4][index],
        s.unit * [1.1, 0.4, 0.55][index],
        path('M-4 22C-30 0 -18 -22 0 -22S30 0 4 22z', s.near) +
          path('M-2 22C-14 0 -9 -22 0 -22S14 0 2 22z', s.light) +
          path('M-.7 22C-5 0 -3 -22 0 -22S5 0 .7 22z', s.far) +
          line('M-4 22l1.5 6m6.5 -6l-1.5 6', s.dark, 0.5) +
          rect(-3, 28, 6, 4, s.dark),
      ),
    ) +
    land(s, 0.67, 5, s.near) +
    land(s, 0.76, 4, s.dark),
  stage: (s) =>
    ground(s, 0, s.dark) +
    at(
      s.width / 2,
      s.height * 0.62,
      s.unit,
      path('M-3 -110h6L26 0h-52z', s.light, 'opacity=".35"') +
        oval(0, 0, 26, 5, s.light) +
        at(s.random() * 16 - 8, 0, 2.4, figure(s.dark)),
    ) +
    repeat(10, (fold) => {
      // Five pairs of folds, from 0.36 of the width down to 0.08. The widest come first, or they
      // would cover the others.
      const reach = s.width * (0.36 - Math.floor(fold / 2) * 0.07);
      const side = fold % 2 ? `transform="translate(${s.width} 0) scale(-1 1)"` : '';
      return path(
        `M0 0H${reach}Q${reach} ${s.height * 0.35} ${reach * 0.35} ${s.height * 0.5}L${reach * 0.5} ${s.height * 0.68}H0z`,
        fold % 4 < 2 ? s.far : s.near,
        side,
      );
    }) +
    across(s, 14, (x) => circle(x, 0, s.unit * 8, s.near)),
} satisfies Record<string, (stage: Stage) => string>;

export type SceneName = keyof typeof SCENES;

/** What else there is to see where a scene plays: a title's backdrop is not its poster again. */
export const NEARBY: Record<SceneName, SceneName> = {
  coast: 'sky',
  desert: 'oldTown',
  city: 'bridge',
  space: 'peaks',
  forest: 'house',
  peaks: 'road',
  orchard: 'house',
  deep: 'coast',
  oldTown: 'desert',
  bridge: 'city',
  road: 'desert',
  house: 'orchard',
  sky: 'peaks',
  stage: 'city',
};

export interface Shot {
  scene: SceneName;
  /** Chooses the colours. */
  look: number;
  /** Chooses everything else. */
  seed: number;
  width: number;
  height: number;
}

/** Water and space turn muddy in the warm colours. */
const COOL = [1, 3, 4, 6, 7, 10].map((index) => PALETTES[index]);

export function drawScene({ scene, look, seed, width, height }: Shot): string {
  const palettes = scene === 'deep' || scene === 'space' ? COOL : PALETTES;
  // The remainder lets a look be any whole number from 0 up: 1407 takes palette 10 of the eleven,
  // or 3 of the six cool ones, counted from 0.
  const [top, foot, light, far, near, dark] = palettes[look % palettes.length];
  const random = chance(seed);
  // The main thing stands 8 to 22% of the width off the middle: on a picture 500 wide, between 140
  // and 210 or between 290 and 360.
  const x = width * (0.5 + (random() < 0.5 ? -1 : 1) * (0.08 + random() * 0.14));
  const stage = { width, height, unit: Math.min(width, height) / 100, x, light, far, near, dark, random };
  // The foot colour is given twice, so the blend is over half way down and the rest stays even.
  const [sky, skyFill] = blend([top, foot, foot]);
  // The foot darkens, so that a title can stand on it.
  const [shade, shadeFill] = blend([`${dark}00`, `${dark}dd`, dark]);
  const picture = rect(0, 0, width, height, skyFill) + SCENES[scene](stage);
  // The shade ends at 1.01 of the height, a little past the edge, so no unshaded line is left
  // there.
  return svg(width, height, picture + rect(0, height * 0.66, width, height * 0.35, shadeFill), sky + shade);
}
