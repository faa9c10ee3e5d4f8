/*
 * Builds flat portraits on a field of 200 by 200 from a small description of each person. A
 * hairstyle is split into a part behind the head and a part in front of it, kept in two tables
 * under the same key. portrait() paints the layers from back to front, with the face between the
 * two parts. All shapes use fixed coordinates around a face centred at 100, 93, so moving the face
 * means moving hair, beard and glasses as well.
 */
import { blend, circle, line, oval, path, repeat, svg } from './svg';

/**
 * A new style must get an entry in "inFront", which the type demands. One in "behind" is needed
 * only if something shows around the head.
 */
type Hair = 'long' | 'short' | 'curls' | 'bun' | 'scarf' | 'headcloth' | 'waves';

export interface Portrait {
  hair: Hair;
  /**
   * For "scarf" and "headcloth" this is the colour of the cloth.
   */
  hairColor: string;
  skin: string;
  shirt: string;
  /**
   * The two ends of the gradient behind the person, in the order blend() takes them.
   */
  background: [string, string];
  glasses?: boolean;
  /** Its colour. */
  beard?: string;
}

/**
 * Shared by eyes, brows, glasses, the bands of the headcloth and, faintly, the shadow under the
 * chin.
 */
const INK = '#2b2326';

/**
 * "short" has no entry, as nothing of it shows behind the head; portrait() then adds an empty
 * text.
 */
const behind: Partial<Record<Hair, (color: string) => string>> = {
  long: (color) => path('M58 88 q0 -52 42 -52 q42 0 42 52 l8 70 q-50 22 -100 0z', color),
  waves: (color) =>
    path('M56 92 q-4 -58 44 -58 q48 0 44 58 q10 18 0 34 q-44 16 -88 0 q-10 -16 0 -34z', color),
  // Reaches from 17 to 55, so the face and the front hair cover its lower part and only the knot
  // stands out above.
  bun: (color) => circle(100, 36, 19, color),
  // Falls wide over the shoulders. The shirt is painted later and hides its lower middle, which
  // the front part of the scarf then covers again.
  scarf: (color) =>
    path('M52 92 q0 -60 48 -60 q48 0 48 60 q4 44 22 74 q-70 30 -140 0 q18 -30 22 -74z', color),
  headcloth: (color) => path('M54 84 q-2 -50 46 -50 q48 0 46 50 l14 84 q-60 14 -120 0z', color),
  curls: (color) =>
    repeat(11, (index) => {
      // Half a circle over the top of the head, since y grows downwards. Dividing by 10 puts the
      // eleven curls on both ends too: the first at 62, 82, the sixth at 100, 42 and the last at
      // 138, 82.
      const angle = Math.PI + (index / 10) * Math.PI;
      return circle(100 + Math.cos(angle) * 38, 82 + Math.sin(angle) * 40, 15, color);
    }),
};

const inFront: Record<Hair, (color: string) => string> = {
  long: (color) => path('M63 84 q2 -42 37 -42 q35 0 37 42 q-12 -22 -34 -25 q-26 4 -40 25z', color),
  waves: (color) => path('M63 86 q-2 -46 40 -45 q36 2 34 45 q-8 -24 -46 -28 q-16 8 -28 28z', color),
  short: (color) =>
    path('M63 82 q-6 -44 38 -45 q44 0 36 45 q-6 -16 -12 -20 q-28 4 -48 -3 q-10 8 -14 23z', color),
  bun: (color) => path('M63 84 q0 -42 37 -42 q37 0 37 42 q-10 -22 -37 -24 q-27 2 -37 24z', color),
  // Six curls in a flat arch: the outer ones sit at a height of 56, the middle ones about 7
  // higher.
  curls: (color) =>
    repeat(6, (index) => circle(72 + index * 11, 56 - Math.sin((index / 5) * Math.PI) * 7, 11, color)),
  // The second outline is the opening for the face, and "evenodd" turns it into a hole; without
  // that the cloth would cover the face. The hole runs from 69 to 131 and the face from 66 to 134,
  // so the cloth overlaps its edges and leaves no gap.
  scarf: (color) =>
    path(
      'M62 98 q-6 -56 38 -56 q44 0 38 56 q2 20 -10 34 l24 16 q-52 22 -104 0 l24 -16 q-12 -14 -10 -34z M69 92 q0 34 31 40 q31 -6 31 -40 q0 -36 -31 -36 q-31 0 -31 36z',
      color,
      'fill-rule="evenodd"',
    ),
  // The two dark bands come after the cloth, or it would hide them.
  headcloth: (color) =>
    path('M62 84 q-2 -44 38 -44 q40 0 38 44 q-12 -20 -38 -20 q-26 0 -38 20z', color) +
    line('M62 66 q38 -22 76 0', INK, 6) +
    line('M61 75 q39 -22 78 0', INK, 5),
};

