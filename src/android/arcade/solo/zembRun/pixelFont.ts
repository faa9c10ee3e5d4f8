// A font of three by five pixels with the letters that the score bar needs.
import type { Sink } from './sink';

const GLYPHS: Record<string, string> = {
  '0': '### #.# #.# #.# ###',
  '1': '.#. ##. .#. .#. ###',
  '2': '### ..# ### #.. ###',
  '3': '### ..# .## ..# ###',
  '4': '#.# #.# ### ..# ..#',
  '5': '### #.. ### ..# ###',
  '6': '### #.. ### #.# ###',
  '7': '### ..# ..# .#. .#.',
  '8': '### #.# ### #.# ###',
  '9': '### #.# ### ..# ###',
  '+': '... .#. ### .#. ...',
  '-': '... ... ### ... ...',
  ':': '... .#. ... .#. ...',
  B: '##. #.# ##. #.# ##.',
  C: '### #.. #.. #.. ###',
  D: '##. #.# #.# #.# ##.',
  E: '### #.. ##. #.. ###',
  I: '### .#. .#. .#. ###',
  L: '#.. #.. #.. #.. ###',
  M: '#.# ### #.# #.# #.#',
  N: '##. #.# #.# #.# #.#',
  O: '### #.# #.# #.# ###',
  R: '##. #.# ##. #.# #.#',
  T: '### .#. .#. .#. .#.',
  W: '#.# #.# #.# ### ###',
  X: '#.# #.# .#. #.# #.#',
  Z: '### ..# .#. #.. ###',
};

/** For each character its lit pixels: the row times 3 plus the column. */
const PIXELS = new Map(
  Object.entries(GLYPHS).map(([character, glyph]) => [
    character,
    [...glyph.replaceAll(' ', '')].flatMap((pixel, at) => (pixel === '#' ? [at] : [])),
  ]),
);

const ADVANCE = 4;

export const textWidth = (text: string): number => ADVANCE * text.length - 1;

export function drawText(sink: Sink, text: string, x: number, y: number, rgb: number, alpha = 1): void {
  const letters = text.toUpperCase();
  const { dot = 1 } = sink;
  // From half a pixel on, dots would be rounded to either side and cover each other.
  const left = Math.round(x / dot);
  const top = Math.round(y / dot);
  for (let i = 0; i < letters.length; i += 1)
    for (const at of PIXELS.get(letters[i]) ?? [])
      sink(dot * (left + ADVANCE * i + (at % 3)), dot * (top + Math.floor(at / 3)), dot, dot, rgb, alpha);
}
