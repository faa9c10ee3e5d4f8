// One colour on a 24 grid: solid bodies with details cut out of them, lines 2.4 wide with round ends.
let masks = 0;

/** Solid shapes, less the shapes of `cut`. */
function solid(body, cut = '') {
  // Without a cut no mask is needed, and the body takes its white from the svg element around it.
  if (!cut) return body;
  // One glyph may hold two masks, as badgeFilm and sheep do, and a repeated id would give both the
  // same holes. The counter moves when something is cut: badgePhoto gets cut0 and badgeSticker
  // cut1, though two glyphs stand between them.
  const id = `cut${masks++}`;
  // White keeps and black removes, so the cut must follow the body. The final rectangle supplies
  // the colour, and anything outside the 24 grid is lost. Stroke colours are set but their width
  // is 0, so a shape becomes a line when it names a width itself.
  return `<mask id="${id}"><rect width="24" height="24" fill="#000"/><g fill="#fff" stroke="#fff" stroke-width="0">${body}</g>
    <g fill="#000" stroke="#000" stroke-width="0" stroke-linecap="round" stroke-linejoin="round">${cut}</g></mask>
    <rect width="24" height="24" mask="url(#${id})"/>`;
}

/**
 * Brings its own white stroke because the svg element sets a fill and no stroke. It is meant for
 * lines that stand beside solid shapes, not for cuts.
 */
const line = (d, width = 2.4) =>
  `<path d="${d}" fill="none" stroke="#fff" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
/**
 * Names no stroke colour or round ends: both come from the black group inside solid. Outside a cut
 * it would draw nothing.
 */
const cutLine = (d, width = 1.8) => `<path d="${d}" fill="none" stroke-width="${width}"/>`;
/**
 * Path, box and dot leave the colour out on purpose, so the same helper gives a white body or a
 * black hole, depending on which argument of solid receives it.
 */
const path = (d) => `<path d="${d}"/>`;
/**
 * The last value rounds the corners; 0 keeps them square, as for the bar in gym.
 */
const box = (x, y, width, height, r) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${r}"/>`;
const dot = (x, y, r) => `<circle cx="${x}" cy="${y}" r="${r}"/>`;

/**
 * Each key becomes a file name. Parts joined with + lie in one picture, and those outside solid
 * are never cut by its mask, like the sound wave of badgeBroadcast. The sheep is drawn further
 * down, from pieces that need a loop.
 */
