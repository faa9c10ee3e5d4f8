// Sheep and chickens for friends who sleep. Figures stand on y = 92 of a 108 grid: the app sets them down there.
const circle = (x, y, r, fill = '') => `<circle cx="${x}" cy="${y}" r="${r}"${fill && ` fill="${fill}"`}/>`;
/**
 * A turn is made about the oval's own middle, so it tilts without moving; 0 leaves the transform
 * out.
 */
const oval = (x, y, rx, ry, fill, turn = 0) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"${turn ? ` transform="rotate(${turn} ${x} ${y})"` : ''}/>`;
/**
 * Colour comes before width here and neither has a default, so both must be given.
 */
const stroke = (d, color, width) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

/** A light from above over everything that one gradient fills. */
const shade = (id, top, bottom, from, to) =>
  `<linearGradient id="${id}" gradientUnits="userSpaceOnUse" x1="0" y1="${from}" x2="0" y2="${to}">
    <stop offset="0" stop-color="${top}"/><stop offset="1" stop-color="${bottom}"/></linearGradient>`;

/** A ring of puffs around a middle: fleece. */
function puffs(x, y, rx, ry, count, r, turn = 0) {
  // The puffs get no fill of their own, which lets coated paint the same shapes once as rim and
  // once as fleece.
  const ring = Array.from({ length: count }, (_, i) => {
    // The turn counts in steps of the ring, not degrees: with 11 puffs and 0.3 the first lies at
    // about 9.8 degrees, and the next follow 32.7 degrees apart.
    const angle = ((i + turn) / count) * 2 * Math.PI;
    return circle((x + rx * Math.cos(angle)).toFixed(1), (y + ry * Math.sin(angle)).toFixed(1), r);
  });
  // The ellipse closes the hole inside the ring. It reaches 2 beyond the puffs' centres, so r must
  // be larger than 2 for the edge to look woolly.
  return `<ellipse cx="${x}" cy="${y}" rx="${rx + 2}" ry="${ry + 2}"/>${ring.join('')}`;
}

/** Filled with the coat's light, on a thin rim that keeps white apart from white. */
const coated = (coat, shapes, rim = 2.6) =>
  `<g fill="${coat.rim}" stroke="${coat.rim}" stroke-width="${rim}" stroke-linejoin="round">${shapes}</g><g fill="url(#fleece)">${shapes}</g>`;

/**
 * The eye value also selects a drawing: awake compares it with the exact text '#fff', so another
 * spelling of white would take the other branch.
 */
const fleeces = {
  white: {
    top: '#ffffff',
    bottom: '#d9d0ea',
    rim: '#c9bddc',
    curl: '#c3b7da',
    skin: '#54435f',
    dark: '#3d3047',
    eye: '#fff',
    pupil: '#241a2c',
    cheek: '#ff8f8f',
    legs: '#75628a',
    mouth: '#fff',
  },
  black: {
    top: '#6a5f7d',
    bottom: '#352d45',
    rim: '#8478a0',
    curl: '#83779a',
    skin: '#f6dcc4',
    dark: '#e0b998',
    eye: '#2c2233',
    pupil: '#fff',
    cheek: '#ff8f8f',
    legs: '#574b6b',
    mouth: '#6b4a3c',
  },
};

/**
 * Awake, dreaming and happy take the same first four arguments, so sheepHead can call whichever it
 * is handed. Here x and y mean the point midway between the eyes.
 */
const awake = (coat, x, y, scale = 1) =>
  [-1, 1]
    .map((side) => {
      // At the standing sheep's scale of 1.4 each eye lies 9.24 from the middle.
      const cx = x + side * 6.6 * scale;
      // A white eye needs a pupil and then a glint on top; a dark one is a single oval with a
      // glint. Both glints sit up and left, unmirrored.
      return coat.eye === '#fff'
        ? circle(cx, y, 4.7 * scale, '#fff') +
            circle(cx - 0.3 * scale, y + 0.3 * scale, 3.4 * scale, coat.pupil) +
            circle(cx - 1.5 * scale, y - 1 * scale, 1.3 * scale, '#fff')
        : oval(cx, y, 3 * scale, 3.8 * scale, coat.eye) +
            circle(cx - 0.9 * scale, y - 1.4 * scale, 1.1 * scale, '#fff');
    })
    .join('');

/**
 * Each closed eye is an arc 7.2 wide, begun 3.6 to the left of its middle so that it is centred
 * there.
 */
