import type { RefObject } from 'react';
import type { View, ViewProps } from 'react-native';

export interface OverlayProps extends ViewProps {
  ref?: RefObject<View | null>;
  /** The back button was pressed, and no other screen lies over its own. */
  onClose(): void;
}

export interface PopupProps extends ViewProps {
  /** The same. Without it that button is the screen's. */
  onClose?(): void;
}