const drawings = {
  badgePhoto: solid(
    box(2, 6, 20, 14.5, 4.4) + path('M7.6 7.5 9 4.7c.4-.8 1-1.2 1.9-1.2h2.2c.9 0 1.5.4 1.9 1.2l1.4 2.8z'),
    `<circle cx="12" cy="13" r="3.7" fill="none" stroke-width="2.1"/>${dot(18.4, 9.7, 1.05)}`,
  ),
  badgeQuote: path(
    'M6.6 5.2c-2.8 0-4.7 2.1-4.7 4.7 0 2.5 1.8 4.4 4.2 4.4-.3 1.3-1.2 2.3-2.5 3.1-.9.6-.5 1.9.6 1.8 4.3-.5 7.1-4 7.1-8.7 0-3.3-1.9-5.3-4.7-5.3zM17.4 5.2c-2.8 0-4.7 2.1-4.7 4.7 0 2.5 1.8 4.4 4.2 4.4-.3 1.3-1.2 2.3-2.5 3.1-.9.6-.5 1.9.6 1.8 4.3-.5 7.1-4 7.1-8.7 0-3.3-1.9-5.3-4.7-5.3z',
  ),
  badgeBroadcast:
    solid(
      path(
        'M17 3.6v14.8c0 1.1-1.1 1.8-2.1 1.3L9.5 17H6.2C3.8 17 2 15.2 2 12.9v-3.8C2 6.8 3.8 5 6.2 5h3.3l5.4-2.7C15.9 1.8 17 2.5 17 3.6z',
      ),
    ) +
    path('M5.6 18.4h4l.9 2.5c.3.9-.3 1.7-1.2 1.7H7.8c-.6 0-1.1-.4-1.2-.9z') +
    line('M20.3 8.3c.9 1.7.9 3.7 0 5.4'),
  badgeSticker: solid(
    path('M6.8 2h10.4C20 2 22 4 22 6.8v7.7L14.5 22H6.8C4 22 2 20 2 17.2V6.8C2 4 4 2 6.8 2z'),
    cutLine('M14.2 22.5v-3.9c0-2.6 1.7-4.3 4.3-4.3h4', 1.7) +
      dot(8.5, 8.8, 1.35) +
      dot(14.7, 8.8, 1.35) +
      cutLine('M7.8 12.9c1.1 1.6 2.5 2.3 4.2 2.2'),
  ),
  badgeVoice: line('M3.2 10.5v3M7.6 7v10M12 3.4v17.2M16.4 7.6v8.8M20.8 10.5v3', 2.7),
  badgeFilm:
    solid(
      box(2, 9.3, 20, 12.2, 3.6),
      '<path d="M10.2 13.1v4.8c0 .6.6.9 1.1.6l3.8-2.4c.5-.3.5-.9 0-1.2l-3.8-2.4c-.5-.3-1.1 0-1.1.6z"/>',
    ) +
    `<g transform="rotate(-11 3 8)">${solid(box(2, 3.3, 20, 4.8, 1.6), cutLine('M8.6 2.5 6.2 9M14.4 2.5 12 9M20.2 2.5 17.8 9', 1.7))}</g>`,
  badgeMusic: path(
    'M12.3 3.7c0-1.1.9-1.8 2-1.5 3.2.8 5.7 2.6 5.7 6.3 0 1-.2 1.9-.6 2.7-.5.9-1.7.7-1.9-.3-.3-1.5-1-2.3-2.3-2.7v9.3c0 2.7-2 4.7-4.9 4.7-2.7 0-4.6-1.7-4.6-4 0-2.5 2.1-4.3 4.8-4.3.7 0 1.3.1 1.8.3z',
  ),
  badgePlace: solid(
    path(
      'M12 1.5c4.7 0 8.2 3.5 8.2 8.1 0 4.9-3.7 9-6.7 12.1-.9.9-2.1.9-3 0-3-3.1-6.7-7.2-6.7-12.1C3.8 5 7.3 1.5 12 1.5z',
    ),
    dot(12, 9.7, 3),
  ),
  badgeText: solid(
    path(
      'M7.3 3h9.4C19.8 3 22 5.2 22 8.3v4.4c0 3.1-2.2 5.3-5.3 5.3h-3.6l-4.4 3.6c-.8.6-1.7.1-1.7-.8V18C4 17.8 2 15.6 2 12.7V8.3C2 5.2 4.2 3 7.3 3z',
    ),
    cutLine('M7.2 8.5h9.6M7.2 12.6h5.8', 2),
  ),
  home: solid(
    path(
      'M10.1 2.7c1.1-.9 2.7-.9 3.8 0l6.3 5.2c.8.7 1.3 1.7 1.3 2.7v7.7c0 2-1.5 3.5-3.5 3.5H6c-2 0-3.5-1.5-3.5-3.5v-7.7c0-1 .5-2 1.3-2.7z',
    ),
    '<path d="M9.3 22v-4.6c0-1.5 1.2-2.7 2.7-2.7s2.7 1.2 2.7 2.7V22z"/>',
  ),
  work: solid(
    box(2, 6.8, 20, 14, 4) +
      '<path d="M8 7.5V6c0-1.3.9-2.2 2.2-2.2h3.6C15.1 3.8 16 4.7 16 6v1.5" fill="none" stroke-width="2.3"/>',
    `${cutLine('M1 13.2h8.5M14.5 13.2H23', 1.7)}<rect x="10.6" y="11.8" width="2.8" height="3.4" rx="1"/>`,
  ),
  gym: `<g transform="rotate(-38 12 12)">${box(7, 10.6, 10, 2.8, 0)}${box(4.2, 5.6, 4, 12.8, 1.9)}${box(15.8, 5.6, 4, 12.8, 1.9)}${box(0.8, 8.2, 2.6, 7.6, 1.3)}${box(20.6, 8.2, 2.6, 7.6, 1.3)}</g>`,
  cinema: solid(
    path('M4.8 9.5h14.4l-1.5 10.3c-.2 1.3-1.2 2.2-2.5 2.2H8.8c-1.3 0-2.3-.9-2.5-2.2z') +
      dot(6.6, 6.9, 3) +
      dot(11, 4.8, 3.3) +
      dot(16.3, 6.2, 3.3) +
      box(4, 7, 16, 2.5, 1),
    cutLine('M3 10.7h18', 1.5) + cutLine('M9.4 13.6l.5 5.6M14.6 13.6l-.5 5.6', 1.8),
  ),
  hospital: solid(box(2, 2, 20, 20, 5.6), cutLine('M12 7v10M7 12h10', 3.3)),
  lock: solid(
    box(3.5, 9.8, 17, 12.2, 4) +
      '<path d="M7.5 11V7.6C7.5 5 9.4 3.1 12 3.1S16.5 5 16.5 7.6V11" fill="none" stroke-width="2.5"/>',
    dot(12, 15, 1.7) + cutLine('M12 15.5v2.2', 1.7),
  ),
  starFilled: `<path d="M12 2.9 14.8 8.7 21.1 9.6 16.5 14 17.6 20.3 12 17.3 6.4 20.3 7.5 14 2.9 9.6 9.2 8.7z" stroke="#fff" stroke-width="2.2" stroke-linejoin="round"/>`,
  globe: solid(
    dot(12, 12, 10),
    '<ellipse cx="12" cy="12" rx="4.3" ry="10.3" fill="none" stroke-width="1.6"/>' +
      cutLine('M1.5 12h21', 1.6),
  ),
  moon: path(
    'M10.3 2.6c.9-.2 1.5.8.9 1.5-1 1.3-1.5 2.8-1.5 4.5 0 4 3.1 7.1 7.1 7.1 1 0 1.9-.2 2.7-.5.9-.4 1.8.4 1.4 1.3C19.4 19.9 16 22 12.2 22 6.6 22 2.2 17.6 2.2 12.1c0-4.7 3.4-8.6 8.1-9.5z',
  ),
  sun:
    dot(12, 12, 4.9) +
    line(
      'M12 2.2v1.5M12 20.3v1.5M2.2 12h1.5M20.3 12h1.5M5.1 5.1l1 1M17.9 17.9l1 1M18.9 5.1l-1 1M6.1 17.9l-1 1',
      2.3,
    ),
  sheep: '',
  film: solid(
    box(2, 3, 20, 18, 4.6),
    [5.7, 10.5, 15.3].map((y) => box(4, y, 2.5, 3, 0.9) + box(17.5, y, 2.5, 3, 0.9)).join('') +
      box(8.6, 5.4, 6.8, 5.6, 1.3) +
      box(8.6, 13, 6.8, 5.6, 1.3),
  ),
  music: path(
    'M8.3 6.4c0-1.2.8-2.2 2-2.5l8.6-2c1.1-.3 2.1.5 2.1 1.7v12.9c0 2.3-1.8 4-4.1 4-2 0-3.5-1.3-3.5-3.1 0-2.1 1.7-3.6 3.9-3.6.4 0 .8 0 1.2.1V8.2l-7.7 1.8v8.7c0 2.3-1.8 4-4.1 4-2 0-3.5-1.3-3.5-3.1 0-2.1 1.7-3.6 3.9-3.6.4 0 .8 0 1.2.1z',
  ),
  search: `<circle cx="10.6" cy="10.6" r="7.1" fill="none" stroke="#fff" stroke-width="2.6"/>${line('M16 16l5 5', 2.8)}`,
  plus: line('M12 4v16M4 12h16', 2.8),
  back: line('M15 4.5 7.5 12l7.5 7.5', 2.8),
  close: line('M5.5 5.5l13 13M18.5 5.5l-13 13', 2.8),
  chevronRight: line('M9 4.5l7.5 7.5L9 19.5', 2.8),
  play: path('M6 5.1c0-2 2.1-3.2 3.8-2.2l10.6 6.6c1.9 1.2 1.9 3.8 0 5L9.8 21.1C8.1 22.1 6 20.9 6 18.9z'),
  pause: box(4.6, 3, 5.6, 18, 2) + box(13.8, 3, 5.6, 18, 2),
};

