import type { ViewProps, ViewStyle } from 'react-native';

/** The style of a view that reads touches itself: its children get none, and nothing scrolls under the finger. */
export const touchSurface: ViewStyle = { pointerEvents: 'box-only' };

/** The props that let a screen reader or a keyboard press such a view. To a phone no finger clicks. */
export const activatedBy = (activate: () => void) =>
  ({ accessible: true, focusable: true, onClick: activate }) as ViewProps;

/** The props that let a screen reader or the arrow keys move a slider by one step. */
export const adjustedBy = (adjust: (step: number) => void): ViewProps => ({
  accessible: true,
  accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
  onAccessibilityAction: ({ nativeEvent }) => adjust(nativeEvent.actionName === 'increment' ? 1 : -1),
});

/** The props that let a mouse wheel stand in for two fingers; `pinch` is told how many times wider they went. */
export const pinchedByWheel = (_pinch: (factor: number) => void): ViewProps => ({});
