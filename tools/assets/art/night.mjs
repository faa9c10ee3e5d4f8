// The sky and the ground of sleep posts.

const RADIUS = 65; // 13/16 of the picture: figures stand on the rim

/** The lit part of a phase: 0 new, 4 full, growing from the right. */
function lit(phase) {
  // Eight phases make one full turn, so each step is 45 degrees.
  const angle = (phase / 8) * 2 * Math.PI;
  // Half the width of the ellipse that separates light from dark. Phase 1 gives about 46, a
  // crescent 19 thick in the middle; at phases 2 and 6 it is practically 0, a straight edge.
  const edge = RADIUS * Math.abs(Math.cos(angle));
  const growing = phase < 4;
  const bulges = phase > 2 && phase < 6;
  // The first arc runs from top to bottom: sweep 1 passes on the right, 0 on the left.
  const outer = growing ? 1 : 0;
  // The second arc returns from bottom to top, where the same sweep means the opposite side. Equal
  // flags therefore light more than half, and different ones leave a crescent.
  const inner = bulges ? outer : 1 - outer;
  return `M80 ${80 - RADIUS}A${RADIUS} ${RADIUS} 0 0 ${outer} 80 ${80 + RADIUS}A${edge} ${RADIUS} 0 0 ${inner} 80 ${80 - RADIUS}z`;
}

/**
 * Middle and radius on the 160 grid. The dark and the lit side use the same list, so a crater
 * continues across the edge of the light.
 */
const craters = [
  [58, 54, 13],
  [98, 47, 7],
  [106, 84, 15],
  [66, 98, 10],
  [88, 115, 7],
  [45, 80, 6],
  [82, 73, 5],
  [115, 61, 4.5],
  [76, 36, 4.5],
];

/**
 * The dark disc is always drawn, and the lit one lies over it through a blurred mask. New moon
 * omits the lit layer and glows less; full moon uses a whole circle without blur. The glow starts
 * at 64, just inside the rim, and the rim's line ends exactly at 65.
 */
const moon = (phase) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 160 160">
  <defs>
    <radialGradient id="day" cx="0.4" cy="0.32" r="0.75"><stop offset="0" stop-color="#fffbea"/><stop offset="0.6" stop-color="#fbeab8"/><stop offset="1" stop-color="#e7c987"/></radialGradient>
    <radialGradient id="night" cx="0.45" cy="0.4" r="0.7"><stop offset="0" stop-color="#575480"/><stop offset="1" stop-color="#34325a"/></radialGradient>
    <radialGradient id="glow"><stop offset="0.8" stop-color="#ffeeb8" stop-opacity="${phase ? 0.18 : 0.08}"/><stop offset="1" stop-color="#ffeeb8" stop-opacity="0"/></radialGradient>
    <filter id="soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="${phase === 4 ? 0 : 1.6}"/></filter>
    <mask id="lit"><path d="${phase === 4 ? `M80 15a65 65 0 1 1 0 130 65 65 0 1 1 0-130z` : lit(phase)}" fill="#fff" filter="url(#soft)"/></mask>
    <clipPath id="disc"><circle cx="80" cy="80" r="${RADIUS}"/></clipPath>
  </defs>
  <circle cx="80" cy="80" r="80" fill="url(#glow)"/>
  <g clip-path="url(#disc)">
    <circle cx="80" cy="80" r="${RADIUS}" fill="url(#night)"/>
    ${craters.map(([x, y, r]) => `<circle cx="${x}" cy="${y}" r="${r}" fill="#2b294d" opacity="0.45"/>`).join('')}
    ${
      phase === 0
        ? ''
        : `<g mask="url(#lit)"><circle cx="80" cy="80" r="${RADIUS}" fill="url(#day)"/>${craters
            .map(
              ([x, y, r]) =>
                `<circle cx="${x}" cy="${y}" r="${r}" fill="#dcb873" opacity="0.5"/><circle cx="${x + r * 0.12}" cy="${y + r * 0.16}" r="${r * 0.84}" fill="#f3dca3" opacity="0.75"/>`,
            )
            .join('')}</g>`
    }
  </g>
  <circle cx="80" cy="80" r="${RADIUS - 0.6}" fill="none" stroke="#fff6d8" stroke-width="1.2" opacity="0.35"/>
