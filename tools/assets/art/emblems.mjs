// Marks of places and groups: the timeline's cover marks, house crests, the crown and the arcade's coin.
const square = (size, content) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">${content}</svg>`;

/** The country's border as longitude and latitude. */
const border = [
  [34.95, 29.35],
  [36.07, 29.18],
  [36.5, 29.5],
  [37.5, 30],
  [37.67, 30.33],
  [38, 30.5],
  [37, 31.5],
  [39, 32],
  [39.2, 32.15],
  [40.4, 31.95],
  [41.9, 31.2],
  [44.7, 29.2],
  [46.57, 29.1],
  [47.46, 29],
  [47.7, 28.53],
  [48.42, 28.55],
  [48.8, 27.7],
  [49.3, 27.46],
  [49.5, 27.1],
  [50.15, 26.7],
  [50.2, 26.3],
  [50.1, 25.9],
  [50.25, 25.6],
  [50.5, 25.3],
  [50.66, 25],
  [50.81, 24.75],
  [51.1, 24.5],
  [51.4, 24.6],
  [51.6, 24.2],
  [52, 23],
  [55, 22.5],
  [55.2, 22.7],
  [55.67, 22],
  [55, 20],
  [52, 19],
  [49.1, 18.6],
  [48.2, 18.2],
  [47.5, 17.1],
  [47, 16.95],
  [46.7, 17.3],
  [46.4, 17.23],
  [45.4, 17.33],
  [44.1, 17.4],
  [43.8, 17.3],
  [43.4, 17.6],
  [43.1, 17.1],
  [43.2, 16.7],
  [42.78, 16.35],
  [42.35, 17.1],
  [41.75, 17.8],
  [41.2, 18.7],
  [40.9, 19.5],
  [40.25, 20.2],
  [39.8, 20.3],
  [39.14, 21.3],
  [39, 22],
  [39.07, 22.6],
  [38.5, 23.7],
  [37.5, 24.3],
  [37.15, 24.85],
  [37.2, 25.1],
  [36.64, 25.8],
  [36.25, 26.57],
  [35.64, 27.4],
  [35.13, 28.06],
  [34.63, 28.06],
  [34.8, 28.6],
];
/**
 * The border is 21.04 degrees wide, from 34.63 to 55.67, and 21.04 × 0.915 is about 19.25, so one
 * degree becomes some 4.78 units and the country fills 92 of the 100.
 */
const SCALE = 92 / 19.25;
/**
 * Longitude is narrowed by 0.915 because its degrees are shorter than those of latitude this far
 * north. Latitude is subtracted from 32.2 since y grows downwards. The first point, 34.95 and
 * 29.35, becomes 5.5 and 24.6.
 */
const land = `M${border
  .map(
    ([east, north]) =>
      `${(4 + (east - 34.6) * 0.915 * SCALE).toFixed(1)} ${(11 + (32.2 - north) * SCALE).toFixed(1)}`,
  )
  .join('L')}z`;
/**
 * The stroke repeats the fill, so it rounds the coarse corners and widens the land by 1.25 on each
 * side, which still fits the 100 box.
 */
const map = (fill) =>
  `<path d="${land}" fill="${fill}" stroke="${fill}" stroke-width="2.5" stroke-linejoin="round"/>`;

/**
 * Transforms work from right to left: the leaf is scaled and turned about its own root at 0 0,
 * then moved to the top of the trunk.
 */
const leaf = (turn, scale = 1) =>
  `<path transform="translate(50 37) rotate(${turn}) scale(${scale})" d="M0 0C6-10 20-15 33-7 36-5 37-2 35 1 26-4 12-3 0 0z"/>`;
/**
 * Calling leaf inside an arrow keeps map's index out of scale; passed directly, the first leaf
 * would get scale 0 and vanish.
 */
const leaves = [-58, -26, 6, 38].map((turn) => leaf(turn)).join('');
/**
 * The second group sends x to 100 - x, so four leaves on the right give eight. The two long curves
 * below mirror each other in the same way, by their written coordinates.
 */
const palm = `<g fill="#fff">${leaves}<g transform="translate(100) scale(-1 1)">${leaves}</g><path d="M47 35h6l2.6 33H44.4z"/></g>
  <g fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"><path d="M13 66C30 84 58 93 83 89M87 66C70 84 42 93 17 89"/><path d="M75 82l-4 11M25 82l4 11" stroke-width="4"/></g>`;

/**
 * The pale outline comes last and is thinner than map's own stroke, 1.6 against 2.5, so a little
 * cloth stays visible outside it.
 */
const satin = `<defs><linearGradient id="cloth" x1="0" y1="0" x2="1" y2="0.7"><stop offset="0" stop-color="#0b7a43"/><stop offset="0.22" stop-color="#2fb673"/><stop offset="0.4" stop-color="#0a6f3c"/><stop offset="0.62" stop-color="#37c07d"/><stop offset="0.8" stop-color="#0b7441"/><stop offset="1" stop-color="#1f9d55"/></linearGradient></defs>${map('url(#cloth)')}
  <path d="${land}" fill="none" stroke="#c9f2dc" stroke-width="1.6" stroke-linejoin="round" opacity="0.7"/>`;