// The face stands free of the fleece around it.
const fleece = Array.from({ length: 9 }, (_, i) => {
  // Nine puffs lie 40 degrees apart, and the quarter step starts them at 10 degrees.
  const angle = ((i + 0.25) / 9) * 2 * Math.PI;
  // The first puff lands on 19.29 12.13. With a radius of 3.5 the ring stays between about 0.7 and
  // 22.8, so the mask's 24 square does not clip it.
  return dot((12 + 7.4 * Math.cos(angle)).toFixed(2), (10.9 + 7.1 * Math.sin(angle)).toFixed(2), 3.5);
}).join('');
/**
 * Used twice below, once as a hole and once as a body, so the gap around the face follows any
 * change of its outline.
 */
const head = path('M7.6 11.2c0-2.6 1.7-4 4.4-4s4.4 1.4 4.4 4c0 5.6-1.7 10-4.4 10s-4.4-4.4-4.4-10z');
/**
 * A mirrored pair about x = 12; they also serve both as hole and as body.
 */
const ears =
  '<ellipse cx="6.2" cy="10.3" rx="2.7" ry="1.5" transform="rotate(-16 6.2 10.3)"/><ellipse cx="17.8" cy="10.3" rx="2.7" ry="1.5" transform="rotate(16 17.8 10.3)"/>';
// The first part is fleece with the head cut away. Its stroke of 2.6 overrides solid's 0 and
// widens the hole by 1.3 all round, which is the visible gap. The second part sets the head into
// that hole and cuts the eyes out. The large dot fills the middle of the ring, so fleece also
// shows between the puffs and the face.
drawings.sheep =
  solid(dot(12, 10.9, 7.4) + fleece, `<g stroke-width="2.6" stroke="#000">${head}${ears}</g>`) +
  solid(head + ears, dot(10.1, 12.2, 1) + dot(13.9, 12.2, 1));

/**
 * Reads the table at this moment, so the sheep must be assigned before it. The white fill on the
 * svg element colours plain shapes and the masked rectangles alike; without it they would turn
 * black. A width of 96 gives 4 for each unit of the grid.
 */
export const glyphs = Object.fromEntries(
  Object.entries(drawings).map(([name, drawing]) => [
    `glyphs/${name}.png`,
    {
      svg: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="#fff">${drawing}</svg>`,
      width: 96,
      silhouette: true,
    },
  ]),
);
