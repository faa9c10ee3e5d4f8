import { processColor } from 'react-native';

const wrappedMix = /^color-mix\(in srgb, (#[0-9a-f]{3,8}) ([\d.]+)%, transparent\)$/i;

/** Published colours may have blanks around them or be a wrapped mix: no view understands either. */
export function plainColor(published: string): string {
  const color = published.trim();
  return wrappedMix.test(color) ? zuiAlpha(color, 1) : color;
}

/** The colour at an opacity, as rgba text. A colour's own opacity is multiplied, never replaced. */
export function zuiAlpha(color: string, alpha: number): string {
  const mix = wrappedMix.exec(color);
  if (mix) return zuiAlpha(mix[1], (alpha * Number(mix[2])) / 100);
  const parsed = processColor(color);
  if (typeof parsed !== 'number') return 'transparent';
  const opacity = ((parsed >>> 24) / 255) * alpha;
  return `rgba(${(parsed >>> 16) & 255}, ${(parsed >>> 8) & 255}, ${parsed & 255}, ${opacity.toFixed(3)})`;
}