const dreaming = (coat, x, y, scale = 1, up = false) => {
  // This is the curve's control point, and the line itself bends half as far: 2.25 at scale 1.
  // Positive hangs down for sleep, negative arches up for joy.
  const bend = (up ? -4.5 : 4.5) * scale;
  return [-1, 1]
    .map((side) =>
      stroke(
        `M${x + side * 7 * scale - 3.6 * scale} ${y}q${3.6 * scale} ${bend} ${7.2 * scale} 0`,
        coat.eye === '#fff' ? '#fff' : coat.eye,
        2.3 * scale,
      ),
    )
    .join('');
};

/**
 * Draws from back to front: ears, skull, eyes, cheeks, mouth, then the woolly tuft over the
 * forehead. The tuft is filled from the fleece gradient, so the caller must have put fleeceOf into
 * the same svg.
 */
function sheepHead(coat, x, y, scale, eyes, turn = 0) {
  // All measures of the head pass through this, while x and y stay in the grid of the whole
  // figure.
  const s = (value) => value * scale;
  return `<g transform="rotate(${turn} ${x} ${y})">
    ${oval(x - s(15.5), y - s(4), s(7.4), s(4.6), coat.skin, -24)}${oval(x + s(15.5), y - s(4), s(7.4), s(4.6), coat.skin, 24)}
    ${oval(x - s(15.8), y - s(3.6), s(4.6), s(2.2), '#ff9d9d', -24)}${oval(x + s(15.8), y - s(3.6), s(4.6), s(2.2), '#ff9d9d', 24)}
    <path d="M${x - s(13.5)} ${y - s(5)}C${x - s(13.5)} ${y - s(16)} ${x + s(13.5)} ${y - s(16)} ${x + s(13.5)} ${y - s(5)}C${x + s(13.5)} ${y + s(8)} ${x + s(9)} ${y + s(16)} ${x} ${y + s(16)}S${x - s(13.5)} ${y + s(8)} ${x - s(13.5)} ${y - s(5)}z" fill="${coat.skin}"/>
    ${eyes(coat, x, y - s(0.5), scale)}
    ${oval(x - s(9.6), y + s(6), s(2.6), s(1.8), coat.cheek)}${oval(x + s(9.6), y + s(6), s(2.6), s(1.8), coat.cheek)}
    ${stroke(`M${x - s(3.4)} ${y + s(8.6)}q${s(1.7)} ${s(2.4)} ${s(3.4)} 0q${s(1.7)} ${s(2.4)} ${s(3.4)} 0`, coat.mouth, s(1.7))}
    ${coated(coat, circle(x - s(7.5), y - s(12.5), s(5.6)) + circle(x + s(7.5), y - s(12.5), s(5.6)) + circle(x, y - s(15), s(7)), 2)}
  </g>`;
}

/**
 * The height is what remains down to 92, so legs that start at 72 or 74 end on the same ground. A
 * turn swings the leg about its top, and its foot then leaves that line.
 */
const leg = (coat, x, top = 72, turn = 0) =>
  `<g transform="rotate(${turn} ${x} ${top})"><rect x="${x - 3.6}" y="${top}" width="7.2" height="${92 - top}" rx="3.2" fill="${coat.legs}"/></g>`;

/**
 * The id is the one coated refers to, for sheep and chickens alike. From and to are heights in the
 * figure's grid, which lets body, tail and head share one light instead of each starting anew.
 */
const fleeceOf = (coat, from = 20, to = 84) =>
  `<defs>${shade('fleece', coat.top, coat.bottom, from, to)}</defs>`;

/**
 * Legs come first so that the fleece hides their tops, and the head last so that it overlaps the
 * body. Passing legs replaces all four.
 */
function sheep(coat, { eyes = awake, legs, headTurn = -4 } = {}) {
  return `${fleeceOf(coat)}
    ${legs ?? leg(coat, 45) + leg(coat, 57, 74) + leg(coat, 73, 74) + leg(coat, 85)}
    ${coated(coat, circle(98, 44, 6.5) + puffs(63, 47, 26, 22, 11, 12, 0.3))}
    ${stroke('M66 29q5-5 10.5 0M78 46q5-4.5 10 0M66 64q5.5 5 11 0', coat.curl, 2.6)}
    ${sheepHead(coat, 34.5, 45, 1.4, eyes, headTurn)}`;
}

/**
 * The eye colour also decides the glint in birdEye: white eyes get a dark one, others a white one.
 */
const birds = {
  white: { top: '#ffffff', bottom: '#ded3e8', rim: '#c9bddc', wing: '#cfc2de', eye: '#2c2233' },
  black: { top: '#6a5f7d', bottom: '#352d45', rim: '#8478a0', wing: '#2b2438', eye: '#fff' },
};
/**
 * Also colours the wattle, in the standing bird and in the face.
 */
