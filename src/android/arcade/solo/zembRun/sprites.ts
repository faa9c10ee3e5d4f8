// The figures, pixel by pixel. They face right; a letter missing from the palette is see-through.
import type { JumpRunSkin } from './palette';
import type { Sink } from './sink';

/**
 * From the letter in a picture to its colour as 0xRRGGBB.
 */
type Palette = Readonly<Record<string, number>>;

/** A stretch of equal pixels in one row. */
interface Run {
  x: number;
  y: number;
  w: number;
  /**
   * Kept beside the colour so that a recolour function can pick out parts by their letter.
   */
  pixel: string;
  color: number;
}

export interface Sprite {
  /**
   * Drawing takes only the height from these; the pixels come from the runs.
   */
  rows: readonly string[];
  palette: Palette;
  runs: readonly Run[];
}

/**
 * The anchor and the mirroring count with this width, not with the length of a row, so what
 * drawSprite draws needs rows of 16 letters to stand centred.
 */
const SPRITE_WIDTH = 16;

/**
 * Splits at any white space, so the indentation of a picture does not matter, but an empty pixel
 * has to be a dot and never a space.
 */
const art = (picture: string): string[] => picture.trim().split(/\s+/);

/**
 * Joins equal neighbours once, when the module loads, so that drawing needs fewer rectangles. The
 * row "..oowwwwwwwwoo.." becomes three runs: o at 2 with width 2, w at 4 with width 8, o at 12
 * with width 2.
 */
function sprite(rows: readonly string[], palette: Palette): Sprite {
  const runs: Run[] = [];
  rows.forEach((row, y) => {
    // The end is kept from one round to the next, and x moves on to it. Each round takes in at
    // least the pixel at x, so the loop comes to an end.
    for (let x = 0, end = 0; x < row.length; x = end) {
      const pixel = row[x];
      while (end < row.length && row[end] === pixel) end += 1;
      if (pixel in palette) runs.push({ x, y, w: end - x, pixel, color: palette[pixel] });
    }
  });
  return { rows, palette, runs };
}

const inSkins = <T>(make: (skin: JumpRunSkin) => T): Record<JumpRunSkin, T> => ({
  classic: make('classic'),
  zemb: make('zemb'),
});

/** Anchored by the centre of its bottom edge. */
export function drawSprite(
  sink: Sink,
  { rows, runs }: Sprite,
  centreX: number,
  bottomY: number,
  mirrored = false,
  recolour?: (pixel: string, color: number) => number,
): void {
  // Mirroring turns a run's right edge into its left one: x = 2 with w = 3 covers columns 2 to 4,
  // and lands at 16 - 2 - 3 = 11, columns 11 to 13.
  const left = centreX - SPRITE_WIDTH / 2;
  const top = bottomY - rows.length;
  for (const { x, y, w, pixel, color } of runs)
    sink(
      left + (mirrored ? SPRITE_WIDTH - x - w : x),
      top + y,
      w,
      1,
      recolour ? recolour(pixel, color) : color,
    );
}

// The hero.

export type HeroPose = 'stand' | 'run1' | 'run2' | 'run3' | 'jump' | 'skid';

/**
 * Thirteen rows, with three rows of legs put below. Rows 8 and 9, counted from 0, are repeated for
 * the super hero, so moving them changes that body too.
 */
const HERO_BODY = art(`
  ....oooooooo....
  ..oowwwwwwwwoo..
  ..owfffffffffo..
  ..owffffeeeefo..
  ..owffffeekefo..
  ..owffffeekefo..
  ..owwfffffffwo..
  ..orrrrrrrrrro..
  ..oWwwwwwwwwWo..
  ..oWwwwwrwwwWo..
  ..oWwwwwwwwwWo..
  ..oWWwwwrwwWWo..
  ...oooooooooo...
`);

/**
 * Each pose has three rows, even if one is empty as in the jump. With fewer, the body would sink,
 * since pictures are placed by their bottom edge.
 */
const HERO_LEGS: Record<HeroPose, string[]> = {
  stand: art(`
    ...obbo..obbo...
    ...obbbo.obbbo..
    ...ooooo.ooooo..
  `),
  run1: art(`
    ..obbo....obbo..
    .obbo.....obbbo.
    .ooo.......oooo.
  `),
  run2: art(`
    .....obbobbo....
    .....obbbobbo...
    .....oooooooo...
  `),
  run3: art(`
    ...obbo.obbo....
    ..obbo..obbbo...
    ..ooo....oooo...
  `),
  jump: art(`
    ..obbbo.obbbo...
    ..ooooo.ooooo...
    ................
  `),
  skid: art(`
    ....obbo.obbo...
    .....obbbobbbo..
    .....ooooooooo..
  `),
};

