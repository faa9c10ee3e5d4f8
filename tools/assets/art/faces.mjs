// Reactions are read at 14 points: few, large features, the same light from above on all of them.
const INK = '#45210f';

/**
 * The centre and radius are fractions of the painted shape's box. On the face's circle the light
 * sits near 27 16, left of and above the middle, and the id must match the url that uses it.
 */
const light = (id, top, middle, bottom) =>
  `<radialGradient id="${id}" cx="0.42" cy="0.24" r="0.86"><stop offset="0" stop-color="${top}"/>
    <stop offset="0.55" stop-color="${middle}"/><stop offset="1" stop-color="${bottom}"/></radialGradient>`;

/**
 * One d may hold several strokes, each begun by its own M, which is how a pair of eyes or brows
 * takes one call.
 */
const stroke = (d, width = 4.4, color = INK) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
/**
 * The colour goes into the attribute exactly as given, and cheeks and the heart rely on that.
 */
const oval = (x, y, rx, ry, color = INK) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${color}"/>`;
/**
 * The colour text closes the fill attribute and opens opacity, whose last quote is the one oval
 * writes. With x at 17.5 the cheeks lie at 14.5 and 49.5.
 */
const cheeks = (y, x = 17.5) =>
  oval(32 - x, y, 5, 3.6, '#ff7a3d" opacity="0.55') + oval(32 + x, y, 5, 3.6, '#ff7a3d" opacity="0.55');
/**
 * The glint moves up and left in both eyes instead of being mirrored, to agree with the light on
 * the skin.
 */
const eye = (x, y, rx = 4.3, ry = 6) => oval(x, y, rx, ry) + oval(x - 1.3, y - 2.4, 1.5, 1.9, '#fff');

const face = (features) =>
  `<defs>${light('skin', '#ffe88f', '#ffcb3f', '#f8a01f')}</defs>
  <circle cx="32" cy="32" r="30" fill="url(#skin)"/>${features}`;

/**
 * The drop is drawn about 0 0 with its tip at y = -7, so x and y place its body. In laugh, turns
 * of 28 and -28 lean both tips inwards.
 */
const tear = (x, y, scale, turn = 0) =>
  `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})" fill="#46b4f5" stroke="#fff" stroke-opacity="0.55" stroke-width="0.7"
    d="M0-7C3.2-2.6 5 .3 5 3a5 5 0 0 1-10 0C-5 .3-3.2-2.6 0-7z"/>`;

/**
 * Spans x from 3 to 61 and is shared by the heart reaction and the idle mark, so a change here
 * alters both.
 */
const HEART =
  'M32 58.5C25 54 3 40.5 3 22.5 3 12.5 10.2 6 18.3 6c5.7 0 10.6 2.9 13.7 7.7C35.1 8.9 40 6 45.7 6 53.8 6 61 12.5 61 22.5 61 40.5 39 54 32 58.5z';

/**
 * Later parts cover earlier ones: in laugh the dark mouth must come before teeth and tongue, in
 * shock the whites before the pupils. Keys become file names.
 */
