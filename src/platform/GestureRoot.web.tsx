import type { ReactNode } from 'react';
import { View } from 'react-native';

/** Touches are the browser's own here; leaving the gesture library out saves a third of the first download. */
export const GestureRoot = ({ children }: { children: ReactNode }) => (
  <View style={{ flex: 1 }}>{children}</View>
);
