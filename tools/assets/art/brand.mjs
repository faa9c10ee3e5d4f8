// The name in one even line, and the comma that closes it: the talk goes on.
const line = (d) =>
  `<path d="${d}" fill="none" stroke="#fff" stroke-width="39" stroke-linecap="round" stroke-linejoin="round"/>`;

/**
 * The letters are already at their final places in one box of 1082 by 240, so joining their
 * strings writes the word.
 */
const z = line('M31 66H166L29 202H172');
const e = line('M258 148 402 122A76 68 0 1 0 376 186');
const m = line('M487 202V122A53 56 0 0 1 593 122V202M593 122A53 56 0 0 1 699 122V202');
const b = line('M783 25V134A76 68 0 1 0 935 134A76 68 0 1 0 783 134');
const comma =
  '<path fill="#fff" d="M1034 145c25 0 41 18 41 42 0 28-21 46-51 50-9 1-12-9-4-13 8-4 13-8 15-14-22 1-38-13-38-32 0-18 15-33 37-33z"/>';

/**
 * Word and comma become two pictures of the same box, so that laid over each other the comma
 * stands in its place.
 */
const wide = (content) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1082 240">${content}</svg>`;

// The icon: the first letter and the comma. The launcher cuts its foreground to any shape, so the sign stays small.
const sign = (scale, ink = '#fff', tail = '#E62F17') =>
  `<g transform="translate(512 512) scale(${scale}) translate(-143 -142)">${z.replaceAll('#fff', ink).replace('"39"', '"47"')}
    <g transform="translate(-788)">${comma.replaceAll('#fff', tail)}</g></g>`;
/**
 * The sign is centred on 512 512, the middle of this box; change one only with the other.
 */
const square = (content) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1024 1024">${content}</svg>`;
/**
 * Goes into every picture that fills with url(#night), as the gradient is found only within the
 * same SVG.
 */
const night = `<defs><radialGradient id="night" cx="0.3" cy="0.15" r="1.1"><stop offset="0" stop-color="#2b2a36"/><stop offset="1" stop-color="#101014"/></radialGradient></defs>`;

/**
 * The sign is about 281 units wide, so a scale of 1.95 fills some 550 of 1024, and 3.1 some 870.
 * Those marked as silhouette are drawn in white alone.
 */
export const brand = {
  'icon.png': {
    svg: square(`${night}<rect width="1024" height="1024" fill="url(#night)"/>${sign(2.6)}`),
    width: 1024,
  },
  'icon-foreground.png': { svg: square(sign(1.95)), width: 1024 },
  'icon-monochrome.png': { svg: square(sign(1.95, '#fff', '#fff')), width: 432, silhouette: true },
  'icon-notification.png': { svg: square(sign(3.1, '#fff', '#fff')), width: 96, silhouette: true },
  'brand/appMark.png': {
    svg: square(`${night}<circle cx="512" cy="512" r="512" fill="url(#night)"/>${sign(2.5)}`),
    width: 256,
  },
  'brand/HeaderWordmark.png': { svg: wide(z + e + m + b), width: 1082, silhouette: true },
  'brand/HeaderWordmarkDot.png': { svg: wide(comma), width: 1082, silhouette: true },
};
