import type { ReactNode } from 'react';
import { View, type ViewStyle } from 'react-native';

/** Else the browser could scroll the whole app to what sticks out of the window. */
const clipped = { flex: 1, overflow: 'clip' } as unknown as ViewStyle;

/** Touches are the browser's own here; leaving the gesture library out saves a third of the first download. */
export const GestureRoot = ({ children }: { children: ReactNode }) => <View style={clipped}>{children}</View>;
