// Pictures that lie behind texts: the cover of members without one, and the two skies of sleep posts.

function chances(seed) {
  let state = seed;
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}

const stars = (count, width, height, seed) => {
  const next = chances(seed);
  return Array.from({ length: count }, () => {
    const [x, y, r] = [next() * width, next() ** 1.5 * height, 0.8 + next() ** 3 * 2.4];
    return `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${r.toFixed(2)}" fill="#fff" opacity="${(0.35 + next() * 0.6).toFixed(2)}"/>`;
  }).join('');
};

/** A ridge of sand, lit from one side. */
function dune(width, height, top, swell, shift, light, dark, id) {
  const ridge = (x) =>
    top +
    swell * Math.sin((x / width) * 4.4 + shift) +
    swell * 0.35 * Math.sin((x / width) * 9.5 + shift * 2);
  const points = Array.from(
    { length: 61 },
    (_, i) => `${((i / 60) * width).toFixed(0)} ${ridge((i / 60) * width).toFixed(1)}`,
  );
  return `<defs><linearGradient id="${id}" x1="0" y1="0" x2="0.35" y2="1"><stop offset="0" stop-color="${light}"/><stop offset="0.75" stop-color="${dark}"/></linearGradient></defs>
    <path d="M0 ${height}L${points.join('L')}L${width} ${height}z" fill="url(#${id})"/>`;
}

const sky = (colours) =>
  `<linearGradient id="sky" x1="0" y1="0" x2="0" y2="1">${colours.map((colour, i) => `<stop offset="${i / (colours.length - 1)}" stop-color="${colour}"/>`).join('')}</linearGradient>`;

const scene = (width, height, colours, content) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><defs>${sky(colours)}
    <radialGradient id="halo"><stop offset="0" stop-color="#fff1c9" stop-opacity="0.9"/><stop offset="0.25" stop-color="#ffd9a0" stop-opacity="0.4"/><stop offset="1" stop-color="#ffb98a" stop-opacity="0"/></radialGradient></defs>
    <rect width="${width}" height="${height}" fill="url(#sky)"/>${content}</svg>`;

const dusk = scene(
  1440,
  1120,
  ['#1b2150', '#3d2f73', '#83407f', '#d8626a', '#f89b63', '#ffc887'],
  `${stars(90, 1440, 520, 9)}<circle cx="1010" cy="640" r="420" fill="url(#halo)"/><circle cx="1010" cy="640" r="78" fill="#fff3d6"/>
  ${dune(1440, 1120, 700, 34, 0.4, '#c25a6d', '#7c3464', 'far')}${dune(1440, 1120, 790, 48, 2.3, '#b14c5b', '#5d2855', 'near')}
  ${dune(1440, 1120, 905, 56, 4.3, '#8a3a56', '#35193f', 'first')}${dune(1440, 1120, 1020, 40, 0.9, '#5b2a4e', '#1d1030', 'edge')}`,
);

const asleep = scene(
  720,
  960,
  ['#0d1033', '#1d1c4d', '#38306f', '#574585'],
  `${stars(130, 720, 780, 21)}
  ${dune(720, 960, 760, 34, 1.2, '#2b3f66', '#16233f', 'far')}${dune(720, 960, 850, 30, 3.4, '#1c3350', '#0c1830', 'near')}`,
);

const awake = scene(
  720,
  960,
  ['#5a86c9', '#8fb0dc', '#f2c4a8', '#ffb27a', '#f58f68'],
  `<circle cx="360" cy="640" r="420" fill="url(#halo)"/><circle cx="360" cy="660" r="64" fill="#fff6dc"/>
  ${dune(720, 960, 740, 34, 1.2, '#c97a6b', '#7d4a63', 'far')}${dune(720, 960, 850, 30, 3.4, '#96576a', '#4d2f55', 'near')}`,
);

export const scenes = {
  'cover.jpg': { svg: dusk, width: 1440 },
  'sleep/asleep.jpg': { svg: asleep, width: 720 },
  'sleep/awake.jpg': { svg: awake, width: 720 },
};
