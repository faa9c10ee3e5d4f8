import { processColor } from 'react-native';

const wrappedMix = /^color-mix\(in srgb, (#[0-9a-f]{3,8}) ([\d.]+)%, transparent\)$/i;

/** Published colours may have blanks around them or be a wrapped mix: no view understands either. */
export function plainColor(published: string): string {
  const color = published.trim();
  return wrappedMix.test(color) ? zuiAlpha(color, 1) : color;
}

/** One colour that looks like `top` laid over `below`. */
export function zuiLaid(top: string, below: string): string {
  const parts = (color: string) => {
    const parsed = Number(processColor(color) ?? 0);
    return [16, 8, 0, 24].map((shift) => (parsed >>> shift) & 255);
  };
  const [over, under] = [parts(top), parts(below)];
  const [a, b] = [over[3] / 255, (under[3] / 255) * (1 - over[3] / 255)];
  const [red, green, blue] = [0, 1, 2].map((part) =>
    Math.round((over[part] * a + under[part] * b) / (a + b || 1)),
  );
  return `rgba(${red}, ${green}, ${blue}, ${(a + b).toFixed(3)})`;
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
