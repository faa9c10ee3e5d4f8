import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface TapProps {
  /** Without a role the area answers taps but is no control of its own: its texts speak for it. */
  role?: 'button' | 'link' | 'tab' | 'radio' | 'checkbox' | 'switch' | 'menuitem' | 'search' | 'slider';
  label?: string;
  /** What a screen reader says after the label. */
  hint?: string;
  /** What the texts inside say, for an area that has a label but no role: a phone would read out the label alone. */
  words?: string;
  disabled?: boolean;
  /** The field that is being written in keeps the cursor, as on a phone: a browser would give the focus to the button. */
  keepsCursor?: boolean;
  /** Does the same as another control, also as one inside it, so that keys and screen readers pass it by. */
  extra?: boolean;
  /** Is announced as disabled but still answers, as a control does that explains its refusal. */
  unavailable?: boolean;
  /** Of a tab, or of a button or menu entry that is the chosen one of several. */
  selected?: boolean;
  /** Of a radio, checkbox or switch. */
  checked?: boolean;
  /** Of a button that folds something out. */
  expanded?: boolean;
  /** Its work is under way. */
  busy?: boolean;
  /** Of a slider. */
  value?: number;
  testID?: string;
  onPress?: () => void;
  /** In place of `onPress`: is told where in the window the touched area lies. */
  onPressAt?: (area: { x: number; y: number; width: number; height: number }) => void;
  /** For what a finger or mouse does with several taps. Keys and screen readers do what a long press does. */
  onFingerTap?: () => void;
  /** Without an `onPress`, keys and screen readers do this. */
  onLongPress?: () => void;
  /** What a long press does, for screen readers. */
  longPressLabel?: string;
  /** Milliseconds until a press is a long one, where the system's own wait would be too slow. */
  delayLongPress?: number;
  /** Is told when a finger comes down on it and when it goes. */
  onHold?: (held: boolean) => void;
  /** Widens the touch area on every side; `{ y }` only up and down, for buttons side by side. */
  margin?: number | { y: number };
  style?: StyleProp<ViewStyle>;
  pressedStyle?: ViewStyle;
  children?: ReactNode;
}
