/**
 * Describes how surfaces look in three named styles, as data that does no drawing itself. A style
 * gives a corner radius for each kind of shape, and for each role a fill, an ink, and possibly a
 * line, a blur and a shadow. Colours are references to palette tokens with an opacity, so one
 * style can serve different palettes once its tokens are looked up.
 */
export type SurfaceRole = 'header' | 'field' | 'content' | 'control' | 'floating' | 'overlay' | 'prominent';
export type ZuiStyleName = 'glass' | 'solid' | 'clean';
export type ShapeKind = 'card' | 'control' | 'sheet' | 'tile' | 'bar' | 'hero';

/** A palette token, or "white" or "black", at an opacity from 0 to 1. */
export interface ColorRef {
  token: string;
  alpha: number;
}

export interface RoleSpec {
  fill: ColorRef;
  ink: ColorRef;
  line: ColorRef | null;
  /** 0 draws no blur at all. */
  blur: number;
  shadow: { ref: ColorRef; y: number; blur: number } | null;
}

export interface ZuiStyle {
  shape: Record<ShapeKind, number>;
  roles: Record<SurfaceRole, RoleSpec>;
}

const ref = (token: string, alpha = 1): ColorRef => ({ token, alpha });

/**
 * The optional parts are positional, so a role with a shadow but no line must still pass `null, 0`
 * first. The shadow comes as a tuple of colour, `y` and blur, and `null` passes through as no
 * shadow.
 */
const role = (
  fill: ColorRef,
  ink: ColorRef,
  line: ColorRef | null = null,
  blur = 0,
  shadow: [ref: ColorRef, y: number, blur: number] | null = null,
): RoleSpec => ({
  fill,
  ink,
  line,
  blur,
  shadow: shadow && { ref: shadow[0], y: shadow[1], blur: shadow[2] },
});

/**
 * These two objects are shared by many roles, so changing one in place would change them all.
 */
const fg = ref('fg');
const border = ref('border');
const white = (alpha: number) => ref('white', alpha);
const black = (alpha: number) => ref('black', alpha);

/**
 * The `Record` types demand an entry for every style, shape and role. In `solid`,
 * `role(ref('bg3'), fg, border)` gives a control an opaque fill with a line, a blur of 0 and no
 * shadow.
 */
export const zuiStyles: Record<ZuiStyleName, ZuiStyle> = {
  glass: {
    shape: { card: 22, control: 999, sheet: 32, tile: 14, bar: 30, hero: 28 },
    roles: {
      header: role(white(0.14), white(1), white(0.35), 24),
      field: role(white(0.26), white(1), white(0.45), 20),
      content: role(ref('bg2', 0.52), fg, white(0.55), 24, [black(0.1), 8, 24]),
      control: role(ref('bg2', 0.4), fg, white(0.5), 16),
      floating: role(ref('bg2', 0.55), fg, white(0.6), 30, [black(0.18), 10, 30]),
      overlay: role(ref('bg2', 0.78), fg, white(0.5), 36, [black(0.22), 16, 40]),
      prominent: role(ref('accent', 0.92), ref('on-accent'), white(0.4), 12, [ref('accent', 0.45), 8, 20]),
    },
  },
  solid: {
    shape: { card: 14, control: 10, sheet: 28, tile: 12, bar: 26, hero: 0 },
    roles: {
      header: role(ref('accent'), ref('on-accent')),
      field: role(ref('bg2', 0.92), fg),
      content: role(ref('bg2'), fg, border, 0, [black(0.04), 2, 8]),
      control: role(ref('bg3'), fg, border),
      floating: role(ref('bg2'), fg, border, 0, [black(0.12), 8, 22]),
      overlay: role(ref('bg2'), fg, border, 0, [black(0.2), 12, 32]),
      prominent: role(ref('accent'), ref('on-accent'), null, 0, [ref('accent', 0.35), 6, 14]),
    },
  },
  clean: {
    shape: { card: 16, control: 12, sheet: 28, tile: 12, bar: 22, hero: 20 },
    roles: {
      header: role(ref('bg2'), fg),
      field: role(ref('control-inset'), fg),
      content: role(ref('bg2'), fg, border),
      control: role(ref('control-inset'), fg),
      floating: role(ref('bg2'), fg, border),
      overlay: role(ref('bg2'), fg, null, 0, [black(0.16), 10, 30]),
      prominent: role(ref('accent'), ref('on-accent')),
    },
  },
};

/**
 * The names are listed by hand: one added to `ZuiStyleName` is refused here until it is added too,
 * and the compiler does not point that out.
 */
export const isStyleName = (value: unknown): value is ZuiStyleName =>
  value === 'glass' || value === 'solid' || value === 'clean';
