import type { RefObject } from 'react';
import type { View, ViewProps } from 'react-native';

export interface OverlayProps extends ViewProps {
  ref?: RefObject<View | null>;
  /** The back button was pressed. */
  onClose(): void;
  /** Another screen lies over its own, and has the back button. */
  covered?: boolean;
}

export interface PopupProps extends ViewProps {
  /** The back button was pressed. Without it that button is the screen's. */
  onClose?(): void;
}
