import type { ReactNode } from 'react';

export interface PortraitProps {
  /** Empty where the words beside it say as much. */
  label: string;
  size: number;
  /** How round the corners are, as in `squirclePath`. */
  curve: number;
  picture?: string;
  /** Behind the picture: one colour, or two from top to bottom. */
  ground: string | readonly [top: string, bottom: string];
  /** The colour and width of the line around it, and how far in its middle lies. */
  line: { color: string; width: number; inset: number };
  /** Stands in the middle where there is no picture, or none that can be loaded. */
  children?: ReactNode;
}

/**
 * The measures of a plain rounded box that looks like the squircle: at the size of an avatar the two outlines
 * differ by a third of a point, and a box costs a fraction of a drawing.
 */
export function portraitBox({ size, curve, line }: Pick<PortraitProps, 'size' | 'curve' | 'line'>) {
  const margin = Math.max(0, line.inset - line.width / 2);
  const side = size - 2 * margin;
  // Both outlines cross the diagonal at the same point, this far from the corner.
  const diagonal = (3 * curve + 0.5) / 8;
  return {
    margin,
    side,
    border: line.width > 0 ? Math.min(line.width, line.inset + line.width / 2) : 0,
    radius: side * Math.min(0.5, diagonal / (1 - Math.SQRT1_2)),
    diagonal,
  };
}
