// Reactions are read at 14 points: few, large features, the same light from above on all of them.
const INK = '#45210f';

const light = (id, top, middle, bottom) =>
  `<radialGradient id="${id}" cx="0.42" cy="0.24" r="0.86"><stop offset="0" stop-color="${top}"/>
    <stop offset="0.55" stop-color="${middle}"/><stop offset="1" stop-color="${bottom}"/></radialGradient>`;

const stroke = (d, width = 4.4, color = INK) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
const oval = (x, y, rx, ry, color = INK) => `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${color}"/>`;
const cheeks = (y, x = 17.5) => oval(32 - x, y, 5, 3.6, '#ff7a3d" opacity="0.55') + oval(32 + x, y, 5, 3.6, '#ff7a3d" opacity="0.55');
const eye = (x, y, rx = 4.3, ry = 6) => oval(x, y, rx, ry) + oval(x - 1.3, y - 2.4, 1.5, 1.9, '#fff');

const face = (features) =>
  `<defs>${light('skin', '#ffe88f', '#ffcb3f', '#f8a01f')}</defs>
  <circle cx="32" cy="32" r="30" fill="url(#skin)"/>${features}`;

const tear = (x, y, scale, turn = 0) =>
  `<path transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})" fill="#46b4f5" stroke="#fff" stroke-opacity="0.55" stroke-width="0.700"
    d="M0-7C3.200-2.600 5 .3 5 3a5 5 0 0 1-10 0C-5 .3-3.200-2.600 0-7z"/>`;

const HEART = 'M32 58.500C25 54 3 40.500 3 22.500 3 12.500 10.200 6 18.300 6c5.700 0 10.600 2.900 13.700 7.700C35.100 8.900 40 6 45.700 6 53.800 6 61 12.500 61 22.500 61 40.500 39 54 32 58.500z';

const drawings = {
  smile: face(cheeks(38) + eye(21.500, 26.500) + eye(42.500, 26.500) + stroke('M19.500 39.500c3 6.300 7.300 9.300 12.500 9.300s9.500-3 12.500-9.300')),
  laugh: face(
    stroke('M14.500 27.500c1.700-4.600 4-6.800 6.700-6.800s5 2.200 6.700 6.800M36.100 27.500c1.700-4.600 4-6.800 6.700-6.800s5 2.200 6.700 6.800') +
      `<path d="M16.500 34.200h31c1.500 0 2.500 1.100 2.300 2.600C48.600 47.300 41.500 54 32 54S15.400 47.300 14.200 36.800c-.2-1.500.8-2.600 2.300-2.600z" fill="${INK}"/>
      <path d="M18.500 34.200h27v2.600c0 1.700-1.100 2.700-2.700 2.700H21.200c-1.600 0-2.700-1-2.700-2.700z" fill="#fff"/>
      <path d="M21.800 49.700c2.200-3.300 5.700-5.200 10.200-5.200s8 1.900 10.200 5.200C39.500 52.500 36 54 32 54s-7.500-1.500-10.200-4.300z" fill="#ff5a5f"/>` +
      tear(7.500, 33, 0.95, 28) +
      tear(56.500, 33, 0.95, -28),
  ),
  shock: face(
    oval(20.800, 27.500, 7.300, 8.300, '#fff') + oval(43.200, 27.500, 7.300, 8.300, '#fff') +
      oval(21.600, 28, 3.200, 3.700) + oval(42.400, 28, 3.200, 3.700) +
      stroke('M14.500 14.300c2.300-2.600 5.300-3.700 8.700-3.200M49.500 14.300c-2.300-2.600-5.300-3.700-8.700-3.200', 3.600) +
      oval(32, 47, 6.600, 8.200) + oval(32, 51.200, 4.200, 3, '#ff5a5f'),
  ),
  sad: face(
    stroke('M13.500 21.500c3.700-.5 7-2.200 9.500-5M50.500 21.500c-3.700-.5-7-2.200-9.500-5', 3.800) +
      eye(21.500, 29.500, 4.200, 5.400) + eye(42.500, 29.500, 4.200, 5.400) +
      stroke('M22 48.500c2.500-4.300 5.800-6.400 10-6.400s7.500 2.100 10 6.400') +
      tear(47.500, 43.500, 1.250),
  ),
  heart: `<defs>${light('red', '#ff8a80', '#fb3b4e', '#d3133c')}</defs><path d="${HEART}" fill="url(#red)"/>
    ${oval(13.500, 31.500, 4.200, 3, '#ffb3a8" opacity="0.7')}${oval(50.500, 31.500, 4.200, 3, '#ffb3a8" opacity="0.7')}
    ${stroke('M16.500 25.500c1.300-3.500 3-5.200 5-5.200s3.700 1.700 5 5.200M37.500 25.500c1.300-3.500 3-5.200 5-5.200s3.700 1.700 5 5.200', 3.800, '#5c0719')}
    ${stroke('M25.500 33.500c1.500 3.500 3.700 5.200 6.500 5.200s5-1.700 6.500-5.200', 3.800, '#5c0719')}`,
};

const picture = (drawing, width) => ({
  svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64">${drawing}</svg>`,
  width,
});

/** The member group's mark: a cut gem. */
const primes = `<defs><linearGradient id="gem" x1="0" y1="0" x2="0.6" y2="1"><stop offset="0" stop-color="#ff6a55"/><stop offset="1" stop-color="#b3122a"/></linearGradient></defs>
  <path d="M17 8h30c1.900 0 3.600.9 4.700 2.400l8 11.200c1.600 2.200 1.500 5.100-.2 7.200L36.500 56.200c-2.300 2.800-6.700 2.800-9 0L4.500 28.800c-1.700-2.100-1.800-5-.2-7.200l8-11.200C13.400 8.900 15.100 8 17 8z" fill="url(#gem)"/>
  <path d="M19.500 25.500 32 8l12.500 17.500L32 55z" fill="#fff" opacity="0.28"/>
  <path d="M4 25.500h56" stroke="#fff" stroke-opacity="0.55" stroke-width="2.400"/>
  <path d="M12.500 20.500 18 13.500" stroke="#fff" stroke-width="3.400" stroke-linecap="round" opacity="0.9"/>`;

const idleHeart = `<path d="${HEART}" fill="#ff5468" fill-opacity="0.220" stroke="#ff5468" stroke-width="5.500" stroke-linejoin="round" transform="translate(32 32) scale(0.9) translate(-32 -32)"/>`;

export const faces = {
  ...Object.fromEntries(Object.entries(drawings).map(([kind, drawing]) => [`faces/${kind}.png`, picture(drawing, 144)])),
  'marks/primes.png': picture(primes, 288),
  'marks/idleHeart.png': picture(idleHeart, 56),
};
