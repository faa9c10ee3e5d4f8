/*
 * Draws straight into an SVG element of the page, announced as one named image.
 */
import type { FigureProps } from './figureTypes';

export const Figure = ({ label, size, children }: FigureProps) => (
  <svg role="img" aria-label={label} width={size} height={size} style={{ display: 'block', flexShrink: 0 }}>
    {children}
  </svg>
);