const COMB = '#f2453d';
/**
 * Also the colour of the feet.
 */
const BEAK = '#ffab2e';

/**
 * The toes run at 90.3 and half their width of 3.4 is 1.7, so their lower edge meets the ground at
 * 92. They reach further to the left, where the beak points.
 */
const foot = (x, top = 78, turn = 0) =>
  `<g transform="rotate(${turn} ${x} ${top})">${stroke(`M${x} ${top}V90M${x - 5.5} 90.3H${x + 4}`, BEAK, 3.4)}</g>`;

/**
 * Three states share one argument: false is open, 'happy' arches the lid upwards, and any other
 * true value lets it hang down.
 */
const birdEye = (coat, x, y, closed) =>
  closed
    ? stroke(`M${x - 4} ${y}q4 ${closed === 'happy' ? -5 : 5} 8 0`, coat.eye, 2.6)
    : circle(x, y, 4.2, coat.eye) + circle(x - 1.2, y - 1.4, 1.4, coat.eye === '#fff' ? '#2c2233' : '#fff');

/**
 * Comb and feet are drawn before the body, which covers their inner ends: the feet start at 78 and
 * the body reaches 83. A wing passed in replaces the whole markup, so it must bring its own fill.
 */
function chicken(coat, { closed = false, feet = foot(50) + foot(64), wing } = {}) {
  return `${fleeceOf(coat, 16, 82)}
    <g fill="${COMB}">${circle(27, 19, 5.4)}${circle(35.5, 14.5, 6.2)}${circle(44, 18.5, 5.4)}</g>${feet}
    ${coated(coat, '<path d="M35.5 17C47 17 53.5 25 55 35c1.5 6.5 5 9 11 8.5 8-.7 12.5-6.5 16-14 2.5-5 8.5-4 9.5 1.5.5 3 .5 5.5 0 8 4.5-1.5 8.5 2 7 7C94 66 83 83 58 83 33 83 18 70 18 46 18 28 24 17 35.5 17z"/>')}
    ${wing ?? `<path d="M50 55c9-2 19-2 27-7 1.5 13-5 23-15.5 23-7.5 0-12.5-6.5-11.5-16z" fill="${coat.wing}"/>`}
    <path d="M21 34.5 8.5 39.5c-1.8.8-1.8 2.7 0 3.5L21 47.5z" fill="${BEAK}"/><path d="M9 41.3 21 41.3" stroke="#e0831a" stroke-width="1.6"/>
    <path d="M20 48c4-1 7 1.5 7 5.5 0 3.5-2 6-4.5 6S17.5 57 17.5 53.5c0-2.5.8-4.5 2.5-5.5z" fill="${COMB}"/>
    ${birdEye(coat, 33, 36, closed)}${oval(34, 46, 3.8, 2.6, '#ff8f8f')}`;
}

/**
 * Keeps the figure's own grid, with 16 units free below the ground line.
 */
const standing = (drawing) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 108 108">${drawing}</svg>`;
/** Large and jumping figures have more air around them, with their feet 4/33 above the lower edge. */
const roomy = (drawing) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 132 132"><g transform="translate(66 116) scale(1.16) translate(-54 -92)">${drawing}</g></svg>`;
/**
 * The bare faces are drawn on this 64 grid. Portrait takes the same drawings without this wrapper
 * and scales them itself.
 */
const round = (drawing) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64">${drawing}</svg>`;

/**
 * A positive turn swings a foot to the left, towards the head, and a negative one to the right.
 * The first leg, 26 long and turned by 52, ends near y = 82, well off the ground.
 */
const jumpingLegs = (coat) =>
  leg(coat, 42, 66, 52) + leg(coat, 52, 70, 34) + leg(coat, 74, 70, -34) + leg(coat, 84, 66, -52);
/**
 * Fixes the fifth argument, which sheepHead does not pass. The eyes sit 1.5 lower because their
 * arcs rise from the given y.
 */
const happy = (coat, x, y, scale) => dreaming(coat, x, y + 1.5, scale, true);

/**
 * Half a step of turn puts the first of ten puffs at 18 degrees, so the ring is even on left and
 * right.
 */
const sheepFace = (coat, eyes) =>
  `${fleeceOf(coat, 4, 60)}${coated(coat, puffs(32, 31, 20, 19, 10, 9, 0.5), 2)}${sheepHead(coat, 32, 36, 1.12, eyes)}`;
/**
 * Leaving asleep out gives open eyes. The wattle is drawn before the beak, which covers its upper
 * edge: one starts at 47.5, the other ends at 48.
 */
