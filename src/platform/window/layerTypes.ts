import type { ReactNode } from 'react';

export interface LayerProps {
  /** What a screen reader says as it opens. */
  label?: string;
  entrance: 'none' | 'fade' | 'slide';
  /** The back button was pressed. */
  onClose(): void;
  children: ReactNode;
}
