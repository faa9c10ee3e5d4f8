/*
 * Draws a head and shoulders as SVG on a square of 200 by 200. `strangerNumber` turns a number
 * into a description, and `portrait` turns a description into markup. The pieces are painted from
 * back to front: background, hair behind the head, body, face, then hair in front. A hairstyle is
 * therefore split over two tables, whose paths are fitted to one head, an oval around 100, 93;
 * moving the head means moving them too.
 */
import { chance, oneOf } from '../chance';
import { blend, circle, line, oval, path, repeat, svg } from './svg';

type Hair = 'long' | 'short' | 'curls' | 'bun' | 'scarf' | 'headcloth' | 'waves';

export interface Portrait {
  hair: Hair;
  hairColor: string;
  skin: string;
  shirt: string;
  background: [string, string];
  glasses?: boolean;
  /** Its colour. */
  beard?: string;
}

const INK = '#2b2326';

/**
 * `short` has no entry here, so `portrait` puts an empty string in its place.
 */
const behind: Partial<Record<Hair, (color: string) => string>> = {
  long: (color) => path('M58 88 q0 -52 42 -52 q42 0 42 52 l8 70 q-50 22 -100 0z', color),
  waves: (color) =>
    path('M56 92 q-4 -58 44 -58 q48 0 44 58 q10 18 0 34 q-44 16 -88 0 q-10 -16 0 -34z', color),
  bun: (color) => circle(100, 36, 19, color),
  scarf: (color) =>
    path('M52 92 q0 -60 48 -60 q48 0 48 60 q4 44 22 74 q-70 30 -140 0 q18 -30 22 -74z', color),
  headcloth: (color) => path('M54 84 q-2 -50 46 -50 q48 0 46 50 l14 84 q-60 14 -120 0z', color),
  curls: (color) =>
    repeat(11, (index) => {
      // The angle runs from pi to two pi, which is the upper half because y grows downwards: curl
      // 0 lands at 62, 82, curl 5 at 100, 42 and curl 10 at 138, 82.
      const angle = Math.PI + (index / 10) * Math.PI;
      return circle(100 + Math.cos(angle) * 38, 82 + Math.sin(angle) * 40, 15, color);
    }),
};

/**
 * Painted last, over the face and the glasses. Every style needs an entry, because `portrait`
 * calls this one without a check.
 */
const inFront: Record<Hair, (color: string) => string> = {
  long: (color) => path('M63 84 q2 -42 37 -42 q35 0 37 42 q-12 -22 -34 -25 q-26 4 -40 25z', color),
  waves: (color) => path('M63 86 q-2 -46 40 -45 q36 2 34 45 q-8 -24 -46 -28 q-16 8 -28 28z', color),
  short: (color) =>
    path('M63 82 q-6 -44 38 -45 q44 0 36 45 q-6 -16 -12 -20 q-28 4 -48 -3 q-10 8 -14 23z', color),
  bun: (color) => path('M63 84 q0 -42 37 -42 q37 0 37 42 q-10 -22 -37 -24 q-27 2 -37 24z', color),
  curls: (color) =>
    repeat(6, (index) => circle(72 + index * 11, 56 - Math.sin((index / 5) * Math.PI) * 7, 11, color)),
  // The second outline is the opening for the face: the even-odd rule makes it a hole, where a
  // plain fill could cover the face.
  scarf: (color) =>
    path(
      'M62 98 q-6 -56 38 -56 q44 0 38 56 q2 20 -10 34 l24 16 q-52 22 -104 0 l24 -16 q-12 -14 -10 -34z M69 92 q0 34 31 40 q31 -6 31 -40 q0 -36 -31 -36 q-31 0 -31 36z',
      color,
      'fill-rule="evenodd"',
    ),
  headcloth: (color) =>
    path('M62 84 q-2 -44 38 -44 q40 0 38 44 q-12 -20 -38 -20 q-26 0 -38 20z', color) +
    line('M62 66 q38 -22 76 0', INK, 6) +
    line('M61 75 q39 -22 78 0', INK, 5),
};

export function portrait({ hair, hairColor, skin, shirt, background, glasses, beard }: Portrait): string {
  // The fill only refers to the gradient by its id, so the definition has to go into the same svg.
  const [definition, fill] = blend(background);
  return svg(
    200,
    200,
    path('M0 0H200V200H0z', fill) +
      (behind[hair]?.(hairColor) ?? '') +
      path('M30 200 q4 -46 50 -50 h40 q46 4 50 50z', shirt) +
      path('M86 120 h28 v26 q-14 14 -28 0z', skin) +
      path('M86 126 q14 16 28 0 v8 q-14 12 -28 0z', INK, 'opacity="0.12"') +
      oval(100, 93, 34, 40, skin) +
      (beard
        ? path('M66 94 q2 42 34 42 q32 0 34 -42 q-6 16 -16 18 q-18 -8 -36 0 q-10 -2 -16 -18z', beard)
        : '') +
      circle(78, 104, 7, '#e8765c', 'opacity="0.28"') +
      circle(122, 104, 7, '#e8765c', 'opacity="0.28"') +
      oval(87, 92, 3.4, 4.4, INK) +
      oval(113, 92, 3.4, 4.4, INK) +
      line('M80 82 q7 -5 13 -1 M107 81 q6 -4 13 1', INK, 2.6) +
      line('M89 113 q11 10 22 0', beard ? '#fff4ea' : '#a8443f', 3.4) +
      (glasses
        ? `<g fill="none" stroke="${INK}" stroke-width="2.6"><circle cx="86" cy="92" r="11"/><circle cx="114" cy="92" r="11"/><path d="M97 91h6"/></g>`
        : '') +
      inFront[hair](hairColor),
    definition,
  );
}

const SKINS = ['#f3cfb3', '#e3b08c', '#cf9870', '#bf8a63', '#8d5a3c'];
const HAIR_COLORS = ['#1f1719', '#4a2b23', '#8a4b2a', '#b9b4ad'];
const SHIRTS = ['#e2574c', '#0e7490', '#4338ca', '#3f6212', '#b45309', '#334155'];
const BACKGROUNDS: Portrait['background'][] = [
  ['#ffd9a0', '#f5a25d'],
  ['#ffe0ec', '#f08fb4'],
  ['#e0dcff', '#a49bf0'],
  ['#d5f2ea', '#7cc6b4'],
  ['#dcecff', '#8db6ea'],
];

/** Somebody drawn by lot: a woman for an even number, a man for an odd one. */
export function strangerNumber(number: number): Portrait {
  // The draws happen in the order in which they are written, so a new one in between changes what
  // existing numbers get after it.
  const random = chance(number);
  // The ids from `castOf` have the same parity: odd for its names of men.
  const isMan = number % 2 === 1;
  const hair = oneOf<Hair>(isMan ? ['short', 'short', 'curls'] : ['long', 'bun', 'waves', 'scarf'], random);
  const hairColor = oneOf(hair === 'scarf' ? SHIRTS : HAIR_COLORS, random);
  return {
    hair,
    hairColor,
    skin: oneOf(SKINS, random),
    shirt: oneOf(SHIRTS, random),
    background: oneOf(BACKGROUNDS, random),
    glasses: random() < 0.2,
    beard: isMan && random() < 0.5 ? hairColor : undefined,
  };
}