const chickenFace = (coat, asleep) => `${fleeceOf(coat, 8, 62)}
  <g fill="${COMB}">${circle(22.5, 10.5, 6)}${circle(32, 7.5, 6.8)}${circle(41.5, 10.5, 6)}</g>
  ${coated(coat, '<path d="M32 9c15 0 25 11.5 25 27S47 62 32 62 7 51.5 7 36 17 9 32 9z"/>', 2)}
  ${asleep ? stroke('M15 32q5 5 10 0M39 32q5 5 10 0', coat.eye, 3) : circle(20.5, 32, 4.6, coat.eye) + circle(43.5, 32, 4.6, coat.eye) + circle(19.2, 30.3, 1.6, '#fff') + circle(42.2, 30.3, 1.6, '#fff')}
  ${oval(14.5, 41, 4.4, 3, '#ff8f8f')}${oval(49.5, 41, 4.4, 3, '#ff8f8f')}
  <path d="M27.5 47.5c0 7 2 10.5 4.5 10.5s4.5-3.5 4.5-10.5z" fill="${COMB}"/>
  <path d="M32 33.5c4.5 0 9 4 9 7.5s-4.5 7-9 7-9-3.5-9-7 4.5-7.5 9-7.5z" fill="${BEAK}"/><path d="M24 41.3h16" stroke="#e0831a" stroke-width="1.8" stroke-linecap="round"/>`;

/** For the button, 18 points wide: the face alone, under a spark or the letters of sleep. */
const portrait = (face, above) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 72 92"><g transform="translate(2 25) scale(1.06)">${face}</g>${above}</svg>`;
/**
 * The coordinates belong to portrait's 72 by 92 box, outside the group that moves the face down by
 * 25, so the letters stay put if the face is rescaled.
 */
const letters = stroke('M44 4h11L44 17h11M60 17h7l-7 8h7', '#ffd27a', 4.4);
/**
 * A star centred on 57 13 with its points 12 away; like the letters, it is placed in portrait's
 * box.
 */
const spark =
  '<path d="M57 1c1.6 7.5 4.5 10.4 12 12-7.5 1.6-10.4 4.5-12 12-1.6-7.5-4.5-10.4-12-12 7.5-1.6 10.4-4.5 12-12z" fill="#ffd27a"/>';

/**
 * Takes a finished svg, since the wrappers above open boxes of different sizes.
 */
const picture = (svg, width) => ({ svg, width });

/**
 * Widths follow the boxes: 162 for 108, 198 for 132 and 108 for 72 are all 1.5 per unit, so
 * standing and roomy figures keep their true ratio of 1 to 1.16. The tally faces have 2 per unit.
 */
export const flock = {
  'sleep/flock-white.png': picture(standing(sheep(fleeces.white)), 162),
  'sleep/flock-black.png': picture(standing(sheep(fleeces.black)), 162),
  'sleep/flock-flying.png': picture(
    roomy(sheep(fleeces.white, { eyes: happy, legs: jumpingLegs(fleeces.white), headTurn: -12 })),
    198,
  ),
  'sleep/flock-white-large.png': picture(roomy(sheep(fleeces.white, { eyes: happy })), 198),
  'sleep/flock-send.png': picture(portrait(sheepFace(fleeces.white, awake), spark), 108),
  'sleep/flock-sent.png': picture(portrait(sheepFace(fleeces.white, dreaming), letters), 108),
  'sleep/flock-tally.png': picture(round(sheepFace(fleeces.white, awake)), 128),
  'sleep/chicken-white.png': picture(standing(chicken(birds.white)), 162),
  'sleep/chicken-black.png': picture(standing(chicken(birds.black)), 162),
  'sleep/chicken-flying.png': picture(
    roomy(
      chicken(birds.white, {
        closed: 'happy',
        feet: foot(50, 76, 30) + foot(66, 76, 30),
        wing: `<path d="M48 56C54 40 66 26 84 14c3-2 6 .5 5 4-1 3-1.5 5-3 8 3.5-1 6 2 4.5 5-1 2.5-2.5 4.5-4.5 7 3 0 4.5 3 2.5 5.5C80 55 66 66 56 66c-6 0-9.5-4-8-10z" fill="${birds.white.wing}"/>`,
      }),
    ),
    198,
  ),
  'sleep/chicken-white-large.png': picture(roomy(chicken(birds.white, { closed: 'happy' })), 198),
  'sleep/chicken-send.png': picture(portrait(chickenFace(birds.white), spark), 108),
  'sleep/chicken-sent.png': picture(portrait(chickenFace(birds.white, true), letters), 108),
  'sleep/chicken-tally.png': picture(round(chickenFace(birds.white)), 128),
};