/** Laid over the two top rows of a super hero. */
const HERO_CROWN = art(`
  ...g..g..g..g...
  ...gggggggggg...
`);

/**
 * Both skins share the outline, the eye, the crown and the boots; just w, f and r differ.
 */
const HERO_COLORS = inSkins((skin) => ({
  o: 0x1b1020,
  W: 0xcfc8b4,
  e: 0xffffff,
  k: 0x101010,
  g: 0xffd23c,
  b: 0x6b3e26,
  ...(skin === 'classic'
    ? { w: 0xf4f0e4, f: 0x3a2a24, r: 0xd8343c }
    : { w: 0xfbf6e9, f: 0x4a3b52, r: 0x1faf7a }),
}));

/**
 * Below the crown's two rows the lookup gives undefined and the row is returned unchanged. Within
 * them a dot lets the hood show through.
 */
function crowned(row: string, index: number): string {
  const crown = HERO_CROWN[index];
  return crown ? Array.from(row, (pixel, x) => (crown[x] === '.' ? pixel : crown[x])).join('') : row;
}

const [BODY_END] = HERO_BODY.slice(-1);
/**
 * Twelve rows, then eight that alternate between rows 8 and 9, then the closing edge: 21 in all,
 * or 24 with the legs against 16 for the small hero. The crown replaces pixels and adds no height.
 */
const STRETCHED_BODY = [
  ...HERO_BODY.slice(0, -1),
  ...Array.from({ length: 8 }, (_, i) => HERO_BODY[8 + (i % 2)]),
  BODY_END,
].map(crowned);

/**
 * Builds each pose in each skin ahead of time, so heroSprite merely looks one up while the game
 * runs.
 */
const heroes = (body: string[]) =>
  inSkins((skin) => {
    const posed = (pose: HeroPose) => sprite([...body, ...HERO_LEGS[pose]], HERO_COLORS[skin]);
    return {
      stand: posed('stand'),
      run1: posed('run1'),
      run2: posed('run2'),
      run3: posed('run3'),
      jump: posed('jump'),
      skid: posed('skid'),
    };
  });

const SMALL_HEROES = heroes(HERO_BODY);
const SUPER_HEROES = heroes(STRETCHED_BODY);

export const heroSprite = (pose: HeroPose, isSuper: boolean, skin: JumpRunSkin): Sprite =>
  (isSuper ? SUPER_HEROES : SMALL_HEROES)[skin][pose];

/** The hero's head, the same in both skins: hood, visor and eye. */
export const LIFE_ICON = sprite(
  art(`
    .wwww.
    wfffff
    wffeeo
    wffffo
    .wwww.
  `),
  HERO_COLORS.classic,
);

// The enemies. Their two frames differ in the feet or the wings.

const WALKER_COLORS = inSkins((skin) => ({
  o: 0x2a1408,
  b: skin === 'classic' ? 0xa8602c : 0x9a6a3c,
  B: 0x6e3a18,
  c: 0xe9c58e,
  w: 0xffffff,
  k: 0x101010,
}));

const WALKER_BODY = art(`
  ...oo......oo...
  ..obbo....obbo..
  ..obbboooobbbo..
  ..obbbbbbbbbbo..
  .obBBbbbbbbbbbo.
  .obBbbwwwbwwwbo.
  .obbbbwwkbwwkbo.
  .obBbbwwkbwwkbo.
  .obBBbbbbbbbbbo.
  ..obbcccccccco..
  ...oooooooooo...
`);

/**
 * The order is the frame number. Both frames have three rows, so the body stays level while the
 * feet change.
 */
const WALKER_FEET = [
  art(`
    ..obbo....obbo..
    ..obbbo...obbbo.
    ..ooooo...ooooo.
  `),
  art(`
    ....obbo.obbo...
    ....obbboobbbo..
    ....oooooooooo..
  `),
];

const WALKERS = inSkins((skin) =>
  WALKER_FEET.map((feet) => sprite([...WALKER_BODY, ...feet], WALKER_COLORS[skin])),
);

/**
 * Five rows instead of fourteen. The bottom edge is the anchor, so a squashed walker stays on the
 * ground.
 */