/**
 * It has its own wide box, symmetrical about x = 73.5. The white balls follow the body so that
 * they cover its four points.
 */
const crown = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 147 99"><defs>
  <linearGradient id="gold" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="#fff0b0"/><stop offset="0.5" stop-color="#ffcf5c"/><stop offset="1" stop-color="#d9922a"/></linearGradient></defs>
  <path d="M12 30 38 52 53 20 73.5 47 94 20 109 52 135 30 122 82c-1 5-4 7-9 7.5-26 3-53 3-79 0-5-.5-8-2.5-9-7.5z" fill="url(#gold)" stroke="#b87320" stroke-width="3.5" stroke-linejoin="round"/>
  <path d="M27 73c31 5 62 5 93 0" fill="none" stroke="#fff6d2" stroke-width="4" stroke-linecap="round" opacity="0.8"/>
  ${[
    [12, 26, 7],
    [53, 15, 8],
    [94, 15, 8],
    [135, 26, 7],
  ]
    .map(
      ([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}" fill="#fff" stroke="#b87320" stroke-width="2.5"/>`,
    )
    .join('')}
  <path d="M73.5 50C79 55 82 59 82 64c0 5-4 8-8.5 8S65 69 65 64c0-5 3-9 8.5-14z" fill="#15BEB1" stroke="#0d837a" stroke-width="2.5"/>
  <circle cx="44" cy="64" r="5" fill="#ff6f91"/><circle cx="103" cy="64" r="5" fill="#ff6f91"/></svg>`;

/**
 * Symmetrical about x = 36 in the 72 by 56 box that crest opens.
 */
const shield = 'M8 4H64C64 32 56 46 36 53 16 46 8 32 8 4z';
/**
 * A mask keeps what is white and drops what is black, so the sign becomes a real hole in the
 * shield. The group's stroke width of 0 leaves plain shapes at their size, while a sign's line
 * sets its own width.
 */
const crest = (
  id,
  sign,
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 72 56"><mask id="${id}"><path d="${shield}" fill="#fff" stroke="#fff" stroke-width="4" stroke-linejoin="round"/>
  <g fill="#000" stroke="#000" stroke-linecap="round" stroke-linejoin="round" stroke-width="0">${sign}</g></mask><rect width="72" height="56" fill="#fff" mask="url(#${id})"/></svg>`;
/**
 * Signs name no colour but inherit crest's black. Each key serves as mask id and file name, so it
 * must be valid as both.
 */
const crests = {
  gryffindor:
    '<ellipse cx="36" cy="33" rx="9.5" ry="7.5"/><ellipse cx="23" cy="24" rx="4" ry="5.5"/><ellipse cx="31.5" cy="17" rx="4" ry="6"/><ellipse cx="40.5" cy="17" rx="4" ry="6"/><ellipse cx="49" cy="24" rx="4" ry="5.5"/>',
  hufflepuff:
    '<path d="M36 40C24 38 20 27 22 13c9 2 14 8 14 16 0-8 5-14 14-16 2 14-2 25-14 27z"/><path d="M36 30v15" stroke-width="4"/>',
  ravenclaw:
    '<path d="M50 10C34 10 24 20 24 34l3 3c14-1 23-11 23-27z"/><path d="M20 43 40 21" fill="none" stroke-width="4"/>',
  slytherin:
    '<path d="M47 15C40 8 26 10 26 18c0 9 20 6 20 15 0 8-14 10-21 3" fill="none" stroke-width="6.5"/>',
};

/**
 * The dark disc reaches from y = 2 to 62 and the gold one from 2 to 60: they meet at the top and
 * leave an edge of 2 below.
 */
const coin = `<defs><linearGradient id="gold" x1="0.2" y1="0" x2="0.8" y2="1"><stop offset="0" stop-color="#ffe89a"/><stop offset="0.55" stop-color="#ffc53d"/><stop offset="1" stop-color="#ee9a1c"/></linearGradient></defs>
  <circle cx="32" cy="32" r="30" fill="#c9761a"/><circle cx="32" cy="31" r="29" fill="url(#gold)"/><circle cx="32" cy="31" r="22.5" fill="none" stroke="#d98a1f" stroke-width="3"/>
  <path d="M23.5 22.5H40L23.5 40H40.5" fill="none" stroke="#a85a10" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/>`;

/**
 * The drawings painted purely in white carry silhouette; the satin map, crown and coin keep their
 * colours. Crown and coin both name a gradient gold, which works because each is a separate svg.
 */
export const emblems = {
  'marks/hero-emblem.png': { svg: square(100, palm), width: 128, silhouette: true },
  'marks/hero-map.png': { svg: square(100, map('#fff')), width: 128, silhouette: true },
  'marks/hero-satin-map.png': { svg: square(100, satin), width: 128 },
  'seals/godmother-crown.png': { svg: crown, width: 196 },
  'arcade/zemb-coin.png': { svg: square(64, coin), width: 96 },
  ...Object.fromEntries(
    Object.entries(crests).map(([house, sign]) => [
      `marks/${house}.png`,
      { svg: crest(house, sign), width: 108, silhouette: true },
    ]),
  ),
};
