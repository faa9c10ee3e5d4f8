/*
 * Holds the colours of the stages as 0xRRGGBB numbers, one set for each theme and skin. The second
 * skin is derived from the first, so a change to a base colour reaches both unless `inZembGreen`
 * replaces that colour. Both tables are built once on loading, and `worldColors` only looks a set
 * up, which costs next to nothing in each frame.
 */
import type { JumpRunTheme } from './stages';

export type JumpRunSkin = 'classic' | 'zemb';

export interface WorldColors {
  /** The top, middle and bottom band. */
  sky: readonly [number, number, number];
  far: number;
  mid: number;
  near: number;
  groundTop: number;
  ground: number;
  groundDark: number;
  stone: number;
  brick: number;
  hazard: number;
  pillarLight: number;
  pillar: number;
  pillarDark: number;
}

/**
 * The `Record` type demands an entry for each theme, so a new theme does not compile until its
 * colours are here.
 */
const WORLDS: Record<JumpRunTheme, WorldColors> = {
  plains: {
    sky: [0x4a86f0, 0x6aa6fa, 0x9cc8fc],
    far: 0x7fc97a,
    mid: 0x4fa64b,
    near: 0x2f7f3a,
    groundTop: 0x58c23a,
    ground: 0xc8782c,
    groundDark: 0x8a4a18,
    stone: 0xb0b4c0,
    brick: 0xc0501c,
    hazard: 0xe04020,
    pillarLight: 0xf0dda0,
    pillar: 0xd4b870,
    pillarDark: 0x9a7c40,
  },
  cavern: {
    sky: [0x0c0a24, 0x1a1446, 0x2a2060],
    far: 0x241c54,
    mid: 0x1a143c,
    near: 0x120e2c,
    groundTop: 0x6a5cc0,
    ground: 0x3e3478,
    groundDark: 0x241e50,
    stone: 0x7a74a8,
    brick: 0x5a4c98,
    hazard: 0xff6a1a,
    pillarLight: 0xf0dda0,
    pillar: 0xd4b870,
    pillarDark: 0x9a7c40,
  },
  sky: {
    sky: [0x7a5ac0, 0xd0788c, 0xffb45a],
    far: 0xe8a0b0,
    mid: 0xffd7a0,
    near: 0xffebd0,
    groundTop: 0xfff0d8,
    ground: 0xe0b0c8,
    groundDark: 0xa878b0,
    stone: 0xc8b8e0,
    brick: 0xd88060,
    hazard: 0xff5a6a,
    pillarLight: 0xfff2c8,
    pillar: 0xe8c888,
    pillarDark: 0xb08848,
  },
  fortress: {
    sky: [0x1c0f2e, 0x3a1a4a, 0x7a2e4e],
    far: 0x2a1838,
    mid: 0x1e1028,
    near: 0x140a1c,
    groundTop: 0x8a6a7a,
    ground: 0x4a3848,
    groundDark: 0x2c2030,
    stone: 0x6a6078,
    brick: 0x7a3a3a,
    hazard: 0xff4a12,
    pillarLight: 0xb8a8d0,
    pillar: 0x7c6c98,
    pillarDark: 0x463a60,
  },
};

/**
 * Builds a new set and leaves the base world alone. Pillars and bricks change in every theme, the
 * top of the ground only with `greenGrass`: plains and sky turn green, cavern and fortress keep
 * their own.
 */
const inZembGreen = (world: WorldColors, greenGrass: boolean): WorldColors => ({
  ...world,
  pillarLight: 0x8ef0cc,
  pillar: 0x34c490,
  pillarDark: 0x187a5a,
  brick: 0xc9a66b,
  groundTop: greenGrass ? 0x34c490 : world.groundTop,
});

const ZEMB_WORLDS: Record<JumpRunTheme, WorldColors> = {
  plains: inZembGreen(WORLDS.plains, true),
  cavern: inZembGreen(WORLDS.cavern, false),
  sky: inZembGreen(WORLDS.sky, true),
  fortress: inZembGreen(WORLDS.fortress, false),
};

/**
 * Returns the shared set itself, not a copy, so callers must not write to it.
 */
export const worldColors = (theme: JumpRunTheme, skin: JumpRunSkin): WorldColors =>
  (skin === 'zemb' ? ZEMB_WORLDS : WORLDS)[theme];

/**
 * `prismatic` takes the whole part of the size of `v` and wraps it round the six entries: 7.9
 * gives entry 1, and so does -1.5. A steadily growing `v` therefore walks through the colours in
 * this order.
 */
const PRISM = [0xffe34a, 0xff8a4a, 0xff5aa0, 0xb070ff, 0x4ac8ff, 0x5ae88a];

/** The colours that a star runs through. */
export const prismatic = (v: number): number => PRISM[Math.floor(Math.abs(v)) % PRISM.length];
