/** Small pieces to draw with, for the catalogue's pictures and those of `tools/assets`. */

let gradients = 0;

/** A vertical blend (or a round one), as [definition, reference]. */
export function blend(colors: string[], kind: 'linear' | 'radial' = 'linear'): [string, string] {
  // The count is shared by the whole module, so two gradients in one drawing never have the same
  // id. It also means that the markup of a repeated drawing differs in its ids, though not in its
  // shapes.
  const id = `b${gradients++}`;
  // Three colours land at 0, 0.5 and 1. At least two are needed, since the offsets divide by one
  // less than their number.
  const stops = colors
    .map((color, index) => `<stop offset="${index / (colors.length - 1)}" stop-color="${color}"/>`)
    .join('');
  const shape = kind === 'linear' ? 'x1="0" y1="0" x2="0" y2="1"' : '';
  return [`<${kind}Gradient id="${id}" ${shape}>${stops}</${kind}Gradient>`, `url(#${id})`];
}

export const rect = (x: number, y: number, width: number, height: number, fill: string, more = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}" ${more}/>`;
export const circle = (x: number, y: number, radius: number, fill: string, more = '') =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" ${more}/>`;
/**
 * Unlike those of `rect`, this width and height are radii: 34 and 40 give an oval 68 wide and 80
 * tall.
 */
export const oval = (x: number, y: number, width: number, height: number, fill: string, more = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="${fill}" ${more}/>`;
export const path = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`;
export const line = (d: string, color: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;

export const svg = (width: number, height: number, body: string, definitions = '') =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><defs>${definitions}</defs>${body}</svg>`;

export const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

/** A soft ridge from side to side, closed at the bottom: dunes, hills, waves. */
export function ridge(
  width: number,
  height: number,
  level: number,
  swing: number,
  random: () => number,
): string {
  const steps = 4;
  let d = `M0 ${level + (random() - 0.5) * swing}`;
  let [x, y] = [0, level];
  for (let step = 1; step <= steps; step++) {
    const nextX = (width / steps) * step;
    const nextY = level + (random() - 0.5) * 2 * swing;
    // Both control points lie half way along, each level with its own end of the curve. The ridge
    // is therefore flat where two curves meet, and no kink shows.
    const bend = (nextX - x) / 2;
    d += ` C${x + bend} ${y} ${nextX - bend} ${nextY} ${nextX} ${nextY}`;
    [x, y] = [nextX, nextY];
  }
  return `${d} V${height} H0 Z`;
}