</svg>`;

// One tile of the meadow is 400 wide and joins itself at both ends.
const TILE = 400;

/**
 * The same seed gives the same numbers, so a meadow looks alike on each run. A seed of 0 would
 * stay 0 for ever.
 */
function chances(seed) {
  let state = seed;
  return () => {
    // The product stays below 2 to the power 53, so the arithmetic is exact.
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}

/**
 * Each wave is its count per tile, its size and its shift. The count must be whole, or the two
 * ends of the tile would differ in height.
 */
const hill = (top, waves) => {
  const height = (x) =>
    waves.reduce(
      (y, [times, size, shift]) => y + size * Math.sin((x / TILE) * 2 * Math.PI * times + shift),
      top,
    );
  // A point every 4 units, with both ends included: 0 to 400 in 101 points.
  const points = Array.from({ length: 101 }, (_, i) => `${i * 4} ${height(i * 4).toFixed(1)}`);
  return { height, path: `M0 64L${points.join('L')}L${TILE} 64z` };
};

/** Drawn twice where it sticks out over an end of the tile. */
const joined = (x, reach, draw) =>
  draw(x) + (x < reach ? draw(x + TILE) : '') + (x > TILE - reach ? draw(x - TILE) : '');

/**
 * Blades are rooted 3 below the surface, and meadow paints the hill over their feet.
 */
function grass(height, count, tall, colours, seed) {
  const next = chances(seed);
  return Array.from({ length: count }, (_, i) => {
    // Each blade gets its own slot, 4.4 wide for 90 blades, so chance cannot leave bald patches.
    const at = ((i + next() * 0.9) / count) * TILE;
    // The order of these draws is part of the picture: one more or one fewer changes every later
    // blade. They are made before joined, so both copies match.
    const [rise, lean, colour] = [
      tall * (0.55 + next() * 0.45),
      (next() - 0.5) * tall * 0.7,
      colours[Math.floor(next() * colours.length)],
    ];
    return joined(at, 12, (x) => {
      const ground = height(at) + 3;
      // The base is 3.4 wide and the tip lies at x + lean, rise above the root.
      return `<path d="M${(x - 1.7).toFixed(1)} ${ground.toFixed(1)}q.5 ${(-rise * 0.6).toFixed(1)} ${(1.7 + lean).toFixed(1)} ${(-rise).toFixed(1)} 1.2 ${(rise * 0.4).toFixed(1)} ${(1.7 - lean).toFixed(1)} ${rise.toFixed(1)}z" fill="${colour}"/>`;
    });
  }).join('');
}

function flowers(height, count, seed) {
  const next = chances(seed);
  return Array.from({ length: count }, (_, i) => {
    // Stays between 0.2 and 0.8 of its slot, which keeps neighbours apart.
    const at = ((i + 0.2 + next() * 0.6) / count) * TILE;
    const rise = 10 + next() * 6;
    const petal = ['#ffd6e8', '#fff3c4', '#d9ccff'][i % 3];
    return joined(at, 12, (x) => {
      const top = height(at) - rise;
      const petals = [0, 72, 144, 216, 288].map(
        (turn) =>
          `<ellipse cx="${x}" cy="${top - 2.1}" rx="1.5" ry="2" transform="rotate(${turn} ${x} ${top})"/>`,
      );
      // The stem runs 3 past the surface, so the flower does not seem to float.
      return `<path d="M${x} ${top}q1 ${rise * 0.6} 0 ${rise + 3}" stroke="#3f8a5c" stroke-width="1.1" fill="none"/><g fill="${petal}">${petals.join('')}</g><circle cx="${x}" cy="${top}" r="1.3" fill="#ffb648"/>`;
    });
  }).join('');
}

/**
 * Grass, hill and extras are painted in this order. Extra receives the height function, so flowers
 * follow the same ground.
 */
function meadow(top, waves, colour, low, blades, extra = () => '') {
  const { height, path } = hill(top, waves);
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${TILE} 64"><defs><linearGradient id="ground" gradientUnits="userSpaceOnUse" x1="0" y1="${top - 6}" x2="0" y2="64">
    <stop offset="0" stop-color="${colour}"/><stop offset="1" stop-color="${low}"/></linearGradient></defs>
    ${grass(height, ...blades)}<path d="${path}" fill="url(#ground)"/>${extra(height)}</svg>`;
}

/**
 * Three for each of the tile's 400 units.
 */
const wide = (svg) => ({ svg, width: 1200 });

/**
 * File numbers start at 1: moon-1 is new and moon-5 full.
 */
export const night = {
  ...Object.fromEntries(
    Array.from({ length: 8 }, (_, phase) => [
      `sleep/moon-${phase + 1}.png`,
      { svg: moon(phase), width: 320 },
    ]),
  ),
  'sleep/meadow-back.png': wide(
    meadow(
      30,
      [
        [1, 5, 0.4],
        [2, 3.5, 2.1],
      ],
      '#2d6650',
      '#17402f',
      [90, 6, ['#2d6650', '#34735a'], 11],
    ),
  ),
  'sleep/meadow-middle.png': wide(
    meadow(
      43,
      [
        [1, 3, 2.6],
        [3, 2, 0.7],
      ],
      '#27603f',
      '#123826',
      [110, 8, ['#27603f', '#2f7049'], 23],
    ),
  ),
  'sleep/meadow-front.png': wide(
    meadow(
      // Low, or the small sheep would drown in it.
      60,
      [
        [2, 0.7, 1.2],
        [5, 0.5, 0],
      ],
      '#1f5335',
      '#0e2c1c',
      [150, 7, ['#1f5335', '#2a6a43', '#357d50'], 37],
      (height) => flowers(height, 6, 1465),
    ),
  ),
};
