// The dog of short naps. Its upper fifth stays free: the app writes the letters of sleep there.
const oval = (x, y, rx, ry, fill, turn = 0) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"${turn ? ` transform="rotate(${turn} ${x} ${y})"` : ''}/>`;
const stroke = (d, color, width) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

const CREAM = '#fff3df';
const INK = '#3f2415';
/**
 * The gradient counts in the coordinates of the shape that uses it, after its transform. The
 * bodies shade from y 28 to 120, but the head is drawn around 0 and stays above 28, so it has the
 * lighter colour throughout.
 */
const coat = `<defs><linearGradient id="coat" gradientUnits="userSpaceOnUse" x1="0" y1="28" x2="0" y2="120">
  <stop offset="0" stop-color="#f8b765"/><stop offset="1" stop-color="#e08a34"/></linearGradient></defs>`;

/**
 * A side of -1 mirrors the ear around its own middle. The place is applied outside that and not
 * mirrored, so the left ear needs a negative x as well.
 */
const ear = (x, y, side) =>
  `<g transform="translate(${x} ${y}) scale(${side} 1)"><path d="M-9 10C-8-4-4-14 1-17c7 4 12 13 12 24z" fill="url(#coat)"/><path d="M-3 7C-2-2 0-8 2-10c4 4 6 9 6 15z" fill="#ffb9a0"/></g>`;

/** Around its own middle, about 56 wide. */
const head = (eyes, mouth) => `${ear(-13.5, -18, -1)}${ear(13.5, -18, 1)}
  <path d="M0-27C17-27 28-15 29 0c1 6 3 8 1 13C26 22 14 26 0 26S-26 22-30 13c-2-5 0-7 1-13C-28-15-17-27 0-27z" fill="url(#coat)"/>
  <path d="M-29 7c5-3 10-3 14-1 3-8 9-12 15-12s12 4 15 12c4-2 9-2 14 1 1 2 1 4 0 6C26 21 14 25 0 25S-26 21-29 13c-1-2-1-4 0-6z" fill="${CREAM}"/>
  ${oval(-11.5, -11, 4, 2.7, CREAM, -12)}${oval(11.5, -11, 4, 2.7, CREAM, 12)}${eyes}
  ${oval(-20, 10, 4.6, 3, '#ff9d8a" opacity="0.7')}${oval(20, 10, 4.6, 3, '#ff9d8a" opacity="0.7')}
  <path d="M-4.5 4.5C-4.5 2.5-2.5 2 0 2s4.5.5 4.5 2.5S2 9 0 9-4.5 6.5-4.5 4.5z" fill="${INK}"/>${mouth}`;

/**
 * Both faces share one head, and only eyes and mouth are handed in. Here the eyes are two sagging
 * lines, the right one drawn inwards as the left one's mirror image.
 */
const asleep = head(
  stroke('M-16.5-1.5q5 5.5 9.5 0.5M16.5-1.5q-5 5.5-9.5 0.5', INK, 2.6),
  stroke('M-5 13q2.5 2.5 5-1 2.5 3.5 5 1', INK, 2.2),
);
/**
 * The pupils are mirrored, but the glints are not: both sit 1.3 to the left, at -12.8 and 10.2, so
 * the light comes from one side.
 */
const awake = head(
  [-1, 1]
    .map((side) => oval(side * 11.5, -1.5, 3.9, 4.9, INK) + oval(side * 11.5 - 1.3, -3.4, 1.4, 1.7, '#fff'))
    .join(''),
  `<path d="M-6 12.5C-3 14.5 3 14.5 6 12.5 6 19 4 22.5 0 22.5S-6 19-6 12.5z" fill="#8e2f2f"/><path d="M-3.5 17.5c2-1.5 5-1.5 7 0C3 21 2 24.5 0 24.5S-3 21-3.5 17.5z" fill="#ff7f86"/>`,
);

/**
 * The coat's gradient is put in front of each drawing, because bodies, ears and head refer to it
 * by its id.
 */
const picture = (drawing) => ({
  svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128">${coat}${drawing}</svg>`,
  width: 336,
});

/**
 * What comes later covers what came before: the body, then tail, chest and paws, and the head
 * last. Its group moves and scales it from its own middle.
 */
export const dog = {
  'sleep/nap-shiba-resting.png': picture(`
    <ellipse cx="64" cy="113" rx="58" ry="11" fill="#6c5aa8"/><ellipse cx="64" cy="109" rx="58" ry="11" fill="#8d7bc9"/>
    <path d="M22 88C22 60 44 44 72 44c28 0 48 20 48 42 0 16-12 26-30 26H48c-16 0-26-8-26-24z" fill="url(#coat)"/>
    <path d="M82 112c20 2 38-6 38-24 0-8-5-13-11-13-9 0-13 8-11 16-8-2-18 2-20 10-1 6 0 10 4 11z" fill="${CREAM}"/>
    <path d="M98 91c3 5 9 6 14 3" fill="none" stroke="#ecd3ae" stroke-width="3" stroke-linecap="round"/>
    ${oval(30, 108, 12, 6.5, CREAM)}${oval(62, 109, 12, 6, CREAM)}<g transform="translate(43 85) rotate(-5) scale(1.05)">${asleep}</g>`),
  'sleep/nap-shiba-awake.png': picture(`
    <path d="M92 98c18 4 30-8 28-22-2-11-14-13-18-5-3 6 1 11 5 10-1 7-10 8-18 4z" fill="${CREAM}"/>
    <path d="M36 76h56c6 12 9 22 9 32 0 8-5 13-13 13H40c-8 0-13-5-13-13 0-10 3-20 9-32z" fill="url(#coat)"/>
    <path d="M46 80h36c3 12 2 26-18 30-20-4-21-18-18-30z" fill="${CREAM}"/>
    ${oval(47, 117, 12, 7, CREAM)}${oval(81, 117, 12, 7, CREAM)}${stroke('M64 98v16', '#d98a3a', 2.5)}
    <g transform="translate(64 56) scale(1.22)">${awake}</g>`),
};