const drawings = {
  smile: face(
    cheeks(38) +
      eye(21.5, 26.5) +
      eye(42.5, 26.5) +
      stroke('M19.5 39.5c3 6.3 7.3 9.3 12.5 9.3s9.5-3 12.5-9.3'),
  ),
  laugh: face(
    stroke('M14.5 27.5c1.7-4.6 4-6.8 6.7-6.8s5 2.2 6.7 6.8M36.1 27.5c1.7-4.6 4-6.8 6.7-6.8s5 2.2 6.7 6.8') +
      `<path d="M16.5 34.2h31c1.5 0 2.5 1.1 2.3 2.6C48.6 47.3 41.5 54 32 54S15.4 47.3 14.2 36.8c-.2-1.5.8-2.6 2.3-2.6z" fill="${INK}"/>
      <path d="M18.5 34.2h27v2.6c0 1.7-1.1 2.7-2.7 2.7H21.2c-1.6 0-2.7-1-2.7-2.7z" fill="#fff"/>
      <path d="M21.8 49.7c2.2-3.3 5.7-5.2 10.2-5.2s8 1.9 10.2 5.2C39.5 52.5 36 54 32 54s-7.5-1.5-10.2-4.3z" fill="#ff5a5f"/>` +
      tear(7.5, 33, 0.95, 28) +
      tear(56.5, 33, 0.95, -28),
  ),
  shock: face(
    oval(20.8, 27.5, 7.3, 8.3, '#fff') +
      oval(43.2, 27.5, 7.3, 8.3, '#fff') +
      oval(21.6, 28, 3.2, 3.7) +
      oval(42.4, 28, 3.2, 3.7) +
      stroke('M14.5 14.3c2.3-2.6 5.3-3.7 8.7-3.2M49.5 14.3c-2.3-2.6-5.3-3.7-8.7-3.2', 3.6) +
      oval(32, 47, 6.6, 8.2) +
      oval(32, 51.2, 4.2, 3, '#ff5a5f'),
  ),
  sad: face(
    stroke('M13.5 21.5c3.7-.5 7-2.2 9.5-5M50.5 21.5c-3.7-.5-7-2.2-9.5-5', 3.8) +
      eye(21.5, 29.5, 4.2, 5.4) +
      eye(42.5, 29.5, 4.2, 5.4) +
      stroke('M22 48.5c2.5-4.3 5.8-6.4 10-6.4s7.5 2.1 10 6.4') +
      tear(47.5, 43.5, 1.25),
  ),
  heart: `<defs>${light('red', '#ff8a80', '#fb3b4e', '#d3133c')}</defs><path d="${HEART}" fill="url(#red)"/>
    ${oval(13.5, 31.5, 4.2, 3, '#ffb3a8" opacity="0.7')}${oval(50.5, 31.5, 4.2, 3, '#ffb3a8" opacity="0.7')}
    ${stroke('M16.5 25.5c1.3-3.5 3-5.2 5-5.2s3.7 1.7 5 5.2M37.5 25.5c1.3-3.5 3-5.2 5-5.2s3.7 1.7 5 5.2', 3.8, '#5c0719')}
    ${stroke('M25.5 33.5c1.5 3.5 3.7 5.2 6.5 5.2s5-1.7 6.5-5.2', 3.8, '#5c0719')}`,
};

/**
 * Drawings share one 64 grid, so this adds the svg element that they leave out.
 */
const picture = (drawing, width) => ({
  svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64">${drawing}</svg>`,
  width,
});

/** The member group's mark: a cut gem. */
const primes = `<defs><linearGradient id="gem" x1="0" y1="0" x2="0.6" y2="1"><stop offset="0" stop-color="#ff6a55"/><stop offset="1" stop-color="#b3122a"/></linearGradient></defs>
  <path d="M17 8h30c1.9 0 3.6.9 4.7 2.4l8 11.2c1.6 2.2 1.5 5.1-.2 7.2L36.5 56.2c-2.3 2.8-6.7 2.8-9 0L4.5 28.8c-1.7-2.1-1.8-5-.2-7.2l8-11.2C13.4 8.9 15.1 8 17 8z" fill="url(#gem)"/>
  <path d="M19.5 25.5 32 8l12.5 17.5L32 55z" fill="#fff" opacity="0.28"/>
  <path d="M4 25.5h56" stroke="#fff" stroke-opacity="0.55" stroke-width="2.4"/>
  <path d="M12.5 20.5 18 13.5" stroke="#fff" stroke-width="3.4" stroke-linecap="round" opacity="0.9"/>`;

/**
 * Moving the middle to 0 0 and back makes the heart shrink towards 32 32 instead of the corner.
 * With its stroke it spans about 3.4 to 60.6.
 */
const idleHeart = `<path d="${HEART}" fill="#ff5468" fill-opacity="0.22" stroke="#ff5468" stroke-width="5.5" stroke-linejoin="round" transform="translate(32 32) scale(0.9) translate(-32 -32)"/>`;

/**
 * The key smile becomes faces/smile.png. The two marks differ in width, so they are listed by
 * hand.
 */
export const faces = {
  ...Object.fromEntries(
    Object.entries(drawings).map(([kind, drawing]) => [`faces/${kind}.png`, picture(drawing, 144)]),
  ),
  'marks/primes.png': picture(primes, 288),
  'marks/idleHeart.png': picture(idleHeart, 56),
};