const FLAT_WALKERS = inSkins((skin) =>
  sprite(
    art(`
      ...oo......oo...
      ..obboooooobbo..
      .obBbwwkbwwkbbo.
      obBBbccccccccbBo
      .oooooooooooooo.
    `),
    WALKER_COLORS[skin],
  ),
);

/**
 * The frame is a plain index and has to be 0 or 1; any other number gives undefined.
 */
export const walkerSprite = (frame: number, skin: JumpRunSkin): Sprite => WALKERS[skin][frame];
export const walkerSquashedSprite = (skin: JumpRunSkin): Sprite => FLAT_WALKERS[skin];

const BEETLE_COLORS = inSkins((skin) => ({
  o: 0x0e2a14,
  G: skin === 'classic' ? 0x2fa34a : 0x2ba37a,
  g: 0x7bd36b,
  c: 0xe9c58e,
  k: 0x101010,
  b: 0x6b3e26,
}));

const BEETLE_BODY = art(`
  ...ooooo...o..o.
  ..oGGoGGoo..oo..
  .oGggoGggGo.ooo.
  oGGggoGggGGoccco
  oGGGGoGGGGGcckco
  oGggGoGggGGcckco
  oGggGoGggGGcccco
  .oooooooooooooo.
`);

const BEETLE_FEET = [
  art(`
    ..obbo...obbo...
    ..oooo...oooo...
  `),
  art(`
    ....obbo.obbo...
    ....oooo.oooo...
  `),
];

const BEETLES = inSkins((skin) =>
  BEETLE_FEET.map((feet) => sprite([...BEETLE_BODY, ...feet], BEETLE_COLORS[skin])),
);

const SHELL = art(`
  .....oooooo.....
  ...ooGGooGGoo...
  ..oGggGooGggGo..
  .oGGggGooGggGGo.
  .oGGGGGooGGGGGo.
  .occcccccccccco.
  ..oooooooooooo..
`);

/**
 * The flash turns only the light patches, letter g, white; the outline and the dark green keep
 * their colours.
 */
const SHELLS = inSkins((skin) => ({
  plain: sprite(SHELL, BEETLE_COLORS[skin]),
  flash: sprite(SHELL, { ...BEETLE_COLORS[skin], g: 0xffffff }),
}));

export const beetleSprite = (frame: number, skin: JumpRunSkin): Sprite => BEETLES[skin][frame];
export const shellSprite = (flash: boolean, skin: JumpRunSkin): Sprite =>
  SHELLS[skin][flash ? 'flash' : 'plain'];

const HOVER_BODY = art(`
  ...oYYYYYYYYo...
  ..oYYPPYYkYkYo..
  ..oYYPPYYkYkYo..
  ..oYYPPYYYYYYo..
  ...oYPPYYYYYo...
  ....oooooooo....
  .....o....o.....
`);

/**
 * The wings go on top of the body here, unlike the feet. The empty first row of the second frame
 * keeps both at ten rows. Hovers look the same in both skins.
 */
const HOVERS = [
  art(`
    .owwo....owwo...
    ..owwo..owwo....
    ...owooooowoo...
  `),
  art(`
    ................
    .ooo.oooooo.ooo.
    owwwoYYYYYYowwwo
  `),
].map((wings) =>
  sprite([...wings, ...HOVER_BODY], {
    o: 0x2a1040,
    Y: 0xffd23c,
    P: 0x7a3fc0,
    k: 0x101010,
    w: 0xe8f4ff,
  }),
);

export const hoverSprite = (frame: number): Sprite => HOVERS[frame];

// What the power blocks hold.

export const CROWN_ITEM = sprite(
  art(`
    ..o....oo....o..
    .oyo..oyyo..oyo.
    .ogyoogyggoogyo.
    .oggyggyggyggyo.
    .ogrrggrrggrrgo.
    .oggggggggggggo.
    .oooooooooooooo.
  `),
  { g: 0xffd23c, y: 0xfff1a0, o: 0x7a4a08, r: 0xe0405a },
);

/**
 * Its eyes have a letter of their own, so a recolour function can change the body and leave them
 * dark.
 */
export const STAR_ITEM = sprite(
  art(`
    .......yy.......
    ......yyyy......
    .yyyyyyyyyyyyyy.
    ..yyyykyykyyyy..
    ...yyykyykyyy...
    ....yyyyyyyy....
    ...yyyyyyyyyy...
    ..yyyyy..yyyyy..
    ..yyy......yyy..
  `),
  { y: 0xffe34a, k: 0x302008 },
);
