// Pictures that lie behind texts: the cover of members without one, and the two skies of sleep posts.

function chances(seed) {
  // Multiplies the state by 48271 modulo the prime 2147483647, so a whole seed from 1 to
  // 2147483646 never falls to 0 and a given seed repeats its whole series. A seed of 0 would give
  // nothing but zeros. The product stays below 2 ** 53, so it is exact. Seed 9 moves to 434439 and
  // first returns about 0.0002.
  let state = seed;
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}

const stars = (count, width, height, seed, size = 1) => {
  const next = chances(seed);
  // Each star takes four numbers in a fixed order: x, y, radius and opacity. Adding a draw or
  // swapping two would move the stars that follow, although the seed stays the same.
  return Array.from({ length: count }, () => {
    // The power of 1.5 crowds stars towards the top: a draw of 0.25 lands at 0.125 of the height.
    // The cube keeps most radii small, between 0.8 and 3.2 before "size": a draw of 0.5 gives 1.1.
    const [x, y, r] = [next() * width, next() ** 1.5 * height, (0.8 + next() ** 3 * 2.4) * size];
    return `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${r.toFixed(2)}" fill="#fff" opacity="${(0.35 + next() * 0.6).toFixed(2)}"/>`;
  }).join('');
};

const cloud = (x, y, size) =>
  `<g transform="translate(${x} ${y}) scale(${size})" fill="#fff" opacity="0.28"><rect x="-90" y="-14" width="180" height="28" rx="14"/><rect x="-50" y="-36" width="96" height="44" rx="22"/><rect x="10" y="4" width="120" height="24" rx="12"/></g>`;

/** A ridge of sand, lit from one side. */
function dune(width, height, top, swell, shift, light, dark, id) {
  // y grows downwards, so a larger "top" sets the dune lower. The two waves together stray at most
  // 1.35 times the swell: 700 with a swell of 34 stays within about 654 and 746.
  const ridge = (x) =>
    top +
    swell * Math.sin((x / width) * 4.4 + shift) +
    swell * 0.35 * Math.sin((x / width) * 9.5 + shift * 2);
  // 61 points make 60 equal steps and include both edges, 24 units apart on a width of 1440.
  const points = Array.from(
    { length: 61 },
    (_, i) => `${((i / 60) * width).toFixed(0)} ${ridge((i / 60) * width).toFixed(1)}`,
  );
  // The outline climbs from the bottom left corner, follows the ridge and drops to the bottom
  // right, so the dune fills everything below it. The id must differ between the dunes of one
  // scene, or they would share a gradient.
  return `<defs><linearGradient id="${id}" x1="0" y1="0" x2="0.35" y2="1"><stop offset="0" stop-color="${light}"/><stop offset="0.75" stop-color="${dark}"/></linearGradient></defs>
    <path d="M0 ${height}L${points.join('L')}L${width} ${height}z" fill="url(#${id})"/>`;
}

/**
 * Spreads the colours evenly from top to bottom: six of them stand at 0, 0.2 and so on to 1. At
 * least two are needed, since one would divide zero by zero.
 */
const sky = (colours) =>
  `<linearGradient id="sky" x1="0" y1="0" x2="0" y2="1">${colours.map((colour, i) => `<stop offset="${i / (colours.length - 1)}" stop-color="${colour}"/>`).join('')}</linearGradient>`;

/**
 * The content is painted over the sky and may fill a shape with "halo". The ids "sky" and "halo"
 * are taken, so no dune may use them.
 */
const scene = (width, height, colours, content) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><defs>${sky(colours)}
    <radialGradient id="halo"><stop offset="0" stop-color="#fff1c9" stop-opacity="0.9"/><stop offset="0.25" stop-color="#ffd9a0" stop-opacity="0.4"/><stop offset="1" stop-color="#ffb98a" stop-opacity="0"/></radialGradient></defs>
    <rect width="${width}" height="${height}" fill="url(#sky)"/>${content}</svg>`;

/**
 * Painted from back to front: each later dune starts lower and covers the foot of the one before.
 * The sun reaches down to 718 while the far ridge passes at about 700 there, so it seems to sink
 * behind the sand.
 */
const dusk = scene(
  1440,
  1120,
  // The wordmark stands at the top, in white or nearly black: both read on a middle tone.
  ['#6f7ec4', '#9678b9', '#c8739c', '#ee8277', '#f89b63', '#ffc887'],
  `${stars(90, 1440, 520, 9)}<circle cx="1010" cy="640" r="420" fill="url(#halo)"/><circle cx="1010" cy="640" r="78" fill="#fff3d6"/>
  ${dune(1440, 1120, 700, 34, 0.4, '#c25a6d', '#7c3464', 'far')}${dune(1440, 1120, 790, 48, 2.3, '#b14c5b', '#5d2855', 'near')}
  ${dune(1440, 1120, 905, 56, 4.3, '#8a3a56', '#35193f', 'first')}${dune(1440, 1120, 1020, 40, 0.9, '#5b2a4e', '#1d1030', 'edge')}`,
);

const asleep = scene(
  720,
  960,
  ['#0d1033', '#1d1c4d', '#38306f', '#574585'],
  `${stars(110, 720, 780, 21, 2)}
  ${dune(720, 960, 760, 34, 1.2, '#2b3f66', '#16233f', 'far')}${dune(720, 960, 850, 30, 3.4, '#1c3350', '#0c1830', 'near')}`,
);

const awake = scene(
  720,
  960,
  ['#334f9c', '#5266b4', '#8874bd', '#c77fa6', '#e88f86', '#ffbd8a'],
  // The sun has just come up behind the dunes at the side: texts lie over the middle.
  `<circle cx="600" cy="700" r="420" fill="url(#halo)"/><circle cx="600" cy="700" r="70" fill="#ffd98f"/>
  ${cloud(110, 330, 1.5)}${cloud(560, 250, 1.1)}
  ${dune(720, 960, 740, 34, 1.2, '#c97a6b', '#7d4a63', 'far')}${dune(720, 960, 850, 30, 3.4, '#96576a', '#4d2f55', 'near')}`,
);

/**
 * The key is the path of the finished picture, and the width matches the viewBox of its scene.
 */
export const scenes = {
  'cover.jpg': { svg: dusk, width: 1440 },
  'sleep/asleep.jpg': { svg: asleep, width: 720 },
  'sleep/awake.jpg': { svg: awake, width: 720 },
};
