// Medals of one shape. "tone" engraves the sign in the medal's own colour, "white" in white.
const line = (d, width = 5) =>
  `<path d="${d}" fill="none" stroke="INK" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
/**
 * The outline has the same ink as the filling: it rounds the corners and makes the shape thicker
 * by half the width on each side. INK is a placeholder that medal() replaces.
 */
const solid = (d, width = 2.5) =>
  `<path d="${d}" fill="INK" stroke="INK" stroke-width="${width}" stroke-linejoin="round"/>`;

/**
 * Drawn around the middle of the 64 by 64 field, like the other signs. It serves as a sign of its
 * own and, shrunk and turned, as the tip of the wand, so a change shows in both.
 */
const STAR =
  'M32 18.5 35.9 27.3 45.5 28.2 38.3 34.5 40.4 43.9 32 39 23.6 43.9 25.7 34.5 18.5 28.2 28.1 27.3z';
const CROWN = 'M17.5 24.5 25 31 32 20.5 39 31 46.5 24.5 43.5 42H20.5z';

/**
 * Each entry holds the medal's colour and its sign, and the key goes into the file names. Strokes
 * in BASE take the medal's plain colour, so they look cut out of the sign, as the line across the
 * gem of "prime" does.
 */
const roles = {
  admin: [
    '#6425C8',
    `${line('M29.5 34.5 44 20M38.5 25.5 43 30M33.8 30.2 37 33.4', 4.8)}<circle cx="25.5" cy="38.5" r="6.2" fill="none" stroke="INK" stroke-width="4.8"/>`,
  ],
  it: ['#28DF59', solid('M34.5 17 20.5 35H30.5L28.5 47 43.5 28H33.5z', 3)],
  moderator: ['#3887EB', solid('M32 17.5 44 21.5V31.5C44 39 39 44 32 47 25 44 20 39 20 31.5V21.5z', 3)],
  dev: ['#F2811D', line('M26 23.5 17.5 32 26 40.5M38 23.5 46.5 32 38 40.5', 5.5)],
  cs: [
    '#8FA3BF',
    `${line('M19.5 33.5V31.5a12.5 12.5 0 0 1 25 0V33.5M44.5 37c0 5-3.5 8-9 8', 4.4)}<rect x="16.5" y="31" width="7.5" height="11" rx="3.5" fill="INK"/><rect x="40" y="31" width="7.5" height="11" rx="3.5" fill="INK"/>`,
  ],
  staff: ['#B79CF0', line('M20 33 28.5 41.5 44.5 24', 6.2)],
  team: ['#5B21B6', line('M21.5 22H42.5L21.5 42H42.5', 6.2)],
  investor: ['#006C35', line('M18.5 41 27 32 33 37.5 45 24M36.5 22.8 45.5 22.8V32', 5)],
  prime: [
    '#C81E1E',
    `${solid('M24.5 20H39.5L47 29 32 46 17 29z', 3)}<path d="M18 29.5H46" stroke="BASE" stroke-width="2.6"/>`,
  ],
  tester: [
    '#0D9488',
    `${solid('M28 19V28L20 41.5C18.8 43.7 20 46 22.5 46H41.5C44 46 45.2 43.7 44 41.5L36 28V19z', 3) + line('M25.5 18.5H38.5', 4.2)}<path d="M25.5 35.5H38.5" stroke="BASE" stroke-width="2.8" stroke-linecap="round"/>`,
  ],
  figure: ['#17161A', solid(STAR, 3.5)],
};

/**
 * Needs the long form with six digits: "#6425C8" becomes 100, 37 and 200. The short form or an
 * rgb() text, such as mixed() returns, cannot be read here.
 */
const channels = (colour) => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));
/**
 * A share of 0 keeps the colour and 1 gives the other one. "#17161A" mixed half with white becomes
 * rgb(139,139,141).
 */
const mixed = (colour, other, share) =>
  `rgb(${channels(colour).map((value, i) => Math.round(value + (channels(other)[i] - value) * share))})`;
/**
 * Weighs green most and blue least, roughly as the eye does, on a scale from 0 to 255.
 */
const brightness = (colour) => {
  const [red, green, blue] = channels(colour);
  return red * 0.3 + green * 0.59 + blue * 0.11;
};
/**
 * Decides which way the "tone" engraving goes. "#28DF59" comes to about 153 and gets a darker
 * sign, while "#3887EB" comes to about 122, just under the limit, and gets a paler one.
 */
const isLight = (colour) => brightness(colour) > 125;
/** Would be lost on a dark page without a line around it. */
const isDark = (colour) => brightness(colour) < 40;

/** A coin with twelve soft lobes. */
const EDGE = `M${Array.from({ length: 144 }, (_, i) => {
  const angle = (i / 144) * 2 * Math.PI;
  const r = 28.8 + 1.9 * Math.cos(12 * angle);
  return `${(32 + r * Math.sin(angle)).toFixed(2)} ${(32 - r * Math.cos(angle)).toFixed(2)}`;
}).join('L')}z`;

/**
 * The rim colour always draws the faint inner ring, but goes round the outer edge only when the
 * medal is dark: "#17161A" has a brightness of about 23, below the limit of 40. Without a rim
 * given, it is the medal's colour mixed half with white.
 */
function medal(colour, sign, ink, rim = mixed(colour, '#ffffff', 0.5)) {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><defs><linearGradient id="coin" x1="0" y1="0" x2="0" y2="1">
    <stop offset="0" stop-color="${mixed(colour, '#ffffff', 0.2)}"/><stop offset="1" stop-color="${mixed(colour, '#000000', 0.08)}"/></linearGradient></defs>
    <path d="${EDGE}" fill="url(#coin)" ${isDark(colour) ? `stroke="${rim}" stroke-width="1.6"` : ''}/><circle cx="32" cy="32" r="24.3" fill="none" stroke="${rim}" stroke-width="1.6" opacity="0.6"/>
    ${sign.replaceAll('INK', ink).replaceAll('BASE', colour)}</svg>`;
}

