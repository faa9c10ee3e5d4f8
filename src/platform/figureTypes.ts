/*
 * What a square drawing needs: its spoken name, side length and content.
 */
import type { ReactNode } from 'react';

export interface FigureProps {
  label: string;
  size: number;
  children: ReactNode;
}
