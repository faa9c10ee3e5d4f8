import type { View } from 'react-native';

/** In a browser the whole page forbids it (`platform/window/phoneWindow`). */
export const ownSwipes = (_board: View | null): void => {};
