import { processColor } from 'react-native';
import { zuiAlpha, zuiLaid } from './color';

/** From 0 for black to 1 for white, as the eye takes them. */
function lightness(color: string): number {
  const parsed = Number(processColor(color) ?? 0);
  const [red, green, blue] = [16, 8, 0].map((shift) => {
    const part = ((parsed >>> shift) & 255) / 255;
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4;
  });
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

const ratio = (one: number, other: number) => (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);

/** Whether even large words in this ink are hard to read there. */
export const isFaint = (ink: string, ground: string) => ratio(lightness(ink), lightness(ground)) < 3;

/** A field on `ground`, lighter or darker than it, on which small words in this ink can be read, at 4.5 : 1. */
export function fieldFor(ink: string, ground: string): string {
  const away = lightness(ink) > lightness(ground) ? '#000000' : '#FFFFFF';
  for (let part = 0.1; ; part += 0.1) {
    const field = zuiLaid(zuiAlpha(away, part), ground);
    if (part >= 1 || ratio(lightness(ink), lightness(field)) >= 4.5) return field;
  }
}

/** The field itself, unless these words are faint on it. */
export const clearField = (ink: string, field: string) =>
  isFaint(ink, field) ? fieldFor(ink, field) : field;

/** A colour that somebody chose for their words. On a dark card it turns lighter until they can be read, at 4.5 : 1. */
export function legibleOn(card: string, chosen: string): string {
  const enough = 4.5 * (lightness(card) + 0.05) - 0.05;
  const isDark = enough <= 1;
  let ink = chosen;
  for (let white = 0.1; isDark && lightness(ink) < enough; white += 0.1)
    ink = zuiLaid(zuiAlpha('#FFFFFF', Math.min(1, white)), chosen);
  return ink;
}