export function portrait({ hair, hairColor, skin, shirt, background, glasses, beard }: Portrait): string {
  // The definition goes into svg() as its last argument, and the fill refers to it.
  const [definition, fill] = blend(background);
  // The order of the parts is the order of painting. The neck and its shadow come before the face,
  // which hides their upper ends. The beard comes before the mouth, which turns pale on it to stay
  // visible. The glasses lie over the eyes but under the front hair.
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

/**
 * The key becomes the picture's name in the folder "people", so renaming one here renames its
 * file. Leaving out "beard" or "glasses" simply leaves out that layer.
 */
export const PORTRAITS: Record<string, Portrait> = {
  layla_n: {
    hair: 'waves',
    hairColor: '#4a2b23',
    skin: '#e3b08c',
    shirt: '#e2574c',
    background: ['#ffd9a0', '#f5a25d'],
  },
  reem_sings: {
    hair: 'long',
    hairColor: '#1f1719',
    skin: '#dba57f',
    shirt: '#be185d',
    background: ['#ffe0ec', '#f08fb4'],
  },
  abu_salem: {
    hair: 'headcloth',
    hairColor: '#f7f3ec',
    skin: '#bf8a63',
    shirt: '#efe9dc',
    background: ['#e6d9bd', '#b39a6b'],
    beard: '#d8d4cf',
    glasses: true,
  },
  faisal_m: {
    hair: 'curls',
    hairColor: '#231a18',
    skin: '#cf9870',
    shirt: '#4338ca',
    background: ['#e0dcff', '#a49bf0'],
    beard: '#231a18',
  },
  lina_park: {
    hair: 'bun',
    hairColor: '#211a1c',
    skin: '#f0cfae',
    shirt: '#ca8a04',
    background: ['#fdf3c4', '#ecd06a'],
    glasses: true,
  },
  sami_waves: {
    hair: 'curls',
    hairColor: '#2d211f',
    skin: '#c98f66',
    shirt: '#2f7f86',
    background: ['#bfe6e4', '#6fb7bd'],
  },
  noura_k: {
    hair: 'scarf',
    hairColor: '#7c5aa6',
    skin: '#edc09c',
    shirt: '#5c3f84',
    background: ['#f3d7ee', '#c9a0d8'],
  },
  tariq_b: {
    hair: 'headcloth',
    hairColor: '#f7f3ec',
    skin: '#c68d62',
    shirt: '#fbfaf6',
    background: ['#b7d3b0', '#5f8f6a'],
    beard: '#2b2220',
  },
  maya_rose: {
    hair: 'bun',
    hairColor: '#8a3d2a',
    skin: '#f1c8a8',
    shirt: '#f0a6b5',
    background: ['#fde3e4', '#f2a9b0'],
  },
  omar_dunes: {
    hair: 'short',
    hairColor: '#2a1d1a',
    skin: '#b57a52',
    shirt: '#d99a3b',
    background: ['#ffe7b8', '#e0ad62'],
    beard: '#2a1d1a',
  },
  hind_s: {
    hair: 'scarf',
    hairColor: '#2f6f6a',
    skin: '#d9a57c',
    shirt: '#1f4f4b',
    background: ['#d5ecdf', '#8cc3a9'],
    glasses: true,
  },
  yousef_q: {
    hair: 'short',
    hairColor: '#3b2a24',
    skin: '#d6a078',
    shirt: '#3c5a99',
    background: ['#cfdcf5', '#8aa5dc'],
    glasses: true,
  },
  clara_mint: {
    hair: 'long',
    hairColor: '#e0b35a',
    skin: '#f6d3b8',
    shirt: '#58a68f',
    background: ['#d8f3e6', '#8ed1b2'],
  },
  jonas_reed: {
    hair: 'short',
    hairColor: '#b5683a',
    skin: '#f3c9a9',
    shirt: '#4b5563',
    background: ['#e3e7ee', '#a9b4c6'],
    beard: '#b5683a',
  },
  rami_new: {
    hair: 'curls',
    hairColor: '#5b3b2a',
    skin: '#d7a27a',
    shirt: '#f2c14e',
    background: ['#fff0c9', '#f1cb72'],
  },
  dana_shut: {
    hair: 'long',
    hairColor: '#241a20',
    skin: '#e0ad88',
    shirt: '#8f4a6b',
    background: ['#ecd3dd', '#b98aa0'],
  },
  zemb_house: {
    hair: 'waves',
    hairColor: '#c92512',
    skin: '#e8b894',
    shirt: '#2a292e',
    background: ['#ffe2da', '#f0503a'],
  },
};
