/** A treatment of colours; what is left out changes nothing. */
export interface ColorLook {
  /** 0 is grey. */
  saturation?: number;
  /** Around mid-grey. */
  contrast?: number;
  /** Multiply red, green and blue. */
  gains?: readonly [number, number, number];
  /** Added to every channel, from 0 to 1. */
  lift?: number;
}

const LUMINANCE = [0.213, 0.715, 0.072];

/** The `colors` of a drawing. */
export function colorMatrix({
  saturation = 1,
  contrast = 1,
  gains = [1, 1, 1],
  lift = 0,
}: ColorLook): number[] {
  const rows = gains.flatMap((gain, output) => [
    ...LUMINANCE.map(
      (weight, input) => gain * contrast * (weight * (1 - saturation) + (input === output ? saturation : 0)),
    ),
    0,
    (1 - contrast) / 2 + lift,
  ]);
  return [...rows, 0, 0, 0, 1, 0];
}
