import type { ReactNode } from 'react';

export interface PortraitProps {
  label: string;
  size: number;
  /** How round the corners are, as in `squirclePath`. */
  curve: number;
  picture?: string;
  /** Behind the picture: one colour, or two from top to bottom. */
  ground: string | readonly [top: string, bottom: string];
  /** The colour and width of the line around it, and how far in its middle lies. */
  line: { color: string; width: number; inset: number };
  /** Stands in the middle. */
  children?: ReactNode;
}
