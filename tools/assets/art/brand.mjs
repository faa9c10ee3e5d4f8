// The name in one even line, and the comma that closes it: the talk goes on.
const line = (d) =>
  `<path d="${d}" fill="none" stroke="#fff" stroke-width="39" stroke-linecap="round" stroke-linejoin="round"/>`;

const z = line('M31 66H166L29 202H172');
const e = line('M258 148 402 122A76 68 0 1 0 376 186');
const m = line('M487 202V122A53 56 0 0 1 593 122V202M593 122A53 56 0 0 1 699 122V202');
const b = line('M783 25V134A76 68 0 1 0 935 134A76 68 0 1 0 783 134');
const comma =
  '<path fill="#fff" d="M1034 145c25 0 41 18 41 42 0 28-21 46-51 50-9 1-12-9-4-13 8-4 13-8 15-14-22 1-38-13-38-32 0-18 15-33 37-33z"/>';

const wide = (content) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1082 240">${content}</svg>`;

export const brand = {
  'brand/HeaderWordmark.png': { svg: wide(z + e + m + b), width: 1082, silhouette: true },
  'brand/HeaderWordmarkDot.png': { svg: wide(comma), width: 1082, silhouette: true },
};
