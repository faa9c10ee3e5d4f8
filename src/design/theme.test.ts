/*
 * Checks how colours are resolved: any colour text becomes one rgba() text, the inks stay legible
 * on their grounds in each built-in palette, and a published look is laid over a built-in one. The
 * themes come straight from buildTheme, so nothing is rendered and no provider is needed.
 */
import { expect, test } from 'vitest';
import { zuiLaid } from './color';
import { isFaint } from './legible';
import { publishedPalette } from './publishedLook';
import { buildTheme, zuiAlpha, zuiPalettes } from './theme';

// The colour's own opacity is multiplied by the one asked for: hex 14 is 20, and 20 / 255 × 1
// gives 0.078.
test.each([
  ['#2A262014', 1, 'rgba(42, 38, 32, 0.078)'],
  ['#E62F17', 0.5, 'rgba(230, 47, 23, 0.500)'],
  ['#fff8', 1, 'rgba(255, 255, 255, 0.533)'],
  ['hsl(0, 100%, 50%)', 0.25, 'rgba(255, 0, 0, 0.250)'],
  ['color-mix(in srgb, #FFFFFF 50%, transparent)', 0.5, 'rgba(255, 255, 255, 0.250)'],
  ['transparent', 1, 'rgba(0, 0, 0, 0.000)'],
  ['no colour', 1, 'transparent'],
])('%s at %d is %s', (color, alpha, text) => {
  expect(zuiAlpha(color, alpha)).toBe(text);
});

test('white and black are colours of a reference but no palette tokens', () => {
  const theme = buildTheme('original', 'glass');
  // alpha() asks the palette alone, where "white" is missing and falls back to "transparent";
  // color() tries the two fixed names first.
  expect(theme.alpha('white', 0.5)).toBe('rgba(0, 0, 0, 0.000)');
  expect(theme.color({ token: 'white', alpha: 0.5 })).toBe('rgba(255, 255, 255, 0.500)');
  expect(theme.ink('prominent')).toBe('rgba(255, 255, 255, 1.000)');
});

test.each([
  ['quiet', 'bg'],
  ['quiet', 'bg2'],
  ['quiet', 'bg3'],
  ['card-ink', 'card'],
  ['card-quiet', 'card'],
  ['on-accent', 'accent'],
  ['accent-ink', 'bg2'],
  ['danger-ink', 'bg'],
  ['danger-ink', 'bg2'],
])('%s can be read on %s in every look', (ink, ground) => {
  const faint = Object.entries(zuiPalettes).filter(([, palette]) => {
    const { token } = buildTheme('original', 'solid', palette);
    // "quiet" is "fg" at 0.75, so what counts is the colour that results on the ground, not the
    // ink by itself.
    return isFaint(zuiLaid(token(ink), token(ground)), token(ground));
  });
  expect(faint.map(([look]) => look)).toEqual([]);
});

test('an accent that can be read stays as it is', () => {
  expect(buildTheme('original', 'solid').token('accent-ink')).toBe(zuiPalettes.original.accent);
});

test('a published look replaces tokens of its palette and brings new ones', () => {
  const tokens = {
    accent2: '#123456',
    canvasBg: ' #abcdef ',
    fg: '#010203',
    border: 'color-mix(in srgb, #010203 25%, transparent)',
  };
  const look = { slug: 'sea', label: 'Sea', description: null, tokens };
  const theme = buildTheme('midnight', 'solid', publishedPalette(look));
  expect(theme.token('accent-2')).toBe('#123456');
  expect(theme.token('canvas-bg')).toBe('#abcdef');
  expect(theme.token('fg')).toBe('#010203');
  expect(theme.token('border')).toBe('rgba(1, 2, 3, 0.250)');
  // What the published look leaves out keeps its value from midnight.
  expect(theme.token('bg')).toBe('#0E1226');
  expect(buildTheme('midnight', 'solid').token('canvas-bg')).toBe('transparent');
});