/**
 * The signs are drawn on a field of 64 units, but the finished picture is 96 wide.
 */
const picture = (svg) => ({ svg, width: 96 });
const GOLD = '#FFCF5C';

/**
 * Every role gives two files, and the three special medals follow with signs of their own. The
 * throne passes gold twice, as ink and as rim, since the rim would otherwise be a grey made from
 * its dark colour. The small star in the godmother's heart repeats the medal's colour by hand, so
 * the two must be changed together.
 */
export const seals = {
  ...Object.fromEntries(
    Object.entries(roles).flatMap(([role, [colour, sign]]) => [
      [
        `seals/${role}-tone.png`,
        picture(
          medal(
            colour,
            sign,
            isLight(colour) ? mixed(colour, '#000000', 0.62) : mixed(colour, '#ffffff', 0.62),
          ),
        ),
      ],
      [`seals/${role}-white.png`, picture(medal(colour, sign, '#ffffff'))],
    ]),
  ),
  'seals/throne.png': picture(medal('#17161A', solid(CROWN, 3.5) + line('M21.5 47H42.5', 3.6), GOLD, GOLD)),
  'seals/godmother.png': picture(
    medal(
      '#15BEB1',
      `${solid('M32 46C28 43 18.5 37.5 18.5 29 18.5 24.5 21.8 21.5 25.5 21.5 28.2 21.5 30.7 23 32 25.5 33.3 23 35.8 21.5 38.5 21.5 42.2 21.5 45.5 24.5 45.5 29 45.5 37.5 36 43 32 46z', 2.5)}<path d="M32 27.2 33.7 31.3 37.8 33 33.7 34.7 32 38.8 30.3 34.7 26.2 33 30.3 31.3z" fill="#15BEB1"/>`,
      '#ffffff',
    ),
  ),
  'seals/godmother-wand.png': picture(
    medal(
      '#F2B830',
      `${line('M19.5 45 31 33.5', 5)}<g transform="translate(37 26.5) rotate(14) scale(0.9) translate(-32 -32)">${solid(STAR, 3)}</g>`,
      '#ffffff',
    ),
  ),
};
