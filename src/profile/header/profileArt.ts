/*
 * Composes the chips' pictures as SVG text once, when the module loads. Small helpers turn path
 * data into elements, SIGNS combines these for each zodiac sign on a square of 48 units, and
 * profileArt wraps every sign in a document of its own and adds the hat on a larger square. The
 * house colours are independent of the drawings; they serve as chip backgrounds.
 */
import type { ZodiacKey } from '../birthday';

/**
 * Lower-case keys, with undefined in the value type so that callers have to provide a colour for
 * any other house.
 */
export const HOUSE_COLORS: Record<string, string | undefined> = {
  gryffindor: '#ae0001',
  hufflepuff: '#ecb939',
  ravenclaw: '#222f5b',
  slytherin: '#2a623d',
};

const STROKE = 'stroke="#ffffff" stroke-width="2" stroke-miterlimit="10" stroke-linecap="square"';

/**
 * fill="none" is needed because the signs are placed in a group filled with white, which the path
 * would otherwise inherit.
 */
const line = (d: string) => `<path d="${d}" fill="none" ${STROKE}/>`;
/** An outline with light shading inside. */
const body = (d: string) => `<path d="${d}" opacity="0.3"/>${line(d)}`;
/**
 * Has no fill of its own and takes the white of the surrounding group, as `dot` does.
 */
const solid = (d: string) => `<path d="${d}"/>`;
const dot = (x: number, y: number) => `<circle cx="${x}" cy="${y}" r="1.8"/>`;
/**
 * A star with four points around (x, y), each 5 units from the centre: sparkle(24, 8) starts at
 * its top point, (24, 3), and runs clockwise.
 */
const sparkle = (x: number, y: number) =>
  solid(`M${x} ${y - 5}l1.5 3.5 3.5 1.5-3.5 1.5-1.5 3.5-1.5-3.5-3.5-1.5 3.5-1.5z`);

/** The left half of a drawing, and its mirror image. */
const mirrored = (...half: string[]) =>
  `${half.join('')}<g transform="matrix(-1 0 0 1 48 0)">${half.join('')}</g>`;

/**
 * Shared by both fish of pisces. The second is turned by 180 degrees about the centre (24, 24),
 * which takes the eye from (14, 13) to (34, 35).
 */
const fish =
  body('M14 4c8 7 8 19 0 28C6 23 6 11 14 4z') + body('M14 32l6 11H8z') + dot(14, 13) + line('M9 19h10');

/**
 * The coordinates assume a square of 48, and `mirrored` relies on it by turning x into 48 − x: the
 * dot of aries at 20 comes back at 28. The Record type demands an entry for every sign, which the
 * cast on profileArt would not check.
 */
const SIGNS: Record<ZodiacKey, string[]> = {
  aquarius: [
    body('M17 17c0-8 7-14 15-13 9 1 13 9 11 16s-10 12-18 9l-5 3-8-11z'),
    line('M23 7l14 19'),
    line('M12 28c-7 2-1 7-7 10M16 34c-4 2 0 6-5 9M20 42c4-5 6 3 10-1s6 3 11-1'),
    sparkle(7, 9),
  ],
  aries: [
    body('M17 14h14l2 12-5 16h-8l-5-16z'),
    mirrored(
      body('M20 14C17 4 3 6 3 18c0 9 11 11 12 3-5 3-8-2-5-5 2-2 5-1 7 1z'),
      dot(20, 25),
      line('M22 35l2 2'),
    ),
  ],
  cancer: [
    body('M11 30c0-12 26-12 26 0s-26 12-26 0z'),
    mirrored(
      body('M13 4C3 6 1 17 9 19c6 1 9-5 8-9l-7 3z'),
      line('M9 19l4 6M11 30l-7 1M12 35l-6 5M17 38l-3 6M21 21v-2'),
      dot(21, 17),
    ),
  ],
  capricorn: [
    body('M17 18h14l1 8-4 12h-8l-4-12z'),
    mirrored(body('M18 18C17 10 11 6 4 7c8-7 18-1 19 11z'), line('M16 21l-9 1 4 5 5-1'), dot(20.5, 26)),
    solid('M20 38h8l-4 9z'),
  ],
  gemini: [mirrored(body('M3 14c8-3 14 1 14 8l4 7-4 1v6h-6v7H3z'), line('M11 24h2')), sparkle(24, 8)],
  leo: [
    body('M24 3l6 5 8-1 1 8 6 6-4 7 1 8-8 2-10 7-10-7-8-2 1-8-4-7 6-6 1-8 8 1z'),
    line('M15 16h18v11l-5 9h-8l-5-9z'),
    mirrored(line('M19 22h1')),
    solid('M20 27h8l-4 5z'),
  ],
  libra: [
    line('M24 9v33M15 43h18M9 13h30'),
    dot(24, 6),
    mirrored(line('M9 15L3 28M9 15l6 13'), body('M2 29h14c0 9-14 9-14 0z')),
  ],
  pisces: [fish, `<g transform="rotate(180 24 24)">${fish}</g>`],
  sagittarius: [
    body('M7 9c21-3 35 11 32 32C35 24 24 13 7 9z'),
    line('M7 9l6 26 26 6M7 41L40 8M4 37h7v7'),
    solid('M45 3l-3 13L32 6z'),
  ],
  scorpio: [
    body('M24 11c7 2 7 17 0 21-7-4-7-19 0-21z'),
    mirrored(body('M15 3C5 3 4 14 11 15c4 0 6-3 6-6l-6 1z'), line('M13 15l6 3M18 23l-9 1M20 28l-8 4')),
    line('M24 32c-2 14 16 15 16 4'),
    solid('M36 37l3-10 5 9z'),
  ],
  taurus: [
    body('M15 17h18l1 9-4 10v7H18v-7l-4-10z'),
    mirrored(body('M18 17C9 15 7 11 8 4 0 12 4 22 14 23z'), dot(19.5, 26), line('M22 39h.5')),
    line('M19 35h10'),
  ],
  virgo: [
    body('M31 13C27 1 9 3 9 19c0 9-1 16-5 23 12 3 17-6 16-18 5-1 9-6 11-11z'),
    line('M31 14v6l4 7-4 1v6h-6v9'),
    dot(26.5, 24),
    sparkle(41, 10),
  ],
};

const svg = (size: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">${content}</svg>`;

/**
 * The pieces join into one path, so their order matters: each `m` counts from the start of the
 * subpath just closed, and the second begins at (112 + 2, 12 + 22) = (114, 34). Under the even-odd
 * rule the inner outlines cut holes into the hat.
 */
const HAT =
  'M112 12l72 26-10 20-32-8 24 96 52 26c-14 52-200 52-214 0l52-26 12-50-10-14z' +
  'm2 22L82 82l8 12-12 52c20 9 48 9 68 0l-20-78zM66 162l-32 16c30 22 124 22 154 0l-32-16c-26 14-64 14-90 0z' +
  'm26-58l18 4-2 10-18-4zm42 0l2 10-18 4-2-10z';

/** The white drawings of the chips, as SVG documents: the colour comes from the chip that they stand on. */
export const profileArt = {
  ...Object.fromEntries(
    Object.entries(SIGNS).map(([key, shapes]) => [
      key,
      svg(48, `<title>${key}</title><g fill="#ffffff">${shapes.join('')}</g>`),
    ]),
  ),
  sortingHat: svg(222.801, `<path fill="#ffffff" fill-rule="evenodd" d="${HAT}"/>`),
} as Record<ZodiacKey | 'sortingHat', string>;
