import type { ReactNode } from 'react';

export interface LayerProps {
  /** What a screen reader says as it opens. */
  label?: string;
  entrance: 'none' | 'fade' | 'slide';
  /** For what no capture shall show: the window opens only once it is kept out of them. */
  guarded?: boolean;
  /** The back button was pressed. */
  onClose(): void;
  children: ReactNode;
}
