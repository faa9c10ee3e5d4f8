import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { BlurLayer } from '@/platform/views/blur';
import { zuiAlpha } from './color';
import { clearField } from './legible';
import { type ZuiLook, type ZuiPalette, type ZuiToken, zuiPalettes } from './palettes';
import {
  type ColorRef,
  type RoleSpec,
  type ShapeKind,
  type SurfaceRole,
  type ZuiStyleName,
  zuiStyles,
} from './surfaces';
import { zuiStatus } from './tokens';

export { zuiAlpha } from './color';
export { isDarkLook, type ZuiLook, type ZuiPalette, type ZuiToken, zuiPalettes } from './palettes';
export {
  type ColorRef,
  type RoleSpec,
  type ShapeKind,
  type SurfaceRole,
  type ZuiStyle,
  type ZuiStyleName,
  zuiStyles,
} from './surfaces';
export * from './tokens';

/** A built-in token; published looks may bring names of their own. */
export type TokenName = ZuiToken | (string & {});

export interface ZuiTheme {
  look: ZuiLook;
  style: ZuiStyleName;
  shapes: Record<ShapeKind, number>;
  token(name: TokenName): string;
  /** A palette colour at an opacity. "white" and "black" are no palette colours: take `color` for those. */
  alpha(name: TokenName, alpha: number): string;
  color(ref: ColorRef): string;
  spec(role: SurfaceRole): RoleSpec;
  ink(role: SurfaceRole): string;
}

/**
 * "quiet" is the ink of times, hints and section titles: "fg2" and "fg3" are too faint to read in the light looks. And
 * so is the accent of one of them, gold on cream, for the words and signs that "accent-ink" draws. "danger-ink" is the red
 * of errors and of what cannot be undone, which is too dark for the dark looks.
 */
const inksOf = ({ fg, 'card-ink': onCards, accent, bg, bg2 }: ZuiPalette) => ({
  quiet: zuiAlpha(fg, 0.75),
  'card-quiet': zuiAlpha(onCards, 0.75),
  'accent-ink': clearField(bg2, accent),
  'danger-ink': clearField(bg2, clearField(bg, zuiStatus.danger.fill)),
});

export function buildTheme(look: ZuiLook, style: ZuiStyleName, overrides?: ZuiPalette): ZuiTheme {
  const named: ZuiPalette = { ...zuiPalettes[look], ...overrides };
  const palette: ZuiPalette = { ...inksOf(named), ...named };
  const { shape, roles } = zuiStyles[style];
  const token = (name: string) => palette[name] ?? 'transparent';
  const fixed = (name: string) => (name === 'white' ? '#FFFFFF' : name === 'black' ? '#000000' : token(name));
  const color = (ref: ColorRef) => zuiAlpha(fixed(ref.token), ref.alpha);
  return {
    look,
    style,
    shapes: shape,
    token,
    alpha: (name, alpha) => zuiAlpha(token(name), alpha),
    color,
    spec: (role) => roles[role],
    ink: (role) => color(roles[role].ink),
  };
}

const ThemeContext = createContext(buildTheme('original', 'solid'));

export interface ZuiProviderProps {
  look?: ZuiLook;
  style?: ZuiStyleName;
  /** Laid over the look's own colours; compared by identity. */
  palette?: ZuiPalette;
  children?: ReactNode;
}

export function ZuiProvider({ look = 'original', style = 'solid', palette, children }: ZuiProviderProps) {
  const theme = useMemo(() => buildTheme(look, style, palette), [look, style, palette]);
  return <ThemeContext.Provider value={theme}>{children}</ThemeContext.Provider>;
}

export const useZuiTheme = (): ZuiTheme => useContext(ThemeContext);

/** A soft shadow under a view; phone and browser draw it alike. */
export const zuiShadow = (color: string, y: number, blur: number): ViewStyle => ({
  boxShadow: `0px ${y}px ${blur}px ${color}`,
});

export interface ZuiSurfaceProps {
  role: SurfaceRole;
  radius?: number;
  corners?: 'all' | 'top' | 'bottom';
  lineWidth?: number;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const squareTop: ViewStyle = { borderTopLeftRadius: 0, borderTopRightRadius: 0 };
const squareBottom: ViewStyle = { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 };

/** A box painted the way the current style paints its role. */
export function ZuiSurface({
  role,
  radius,
  corners = 'all',
  lineWidth = 1,
  style,
  children,
}: ZuiSurfaceProps) {
  const theme = useZuiTheme();
  const { fill, line, shadow, blur } = theme.spec(role);
  const box: ViewStyle = {
    borderRadius: Math.min(radius ?? theme.shapes.control, 999),
    borderWidth: line ? lineWidth : 0,
    borderColor: line ? theme.color(line) : 'transparent',
    backgroundColor: blur ? undefined : theme.color(fill),
    overflow: 'hidden',
  };
  return (
    <View
      style={[
        box,
        corners === 'top' && squareBottom,
        corners === 'bottom' && squareTop,
        shadow && zuiShadow(theme.color(shadow.ref), shadow.y, shadow.blur),
        style,
      ]}
    >
      {blur > 0 && <BlurLayer intensity={Math.min(100, blur * 3)} color={theme.color(fill)} />}
      {children}
    </View>
  );
}
